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

// Keys of the top-level nodes that this module looks for.
enum VyreTreeKey : std::uint32_t {
    kTreeRootKey = 1,
    kParcelsKey = 2,
    kClassNodesKey = 5,
    kStylesKey = 31,
    kPointsKey = 34,
    kRootSettingsKey = 45,
    kGradingGroupKey = 259
};

// The contents that a node can transfer to another one, apart from its children.
struct TreeNodeContents {
    VyreAtom key_ = {};
    CString name_ = {};
    std::unique_ptr<VyreAttributeBucket> attributes_ = {};
};

// A node of the settings tree that every drawing has. This is the base class of settings, styles, class nodes and
// everything else in the tree.
//
// A node finds its children by their keys. A key is an atom that is unique among the children. The node owns a child,
// or only refers to an object that belongs elsewhere, usually an entity. An erased child keeps its key until its entry
// is removed.
//
// A node is an attribute bin, so settings are read and written like the attributes of any object:
//
//     const SmartObject<VyreDbTreeNode> node(id, OxDb::kForWrite);
//     node->setDouble(kScale, 0.5);  // records undo, and notifies objects that watch the setting
//
// The name, the parent and the description of a node are attributes too. A derived class files its own fields in
// `dwgInFieldsVersioned` and `dwgOutFieldsVersioned`, after calling the function of its base class. RecordFields.h
// helps with this.
class VyreDbTreeNode : public VyreTypedOpen<VyreDbTreeNode, VyreVersionedFiling<VyreDbTreeNode, OxDbObject>>,
                       public VyreITreeoidObject,
                       public IVyreDwgUpgradeObject,
                       private TreeNodeContents {
    VYRE_DECLARE_CLASS(VyreDbTreeNode);

    explicit VyreDbTreeNode(VyreAtom key = {}) : TreeNodeContents{key} {}

    // ===== the drawing's tree =====
    // Returns the null id if there is no tree. If `create` is set, the tree is created, unless the drawing may not get
    // one (`mayCreateTreeIn`). Callers must then do without settings.
    static OxDbObjectId getRootNode(OxDbDatabase* drawing, bool create);
    static OxDbObjectId getStyleRootNode(OxDbDatabase* drawing, bool create);
    // Makes the node the root of the drawing's tree. The node remains open.
    static OxDbObjectId installRoot(OxDbDatabase* drawing, VyreDbTreeNode* node);

    // ===== new nodes =====
    // Adds the node to the drawing and to this node's children. If the key is taken, even by an erased child, deletes
    // the node and returns the null id.
    OxDbObjectId addNewChild(std::unique_ptr<VyreDbTreeNode> node, bool isCopy = false);
    static OxDbObjectId addNewChildById(OxDbObjectId parent, std::unique_ptr<VyreDbTreeNode> node, bool isCopy = false);
    // Returns the child with the node's key if there is one, and deletes `node`. Otherwise adds the node; it replaces
    // an erased child.
    static OxDbObjectId addNode(OxDbObjectId parent, std::unique_ptr<VyreDbTreeNode> node);

    // ===== the node's own attributes, without the changes that derived classes make to them =====
    // Reads a field of the node or a value stored with it.
    bool getOwn(VyreAttribute& attribute, const Key& key = vyreDefaultAttributeKey) const;
    // Stores the value unless it is stored already. Doesn't notify the objects that watch the attribute.
    bool setOwn(const VyreAttribute& attribute, const Key& key = vyreDefaultAttributeKey);
    // Notifies the objects that watch the attribute. Call this once for each change. If `newValue` is empty, they get
    // the current value.
    void notifyWatchers(const VyreAttribute& oldValue, const VyreAttribute& newValue) const;
    // Returns null if no attribute has been stored yet.
    const VyreAttributeBucket* ownAttributes() const { return attributes_.get(); }

    // ===== cache of inherited values =====
    // A node that finds a value elsewhere, such as in its parent, can keep it here while objects are drawn. The code
    // that draws them switches the cache on and off. Any change of a node clears the caches of all nodes. Code that
    // changes another source of such values must clear them too.
    static bool m_bCanUseCache;
    static void dropAllCachedAttributes() { ++cacheAge_; }
    // Both return false if the cache is switched off. Attributes that the class excludes aren't stored.
    bool cacheAttribute(const VyreAttribute& attribute) const;
    bool getCachedAttribute(VyreAttribute& attribute) const;

    // ===== virtual functions, in the order of the interface =====
    // (The four functions of VyreVersionedFiling come before these.)
    virtual std::int32_t reserved5() const { return 0; }
    // The `before…` functions are called before a new node is added to a drawing as a child, the `after…` functions
    // when it has been added.
    virtual void beforeAddNew() {}
    virtual void afterAddNew() {}
    virtual void beforeAddCopy() {}
    virtual void afterAddCopy() {}

    // Returns the number of children, including erased ones.
    virtual std::uint32_t numChildren() const { return children_.size(); }
    virtual int getChildKeys(KivULongList& keys, bool includeErased, const VyreTreeoidFilter& filter) const;
    virtual bool hasChildId(OxDbObjectId child, bool includeErased) const;
    // See addChildEntry. `open` is the child, if the caller has it open.
    virtual int addChild(OxDbObjectId child, bool fromObject, VyreAtom key, Ownership ownership,
                         OxDbObject* open = nullptr);
    // Doesn't record undo and doesn't notify watchers.
    virtual bool removeOwn(std::uint32_t id);
    // Leaves the attribute out when the node is written to a file, until `clearFilingExclusions` is called.
    virtual void excludeFromFiling(std::uint32_t id) const { filingExclusions_.add_tail(id); }
    virtual void clearFilingExclusions() const { filingExclusions_.rem_all(); }
    // Replaces the property fields in the text by the node's values. If `setKey` is set, the result becomes the node's
    // name.
    virtual CString resolveNameText(const CString& text, bool setKey);
    // Changes only the node itself. `setKey` also renames its entry in the parent.
    virtual void setOwnKey(VyreAtom key);
    virtual void setName(const CString& name);
    // Collects the objects that the node's attributes refer to.
    virtual void getAttributeObjectIds(KivReferenceCollector& references) const;
    // Requests an update: when the node is closed, it registers the objects that its attributes refer to with the
    // framework.
    virtual void setPendingUpdate() { updatePending_ = true; }
    virtual void postLoadUpdate();

    // Copy this node. If `key` is taken, the copy gets a numbered key. With `keepChildren`, the copy refers to this
    // node's children; otherwise it has none. A copy made as a child has no attribute values. Return the null id if the
    // copy can't be added.
    virtual OxDbObjectId copyAsChild(VyreAtom key, bool keepChildren);
    virtual OxDbObjectId copyAsSibling(VyreAtom key, bool keepChildren);
    // Makes undo report a change of this node and of all nodes below it.
    virtual void recordSubtreeForPartialUndo();
    // Moves the children of another node with the same key to this one. If both nodes have a child with the same key,
    // these children are merged in turn.
    virtual bool mergeChildrenFrom(OxDbObjectId source, void* argument = nullptr);
    // Clones the node into another drawing: as a child of `parent`, or in place of `existing`. If `newCopy` is set,
    // `existing` is ignored, and the clone gets a new key that begins with `name`.
    virtual OxDbObjectId cloneInto(OxDbDatabase* target, OxDbObjectId parent, bool newCopy, CString name,
                                   OxDbIdMapping& map, OxDbObjectId existing);
    // Moves key, name, attributes and children to the target. Returns false if the target already has children or lies
    // below this node.
    virtual bool transferContentsTo(VyreDbTreeNode* target);
    // Returns the first unused key of the form `first` + `second` + "." + number among the children of `node`.
    virtual VyreAtom makeUniqueChildName(const CString& first, OxDbObjectId node, const CString& second) const;
    // Returns false and changes nothing if the target already has a child with that key.
    virtual bool moveChildTo(VyreAtom key, VyreDbTreeNode* target);
    // Returns the number of children that were moved.
    virtual std::uint32_t moveAllChildrenTo(VyreDbTreeNode* target);
    virtual void reserved32() {}
    // Opens and closes every descendant, so that pending updates run.
    virtual void flushDescendantUpdates() const;
    // Change `key` to a numbered one if it is taken.
    virtual void getUniqueChildKey(VyreAtom& key) const;
    virtual void getUniqueSiblingKey(VyreAtom& key) const;
    virtual void touchChildren() const;
    void reserved37() override {}
    virtual void dropCachedAttribute(const VyreAttribute& /*attribute*/) { dropAllCachedAttributes(); }
    virtual void clearAttributeCache() { dropAllCachedAttributes(); }
    virtual bool isCacheableAttribute(std::uint32_t /*id*/) const { return true; }
    virtual Quarn::ErrorStatus auditAttribute(VyreAttribute& /*attribute*/, OxDbAuditInfo*) { return Quarn::eOk; }

    // ===== the node as an attribute bin =====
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
    // These need no write access, because objects that only read the node watch it too.
    void addWatcher(std::uint32_t id, OxDbObjectId watcher) override { watchers_.add(id, watcher); }
    void removeWatcher(std::uint32_t id, OxDbObjectId watcher) override { watchers_.remove(id, watcher); }
    OxDbDatabase* database() const override { return OxDbObject::database(); }
    // Also returns false if a child has this name as its key.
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

    // Return the first unused key that consists of a beginning and a number. For the second function, the beginning is
    // the name of `key`, followed by a separator.
    VyreAtom getNumberedChildKey(const CString& beginning) const;
    VyreAtom getNumberedChildKey(VyreAtom key) const;
    // Must be called when a child of the node is erased or restored, because the unused numbers change.
    static void childErased(OxDbObjectId node);
    // Returns the null id if there is no child.
    OxDbObjectId firstChild() const;
    // For copies between drawings. Returns a clone of the node that is open for write. The clone has entries only for
    // children that the node refers to, not for children that it owns. If `present` isn't null, the clone replaces that
    // node and keeps its children. Returns null if the clone can't be created.
    VyreDbTreeNode* cloneFor(OxDbIdMapping& map, OxDbObjectId present = {}) const;
    // See MemoryUsage.h.
    std::uint64_t getMemorySize(bool includeSelf) const;
    // Writes the node's path in the tree to the debug output.
    void dumpPath() const;
    // Writes the node and everything below it to an XML file, with keys, handles and attributes, and opens the file.
    void dumpToXml() const;
    // Returns whether the path to the drawing's settings or class nodes leads through this node. If so, a change of the
    // node may make the cached ids in DrawingSettingsData.h invalid.
    bool isOnPathToSettings() const {
        return key_ == kTreeRootKey || key_ == kRootSettingsKey || key_ == kClassNodesKey;
    }

    // ===== filing =====
    Quarn::ErrorStatus dwgInFields(OxDbDwgFiler* filer) override;
    Quarn::ErrorStatus dwgInFieldsVersioned(OxDbDwgFiler* filer, int version) override;
    Quarn::ErrorStatus dwgOutFieldsVersioned(OxDbDwgFiler* filer, int version) const override;
    // Nodes have no DXF form.
    Quarn::ErrorStatus dxfInFieldsVersioned(OxDbDxfFiler*, int) override { return Quarn::eNotImplementedYet; }
    Quarn::ErrorStatus dxfOutFieldsVersioned(OxDbDxfFiler*, int) const override { return Quarn::eNotImplementedYet; }
    Quarn::ErrorStatus applyPartialUndo(OxDbDwgFiler* filer, OxRxClass* recorder) override;
    // Marks the node as changed, so that it is written again in the current format.
    void upgradeAfterOpen() override {
        assertWriteEnabled();
        renameChildrenToEntryKeys();
    }
    Quarn::ErrorStatus subClose() override;
    Quarn::ErrorStatus subErase(bool erasing) override;
    bool restoreEntryOf(OxDbObject& owned, bool hasReturned) override;

protected:
    using Change = VyreDbChangeInformation;

    // Returns whether the attribute is the display name, which can be read as either kind of text.
    static bool isDisplayName(const VyreAttribute& attribute);
    // Must be called before the node is changed. Asserts write access and records the kind of change. If `undo` is
    // false, the caller records undo itself.
    void beginChange(std::uint32_t code = Change::allKinds, bool undo = true);
    // Returns the node's attribute storage, and creates it if necessary. Changes made through it aren't recorded for
    // undo, and watchers aren't notified.
    VyreAttributeBucket& getOrCreateAttributes();
    // When a drawing is read, two children may have the same key. The second one is then listed under a new key. This
    // function changes the child's own key to the new one.
    void renameChildrenToEntryKeys();

private:
    using Child = TreeChildren::Child;

    bool readField(VyreAttribute& attribute, bool& found) const;
    // Returns whether a child has this key. An erased child still has its key, but an entry whose object doesn't exist
    // any more is ignored.
    bool isTaken(VyreAtom key) const;
    // Sets or removes an entry, and records undo. All changes of entries must be made through this function.
    void putChild(const Child& child);
    // Records for undo which child has the key now, before `next` gets it.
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

    TreeChildren children_;
    LostEntries<Child> lost_;
    AttributeWatchers watchers_;
    mutable KivULongList filingExclusions_;  // cleared after the node has been written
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

// Returns a name such as "kDOUBLE", or "unrecognized" for kinds that are never stored in drawings.
const char16_t* attributeKindName(const VyreAttribute& attribute);

// Creates the root of a drawing that has none. Returns `eNoDatabase` if `drawing` is null, or a status if the root
// can't be added to the named objects.
Quarn::ErrorStatus createTreeRoot(OxDbDatabase* drawing, OxDbObjectId& root);
// In the plain host, without the product's user interface, trees are created only while a command copies objects
// between drawings and while a document is set up. Returns true at all other times.
bool isTreeCreationSuppressed();
// Returns whether a tree may be created in this drawing now. This is false if creation is suppressed, or if the drawing
// is being saved.
bool mayCreateTreeIn(OxDbDatabase* drawing);
