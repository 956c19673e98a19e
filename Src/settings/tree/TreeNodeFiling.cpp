#include "attributes/fields/PropertyFieldText.h"
#include "database/OxDbDatabase.h"
#include "dbobject/base/PartialUndo.h"
#include "dbobject/base/RecordFields.h"
#include "frame/base/VyreDatabaseDataVyreBase.h"
#include "settings/tree/DrawingSettingsData.h"
#include "settings/tree/TreeById.h"
#include "settings/tree/VyreDbTreeNode.h"

// Reads and writes the nodes of the settings tree. Drawings, copies and undo contain the whole node in one record. In
// addition, undo has a separate record for each change of a single child. Otherwise, adding a child to a node with
// 100,000 children would record all of them.

namespace {

// Versions in which the record of nodes changed.
constexpr int withWatchers = 320;
constexpr int withWatchedAtoms = 474;

bool isForUndo(const OxDbDwgFiler* filer) {
    return filer->filerType() == OxDbDwgFiler::kUndoFiler;
}

void writeChild(OxDbDwgFiler* filer, int version, const TreeChildren::Child& child) {
    child.owned ? filer->writeSoftOwnershipId(child.id) : filer->writeSoftPointerId(child.id);
    if (!isForUndo(filer)) {
        child.key.dwgOut(filer, version);
        return;
    }
    filer->writeUInt32(child.key.id());  // the key's number is enough, because only this process reads undo records
    filer->writeUInt64(child.place);
}

// First writes the children that the node owns, then those that it only refers to.
void writeChildren(OxDbDwgFiler* filer, int version, const auto& children) {
    for (const bool owned : {true, false}) {
        const auto isWritten = [&](const TreeChildren::Child& child) { return child.owned == owned; };
        filer->writeUInt32(static_cast<std::uint32_t>(std::ranges::count_if(children, isWritten)));
        for (const TreeChildren::Child& child : children)
            if (isWritten(child)) writeChild(filer, version, child);
    }
}

Quarn::ErrorStatus readChild(OxDbDwgFiler* filer, int version, TreeChildren::Child& child) {
    child.owned ? filer->readSoftOwnershipId(child.id) : filer->readSoftPointerId(child.id);
    if (!isForUndo(filer)) return child.key.dwgIn(filer, version);
    std::uint32_t key = 0;
    filer->readUInt32(key);
    child.key = key;
    return filer->readUInt64(child.place);
}

struct FiledWatcher {
    VyreAtom attribute;
    OxDbSoftPointerId watcher;

    template <class Fields>
    void fields(Fields& record, int version) {
        if (version >= withWatchedAtoms) {
            record.value(attribute);
        } else {
            std::uint32_t id = attribute.id();
            record.value(id);
            if (Fields::reading) attribute = VyreDatabaseDataVyreBase::findIdRead(record.filer, id);
        }
        record.value(watcher);
    }
};

// Returns whether `child` is one of the objects without a key that old releases left below the tree's root.
bool isLeftover(OxDbObjectId child) {
    const OxRxClass* const oxClass = child.objectClass();
    return oxClass && TextView(oxClass->name()) == u"VyreDbPartPropertyMappings";
}

// Returns a temporary key for a child whose module isn't loaded, because such a child can't return its own key.
// Temporary keys are never saved. When the module is loaded again, the child's own key is used.
VyreAtom newUnknownKey() {
    static std::uint32_t last = 0;
    return 0x70000000 | (++last & 0x0FFFFFFF);
}
bool isUnknown(VyreAtom key) {
    return key.id() >> 28 == 7;
}

}  // namespace

// --- single children ---

void VyreDbTreeNode::recordChild(VyreAtom key, OxDbObjectId next) {
    assertWriteEnabled(false, true);  // begins a separate undo record
    OxDbDwgFiler* const undo = getUndoFilerForPartialUndo(this);
    if (!undo) return;
    const Child* const present = children_.find(key);
    const Child former = present ? *present : Child{key};
    undo->writeAddress(VyreDbTreeNode::desc());
    undo->writeBool(former.owned);
    writeChild(undo, classVersion(), former);
    undo->writeSoftPointerId(next);
}

void VyreDbTreeNode::childChanged(VyreAtom key) {
    if (key == kRootSettingsKey || key == kClassNodesKey || key_ == kClassNodesKey)
        DrawingSettingsData::forget(database());
}

