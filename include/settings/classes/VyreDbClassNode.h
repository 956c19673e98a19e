#pragma once

#include "settings/classes/VyreDbUserDefinedAttribute.h"

// Stores what all objects of a class share in a drawing: default values, attributes that users have added, expressions,
// and the folders that contain the objects.
//
//     const OxDbObjectId id = VyreDbClassNode::getClassNode(drawing, VyreDbRoadSign::desc(), true);
//     const SmartObject<VyreDbClassNode> signs(id, OxDb::kForWrite);
//     // With a fixed GUID, this is the same attribute in all drawings.
//     constexpr GUID guid{0x054656de, 0x64cc, 0x4874, {0xb7, 0x6e, 0x9d, 0x97, 0xc8, 0xba, 0x10, 0x9a}};
//     const std::uint32_t owner = signs->createUserDefinedAttribute(VyreAttribute::kSTRING, u"Owner", guid, &typeInfo);
//     signs->setString(owner, u"City");  // the value for every sign that has no value of its own
//
// The default values are attributes of the node. The attributes that users have added are grouped into classifications.
// A classification is a child of the class node, and contains the definitions of its attributes. Its key is the
// category of these attributes.
//
// All class nodes have a common parent, the container. It is also a VyreDbClassNode, but belongs to no class.
//
// Only an object of the class knows which attributes the class supports. To find out, the node creates a new object
// that isn't added to a drawing: a VyreDbClassNodePrototype.
class VyreDbClassNode : public VyreTypedOpen<VyreDbClassNode, VyreDbTreeNode> {
    VYRE_DECLARE_CLASS(VyreDbClassNode);

    explicit VyreDbClassNode(VyreAtom key = {}, const CString& className = {})
        : VyreTypedOpen(key), className_(className) {}

    // ===== the class nodes of a drawing =====
    // Returns the class node of a class: the node with the values that all objects of the class share. Returns the null
    // id if there is none. Some classes share the node of another class, and some never have one. If `create` is set, a
    // missing node is created, unless the drawing is being saved. Creating the node can't be undone, because it isn't a
    // change made by the user.
    static OxDbObjectId getClassNode(OxDbDatabase* drawing, const OxRxClass* oxClass, bool create = false);
    // Returns the parent of all class nodes, and creates it if necessary. Returns the null id if the drawing has no
    // settings tree and no tree can be created now.
    static OxDbObjectId getContainer(OxDbDatabase* drawing);
    // Creates class nodes for all classes that need one and don't have it yet. Upgrades the existing class nodes.
    static void createClassNodes(OxDbDatabase* drawing);
    // Must be called before the drawing is saved. Calls `VyreBaseProtocols::beforeClassNodeSave` for each class node.
    static void prepareForSave(OxDbDatabase* drawing);
    // Creates a class node without adding it to a drawing.
    static std::unique_ptr<VyreDbClassNode> createClassNode(const OxRxClass& oxClass);

    const CString& className() const { return className_; }
    void setClassName(const CString& name);
    // Returns the root of the folders in which users group the objects of the class (VyreDbClassFolderNode), or the
    // null id if there are no folders yet.
    OxDbObjectId folderId() const { return folder_; }
    void setFolderId(OxDbObjectId folder);

    // ===== classifications: groups of attributes that users have added =====
    // Adds a new classification. Returns the null id if the class already has one with this key.
    OxDbObjectId addClassification(VyreAtom key);
    // Returns the classification (group of attributes) with this key, and creates it if it is missing.
    OxDbObjectId getClassification(VyreAtom key);
    void getClassificationKeys(KivULongList& keys) const;
    // Moves a classification (group of attributes) to another class node. Attributes that the other class already has
    // aren't moved. Returns whether anything was moved.
    bool moveClassificationTo(VyreAtom key, VyreDbClassNode& target);

    // ===== definitions of the attributes that users have added =====
    OxDbObjectId findDefinition(std::uint32_t id) const;
    // Appends the definitions of all attributes that users have added to the class, in the order of the tree.
    void getDefinitions(VyreDbTreeOidList& ids) const;
    // Moves the definitions of all user-defined attributes from this node to `target`, and copies the values of these
    // attributes. Returns 0 if no definition was moved.
    std::uint32_t mergeUserAttributesInto(VyreDbClassNode& target);
    // Moves the definition of an attribute to another class or to another classification (group of attributes).
    // `source` is the node that contains the definition: `getTreeParentId(findDefinition(id))` (TreeById.h). This is
    // usually a classification, and only rarely this node, which the second function uses as the source. `target` is a
    // class node or a classification. Always pass its class node as `targetClass`, even if that is `target` itself:
    // otherwise, the compiler may choose the second function. If the definition moves to another class, that class also
    // gets this node's value for the attribute. This node keeps the value, so the objects of its class still show the
    // attribute until `removeAttribute` is called.
    bool moveUserDefinedAttribute(std::uint32_t id, VyreDbTreeNode* source, VyreDbTreeNode* target,
                                  VyreDbClassNode* targetClass = nullptr);
    bool moveUserDefinedAttribute(std::uint32_t id, VyreDbTreeNode* target, VyreDbClassNode* targetClass = nullptr) {
        return moveUserDefinedAttribute(id, this, target, targetClass);
    }

