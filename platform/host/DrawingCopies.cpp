#include <algorithm>
#include <unordered_set>

#include "database/CloneOperation.h"
#include "database/GuardedCall.h"
#include "database/OxDbBlockReference.h"
#include "database/OxDbBlockTableRecord.h"
#include "database/OxDbDatabase.h"
#include "database/OxDbEntity.h"
#include "editor/KivDocument.h"
#include "framework/KivDrawingState.h"
#include "host/HostNotices.h"
#include "machine/VyreFilename.h"
#include "runtime/FirstException.h"
#include "runtime/ScopedValue.h"

using Quarn::eOk;
using Quarn::ErrorStatus;
using enum OxDbIdMapping::Context;

// This file copies objects within a drawing and between drawings. Listeners are notified in this order:
//
// | insert a drawing     | write a new drawing          | copy to another drawing | copy within a drawing |
// | beginInsert          |                              | beginWblockObjects      |                       |
// | the clones are made  | the same                     | the same                | the same              |
// | otherInsert          | otherWblock                  |                         |                       |
// | beginDeepCloneXlation, translation of ids, endDeepClone: the same for all                             |
// | endInsert            | endWblock                    |                         |                       |
//
// If the copy fails or an exception is thrown, the remaining notifications are replaced by `abortDeepClone`, which is
// sent after the clones have been removed. `endInsert` is sent in any case. Listeners may read and change the id map
// until the ids are translated.

namespace {

constexpr CloneOperation::Rules copying{OxDbDwgFiler::kDeepCloneFiler};
constexpr CloneOperation::Rules inserting{OxDbDwgFiler::kDeepCloneFiler, true};
constexpr CloneOperation::Rules writingBlock{OxDbDwgFiler::kWblockCloneFiler, true};
constexpr CloneOperation::Rules writingDrawing{OxDbDwgFiler::kWblockCloneFiler, true, true};
constexpr CloneOperation::Rules binding = writingDrawing;

// Starts a copy operation. If the map already belongs to an operation, that operation continues.
CloneOperation& beginCopy(OxDbIdMapping& map, int context, OxDbDatabase& source, OxDbDatabase& target,
                          const CloneOperation::Rules& rules) {
    if (!map.operation()) map.begin(std::make_shared<CloneOperation>(map, source, target, rules), context, &target);
    return *map.operation();
}

// The steps that all copies have in common. `clone` creates the clones. `finish` is called after their ids have been
// translated.
template <class Clone, class Finish>
ErrorStatus copyObjects(OxDbIdMapping& map, OxDbDatabase& target, bool deferred, Clone&& clone, Finish&& finish) {
    const KivSwitchScope cloning(KivDrawingState::of(&target), &KivDrawingState::cloning);
    CloneOperation& copy = *map.operation();
    // If a listener or an object makes the copy fail or throws an exception, all clones are removed.
    struct End {
        ~End() {
            if (isDeferred) return;
            map.operation()->finish(succeeded);
            if (!succeeded) quietly([this] { notifyHostReactors(&OxRxEventReactor::abortDeepClone, map); });
        }
        OxDbIdMapping& map;
        bool isDeferred = false, succeeded = false;
    } end{map};
    ErrorStatus status = clone();
    end.isDeferred = !status && deferred;
    if (end.isDeferred) return eOk;
    if (!status) status = copy.searchClones();
    const std::size_t known = map.size();
    if (!status) notifyHostReactors(&OxRxEventReactor::beginDeepCloneXlation, map, &status);
    if (!status && map.size() != known) status = copy.searchClones();
    if (!status) status = copy.translate();
    if (!status) status = finish();
    if (!status) notifyHostReactors(&OxRxEventReactor::endDeepClone, map);
    end.succeeded = !status;
    return status;
}

int contextOfCopy(const OxDbDatabase* drawing) {
    CString command;
    if (const KivDocument* document = KivDocumentManager::only().documentOf(drawing)) document->commandName(command);
    return command == u"COPY" ? kCopy : command == u"EXPLODE" ? kExplode : kCopyObjects;
}

// Transforms the clones of entities, including those on locked layers.
ErrorStatus transformClones(OxDbIdMapping& map, OxDbDatabase& target, const OxArray<OxDbObjectId>& sources,
                            const OxGeMatrix3d& matrix) {
    if (matrix == OxGeMatrix3d::kIdentity) return eOk;
    std::vector<OxDbObjectId> moved;
    for (const OxDbObjectId source : sources)
        if (OxDbIdPair pair{source, {}}; map.compute(pair) && pair.isCloned) moved.push_back(pair.target);
    std::unordered_set<OxDbObjectId> unwatched;
    KivDrawingState* const state = KivDrawingState::of(&target);
    const ScopedValue moving(state ? state->moved : unwatched, {moved.begin(), moved.end()});
    ErrorStatus status = eOk;
    for (std::size_t i = 0; i < moved.size() && !status; ++i) {
        OxDbObject* const object = ObjectStore::objectOf(moved[i]);
        OxDbEntity* const entity = object ? object->asEntity() : nullptr;
        if (!entity || entity->isErased()) continue;
        const accessOxDbObjectForWrite writing(entity);
        status = entity->transformBy(matrix);
    }
    return status;
}

OxArray<OxDbObjectId> modelSpaceOf(const OxDbDatabase& drawing) {
    OxArray<OxDbObjectId> ids;
    const SmartObject<OxDbBlockTableRecord> space(drawing.modelSpaceId());
    if (!space) return ids;
    for (const OxDbObjectId id : space->entities()) ids.append(id);
    return ids;
}

ErrorStatus addBlock(OxDbDatabase& drawing, const char16_t* name, OxDbObjectId& id) {
    return addNewRecord<OxDbBlockTableRecord>(drawing.blockTableId(), name, id);
}

// A new block that is erased at the end of the scope unless `keep` is called. An attached drawing that it shows is then
// deleted too.
struct ProvisionalBlock {
    ~ProvisionalBlock() {
        quietly([&] {
            const SmartObject<OxDbBlockTableRecord> block(id, OxDb::kForWrite);
            if (block && block->database()->detachXref(id)) block->erase();
        });
    }
    OxDbObjectId keep() { return std::exchange(id, {}); }

