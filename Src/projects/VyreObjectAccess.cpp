/*
 * Opens the source object of a data reference. `openObject` first settles the source drawing and
 * handle, from a value that was set or by looking up the key. `findSource` then chooses the
 * database, and the handle is resolved in it. The database stays chosen between calls until
 * `close`, while the object is opened anew by each `openObject`. `closeAllIn` goes through the
 * list of instances to drop their pointers to a drawing.
 */
#include "projects/VyreObjectAccess.h"

#include "Utils/messages/DrawingFileNames.h"
#include "database/OxDbBlockTableRecord.h"
#include "frame/base/DatabaseHooks.h"
#include "frame/base/DrawingFileTime.h"
#include "host/OxDbHostApplicationServices.h"
#include "machine/Files.h"
#include "projects/VyreDataShortcuts.h"
#include "references/GlobalCaches.h"

CString getDatabaseSourcePath(const OxDbDatabase* drawing) {
    const char16_t* const attached = oxdbOriginalXrefFullPathFor(drawing);
    return attached && *attached ? CString(attached) : getDatabaseFileName(drawing);
}

void VyreObjectAccess::setDataShortcutKey(const VyreDataShortcutKey& key) {
    key_ = key;
    // Only a source that was looked up from the former key is dropped. One set through
    // `setDataShortcutValue` outlasts a change of key.
    if (!std::exchange(isSourceFromKey_, false)) return;
    close();
    source_.reset();
}

void VyreObjectAccess::setDataShortcutValue(const VyreDataShortcutValue& value) {
    CString drawing = value.getSourceFileName();
    // Another handle in the same drawing doesn't need a new database, so only a different path
    // closes it. Upper and lower case don't matter.
    if (source_ && source_->drawing.CompareNoCase(drawing) != 0) close();
    source_ = {std::move(drawing), value.handle()};
    isSourceFromKey_ = false;
}

// --- source drawing ---

std::weak_ptr<VyreObjectAccess::AttachedBlocks> VyreObjectAccess::AttachedBlocks::shared;

std::shared_ptr<VyreObjectAccess::AttachedBlocks> VyreObjectAccess::AttachedBlocks::sharedOrNew() {
    auto blocks = shared.lock();
    // A new list isn't stored in `shared` here. Only `shareAttachedBlocks` does that, and the weak
    // pointer lasts as long as someone holds the list; otherwise each caller gets a list of its
    // own.
    return blocks ? blocks : std::make_shared<AttachedBlocks>();
}

std::shared_ptr<const void> VyreObjectAccess::shareAttachedBlocks() {
    auto blocks = AttachedBlocks::sharedOrNew();
    AttachedBlocks::shared = blocks;
    return blocks;
}

const std::vector<OxDbObjectId>& VyreObjectAccess::AttachedBlocks::in(const OxDbDatabase& drawing) {
    // The list is built once per block table and reused while the same table is asked for.
    if (table_ == drawing.blockTableId()) return ids_;
    ids_.clear();
    if (const SmartObject<OxDbSymbolTable> blocks(drawing.blockTableId()); blocks)
        for (const auto& entry : blocks->records())
            if (const SmartObject<OxDbBlockTableRecord> block(entry.id); block && !block->xrefPath().IsEmpty())
                ids_.push_back(entry.id);
    table_ = drawing.blockTableId();
    return ids_;
}

// Also finds an attached drawing that no block reference shows.
OxDbDatabase* VyreObjectAccess::attachedSource() {
    const OxDbDatabase* const working = oxdbWorkingDatabase();
    const VyreFilename path(source_ ? source_->drawing : CString());
    if (!working || path.isEmpty()) return nullptr;
    for (const OxDbObjectId id : attached_->in(*working)) {
        const SmartObject<OxDbBlockTableRecord> block(id);
        OxDbDatabase* const attached = block ? block->xrefDatabase() : nullptr;
        if (attached && path.isSamePath(VyreFilename(getDatabaseSourcePath(attached)))) return attached;
    }
    return nullptr;
}

bool VyreObjectAccess::isXRefed() {
    return attachedSource();
}

