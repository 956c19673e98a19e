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

// Keys of the nodes that every tree has.
enum VyreTreeKey : std::uint32_t {
    kTreeRootKey = 1,
    kParcelsKey = 2,
    kClassNodesKey = 5,
    kStylesKey = 31,
    kPointsKey = 34,
    kRootSettingsKey = 45,
    kGradingGroupKey = 259
};

// What a node can hand on to another one, beside its children.
struct TreeNodeContents {
    VyreAtom key_ = {};
    CString name_ = {};
    std::unique_ptr<VyreAttributeBucket> attributes_ = {};
};

// A node of the tree of settings that every drawing has: the base of settings, styles, class nodes and all else there.
//
// Parents know their children by key, an atom that none of the others has. A parent owns a child, or only refers to an
// object that belongs elsewhere, mostly an entity. An erased child keeps its key until its entry is removed.
//
// A node is a bin, so settings are read and written like the attributes of any object:
//
//     const SmartObject<VyreDbTreeNode> node(id, OxDb::kForWrite);
//     node->setDouble(kScale, 0.5);  // with undo; tells whoever watches the setting
//
// Its name, its parent and its description are attributes too. What derives from it files its own fields in
// `dwgInFieldsVersioned` and `dwgOutFieldsVersioned`, after those of its base; RecordFields.h helps.
class VyreDbTreeNode : public VyreTypedOpen<VyreDbTreeNode, VyreVersionedFiling<VyreDbTreeNode, OxDbObject>>,
                       public VyreITreeoidObject,
                       public IVyreDwgUpgradeObject,
                       private TreeNodeContents {
    VYRE_DECLARE_CLASS(VyreDbTreeNode);

    explicit VyreDbTreeNode(VyreAtom key = {}) : TreeNodeContents{key} {}

    // ===== the drawing's tree =====
    // Null when there is none. `create`: makes it then, where drawings may get one (isTreeCreationSuppressed); callers
    // must do without settings otherwise.
    static OxDbObjectId getRootNode(OxDbDatabase* drawing, bool create);
    static OxDbObjectId getStyleRootNode(OxDbDatabase* drawing, bool create);
    // The node, which stays open, becomes the drawing's root.
    static OxDbObjectId installRoot(OxDbDatabase* drawing, VyreDbTreeNode* node);

    // ===== new nodes =====
    // Adds the node to the drawing and to this one's children. The null id when the key is taken, also by an erased
    // child; the node is gone then.
    OxDbObjectId addNewChild(std::unique_ptr<VyreDbTreeNode> node, bool isCopy = false);
    static OxDbObjectId addNewChildById(OxDbObjectId parent, std::unique_ptr<VyreDbTreeNode> node, bool isCopy = false);
    // The child that is there already, or the new node. An erased one gives way.
    static OxDbObjectId addNode(OxDbObjectId parent, std::unique_ptr<VyreDbTreeNode> node);

    // ===== the node's own attributes, without what a class makes of them =====
    // From its fields and from what is stored with it.
    bool getOwn(VyreAttribute& attribute, const Key& key = vyreDefaultAttributeKey) const;
    // Stores what differs from the stored value, and tells nobody.
    bool setOwn(const VyreAttribute& attribute, const Key& key = vyreDefaultAttributeKey);
    // Once for each change. Without a new value they get the present one.
    void tellWatchers(const VyreAttribute& oldValue, const VyreAttribute& newValue) const;
    // Null until one is stored.
    const VyreAttributeBucket* ownAttributes() const { return attributes_.get(); }

    // ===== values that a class has found elsewhere, kept while drawings are shown =====
    // They only serve a pass over the drawing's objects, which sets the switch and drops what there was. Any change of
    // a node drops all of them everywhere; so must whoever changes something else that they come from.
    static bool m_bCanUseCache;
    static void dropAllCachedAttributes() { ++cacheAge_; }
    // False while they aren't kept and for attributes that the class excepts.
    bool cacheAttribute(const VyreAttribute& attribute) const;
    bool getCachedAttribute(VyreAttribute& attribute) const;

    // ===== the operations that classes override, in the interface's order =====
    // (before them: the four of the versioned filing)
    virtual std::int32_t reserved5() const { return 0; }
    // The node is about to enter a drawing as a child, or has entered it.
    virtual void beforeAddNew() {}
    virtual void afterAddNew() {}
    virtual void beforeAddCopy() {}
    virtual void afterAddCopy() {}

    // Also erased ones.
    virtual std::uint32_t numChildren() const { return children_.size(); }
    virtual int getChildKeys(KivULongList& keys, bool includeErased, const VyreTreeoidFilter& filter) const;
    virtual bool hasChildId(OxDbObjectId child, bool includeErased) const;
    // See addChildEntry. `open`: the child, where the caller has it open.
    virtual int addChild(OxDbObjectId child, bool fromObject, VyreAtom key, Ownership ownership,
                         OxDbObject* open = nullptr);
    // Without undo and notices.
    virtual bool removeOwn(std::uint32_t id);
    // Files of drawings get the node without these attributes.
    virtual void excludeFromFiling(std::uint32_t id) const { filingExclusions_.add_tail(id); }
    virtual void clearFilingExclusions() const { filingExclusions_.rem_all(); }
    // Puts the node's values in place of the text's property fields. `setKey`: it is called so from now.
    virtual CString resolveNameText(const CString& text, bool setKey);
    // Only the node's own field: `setKey` moves its entry in the parent too.
    virtual void setOwnKey(VyreAtom key);
    virtual void setName(const CString& name);
    // The objects that its attributes point to.
    virtual void getAttributeObjectIds(KivReferenceCollector& references) const;
    // They are registered with the framework when the node is closed.
    virtual void setPendingUpdate() { updatePending_ = true; }
    virtual void postLoadUpdate();

    // Copies get a key of their own; without `keepChildren` they have none. The null id when they can't be added.
    // A child begins without values.
    virtual OxDbObjectId copyAsChild(VyreAtom key, bool keepChildren);
    virtual OxDbObjectId copyAsSibling(VyreAtom key, bool keepChildren);
    // Undo tells of each node from here down.
    virtual void recordSubtreeForPartialUndo();
    // Takes over the children of a node with the same key. Where both have one, theirs are merged in turn.
    virtual bool mergeChildrenFrom(OxDbObjectId source, void* argument = nullptr);
    // Clones the node into another drawing: below `parent`, or in the place of `existing`. `newCopy`: beside what is
    // there, under a new key that begins with the name.
    virtual OxDbObjectId cloneInto(OxDbDatabase* target, OxDbObjectId parent, bool newCopy, CString name,
                                   OxDbIdMapping& map, OxDbObjectId existing);
    // Key, name, attributes and children, which the target owns as this node did. False for a target that has
    // children, or lies below this node.
    virtual bool transferContentsTo(VyreDbTreeNode* target);
    // "first" + "second" + "." + a number: the first one free among the children of `node`.
    virtual VyreAtom makeUniqueChildName(const CString& first, OxDbObjectId node, const CString& second) const;
    // False, and nothing has changed, when the target has such a child.
    virtual bool moveChildTo(VyreAtom key, VyreDbTreeNode* target);
    // Answers how many have moved.
    virtual std::uint32_t moveAllChildrenTo(VyreDbTreeNode* target);
    virtual void reserved32() {}
    // Opens every descendant and closes it, so that pending updates run.
    virtual void flushDescendantUpdates() const;
    // The key, or a numbered one where it is taken.
    virtual void getUniqueChildKey(VyreAtom& key) const;
    virtual void getUniqueSiblingKey(VyreAtom& key) const;
    virtual void touchChildren() const;
    void reserved37() override {}
    virtual void dropCachedAttribute(const VyreAttribute& /*attribute*/) { dropAllCachedAttributes(); }
    virtual void clearAttributeCache() { dropAllCachedAttributes(); }
    virtual bool isCacheableAttribute(std::uint32_t /*id*/) const { return true; }
    virtual Quarn::ErrorStatus auditAttribute(VyreAttribute& /*attribute*/, OxDbAuditInfo*) { return Quarn::eOk; }

    // ===== the node as a bin =====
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
    // Objects that only read the node watch it too, so neither asks for write access.
    void addWatcher(std::uint32_t id, OxDbObjectId watcher) override { watchers_.add(id, watcher); }
    void removeWatcher(std::uint32_t id, OxDbObjectId watcher) override { watchers_.remove(id, watcher); }
    OxDbDatabase* database() const override { return OxDbObject::database(); }
    // Also not the key of a child.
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

    // The beginning and the first number that none of the children has. With a key: its name and a separator.
    VyreAtom getNumberedChildKey(const CString& beginning) const;
    VyreAtom getNumberedChildKey(VyreAtom key) const;
    // One of its children is being erased or comes back: the numbers that are free change.
    static void childErased(OxDbObjectId node);
    // Null when there is none.
    OxDbObjectId firstChild() const;
    // For copies between drawings: the node's clone, open for write, with only those children that it refers to. It
    // takes the place of `present` and has that one's children too. Null when it can't be made.
    VyreDbTreeNode* cloneFor(OxDbIdMapping& map, OxDbObjectId present = {}) const;
    // See MemoryUsage.h.
    std::uint64_t getMemorySize(bool includeSelf) const;
    // Writes the node's path to the debug output.
    void dumpPath() const;
    // Writes the node and all below it into an XML file, with keys, handles and attributes, and opens that.
    void dumpToXml() const;
    // Whether the drawing's settings or class nodes are found by way of this node; see DrawingSettingsData.h.
    bool isWayToSettings() const { return key_ == kTreeRootKey || key_ == kRootSettingsKey || key_ == kClassNodesKey; }

    // ===== filing =====
    Quarn::ErrorStatus dwgInFields(OxDbDwgFiler* filer) override;
    Quarn::ErrorStatus dwgInFieldsVersioned(OxDbDwgFiler* filer, int version) override;
    Quarn::ErrorStatus dwgOutFieldsVersioned(OxDbDwgFiler* filer, int version) const override;
    // Nodes have no DXF form.
    Quarn::ErrorStatus dxfInFieldsVersioned(OxDbDxfFiler*, int) override { return Quarn::eNotImplementedYet; }
    Quarn::ErrorStatus dxfOutFieldsVersioned(OxDbDxfFiler*, int) const override { return Quarn::eNotImplementedYet; }
    Quarn::ErrorStatus applyPartialUndo(OxDbDwgFiler* filer, OxRxClass* recorder) override;
    // The node is written anew in the present form.
    void upgradeAfterOpen() override {
        assertWriteEnabled();
        nameChildrenAsEntered();
    }
    Quarn::ErrorStatus subClose() override;
    Quarn::ErrorStatus subErase(bool erasing) override;
    bool settle(OxDbObject& owned, bool hasReturned) override;

protected:
    using Change = VyreDbChangeInformation;

    // Names may be asked for as either kind of text.
    static bool isDisplayName(const VyreAttribute& attribute);
    // Asserts write access and says what kind of change begins. Without `undo` the caller records it.
    void beginChange(std::uint32_t code = Change::allKinds, bool undo = true);
    // What is stored with the node, without undo and notices.
    VyreAttributeBucket& madeAttributes();
    // After reading: children whose own keys are those of others get the ones under which they are entered.
    void nameChildrenAsEntered();

private:
    using Child = TreeChildren::Child;

    bool readField(VyreAttribute& attribute, bool& found) const;
    // An entry whose object is no more counts as free; that of an erased one is taken.
    bool isTaken(VyreAtom key) const;
    // Every change of an entry goes through here.
    void putChild(const Child& child);
    // For undo: what has the key, if anything, before that child gets it.
    void recordChild(VyreAtom key, OxDbObjectId next = {});
    void childChanged(VyreAtom key);
    std::unique_ptr<VyreDbTreeNode> cloneBeside(bool keepChildren) const;
    bool moveEntry(const Child& child, VyreDbTreeNode& target);
    void recordForPartialUndo();
    void readChildren(OxDbDwgFiler* filer, int version, bool owned, TreeChildren& children) const;
    static CString beginningOfNumbered(VyreAtom key);
    static VyreAtom numberedKey(const CString& beginning, int number);
    VyreAtom keyFromFile(const Child& child, const TreeChildren& children) const;
    std::vector<Child> childrenForFile() const;
    void readWatchers(OxDbDwgFiler* filer, int version);
    void writeWatchers(OxDbDwgFiler* filer, int version) const;

    TreeChildren children_;
    LostEntries<Child> lost_;
    AttributeWatchers watchers_;
    mutable KivULongList filingExclusions_;  // while it is written
    bool updatePending_ = false;
    bool updateRunning_ = false;

    static std::uint64_t cacheAge_;
    mutable std::unique_ptr<VyreAttributeBucket> cache_;
    mutable std::uint64_t cacheFilledAt_ = 0;  // what `cacheAge_` was then
};

extern template class VyreVersionedFiling<VyreDbTreeNode, OxDbObject>;

inline std::uint64_t memoryUsage(const VyreDbTreeNode& node, bool includeSelf) {
    return node.getMemorySize(includeSelf);
}

// "kDOUBLE" and the like; "unrecognized" for the kinds that no drawing keeps.
const char16_t* attributeKindName(const VyreAttribute& attribute);

// The drawing's new root; there is none yet. `eNoDatabase` without a drawing, else the status of the entry among its
// named objects.
Quarn::ErrorStatus createTreeRoot(OxDbDatabase* drawing, OxDbObjectId& root);
// In the plain host, drawings only get a tree while a command takes objects to or from other drawings, and while a
// document is set up.
bool isTreeCreationSuppressed();
// Also for this drawing: while it is read, its tree may still come; while it is saved, it stays as it is.
bool mayCreateTreeIn(OxDbDatabase* drawing);