    OxDbObjectId id;
};

// The steps between `beginInsert` and `endInsert`.
ErrorStatus insertDrawing(OxDbDatabase& target, OxDbDatabase& source, OxDbObjectId space, const OxGeMatrix3d& transform,
                          OxDb::DuplicateRecordCloning duplicates) {
    OxDbIdMapping map;
    CloneOperation& copy = beginCopy(map, kInsert, source, target, inserting);
    copy.setDuplicates(duplicates);
    copy.setFilledBlock(space);
    const OxArray<OxDbObjectId> entities = modelSpaceOf(source);
    return copyObjects(
        map, target, false,
        [&] {
            if (const ErrorStatus status = copy.cloneNamedObjects()) return status;
            if (const ErrorStatus status = copy.clone(entities, space)) return status;
            notifyHostReactors(&OxRxEventReactor::otherInsert, &target, map, &source);
            return eOk;
        },
        [&] { return transformClones(map, target, entities, transform); });
}

// Sends `endInsert` even if the insertion fails or throws.
ErrorStatus insertAndNotify(OxDbDatabase& target, auto&& insert) {
    ErrorStatus status = eOk;
    FirstException thrown;
    thrown.during([&] { status = insert(); });
    thrown.during([&] { notifyHostReactors(&OxRxEventReactor::endInsert, &target); });
    thrown.leave();
    return status;
}

}  // namespace

ErrorStatus OxDbDatabase::deepCloneObjects(const OxArray<OxDbObjectId>& ids, OxDbObjectId owner, OxDbIdMapping& map,
                                           bool deferred) {
    CloneOperation& copy = beginCopy(map, contextOfCopy(this), *this, *this, copying);
    return copyObjects(
        map, *this, deferred, [&] { return copy.clone(ids, owner); }, [] { return eOk; });
}

ErrorStatus OxDbBlockReference::explodeToOwnerSpace() const {
    assertReadEnabled();
    if (!database()) return Quarn::eNoDatabase;
    OxDbIdMapping map;
    CloneOperation& copy = beginCopy(map, kExplode, *database(), *database(), copying);
    return copyObjects(
        map, *database(), false, [&] { return copy.explode(*this); },
        [&] {
            // Entities postpone some of their work until they are closed with translated ids. So open and close each
            // copy once more.
            for (std::size_t i = 0; i < map.size(); ++i) {
                OxDbObject* finished = nullptr;
                if (!map[i].isCloned || oxdbOpenObject(finished, map[i].target, OxDb::kForRead)) continue;
                if (const ErrorStatus status = finished->close()) return status;
            }
            return eOk;
        });
}

