#pragma once

#include <memory>

#include "Utils/KivULongList.h"
#include "attributes/AttributeWatchers.h"
#include "attributes/VyreAttributeBucket.h"
#include "database/LostEntries.h"
#include "dbobject/base/TypedOpen.h"
#include "dbobject/base/VersionedFiling.h"
#include "frame/base/ClassRegistration.h"
#include "frame/base/VyreDatabaseDataVyreBase.h"
#include "frame/base/VyreDbChangeInformation.h"
#include "settings/base/VyreITreeoidObject.h"
#include "settings/tree/TreeChildren.h"
#include "settings/tree/VyreDbTreeOidList.h"

class KivReferenceCollector;
class OxDbIdMapping;

// Keys of the settings tree's root, and of the nodes below the root that this module uses.
enum VyreTreeKey : std::uint32_t {
    kTreeRootKey = 1,
    kParcelsKey = 2,
    kClassNodesKey = 5,
    kStylesKey = 31,
    kPointsKey = 34,
    kRootSettingsKey = 45,
    kGradingGroupKey = 259
};

// A node of the settings tree that every drawing has. This is the base class of settings, styles, class nodes and
// everything else in the tree.
//
// A node finds its children by their keys. A key is an atom, and each child has a different one. A node usually owns
// its children. But it only refers to entities, because an entity belongs to its block. An erased child keeps its key
// until it is removed from the node.
//
// Settings are attributes of a node. They are read and written like the attributes of any object:
//
//     const SmartObject<VyreDbTreeNode> node(id, OxDb::kForWrite);
//     node->setDouble(kScale, 0.5);  // records undo, and notifies objects that watch the setting
//
// The name, the parent and the description of a node are attributes too. A derived class files its own fields in
// `dwgInFieldsVersioned` and `dwgOutFieldsVersioned`, after calling the function of its base class. RecordFields.h
// helps with this.
class VyreDbTreeNode : public VyreTypedOpen<VyreDbTreeNode, VyreVersionedFiling<VyreDbTreeNode, OxDbObject>>,
                       public VyreITreeoidObject,
                       public IVyreDwgUpgradeObject {
    VYRE_DECLARE_CLASS(VyreDbTreeNode);

    explicit VyreDbTreeNode(VyreAtom key = {}) : key_(key) {}

    // ===== the drawing's tree =====
    // Returns the root of the drawing's settings tree, or the null id if there is no tree. If `create` is set, a
    // missing tree is created, unless `mayCreateTreeIn` forbids this. So the result can be the null id even if `create`
    // is set.
    static OxDbObjectId getRootNode(OxDbDatabase* drawing, bool create);
    static OxDbObjectId getStyleRootNode(OxDbDatabase* drawing, bool create);
    // Makes the node the root of the drawing's tree. The node remains open.
    static OxDbObjectId installRoot(OxDbDatabase* drawing, VyreDbTreeNode* node);

    // ===== new nodes =====
    // Adds a new node to the drawing, as a child of this node. If another child has the same key, even an erased one,
    // deletes the new node and returns the null id.
    OxDbObjectId addNewChild(std::unique_ptr<VyreDbTreeNode> node, bool isCopy = false);
    static OxDbObjectId addNewChildById(OxDbObjectId parent, std::unique_ptr<VyreDbTreeNode> node, bool isCopy = false);
    // Adds a new node to the children of `parent`. If another child has the same key, deletes the new node and returns
    // that child. But if that child is erased, the new node replaces it.
    static OxDbObjectId addNode(OxDbObjectId parent, std::unique_ptr<VyreDbTreeNode> node);

    // ===== the attributes that are stored in this node =====
    // Reads an attribute that is stored in this node. In contrast, `getAttribute` may also return values from
    // elsewhere, such as inherited ones.
    bool getOwn(VyreAttribute& attribute, const Key& key = vyreDefaultAttributeKey) const;
    // Stores the value of an attribute in this node. Changes nothing if the node already stores the same value. Doesn't
    // notify the objects that watch the attribute.
    bool setOwn(const VyreAttribute& attribute, const Key& key = vyreDefaultAttributeKey);
    // Notifies the objects that watch an attribute. Call this once for each change of the attribute. If `newValue` is
    // empty, the objects get the current value.
    void notifyWatchers(const VyreAttribute& oldValue, const VyreAttribute& newValue) const;
    const AttributeWatchers& watchers() const { return watchers_; }
    // Returns null if the node stores no attributes.
    const VyreAttributeBucket* ownAttributes() const { return attributes_.get(); }

    // ===== cache of inherited values =====
    // While objects are drawn, a node remembers values that it has inherited from its parent. The drawing code switches
    // this cache on and off. Any change of a node clears the caches of all nodes, and so does erasing or restoring an
    // object, because nodes don't return references to erased objects. Some nodes return values that are stored outside
    // the tree. Code that changes such a value must call `dropAllCachedAttributes`.
    static bool m_bCanUseCache;
    static void dropAllCachedAttributes() { ++cacheAge_; }
    // Store a value in the cache, or read it from there. Return false if the cache is switched off. Attributes for
    // which `isCacheableAttribute` returns false are never stored.
    bool cacheAttribute(const VyreAttribute& attribute) const;
    bool getCachedAttribute(VyreAttribute& attribute) const;

    // ===== virtual functions (don't reorder them: other modules are compiled against this order) =====
    virtual std::int32_t reserved5() const { return 0; }
    // Called before and after this node is added to a drawing as a new child. If the node is a copy of another node,
    // the functions with "Copy" are called instead of those with "New".
    virtual void beforeAddNew() {}
    virtual void afterAddNew() {}
    virtual void beforeAddCopy() {}
    virtual void afterAddCopy() {}

    // Returns the number of children, including erased ones.
    virtual std::uint32_t numChildren() const { return children_.size(); }
    virtual int getChildKeys(KivULongList& keys, bool includeErased, const VyreTreeoidFilter& filter) const;
    virtual bool hasChildId(OxDbObjectId child, bool includeErased) const;
    // Adds a child. The parameters are explained at VyreITreeoidObject::addChildReference. If the caller has already
    // opened the child, the open object must be passed as `open`.
    virtual int addChild(OxDbObjectId child, bool fromObject, VyreAtom key, Ownership ownership,
                         OxDbObject* open = nullptr);
    // Removes an attribute from this node, without recording undo and without notifying the objects that watch the
    // attribute.
    virtual bool removeOwn(std::uint32_t id);
    // Leaves an attribute out when the node is written to a file, until `clearFilingExclusions` is called.
    virtual void excludeFromFiling(std::uint32_t id) const { filingExclusions_.add_tail(id); }
    virtual void clearFilingExclusions() const { filingExclusions_.rem_all(); }
    // `text` can contain codes that stand for attributes of this node. Returns the text with the values of these
    // attributes in place of the codes. If `setKey` is set, the result also becomes the node's key.
    virtual CString resolveNameText(const CString& text, bool setKey);
    // Changes the key that this node stores, but not the key by which the parent finds the node. `setKey` changes both.
    virtual void setOwnKey(VyreAtom key);
    virtual void setName(const CString& name);
    // Adds to `references` all objects that are values of the node's attributes.
    virtual void getAttributeObjectIds(KivReferenceCollector& references) const;
    // Must be called when an attribute refers to another object than before. When the node is closed, it then reports
    // to the framework which objects it refers to.
    virtual void setPendingUpdate() { updatePending_ = true; }
    virtual void postLoadUpdate();

    // Copy this node. The copy becomes a child of this node, or of its parent. If another child has the same key, the
    // copy gets a numbered key. If `keepChildren` is set, the copy refers to this node's children; otherwise, it has no
    // children. `copyAsChild` doesn't copy the values of attributes. Return the null id if the copy can't be added.
    virtual OxDbObjectId copyAsChild(VyreAtom key, bool keepChildren);
    virtual OxDbObjectId copyAsSibling(VyreAtom key, bool keepChildren);
    // Records that the current step changes this node and all nodes below it. If the step is undone, the listeners of
    // all these nodes are notified, even if the content of the nodes hasn't changed.
    virtual void recordSubtreeForPartialUndo();
    // Moves the children of `source` to this node. Both nodes must have the same key. If both have a child with the
    // same key, these two children are merged in the same way.
    virtual bool mergeChildrenFrom(OxDbObjectId source, void* argument = nullptr);
    // Clones this node into another drawing. The clone replaces the node `existing`, or becomes a child of `parent` if
    // `existing` is null. If `newCopy` is set, nothing is replaced: the clone always becomes a child of `parent`, with
    // a new key that begins with `name`.
    virtual OxDbObjectId cloneInto(OxDbDatabase* target, OxDbObjectId parent, bool newCopy, CString name,
                                   OxDbIdMapping& map, OxDbObjectId existing);
    // Moves the attributes and children of this node to the target, and copies the key and the name. Returns false if
    // the target already has children or lies below this node.
    virtual bool transferContentsTo(VyreDbTreeNode* target);
    // Returns an unused key for a new child of `node`. The key consists of `first`, `second`, "." and the lowest
    // possible number.
    virtual VyreAtom makeUniqueChildName(const CString& first, OxDbObjectId node, const CString& second) const;
    // Moves the child with this key to the target. Returns false and changes nothing if the target already has a child
    // with the same key.
    virtual bool moveChildTo(VyreAtom key, VyreDbTreeNode* target);
    // Returns the number of children that were moved.
    virtual std::uint32_t moveAllChildrenTo(VyreDbTreeNode* target);
    virtual void reserved32() {}
    // Runs the updates that `setPendingUpdate` has requested for nodes below this one. Each node runs its update when
    // it is closed, so this function opens and closes them all.
    virtual void flushDescendantUpdates() const;
    // If another child of this node, or of its parent, already has this key, replace `key` by a numbered one.
    virtual void getUniqueChildKey(VyreAtom& key) const;
    virtual void getUniqueSiblingKey(VyreAtom& key) const;
    virtual void touchChildren() const;
    void reserved37() override {}
    virtual void dropCachedAttribute(const VyreAttribute& /*attribute*/) { dropAllCachedAttributes(); }
    virtual void clearAttributeCache() { dropAllCachedAttributes(); }
    virtual bool isCacheableAttribute(std::uint32_t /*id*/) const { return true; }
    virtual Quarn::ErrorStatus auditAttribute(VyreAttribute& /*attribute*/, OxDbAuditInfo*) { return Quarn::eOk; }

    // ===== reading and writing attributes =====
    bool getAttribute(VyreAttribute& attribute, const Key& key = vyreDefaultAttributeKey) const override {
        return getOwn(attribute, key);
    }
    bool setAttribute(const VyreAttribute& attribute, const Key& key = vyreDefaultAttributeKey) override;
    using VyreITreeoidObject::getAttrIds;
    void getAttrIds(KivULongList& ids, const Key& key = vyreDefaultAttributeKey) const override;
    bool hasAttribute(std::uint32_t id) const override;
    bool removeAttribute(std::uint32_t id) override;
    void clearValuesKeepFlags() override;
    bool getEntryFlag(std::uint32_t id) const override;
    void setEntryFlag(std::uint32_t id, bool flag) override;
    void clearEntryFlags() override;
    void removeAll() override;
    // `addWatcher` and `removeWatcher` can be called while the node is open for read, because an object that only reads
    // a value also needs to know when it changes.
    void addWatcher(std::uint32_t id, OxDbObjectId watcher) override { watchers_.add(id, watcher); }
    void removeWatcher(std::uint32_t id, OxDbObjectId watcher) override { watchers_.remove(id, watcher); }
    OxDbDatabase* database() const override { return OxDbObject::database(); }
    // Returns whether a new child can get this name. The name must be valid, and no other child may have it as its key.
    bool isValidName(const CString& name) const override;
    Quarn::ErrorStatus prepareForWrite(const KivULongList& changedIds) override;
    OxRxClass* objectClass() const override { return isA(); }
    const OxDbObject* asDbObject() const override { return this; }
    OxDbObject* asDbObject() override { return this; }
    Quarn::ErrorStatus audit(OxDbAuditInfo* info) override;

    // ===== the node in the tree =====
    OxDbObjectId getParentId() const override { return ownerId(); }
    OxDbObjectId ownerId() const override { return OxDbObject::ownerId(); }
    int getAllDescendants(VyreDbTreeOidList& ids, bool includeErased) const override;
    int getAllDescendantIds(std::vector<OxDbObjectId>& ids, bool includeErased) const override;
    int getChildren(VyreDbTreeOidList& ids, bool includeErased, const VyreTreeoidFilter& filter) const override;
    bool findChildByKey(VyreAtom key, OxDbObjectId& child, bool includeErased) const override;
    int addChildEntry(OxDbObjectId child, bool fromObject, VyreAtom key, Ownership ownership) override;
    bool removeChildByKey(VyreAtom key) override;
    bool hasChildWithKey(VyreAtom key, bool includeErased) const override;
    int setKey(VyreAtom key) override;
    bool removeAllChildren() override;
    int rekeyChild(VyreAtom oldKey, VyreAtom newKey) override;

    // Return an unused key for a new child. The key ends in the lowest possible number, as in "Road - 2". The text
    // before the number is `beginning`, or the name of `key` and a separator.
    VyreAtom getNumberedChildKey(const CString& beginning) const;
    VyreAtom getNumberedChildKey(VyreAtom key) const;
    // Must be called when a child of `node` is erased or restored. The node remembers which numbered names its children
    // use, and must then check them again.
    static void childErased(OxDbObjectId node);
    // Returns the first child that isn't erased, or the null id.
    OxDbObjectId firstChild() const;
    // Clones this node into the target drawing of a copy operation. Returns the clone, open for write, or null if the
    // node can't be cloned. The clone has only those children that this node refers to but doesn't own. If `present`
    // isn't null, the clone replaces that node and takes over its children.
    VyreDbTreeNode* cloneFor(OxDbIdMapping& map, OxDbObjectId present = {}) const;
    // Returns an estimate of the memory that the node uses, in bytes (MemoryUsage.h).
    std::uint64_t getMemorySize(bool includeSelf) const;
    // Writes the node's path in the tree to the debug output.
    void dumpPath() const;
    // Writes the node and everything below it to an XML file, with keys, handles and attributes, and opens the file.
    void dumpToXml() const;
    // Returns whether the node is the root of the tree, the root settings node, or the parent of all class nodes. If
    // such a node changes, the cached ids in DrawingSettingsData.h may be wrong.
    bool isOnPathToSettings() const {
        return key_ == kTreeRootKey || key_ == kRootSettingsKey || key_ == kClassNodesKey;
    }

    // ===== filing =====
    Quarn::ErrorStatus dwgInFields(OxDbDwgFiler* filer) override;
    Quarn::ErrorStatus dwgInFieldsVersioned(OxDbDwgFiler* filer, int version) override;
    Quarn::ErrorStatus dwgOutFieldsVersioned(OxDbDwgFiler* filer, int version) const override;
    // Nodes can't be read from DXF files or written to them.
    Quarn::ErrorStatus dxfInFieldsVersioned(OxDbDxfFiler*, int) override { return Quarn::eNotImplementedYet; }
    Quarn::ErrorStatus dxfOutFieldsVersioned(OxDbDxfFiler*, int) const override { return Quarn::eNotImplementedYet; }
    Quarn::ErrorStatus applyPartialUndo(OxDbDwgFiler* filer, OxRxClass* recorder) override;
    // Called after a drawing from an older release has been opened. Marks the node as changed, so that it is saved in
    // the current format.
    void upgradeAfterOpen() override {
        assertWriteEnabled();
        renameChildrenToEntryKeys();
    }
    Quarn::ErrorStatus subClose() override;
    Quarn::ErrorStatus subErase(bool erasing) override;
    bool restoreEntryOf(OxDbObject& owned, bool hasReturned) override;

protected:
    using Change = VyreDbChangeInformation;

    // Returns whether the attribute is the node's display name. There are two such attributes: a plain string, and a
    // text in which fields can stand for other values.
    static bool isDisplayName(const VyreAttribute& attribute);
    // Must be called before the node is changed. Makes sure that the node is open for write, and records what kind of
    // change it is (`code`). If `undo` is false, the caller must record undo data itself.
    void beginChange(std::uint32_t code = Change::allKinds, bool undo = true);
    // Returns the object that stores the node's attributes, and creates it if necessary. If the caller changes
    // attributes through it, undo isn't recorded, and objects that watch the attributes aren't notified.
    VyreAttributeBucket& getOrCreateAttributes();
    // Returns whether the fields of another node are being copied into this node, which is already in a drawing. In
    // this case, this node keeps its key, its children and the list of objects that watch it.
    bool isCopiedOver(const OxDbDwgFiler* filer) const;
    // Returns whether the node keeps its present children while its fields are read. This is also the case during undo,
    // which has separate records for children that were added or removed. Some of the present children may have been
    // created on demand in the meantime, and must not get lost.
    bool keepsChildren(const OxDbDwgFiler* filer) const;
    // A drawing can contain two children with the same key. When it is read, the parent gives the second child a new
    // key, but the child itself still stores the old one. This function stores the new key in the child.
    void renameChildrenToEntryKeys();

private:
    using Child = TreeChildren::Child;

    bool readField(VyreAttribute& attribute, bool& found) const;
    // Returns whether a child already has this key. An erased child still has its key.
    bool isTaken(VyreAtom key) const;
    // Adds `child`, and removes any other child with the same key from this node. If the id of `child` is null, only
    // removes the other child. Records the change for undo. Code that changes `children_` in another way must call
    // `recordChild` first.
    void putChild(const Child& child);
    // Records for undo which child has this key now. Must be called before the key is removed or given to the child
    // `next`.
    void recordChild(VyreAtom key, OxDbObjectId next = {});
    void childChanged(VyreAtom key);
    std::unique_ptr<VyreDbTreeNode> cloneWithoutOwnedChildren(bool keepChildren) const;
    bool moveEntry(const Child& child, VyreDbTreeNode& target);
    void recordForPartialUndo();
    void readChildren(OxDbDwgFiler* filer, int version, bool owned, TreeChildren& children) const;
    static CString prefixOfNumberedKeys(VyreAtom key);
    static VyreAtom numberedKey(const CString& beginning, int number);
    VyreAtom keyFromFile(const Child& child, const TreeChildren& children) const;
    std::vector<Child> childrenForFile() const;
    void readWatchers(OxDbDwgFiler* filer, int version);
    void writeWatchers(OxDbDwgFiler* filer, int version) const;
    // Reports to the framework which objects the node refers to.
    void registerReferences() const;
    // Calls `remove`, which removes values of this node, and then notifies the objects that watched them.
    void removeValues(void (VyreAttributeBucket::*remove)());

    VyreAtom key_;
    CString name_;
    std::unique_ptr<VyreAttributeBucket> attributes_;
    TreeChildren children_;
    LostEntries<Child> lost_;
    AttributeWatchers watchers_;
    mutable KivULongList filingExclusions_;  // attributes that aren't written to files
    bool updatePending_ = false;
    bool updateRunning_ = false;

    static std::uint64_t cacheAge_;
    mutable std::unique_ptr<VyreAttributeBucket> cache_;
    mutable std::uint64_t cacheFilledAt_ = 0;  // value of `cacheAge_` when `cache_` was filled
};

extern template class VyreVersionedFiling<VyreDbTreeNode, OxDbObject>;

inline std::uint64_t memoryUsage(const VyreDbTreeNode& node, bool includeSelf) {
    return node.getMemorySize(includeSelf);
}

// Returns the name of the attribute's kind, such as "kDOUBLE", or "unrecognized" for kinds that are never stored in
// drawings.
const char16_t* attributeKindName(const VyreAttribute& attribute);

// Creates the root of the settings tree in a drawing that has no tree. Returns `eNoDatabase` if `drawing` is null, or
// another status if the root can't be added to the drawing.
Quarn::ErrorStatus createTreeRoot(OxDbDatabase* drawing, OxDbObjectId& root);
// Returns true while no settings trees may be created. This is the case in the host program without the product's user
// interface, except while a command copies objects between drawings or a document is being set up.
bool isTreeCreationSuppressed();
// Returns whether a settings tree may be created in this drawing now. Returns false while the drawing is being saved,
// or if `isTreeCreationSuppressed` returns true.
bool mayCreateTreeIn(OxDbDatabase* drawing);