// Adds a child to this node, or replaces the child that has the same key. If `child.id` is null, removes the child that
// has the key.
void VyreDbTreeNode::putChild(const Child& child) {
    recordChild(child.key, child.id);
    lost_.replace(children_.find(child.key), child.id, [&] {
        children_.remove(child.key);
        if (!child.id.isNull()) children_.add(child);
    });
    childChanged(child.key);
}

// Undoes the change of a single entry in this node's list of children. The former child is listed under its key again.
// If there was none, the present child is removed from the list.
Quarn::ErrorStatus VyreDbTreeNode::applyPartialUndo(OxDbDwgFiler* filer, OxRxClass* recorder) {
    // An empty undo record contains no change of the list. It only makes undo report that this node has changed.
    if (!filer->remaining()) {
        recordForPartialUndo();
        return Quarn::eOk;
    }
    if (recorder != VyreDbTreeNode::desc()) return OxDbObject::applyPartialUndo(filer, recorder);
    Child former;
    OxDbSoftPointerId entered;
    filer->readBool(former.owned);
    readChild(filer, classVersion(), former);
    if (const auto status = filer->readSoftPointerId(entered)) return status;
    beginChange(Change::kNothing, false);
    const Child* const present = children_.find(former.key);
    if (lost_.mustBeKept(present, entered, former.id)) return Quarn::eOk;
    putChild(former);
    return Quarn::eOk;
}

bool VyreDbTreeNode::restoreEntryOf(OxDbObject& owned, bool hasReturned) {
    const auto find = [&](const Child& child) { return children_.find(child.key); };
    return lost_.restore(owned.objectId(), hasReturned, find, [&](const Child& child) {
        const accessOxDbObjectForWrite writing(this);
        beginChange(Change::kNothing, false);
        putChild(child);
    });
}

// --- the whole node ---

bool VyreDbTreeNode::isCopiedOver(const OxDbDwgFiler* filer) const {
    return filer->filerType() == OxDbDwgFiler::kCopyFiler && database();
}

bool VyreDbTreeNode::keepsChildren(const OxDbDwgFiler* filer) const {
    return isCopiedOver(filer) || (isForUndo(filer) && database());
}

Quarn::ErrorStatus VyreDbTreeNode::dwgInFields(OxDbDwgFiler* filer) {
    const auto status = VyreVersionedFiling::dwgInFields(filer);
    if (!status && filer->filerType() == OxDbDwgFiler::kFileFiler && updatePending_) postLoadUpdate();
    // Undo doesn't close the node, so its update stays pending. But the restored references must be known at once.
    if (!status && isForUndo(filer) && !isObjectIdsInFlux()) registerReferences();
    return status;
}

Quarn::ErrorStatus VyreDbTreeNode::dwgOutFieldsVersioned(OxDbDwgFiler* filer, int version) const {
    key_.dwgOut(filer, version);
    filer->writeText(name_);
    if (filer->filerType() == OxDbDwgFiler::kFileFiler)
        writeChildren(filer, version, childrenForFile());
    else
        writeChildren(filer, version, children_);
    // Some attributes may be excluded from files. But undo must restore all attributes, so undo records contain them
    // too.
    VyreAttributeBucket::writeOptionalBucket(filer, version, attributes_.get(),
                                             isForUndo(filer) ? nullptr : &filingExclusions_);
    writeWatchers(filer, version);
    return filer->filerStatus();
}

Quarn::ErrorStatus VyreDbTreeNode::dwgInFieldsVersioned(OxDbDwgFiler* filer, int version) {
    dropAllCachedAttributes();
    VyreAtom key = key_;
    // Some releases exchanged two keys when they saved a list of children, so `VyreAtom::dwgIn` exchanges them back.
    // The node's own key was never exchanged. With version 1, `dwgIn` reads it unchanged.
    key.dwgIn(filer, 1);
    if (!isCopiedOver(filer)) key_ = key;
    filer->readText(name_);
    TreeChildren children;
    readChildren(filer, version, true, children);
    readChildren(filer, version, false, children);
    children.clearTakenNumbers();
    if (!keepsChildren(filer)) children_ = std::move(children);
    if (key_ == kTreeRootKey) DrawingSettingsData::forget(database());
    VyreAttributeBucket::readOptionalBucket(filer, version, database(), attributes_);
    readWatchers(filer, version);
    const auto status = filer->filerStatus();

    if (attributes_)
        upgradeFieldCodes(*attributes_, filer, version, objectId());
    else if (filer->filerType() == OxDbDwgFiler::kFileFiler)
        VyreDatabaseDataVyreBase::initDatabaseDataFor(database());
    if (version < 910 && key_ == kTreeRootKey)
        for (const std::uint32_t id : {0x10000001, 0x10000002}) removeOwn(id);
    setPendingUpdate();
    return status;
}