ErrorStatus OxDbDatabase::wblockCloneObjects(const OxArray<OxDbObjectId>& ids, OxDbObjectId owner, OxDbIdMapping& map,
                                             OxDb::DuplicateRecordCloning duplicates, bool deferred) {
    OxDbDatabase* const target = owner.database();
    OxDbDatabase* const source = ids.isEmpty() ? this : ids[0].database();
    if (!target || !source) return Quarn::eNoDatabase;
    const bool goesOn = map.operation();
    CloneOperation& copy = beginCopy(map, kWblockObjects, *source, *target, writingBlock);
    copy.setDuplicates(duplicates);
    if (!goesOn) notifyHostReactors(&OxRxEventReactor::beginWblockObjects, source, map);
    return copyObjects(
        map, *target, deferred,
        [&] {
            const ErrorStatus status = copy.clone(ids, owner);
            return status ? status : copy.followPointers();
        },
        [] { return eOk; });
}

ErrorStatus OxDbDatabase::wblock(OxDbDatabase*& made) {
    made = nullptr;
    auto target = std::make_unique<OxDbDatabase>(false, true);
    OxDbIdMapping map;
    CloneOperation& copy = beginCopy(map, kWblock, *this, *target, writingDrawing);
    const ErrorStatus status = copyObjects(
        map, *target, false,
        [&] {
            if (const ErrorStatus cloned = copy.cloneDrawing()) return cloned;
            notifyHostReactors(&OxRxEventReactor::otherWblock, target.get(), map, this);
            return eOk;
        },
        [] { return eOk; });
    if (status) return status;
    notifyHostReactors(&OxRxEventReactor::endWblock, target.get());
    made = target.release();
    return eOk;
}

ErrorStatus OxDbDatabase::wblock(OxDbDatabase*& made, const OxArray<OxDbObjectId>& ids, const OxGePoint3d& basePoint) {
    made = nullptr;
    auto target = std::make_unique<OxDbDatabase>(true, true);
    target->header().copyVariables(header_);
    OxDbIdMapping map;
    CloneOperation& copy = beginCopy(map, kWblock, *this, *target, writingBlock);
    const ErrorStatus status = copyObjects(
        map, *target, false,
        [&] {
            if (const ErrorStatus cloned = copy.clone(ids, target->modelSpaceId())) return cloned;
            if (const ErrorStatus followed = copy.followPointers()) return followed;
            notifyHostReactors(&OxRxEventReactor::otherWblock, target.get(), map, this);
            return eOk;
        },
        [&] {
            return transformClones(map, *target, ids, OxGeMatrix3d().setTranslation(OxGePoint3d::kOrigin - basePoint));
        });
    if (status) return status;
    notifyHostReactors(&OxRxEventReactor::endWblock, target.get());
    made = target.release();
    return eOk;
}

ErrorStatus OxDbDatabase::insert(const OxGeMatrix3d& transform, OxDbDatabase* source, bool,
                                 OxDb::DuplicateRecordCloning duplicates) {
    if (!source || source == this) return Quarn::eInvalidInput;
    using Event = void (OxRxEventReactor::*)(OxDbDatabase*, const OxGeMatrix3d&, OxDbDatabase*);
    notifyHostReactors<>(Event(&OxRxEventReactor::beginInsert), this, transform, source);
    const OxDbObjectId space = tilemode() ? modelSpaceId() : paperSpaceId();
    return insertAndNotify(*this, [&] { return insertDrawing(*this, *source, space, transform, duplicates); });
}

ErrorStatus OxDbDatabase::insert(OxDbObjectId& block, const char16_t* name, OxDbDatabase* source, bool) {
    block.setNull();
    if (!source || source == this) return Quarn::eInvalidInput;
    using Event = void (OxRxEventReactor::*)(OxDbDatabase*, const char16_t*, OxDbDatabase*);
    notifyHostReactors<>(Event(&OxRxEventReactor::beginInsert), this, name, source);
    return insertAndNotify(*this, [&] {
        ProvisionalBlock made;
        ErrorStatus status = addBlock(*this, name, made.id);
        if (!status) status = insertDrawing(*this, *source, made.id, OxGeMatrix3d::kIdentity, OxDb::kKeepPresent);
        if (!status) block = made.keep();
        return status;
    });
}