    // ===== virtual functions (don't reorder them: other modules are compiled against this order) =====
    // Adds an attribute with this id and type info to the class. If the class already has the attribute, only replaces
    // its type info. Returns the id, or 0 if `info` is null.
    virtual std::uint32_t addUserAttributeEntry(std::uint32_t id, std::unique_ptr<VyreAttributeTypeInfo> info);
    // Adds a new attribute to the class, and stores the default for its kind of value. `kindTemplate` is this kind,
    // such as `kSTRING`, or the id of an attribute of the same kind. Returns the id of the new attribute, or 0 if the
    // name is empty. If `info` is null, only determines the id, without adding the attribute.
    //
    // Attributes with the same name, GUID and kind are the same attribute in all drawings. If `guid` is null, a new
    // GUID is created.
    //
    // The drawing stores the runtime class of `info`. If `info` reports the runtime class of its base class, as for
    // slopes and velocities, the attribute has a type info of the base class after the drawing is opened again.
    //
    // Two drawings may contain attributes with the same name and GUID, but with different kinds of values. If both
    // drawings are opened in one session, labels and formulas with this name use the attribute from the drawing that
    // was opened first.
    virtual std::uint32_t createUserDefinedAttribute(VyreAtom kindTemplate, const CString& name, const GUID& guid,
                                                     const VyreAttributeTypeInfo* info);
    virtual std::uint32_t createUserDefinedAttributeFromClass(VyreAtom kindTemplate, const CString& name,
                                                              const GUID& guid, const OxRxClass* typeInfoClass);
    // Removes the definition of an attribute from the class. The objects of the class keep their values. The class node
    // keeps its value too, so users still see the attribute, but can't change it. To remove it completely, call
    // `removeAttribute`. Always returns true.
    virtual bool removeUserDefinedAttribute(std::uint32_t id);
    // Returns the class that the node belongs to. Returns null if this class isn't loaded, and for the common parent of
    // the class nodes, which belongs to no class.
    virtual OxRxClass* getRxClass() const;
    // Copies the attributes that users have added to `source`, except those that this node already has. `source` must
    // be a node of the same class, usually in another drawing.
    virtual void OnCopyUserAttributes(const VyreDbClassNode* source, OxDbIdMapping* map = nullptr);
    // Recompiles the expressions in this node and in all class nodes below it. The drawing isn't marked as modified.
    virtual void refreshExpressionAttributes();

    // ===== reading and writing attributes =====
    // Some attributes are meant to have values in objects only. The class node still stores a value for them, because
    // objects list only attributes that have a value in the class node. `getAttribute` hides these values unless it is
    // called with this key.
    static constexpr VyreAttributeTableKey classValueKey{std::int32_t(0xBEF549DD)};
    bool getAttribute(VyreAttribute& attribute, const Key& key = vyreDefaultAttributeKey) const override;
    bool setAttribute(const VyreAttribute& attribute, const Key& key = vyreDefaultAttributeKey) override;
    void getAttrIds(KivULongList& ids, const Key& key = vyreDefaultAttributeKey) const override;
    void getAttrIds(KivULongList& ids, const Key& key, bool flag) const override;
    void getNameTemplateAttrIds(KivULongList& ids, const Key& key) const override;
    std::uint32_t getCollectionAttrIds(KivULongList& ids, const Key& key, bool flag) const override;
    // Removes the value of an attribute. If users have added the attribute, also removes its definition.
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
    // Upgrades the node if it was written by an older release. Otherwise, does nothing.
    void upgradeFromPreviousVersion();

private:
    class Audit;

    OxDbObjectId addDefinition(std::unique_ptr<VyreDbUserDefinedAttribute> definition, VyreAtom category);
    // Copies this node's value for an attribute to `target`, after the attribute's definition was moved there. The
    // definition is still notified when the value in this node changes, because undo may move the definition back.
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
    std::int16_t version_ = 0;  // version with which the node was saved or upgraded

    // Older releases stored the attributes that users have added in the class node itself. When such a node is read,
    // its classifications and definitions are kept here until separate nodes can be created for them.
    struct Former {
        std::vector<VyreAtom> classifications;
        std::vector<UserAttributeRecord> definitions;
    };
    std::unique_ptr<Former> former_;
};

// Creates an object of a class without adding it to a drawing, to find out which attributes the class supports. If the
// class isn't loaded or has no attributes, `object` returns null.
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
