#pragma once

#include "settings/classes/VyreDbUserDefinedAttribute.h"

// Stores what all objects of a class share in a drawing: default values, attributes defined by users, expressions, and
// the folders that contain the objects.
//
//     const OxDbObjectId id = VyreDbClassNode::getClassNode(drawing, VyreDbRoadSign::desc(), true);
//     const SmartObject<VyreDbClassNode> signs(id, OxDb::kForWrite);
//     // With a fixed GUID, this is the same attribute in all drawings.
//     constexpr GUID guid{0x054656de, 0x64cc, 0x4874, {0xb7, 0x6e, 0x9d, 0x97, 0xc8, 0xba, 0x10, 0x9a}};
//     const std::uint32_t owner = signs->createUserDefinedAttribute(VyreAttribute::kSTRING, u"Owner", guid, &typeInfo);
//     signs->setString(owner, u"City");  // the value for every sign that has no value of its own
//
// The node is an attribute bin that contains the values of the class. Its children are classifications, which contain
// the definitions of users' attributes. The category of an attribute's type info determines its classification. All
// class nodes have a common parent, the container. The container is also a VyreDbClassNode, but belongs to no class.
//
// Which attributes a class supports is known only to its objects. To find out, the node creates a new object that is in
// no drawing: a VyreDbClassNodePrototype.
class VyreDbClassNode : public VyreTypedOpen<VyreDbClassNode, VyreDbTreeNode> {
    VYRE_DECLARE_CLASS(VyreDbClassNode);

    explicit VyreDbClassNode(VyreAtom key = {}, const CString& className = {})
        : VyreTypedOpen(key), className_(className) {}

    // ===== the class nodes of a drawing =====
    // Returns the null id if there is no class node. Some classes use the node of another class, and some never have
    // one. If `create` is set, a missing node is created, unless the drawing is being saved. Creating it can't be
    // undone, because it isn't a change made by the user.
    static OxDbObjectId getClassNode(OxDbDatabase* drawing, const OxRxClass* oxClass, bool create = false);
    // Returns the parent of all class nodes, and creates it if necessary. Returns the null id if the drawing may not
    // get a settings tree.
    static OxDbObjectId getContainer(OxDbDatabase* drawing);
    // Creates the missing nodes of all classes that need one, and upgrades the existing ones.
    static void createClassNodes(OxDbDatabase* drawing);
    // Lets each class update its node before the drawing is saved.
    static void prepareForSave(OxDbDatabase* drawing);
    // Creates a class node that isn't in a drawing yet.
    static std::unique_ptr<VyreDbClassNode> createClassNode(const OxRxClass& oxClass);

    const CString& className() const { return className_; }
    void setClassName(const CString& name);
    // Returns the root folder of the class, or the null id if it hasn't been created yet.
    OxDbObjectId folderId() const { return folder_; }
    void setFolderId(OxDbObjectId folder);

    // ===== classifications =====
    // Returns the null id if there already is a classification with this key.
    OxDbObjectId addClassification(VyreAtom key);
    // Creates the classification if it is missing.
    OxDbObjectId getClassification(VyreAtom key);
    void getClassificationKeys(KivULongList& keys) const;
    // Moves a classification to another class node. Attributes that the target already has aren't moved. Returns
    // whether anything was moved.
    bool moveClassificationTo(VyreAtom key, VyreDbClassNode& target);

    // ===== definitions of users' attributes =====
    OxDbObjectId findDefinition(std::uint32_t id) const;
    // Appends all definitions, in the order of the tree.
    void getDefinitions(VyreDbTreeOidList& ids) const;
    // Moves all definitions to the target, and copies the values. Returns 0 if no definition was moved.
    std::uint32_t mergeUserAttributesInto(VyreDbClassNode& target);
    // Moves a definition from `source` to `target`. `source` is this node or one of its classifications. `target` is a
    // class node or a classification, and `targetClass` is the class node that contains this classification. If the
    // definition moves to another class node, that node also gets a copy of this node's value for the attribute.
    bool moveUserDefinedAttribute(std::uint32_t id, VyreDbTreeNode* source, VyreDbTreeNode* target,
                                  VyreDbClassNode* targetClass = nullptr);
    bool moveUserDefinedAttribute(std::uint32_t id, VyreDbTreeNode* target, VyreDbClassNode* targetClass = nullptr) {
        return moveUserDefinedAttribute(id, this, target, targetClass);
    }

