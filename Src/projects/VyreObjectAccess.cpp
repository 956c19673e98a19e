#include "projects/VyreObjectAccess.h"

#include "Utils/DrawingFileNames.h"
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

CString VyreObjectAccess::sourcePath() const {
    return value_ ? value_->getSourceFileName() : CString();
}

// --- the source drawing ---

// Also one that no block reference shows yet.
OxDbDatabase* VyreObjectAccess::attachedSource() {
    OxDbDatabase* const working = oxdbWorkingDatabase();
    const SmartObject<OxDbSymbolTable> blocks(working ? working->blockTableId() : OxDbObjectId());
    const VyreFilename path(sourcePath());
    if (!blocks || path.isEmpty()) return nullptr;
    for (const auto& entry : blocks->records()) {
        const SmartObject<OxDbBlockTableRecord> block(entry.id);
        OxDbDatabase* const attached = block ? block->xrefDatabase() : nullptr;
        if (attached && path.isSamePath(VyreFilename(getDatabaseSourcePath(attached)))) return attached;
    }
    return nullptr;
}

bool VyreObjectAccess::isXRefed() {
    return attachedSource();
}

Quarn::ErrorStatus VyreObjectAccess::findSource() {
    const CString path = sourcePath();
    if (drawing_ && path.CompareNoCase(path_) == 0) return Quarn::eOk;
    drawing_ = useXRefDb_ ? attachedSource() : nullptr;
    read_.reset();
    if (!drawing_) {
        const VyreDataReferencesUseXRefDb scope(useXRefDb_);
        if (const auto status = VyreDwgCacheReader::getInstance().readDatabase(read_, path)) return status;
        drawing_ = read_.get();
    }
    path_ = path;
    return Quarn::eOk;
}

bool VyreObjectAccess::isSourceOutOfDate() const {
    const auto file = fileInfo(sourcePath());
    return !file || file->lastWrite > key_.timeStamp;
}

FILETIME VyreObjectAccess::sourceTime() {
    const DrawingFileTime* const file = DrawingFileTime::of(sourceDrawing());
    return file ? file->lastWrite : FILETIME();
}

// --- the object ---

Quarn::ErrorStatus VyreObjectAccess::openObject(OxDbObject*& object) {
    object = nullptr;
    object_.reset();
    if (!value_) {
        const VyreDataShortcutValue* found = DatabaseHooks::callDatabaseResolverHook(key_, {});
        if (!found)
            if (VyreDataShortcuts* const shortcuts = VyreDataShortcuts::getDataShortcuts())
                found = shortcuts->findValue(key_, false);
        if (!found) return Quarn::eInvalidInput;
        value_ = *found;
    }
    if (const auto status = findSource()) return status;
    OxDbObjectId id;
    if (const auto status = drawing_->getOxDbObjectId(id, false, value_->handle())) return status;
    object_.emplace(id);
    if (!*object_) {
        const auto status = object_->status();
        object_.reset();
        return status;
    }
    object = object_->get();
    return Quarn::eOk;
}

void VyreObjectAccess::close() {
    object_.reset();
    drawing_ = nullptr;
    read_.reset();
}

bool VyreObjectAccess::isValid() {
    OxDbObject* object = nullptr;
    const bool opens = !openObject(object);
    object_.reset();
    return opens;
}

Quarn::ErrorStatus VyreObjectAccess::findObject(OxDbDatabase* drawing, const Callback& callback, bool openErased) {
    if (!callback) return Quarn::eKeyNotFound;
    std::vector<OxDbObjectId> ids;
    if (const SmartObject<OxDbBlockTableRecord> space(drawing ? drawing->modelSpaceId() : OxDbObjectId()); space)
        for (const OxDbObjectId id : space->entities()) ids.push_back(id);
    for (const OxDbObjectId id : ids)
        if (const SmartObject<OxDbObject> object(id, OxDb::kForRead, openErased); object) callback(*object);
    return Quarn::eOk;
}
