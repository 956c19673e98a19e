#pragma once

#include "settings/classes/VyreDbUserDefinedAttribute.h"

// What all objects of a class share in a drawing: settings, attributes that users have added, expressions, and the
// folders that list the objects.
//
//     const OxDbObjectId id = VyreDbClassNode::getClassNode(drawing, VyreDbRoadSign::desc(), true);
//     const SmartObject<VyreDbClassNode> signs(id, OxDb::kForWrite);
//     // A GUID of its own makes it the same attribute in all drawings.
//     constexpr GUID guid{0x054656de, 0x64cc, 0x4874, {0xb7, 0x6e, 0x9d, 0x97, 0xc8, 0xba, 0x10, 0x9a}};
//     const std::uint32_t owner = signs->createUserDefinedAttribute(VyreAttribute::kSTRING, u"Owner", guid, &typeInfo);
//     signs->setString(owner, u"City");  // every sign without a value of its own has this one
//
// The node is a bin: its values are those of the class. Below it are classifications, and below them the definitions of
// the users' attributes: the category of its type info says where each one is. All class nodes hang in a container,
// which is one too but stands for no class.
//
// What a class supports its objects know: so the node asks a prototype, a new object in no drawing.
class VyreDbClassNode : public VyreTypedOpen<VyreDbClassNode, VyreDbTreeNode> {
    VYRE_DECLARE_CLASS(VyreDbClassNode);

    explicit VyreDbClassNode(VyreAtom key = {}, const CString& className = {})
        : VyreTypedOpen(key), className_(className) {}

    // ===== the class nodes of a drawing =====
    // Null when there is none. Some classes share the node of another one, and some never have one. `create`: makes it
    // then, unless the drawing is being saved; that is no step of the user's.
    static OxDbObjectId getClassNode(OxDbDatabase* drawing, const OxRxClass* oxClass, bool create = false);
    // The node above them, made when it is missing; null where nothing may come into the drawing.
    static OxDbObjectId getContainer(OxDbDatabase* drawing);
    // Of all classes that want one. Those that are there are brought up to date.
    static void createClassNodes(OxDbDatabase* drawing);
    // Lets the classes bring their nodes up to date.
    static void prepareForSave(OxDbDatabase* drawing);
    // In no drawing.
    static std::unique_ptr<VyreDbClassNode> createClassNode(const OxRxClass& oxClass);

    const CString& className() const { return className_; }
    void setClassName(const CString& name);
    // The class's root folder; null until it is made.
    OxDbObjectId folderId() const { return folder_; }
    void setFolderId(OxDbObjectId folder);

    // ===== classifications =====
    // The null id when there is one with that key.
    OxDbObjectId addClassification(VyreAtom key);
    // Makes it when it is missing.
    OxDbObjectId getClassification(VyreAtom key);
    void getClassificationKeys(KivULongList& keys) const;
    // What the target has already, it keeps. Whether anything has moved.
    bool moveClassificationTo(VyreAtom key, VyreDbClassNode& target);

    // ===== definitions of users' attributes =====
    OxDbObjectId findDefinition(std::uint32_t id) const;
    // All, in the order of the tree.
    void getDefinitions(VyreDbTreeOidList& ids) const;
    // Moves all definitions and values there; answers how many moves that took.
    std::uint32_t mergeUserAttributesInto(VyreDbClassNode& target);
    // `source` and `target`: this node or classifications. Between class nodes the class's value goes along. Without
    // `targetClass` the target is one itself.
    bool moveUserDefinedAttribute(std::uint32_t id, VyreDbTreeNode* source, VyreDbTreeNode* target,
                                  VyreDbClassNode* targetClass = nullptr);
    bool moveUserDefinedAttribute(std::uint32_t id, VyreDbTreeNode* target, VyreDbClassNode* targetClass = nullptr) {
        return moveUserDefinedAttribute(id, this, target, targetClass);
    }