// An attached drawing isn't updated when its file changes, so return it only if the file is still the same.
OxDbDatabase* VyreObjectAccess::unchangedAttachedSource() {
    OxDbDatabase* const attached = attachedSource();
    const DrawingFileTime* const read = attached ? DrawingFileTime::of(attached) : nullptr;
    // `attachedSource` returns null if there is no source, so `source_` is set whenever `read`
    // isn't null.
    return read && isFileFrom(source_->drawing, read->lastWrite) ? attached : nullptr;
}

Quarn::ErrorStatus VyreObjectAccess::findSource() {
    // The order of preference is the database already chosen, the given one, an unchanged attached
    // drawing, and last a database read through the cache. The last step needs `source_`, which
    // `openObject` sets beforehand.
    if (!drawing_) drawing_ = given_;
    if (!drawing_ && useXRefDb_) drawing_ = unchangedAttachedSource();
    if (drawing_) return Quarn::eOk;
    const VyreDataReferencesUseXRefDb scope(useXRefDb_);
    const auto status = VyreDwgCacheReader::getInstance().readDatabase(read_, source_->drawing);
    if (!status) drawing_ = read_.get();
    return status;
}

bool VyreObjectAccess::isSourceOutOfDate() const {
    // A missing source counts as out of date. The time compared is the one in the key, not that of
    // the database in use.
    return !source_ || !isFileFrom(source_->drawing, key_.timeStamp);
}

FILETIME VyreObjectAccess::sourceTime() {
    const DrawingFileTime* const file = DrawingFileTime::of(sourceDrawing());
    return file ? file->lastWrite : FILETIME();
}

// --- source object ---

Quarn::ErrorStatus VyreObjectAccess::openObject(OxDbObject*& object) {
    object = nullptr;
    object_.reset();
    if (!source_) {
        const VyreDataShortcutValue* found = DatabaseHooks::callDatabaseResolverHook(key_, {});
        if (!found)
            if (VyreDataShortcuts* const shortcuts = VyreDataShortcuts::getDataShortcuts())
                found = shortcuts->findValue(key_, false);
        if (!found) return Quarn::eInvalidInput;
        setDataShortcutValue(*found);
        // Must follow `setDataShortcutValue`, which clears this flag.
        isSourceFromKey_ = true;
    }
    if (const auto status = findSource()) return status;
    OxDbObjectId id;
    if (const auto status = drawing_->getOxDbObjectId(id, false, source_->object)) return status;
    object_.emplace(id);
    if (!*object_) {
        // The status has to be read before `reset` destroys the object that holds it.
        const auto status = object_->status();
        object_.reset();
        return status;
    }
    object = object_->get();
    return Quarn::eOk;
}

void VyreObjectAccess::close() {
    // The object lies in the database, and `drawing_` may point to the one held by `read_`, so the
    // database is released last.
    object_.reset();
    drawing_ = nullptr;
    read_.reset();
}

std::vector<VyreObjectAccess*> VyreObjectAccess::all_;

void VyreObjectAccess::closeAllIn(const OxDbDatabase* drawing) {
    // Closing an object may update others, which creates and destroys objects of this class. So don't use iterators.
    for (std::size_t i = 0; i < all_.size(); ++i) {
        VyreObjectAccess& access = *all_[i];
        if (access.drawing_ == drawing) access.close();
        // Otherwise the next `findSource` would choose this drawing again.
        if (access.given_ == drawing) access.given_ = nullptr;
    }
}

bool VyreObjectAccess::isValid() {
    OxDbObject* object = nullptr;
    const bool opens = !openObject(object);
    // Only the object is closed. The database stays chosen, so a following `openObject` needn't
    // read it again.
    object_.reset();
    return opens;
}

Quarn::ErrorStatus VyreObjectAccess::findObject(OxDbDatabase* drawing, const Callback& callback, bool openErased) {
    if (!callback) return Quarn::eKeyNotFound;
    // The ids are copied first, so the callback may add or erase entities. A null drawing gives no
    // ids, and the result is still `eOk`.
    std::vector<OxDbObjectId> ids;
    if (const SmartObject<OxDbBlockTableRecord> space(drawing ? drawing->modelSpaceId() : OxDbObjectId()); space)
        for (const OxDbObjectId id : space->entities()) ids.push_back(id);
    for (const OxDbObjectId id : ids)
        if (const SmartObject<OxDbObject> object(id, OxDb::kForRead, openErased); object) callback(*object);
    return Quarn::eOk;
}