// --- children ---

// Returns the children with the keys under which they are written to files. Usually, these are the keys that the
// children themselves store. The keys in this node's list are used instead for a child whose module isn't loaded, and
// for all children if two of them store the same key.
std::vector<TreeChildren::Child> VyreDbTreeNode::childrenForFile() const {
    std::vector<Child> entries, named;
    for (const Child& child : children_)
        if (!child.id.isEffectivelyErased()) entries.push_back(child);  // erased objects aren't written to files
    std::vector<std::uint32_t> keys;
    for (Child child : entries) {
        if (const VyreAtom own = getTreeNodeKey(child.id); !own.isNull()) child.key = own;
        named.push_back(child);
        keys.push_back(child.key.id());
    }
    std::ranges::sort(keys);
    std::vector<Child>& filed = std::ranges::adjacent_find(keys) == keys.end() ? named : entries;
    for (Child& child : filed)
        if (isUnknown(child.key)) child.key = {};
    return filed;
}

// Returns the key for a child that was read from a file. If the file contains no key for it, returns the key that the
// child itself stores.
//
// Two children whose names were different may have the same name now, if the drawing was saved in another language or
// by an older release. In this case, the second child gets a numbered key.
VyreAtom VyreDbTreeNode::keyFromFile(const Child& child, const TreeChildren& children) const {
    const VyreAtom key = child.key.isNull() ? getTreeNodeKey(child.id) : child.key;
    const Child* const namesake = children.find(key);
    if (!key.isNull() && (!namesake || namesake->id == child.id)) return key;
    if (isProxyClass(child.id.objectClass())) return newUnknownKey();
    if (!namesake) return key;

    registerNodeId(*this);
    const CString beginning = prefixOfNumberedKeys(key);
    int number = children.highestTakenNumber(beginning);
    VyreAtom free;
    do free = numberedKey(beginning, ++number);
    while (children.find(free));
    children.setHighestTakenNumber(beginning, number);
    return free;
}

void VyreDbTreeNode::readChildren(OxDbDwgFiler* filer, int version, bool owned, TreeChildren& children) const {
    std::uint32_t count = 0;
    for (filer->readUInt32(count); count; --count) {
        Child child{.owned = owned};
        if (readChild(filer, version, child)) return;
        if (child.key.isNull() && key_ == kTreeRootKey && isLeftover(child.id)) continue;
        if (child.id.isNull()) continue;
        if (filer->filerType() == OxDbDwgFiler::kFileFiler) child.key = keyFromFile(child, children);
        children.add(child);
    }
}

// If two children had the same key when this node was read, the second one was listed under a numbered key. Changes the
// key that this child itself stores to the numbered one. Children that the node doesn't own keep their keys.
void VyreDbTreeNode::renameChildrenToEntryKeys() {
    for (const Child& child : children_) {
        const VyreAtom own = child.owned ? getTreeNodeKey(child.id) : child.key;
        if (own.isNull() || own == child.key || !children_.find(own)) continue;
        if (const SmartObject<VyreDbTreeNode> node(child.id, OxDb::kForWrite); node) node->setOwnKey(child.key);
    }
}

// --- watchers ---

// Writes the list of objects that watch attributes of this node. Undo records don't contain this list, because undo
// must not remove watchers that were added later.
void VyreDbTreeNode::writeWatchers(OxDbDwgFiler* filer, int version) const {
    if (version < withWatchers || isForUndo(filer)) return;
    const bool isForFile = filer->filerType() == OxDbDwgFiler::kFileFiler;  // files contain no erased objects
    std::vector<FiledWatcher> filed;
    for (const auto& [attribute, watcher] : watchers_.all())
        if (watcher.isValid() && !(isForFile && watcher.isEffectivelyErased())) filed.push_back({attribute, watcher});
    VyreRecordFields<FieldWriter>(filer, version).value(filed);
}

void VyreDbTreeNode::readWatchers(OxDbDwgFiler* filer, int version) {
    if (version < withWatchers || isForUndo(filer)) return;
    std::vector<FiledWatcher> filed;
    VyreRecordFields<FieldReader>(filer, version).value(filed);
    if (isCopiedOver(filer)) return;
    watchers_.clear();
    for (const auto& [attribute, watcher] : filed)
        if (watcher.isValid()) addWatcher(attribute.id(), watcher);
}