    // ===== the operations that classes override, in the interface's order =====
    // Defines the attribute, or gives it another type info. Answers the id, 0 without a type info.
    virtual std::uint32_t addUserAttributeEntry(std::uint32_t id, std::unique_ptr<VyreAttributeTypeInfo> info);
    // The new attribute's id, of the template's kind; 0 without a name. Name and GUID together are the same attribute
    // everywhere; a null GUID asks for a new one. The class gets the kind's default as its value. Without a type info
    // there is only the id.
    //
    // With values of another kind it is another attribute, and each drawing keeps what it has. Where a session knows
    // both, labels and formulas that name it mean the one that came first.
    virtual std::uint32_t createUserDefinedAttribute(VyreAtom kindTemplate, const CString& name, const GUID& guid,
                                                     const VyreAttributeTypeInfo* info);
    virtual std::uint32_t createUserDefinedAttributeFromClass(VyreAtom kindTemplate, const CString& name,
                                                              const GUID& guid, const OxRxClass* typeInfoClass);
    // Values stay where they are. Always true.
    virtual bool removeUserDefinedAttribute(std::uint32_t id);
    // Null while it isn't loaded, and for the container.
    virtual OxRxClass* getRxClass() const;
    // Takes over the definitions that are missing here, and the class's values where there are none. The source, mostly
    // of another drawing, stands for the same class.
    virtual void OnCopyUserAttributes(const VyreDbClassNode* source, OxDbIdMapping* map = nullptr);
    // Compiles the expressions here and in all class nodes below anew. It changes nothing that is kept.
    virtual void refreshExpressionAttributes();

    // ===== the node as a bin =====
    // Values of users' attributes are hidden where the type info says so, but for this key.
    static constexpr VyreAttributeTableKey classValueKey{std::int32_t(0xBEF549DD)};
    bool getAttribute(VyreAttribute& attribute, const Key& key = vyreDefaultAttributeKey) const override;
    bool setAttribute(const VyreAttribute& attribute, const Key& key = vyreDefaultAttributeKey) override;
    void getAttrIds(KivULongList& ids, const Key& key = vyreDefaultAttributeKey) const override;
    void getAttrIds(KivULongList& ids, const Key& key, bool flag) const override;
    void getNameTemplateAttrIds(KivULongList& ids, const Key& key) const override;
    std::uint32_t getCollectionAttrIds(KivULongList& ids, const Key& key, bool flag) const override;
    // With the definition of a user's attribute.
    bool removeAttribute(std::uint32_t id) override;
    std::uint32_t createUserAttribute(VyreAtom kindTemplate, const CString& name, const GUID& guid,
                                      const VyreAttributeTypeInfo* info) override {
        assertWriteEnabled();
        return createUserDefinedAttribute(kindTemplate, name, guid, info);
    }
    bool reserved25() const override;

    void afterAddNew() override { addClassification(VyreDbUserDefinedAttributeClassification::unclassified); }
    Quarn::ErrorStatus audit(OxDbAuditInfo* info) override;

    // ===== filing =====
    Quarn::ErrorStatus dwgInFieldsVersioned(OxDbDwgFiler* filer, int version) override;
    Quarn::ErrorStatus dwgOutFieldsVersioned(OxDbDwgFiler* filer, int version) const override;
    Quarn::ErrorStatus applyPartialUndo(OxDbDwgFiler* filer, OxRxClass* recorder) override;
    bool settle(OxDbObject& owned, bool hasReturned) override;
    void upgradeAfterOpen() override;
    // Brings a node of an older release up to date. Nothing happens to others.
    void upgradeFromPreviousVersion();

private:
    class Audit;

    OxDbObjectId addDefinition(std::unique_ptr<VyreDbUserDefinedAttribute> definition, VyreAtom category);
    // The class's value goes along with a definition that the target has got. The definition watches this node on: undo
    // may bring it back.
    void handOn(std::uint32_t id, OxDbObjectId definition, VyreDbClassNode& target);
    void becomeNodeOfPoints();
    void makeClassificationNodes();
    void readClassificationKeys(OxDbDwgFiler* filer, int version);
    void readDefinitions(OxDbDwgFiler* filer, int version, bool isClassified);
    void readTypeInfoClasses(OxDbDwgFiler* filer, int version);
    void defineUndescribedAttributes();
    void defineFormer(VyreAtom id, const CString& typeInfoClass = {});
    void readClassName(OxDbDwgFiler* filer);

    CString className_;
    OxDbHardOwnershipId folder_;
    bool isRefreshing_ = false;
    std::int16_t version_ = 0;  // what the node was last brought to

    // What older releases filed with the node and is to have nodes of its own.
    struct Former {
        std::vector<VyreAtom> classifications;
        std::vector<UserAttributeRecord> definitions;
    };
    std::unique_ptr<Former> former_;
};

// A new object of a class, in no drawing, for questions about the class. There is none without a bin.
class VyreDbClassNodePrototype {
public:
    explicit VyreDbClassNodePrototype(const CString& className);

    OxRxObject* object() const { return object_.get(); }
    IVyreAttributeBin* operator->() const { return bin_; }
    explicit operator bool() const { return bin_ != nullptr; }

private:
    std::unique_ptr<OxRxObject> object_;
    IVyreAttributeBin* bin_ = nullptr;
};