// --- attached drawings ---

namespace {

// The tables in which a drawing also lists the records of its attached drawings.
struct SharedTable {
    OxDbObjectId (OxDbDatabase::*id)() const;
    ErrorStatus (*add)(OxDbObjectId table, const char16_t* name, OxDbObjectId& id);
};
constexpr SharedTable sharedTables[] = {{&OxDbDatabase::linetypeTableId, addNewRecord<OxDbLinetypeTableRecord>},
                                        {&OxDbDatabase::textStyleTableId, addNewRecord<OxDbTextStyleTableRecord>},
                                        {&OxDbDatabase::layerTableId, addNewRecord<OxDbLayerTableRecord>},
                                        {&OxDbDatabase::blockTableId, addNewRecord<OxDbBlockTableRecord>}};

// The tables also include records from drawings that the attached drawing has attached itself, but none from further
// down. Otherwise, the tables of two drawings that are attached to each other would grow each time the drawings are
// saved.
bool isTooDeep(const CString& name) {
    return std::ranges::count(name.View(), u'|') > 1;
}

// Returns false for records that every drawing has, and for blocks whose names were generated.
bool isShown(const OxDbDatabase& attached, OxDbObjectId record, const CString& name) {
    const OxDbObjectId common[] = {attached.layerZero(), attached.byBlockLinetype(), attached.byLayerLinetype(),
                                   attached.continuousLinetype()};
    return !name.IsEmpty() && name[0] != u'*' && !isTooDeep(name) &&
           std::ranges::find(common, record) == std::end(common);
}

// Updates the records that list the contents of an attached drawing. Their names are "block|record". If `attached` is
// null, they are erased. These records only have a name; all other data remains in the attached drawing.
ErrorStatus updateAttachedRecords(OxDbDatabase& host, const CString& name, const OxDbDatabase* attached) {
    const CString prefix = name + u'|', key = CString(prefix).MakeLower();
    for (const auto& [tableId, add] : sharedTables) {
        const OxDbObjectId table = (host.*tableId)();
        const SmartObject<OxDbSymbolTable> theirs(attached ? (attached->*tableId)() : OxDbObjectId());
        std::vector<OxDbObjectId> gone;
        std::vector<CString> missing;
        {
            const SmartObject<OxDbSymbolTable> ours(table);
            if (!ours) return ours.status();
            for (const auto& entry : ours->records()) {
                if (!entry.name.View().starts_with(key.View())) continue;
                const CString record = entry.name.Mid(key.GetLength());
                if (!theirs || isTooDeep(record) || !theirs->has(record)) gone.push_back(entry.id);
            }
            if (theirs)
                for (const auto& entry : theirs->records())
                    if (const SmartObject<OxDbSymbolTableRecord> record(entry.id);
                        record && isShown(*attached, entry.id, record->getName()) && !ours->has(key + entry.name))
                        missing.push_back(prefix + record->getName());
        }
        for (const OxDbObjectId id : gone)
            if (const SmartObject<OxDbObject> record(id, OxDb::kForWrite); record) record->erase();
        for (const CString& record : missing)
            if (OxDbObjectId id; const ErrorStatus status = add(table, record, id)) return status;
    }
    return eOk;
}

}  // namespace

// Reads an attached drawing. The usual notifications for reading a file come first. `beginAttach` then lets
// applications upgrade the drawing before objects of this drawing refer to it.
ErrorStatus OxDbDatabase::readXref(const char16_t* path, std::unique_ptr<OxDbDatabase>& drawing) {
    auto read = std::make_unique<OxDbDatabase>(false, true);
    if (const ErrorStatus status = read->readDwgFile(path)) return status;
    read->isAttached_ = true;
    notifyHostReactors(&OxRxEventReactor::beginAttach, this, read->originalFileName(), read.get());
    drawing = std::move(read);
    return eOk;
}