    // ===== virtual functions, in the order of the interface =====
    // Defines an attribute, or replaces the type info of an existing one. Returns the id, or 0 if `info` is null.
    virtual std::uint32_t addUserAttributeEntry(std::uint32_t id, std::unique_ptr<VyreAttributeTypeInfo> info);
    // Defines a new attribute with the kind of the template, and gives the class a default value for it. Returns its
    // id, or 0 if the name is empty. An attribute is identified by its name and GUID in all drawings; if the GUID is
    // null, a new one is created. If `info` is null, only the id is created.
    //
    // The same name and GUID with another kind make a different attribute. If a session uses both, because it has
    // opened drawings with either, labels and formulas that contain the name refer to the attribute that was known
    // first.
    virtual std::uint32_t createUserDefinedAttribute(VyreAtom kindTemplate, const CString& name, const GUID& guid,
                                                     const VyreAttributeTypeInfo* info);
    virtual std::uint32_t createUserDefinedAttributeFromClass(VyreAtom kindTemplate, const CString& name,
                                                              const GUID& guid, const OxRxClass* typeInfoClass);
    // Leaves the values in objects unchanged. Always returns true.
    virtual bool removeUserDefinedAttribute(std::uint32_t id);
    // Returns null if the class isn't loaded, and for the container.
    virtual OxRxClass* getRxClass() const;
    // Adds the definitions and class values that this node lacks. `source` must be the node of the same class, usually
    // in another drawing.
    virtual void OnCopyUserAttributes(const VyreDbClassNode* source, OxDbIdMapping* map = nullptr);
    // Compiles the expressions of this node and all class nodes below it again. This doesn't change the drawing.
    virtual void refreshExpressionAttributes();

    // ===== the node as an attribute bin =====
    // The type info of an attribute defined by users can say that the class has no value for it. If the node stores a
    // value nevertheless, `getAttribute` returns it only if this key is passed.
    static constexpr VyreAttributeTableKey classValueKey{std::int32_t(0xBEF549DD)};
    bool getAttribute(VyreAttribute& attribute, const Key& key = vyreDefaultAttributeKey) const override;
    bool setAttribute(const VyreAttribute& attribute, const Key& key = vyreDefaultAttributeKey) override;
    void getAttrIds(KivULongList& ids, const Key& key = vyreDefaultAttributeKey) const override;
    void getAttrIds(KivULongList& ids, const Key& key, bool flag) const override;
    void getNameTemplateAttrIds(KivULongList& ids, const Key& key) const override;
    std::uint32_t getCollectionAttrIds(KivULongList& ids, const Key& key, bool flag) const override;
    // If the attribute was defined by users, also removes its definition.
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
    bool restoreEntryOf(OxDbObject& owned, bool hasReturned) override;
    void upgradeAfterOpen() override;
    // Upgrades a node that was written by an older release. Does nothing for other nodes.
    void upgradeFromPreviousVersion();

private:
    class Audit;

    OxDbObjectId addDefinition(std::unique_ptr<VyreDbUserDefinedAttribute> definition, VyreAtom category);
    // Called after a definition was moved to `target`. Copies this node's value for the attribute to `target`. The
    // definition still watches this node as well, because undo may move the definition back.
    void copyValueTo(std::uint32_t id, OxDbObjectId definition, VyreDbClassNode& target);
    void replaceNodeForPoints();
    void makeClassificationNodes();
    void readClassificationKeys(OxDbDwgFiler* filer, int version);
    void readDefinitions(OxDbDwgFiler* filer, int version, bool isClassified);
    void readTypeInfoClasses(OxDbDwgFiler* filer, int version);
    void defineUndescribedAttributes();
    void defineOldAttribute(VyreAtom id, const CString& typeInfoClass = {});
    void readClassName(OxDbDwgFiler* filer);

    CString className_;
    OxDbHardOwnershipId folder_;
    bool isRefreshing_ = false;
    std::int16_t version_ = 0;  // version for which the node was last upgraded

    // Content that older releases stored in this node's record. It is kept here until separate nodes can be created for
    // it.
    struct Former {
        std::vector<VyreAtom> classifications;
        std::vector<UserAttributeRecord> definitions;
    };
    std::unique_ptr<Former> former_;
};

// A new object of a class that is in no drawing. It is used to query what the class supports. If the class isn't loaded
// or has no attributes, there is no object.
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
