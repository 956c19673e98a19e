#include "attributes/fields/PropertyFieldText.h"
#include "database/OxDbDatabase.h"
#include "dbobject/base/PartialUndo.h"
#include "dbobject/base/RecordFields.h"
#include "frame/base/VyreDatabaseDataVyreBase.h"
#include "settings/tree/DrawingSettingsData.h"
#include "settings/tree/TreeById.h"
#include "settings/tree/VyreDbTreeNode.h"

// How a node goes into records: whole into drawings, copies and undo; for undo also each child by itself, so that the
// next of 100,000 costs as much as the first.

namespace {

// The class versions that changed the record.
constexpr int withWatchers = 320;
constexpr int withWatchedAtoms = 474;

bool isForUndo(const OxDbDwgFiler* filer) {
    return filer->filerType() == OxDbDwgFiler::kUndoFiler;
}

// What a node is in its drawing doesn't change when another one's fields are copied to it: its key, its children, and
// who watches it.
bool isCopiedOver(const OxDbObject& node, const OxDbDwgFiler* filer) {
    return filer->filerType() == OxDbDwgFiler::kCopyFiler && node.database();
}

void writeChild(OxDbDwgFiler* filer, int version, const TreeChildren::Child& child) {
    child.owned ? filer->writeSoftOwnershipId(child.id) : filer->writeSoftPointerId(child.id);
    if (!isForUndo(filer)) {
        child.key.dwgOut(filer, version);
        return;
    }
    filer->writeUInt32(child.key.id());  // good for this process
    filer->writeUInt64(child.place);
}

// Those that the node owns first.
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

// Of another class than its parent could bear; the root of old drawings has it without a key.
bool isLeftover(OxDbObjectId child) {
    const OxRxClass* const oxClass = child.objectClass();
    return oxClass && TextView(oxClass->name()) == u"VyreDbPartPropertyMappings";
}

// Stands in for the key of a child that doesn't know it here, because its module is missing. No atom has such a number,
// and files get the child without a key again: it tells its own where the module is.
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
    assertWriteEnabled(false, true);  // begins a record of its own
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

// A null id takes the entry out.
void VyreDbTreeNode::putChild(const Child& child) {
    recordChild(child.key, child.id);
    lost_.replace(children_.find(child.key), child.id, [&] {
        children_.remove(child.key);
        if (!child.id.isNull()) children_.add(child);
    });
    childChanged(child.key);
}

// What has the key now is mostly what the change had entered.
Quarn::ErrorStatus VyreDbTreeNode::applyPartialUndo(OxDbDwgFiler* filer, OxRxClass* recorder) {
    // A class alone only says that undo is to tell of the node.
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
    if (lost_.stays(present, entered, former.id)) return Quarn::eOk;
    putChild(former);
    return Quarn::eOk;
}

bool VyreDbTreeNode::settle(OxDbObject& owned, bool hasReturned) {
    const auto find = [&](const Child& child) { return children_.find(child.key); };
    return lost_.settle(owned.objectId(), hasReturned, find, [&](const Child& child) {
        const accessOxDbObjectForWrite writing(this);
        beginChange(Change::kNothing, false);
        putChild(child);
    });
}

// --- the whole node ---

Quarn::ErrorStatus VyreDbTreeNode::dwgInFields(OxDbDwgFiler* filer) {
    const auto status = VyreVersionedFiling::dwgInFields(filer);
    if (!status && filer->filerType() == OxDbDwgFiler::kFileFiler && updatePending_) postLoadUpdate();
    return status;
}

Quarn::ErrorStatus VyreDbTreeNode::dwgOutFieldsVersioned(OxDbDwgFiler* filer, int version) const {
    key_.dwgOut(filer, version);
    filer->writeText(name_);
    if (filer->filerType() == OxDbDwgFiler::kFileFiler)
        writeChildren(filer, version, childrenForFile());
    else
        writeChildren(filer, version, children_);
    // Undo brings back all that the node had.
    VyreAttributeBucket::writeOptionalBucket(filer, version, attributes_.get(),
                                             isForUndo(filer) ? nullptr : &filingExclusions_);
    writeWatchers(filer, version);
    return filer->filerStatus();
}

Quarn::ErrorStatus VyreDbTreeNode::dwgInFieldsVersioned(OxDbDwgFiler* filer, int version) {
    dropAllCachedAttributes();
    VyreAtom key = key_;
    key.dwgIn(filer, 1);  // as it was written: only keys of children have been renumbered
    if (!isCopiedOver(*this, filer)) key_ = key;
    filer->readText(name_);
    TreeChildren children;
    readChildren(filer, version, true, children);
    readChildren(filer, version, false, children);
    children.forgetTaken();
    // Undo has a record of each child that came or went. Those that were made on demand stay.
    const bool staysAsItIs = (isForUndo(filer) && database()) || isCopiedOver(*this, filer);
    if (!staysAsItIs) children_ = std::move(children);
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

// Drawings get the key that each child has itself; one whose module is missing can't tell it. Where two have the same,
// which callers may refer to under other keys, all keep those of their entries.
std::vector<TreeChildren::Child> VyreDbTreeNode::childrenForFile() const {
    std::vector<Child> entries, named;
    for (const Child& child : children_)
        if (!child.id.isEffectivelyErased()) entries.push_back(child);  // files have no others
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

// A child that was filed without a key has its own. And two names may have become one: where the drawing was saved, one
// of them wasn't yet known as a built-in name, or is another word. The second gets a number then.
VyreAtom VyreDbTreeNode::keyFromFile(const Child& child, const TreeChildren& children) const {
    const VyreAtom key = child.key.isNull() ? getTreeNodeKey(child.id) : child.key;
    const Child* const namesake = children.find(key);
    if (!key.isNull() && (!namesake || namesake->id == child.id)) return key;
    if (isProxyClass(child.id.objectClass())) return newUnknownKey();
    if (!namesake) return key;

    registerNodeId(*this);
    const CString beginning = beginningOfNumbered(key);
    int number = children.takenUpTo(beginning);
    VyreAtom free;
    do free = numberedKey(beginning, ++number);
    while (children.find(free));
    children.noteTakenUpTo(beginning, number);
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

// Those that got a number on reading; what the node only refers to is named elsewhere.
void VyreDbTreeNode::nameChildrenAsEntered() {
    for (const Child& child : children_) {
        const VyreAtom own = child.owned ? getTreeNodeKey(child.id) : child.key;
        if (own.isNull() || own == child.key || !children_.find(own)) continue;
        if (const SmartObject<VyreDbTreeNode> node(child.id, OxDb::kForWrite); node) node->setOwnKey(child.key);
    }
}

// --- watchers ---

// Undo changes what is watched, not who watches: others may have come since.
void VyreDbTreeNode::writeWatchers(OxDbDwgFiler* filer, int version) const {
    if (version < withWatchers || isForUndo(filer)) return;
    const bool isForFile = filer->filerType() == OxDbDwgFiler::kFileFiler;  // which has no erased objects
    std::vector<FiledWatcher> filed;
    for (const auto& [attribute, watcher] : watchers_.all())
        if (watcher.isValid() && !(isForFile && watcher.isEffectivelyErased())) filed.push_back({attribute, watcher});
    VyreRecordFields<FieldWriter>(filer, version).value(filed);
}

void VyreDbTreeNode::readWatchers(OxDbDwgFiler* filer, int version) {
    if (version < withWatchers || isForUndo(filer)) return;
    std::vector<FiledWatcher> filed;
    VyreRecordFields<FieldReader>(filer, version).value(filed);
    if (isCopiedOver(*this, filer)) return;
    watchers_.clear();
    for (const auto& [attribute, watcher] : filed)
        if (watcher.isValid()) addWatcher(attribute.id(), watcher);
}