ErrorStatus OxDbDatabase::attachXref(const char16_t* path, const char16_t* name, OxDbObjectId& block) {
    block.setNull();
    std::unique_ptr<OxDbDatabase> drawing;
    if (const ErrorStatus status = readXref(path, drawing)) return status;
    ProvisionalBlock made;
    if (const ErrorStatus status = addBlock(*this, name, made.id)) return status;
    const SmartObject<OxDbBlockTableRecord> record(made.id, OxDb::kForWrite);
    if (!record) return record.status();
    record->setXrefPath(drawing->originalFileName());
    if (const ErrorStatus status = updateAttachedRecords(*this, name, drawing.get())) return status;
    record->setXrefDatabase(attached_.emplace_back(std::move(drawing)).get());
    block = made.keep();
    return eOk;
}

// Returns the stored path. If there is no file, but the folder of the drawing contains a file of the same name, returns
// that one: both files may have been moved together.
static CString findAttached(const OxDbDatabase& drawing, const CString& path) {
    const VyreFilename given(path), own(drawing.originalFileName());
    const VyreFilename beside = own.folder().append(given.fileName());
    return given.exists() || !beside.exists() || beside.isSamePath(own) ? path : beside.text();
}

void OxDbDatabase::loadXrefs() {
    std::vector<std::pair<OxDbObjectId, CString>> waiting;
    if (const SmartObject<OxDbSymbolTable> blocks(blockTableId()); blocks)
        for (const auto& entry : blocks->records())
            if (const SmartObject<OxDbBlockTableRecord> block(entry.id);
                block && !block->xrefDatabase() && !block->xrefPath().IsEmpty())
                waiting.emplace_back(entry.id, block->xrefPath());
    for (const auto& [id, path] : waiting) {
        std::unique_ptr<OxDbDatabase> drawing;
        if (readXref(findAttached(*this, path), drawing)) continue;
        // The path isn't data of the drawing, so the block doesn't have to be opened for write.
        const SmartObject<OxDbBlockTableRecord> block(id);
        if (!block) continue;
        const bool recordingWasOff = isUndoRecordingDisabled();
        disableUndoRecording(true);
        guardedCall([&] { return updateAttachedRecords(*this, block->getName(), drawing.get()); });
        disableUndoRecording(recordingWasOff);
        block->setXrefDatabase(attached_.emplace_back(std::move(drawing)).get());
    }
}

ErrorStatus OxDbDatabase::detachXref(OxDbObjectId block) {
    const SmartObject<OxDbBlockTableRecord> record(block, OxDb::kForWrite);
    if (!record) return record.status();
    if (record->xrefPath().IsEmpty()) return Quarn::eInvalidInput;
    if (const ErrorStatus status = record->erase()) return status;
    updateAttachedRecords(*this, record->getName(), nullptr);
    const OxDbDatabase* const shown = record->xrefDatabase();
    record->setXrefDatabase(nullptr);
    std::erase_if(attached_, [&](const auto& drawing) { return drawing.get() == shown; });
    return eOk;
}

ErrorStatus OxDbDatabase::bindXref(OxDbObjectId block, bool asInsert) {
    OxDbDatabase* source = nullptr;
    CString name;
    {
        const SmartObject<OxDbBlockTableRecord> record(block);
        if (!record) return record.status();
        source = record->xrefDatabase();
        name = record->getName();
    }
    const auto shown = std::ranges::find(attached_, source, &std::unique_ptr<OxDbDatabase>::get);
    if (shown == attached_.end()) return Quarn::eInvalidInput;

    OxDbIdMapping map;
    CloneOperation& copy = beginCopy(map, asInsert ? kBindAsInsert : kBind, *source, *this, binding);
    copy.setFilledBlock(block);
    map.assign({source->modelSpaceId(), block, false, true});
    const ErrorStatus status = copyObjects(
        map, *this, false,
        [&] {
            const ErrorStatus cloned = copy.cloneNamedObjectsForLater();
            return cloned ? cloned : copy.clone(modelSpaceOf(*source), block);
        },
        [&]() -> ErrorStatus {
            const SmartObject<OxDbBlockTableRecord> record(block, OxDb::kForWrite);
            if (!record) return record.status();
            std::unordered_map<std::uint64_t, OxDbObjectId> copies;
            for (std::size_t i = 0; i < map.size(); ++i) copies[map[i].source.handle().value()] = map[i].target;
            record->setBoundObjects(std::move(copies));
            record->setXrefDatabase(nullptr);
            return record->setXrefPath({});
        });
    if (status) return status;
    updateAttachedRecords(*this, name, nullptr);
    std::erase_if(attached_, [&](const auto& drawing) { return drawing.get() == source; });
    return eOk;
}
