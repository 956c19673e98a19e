/*
 * Keeps the entities of a block in order, and saves, reads and undoes the block. Loops pass each
 * id in the list through `holds`, so an id may stay there after its entity was erased or moved
 * away. Bringing an entity back goes through `placeOf` and `moveEntity`, whose undo record
 * `applyPartialUndo` plays back. The `places` map is only an index of the list and may be emptied
 * at any time.
 */
#include "database/OxDbBlockTableRecord.h"

#include "database/ObjectUndo.h"
#include "database/OxDbDatabase.h"
#include "database/OxDbEntity.h"
#include "runtime/HostRuntime.h"

OXRX_DEFINE_MEMBERS(OxDbBlockTableRecord)

static const HostClasses classes{{u"OxDbBlockTableRecord", u"OxDbSymbolTableRecord", oxrxCreate<OxDbBlockTableRecord>}};

Quarn::ErrorStatus OxDbBlockTableRecord::appendEntity(OxDbObjectId& id, OxDbEntity* entity) {
    // Read before `adopt`, which can change it. A new entity can't be in the list yet, so it needs
    // no search, and the index isn't built for it.
    const bool wasInDrawing = entity && entity->database();
    return adopt(*this, entity, id, [&] {
        const std::size_t former = wasInDrawing ? entities_.placeOf(id) : EntityList::none;
        // A returning entity is swapped with a null id at the end, so no other index shifts. If A
        // is appended again to A, B, C, the list becomes A, B, C, null and then null, B, C, A.
        entities_.append(former == EntityList::none ? id : OxDbObjectId());
        if (former != EntityList::none) moveEntity(former, entities_.ids.size() - 1);
    });
}

void OxDbBlockTableRecord::moveEntity(std::uint64_t from, std::uint64_t to) {
    assertWriteEnabled(false, true);
    if (OxDbDwgFiler* undo = undoFiler()) {
        // The target is written before the source, but `applyPartialUndo` reads the source first,
        // so the record describes the reverse move. A move from 0 to 3 is written as 3, 0 and read
        // as a move from 3 to 0.
        undo->writeAddress(desc());
        undo->writeUInt64(to);
        undo->writeUInt64(from);
    }
    entities_.move(from, to);
}

Quarn::ErrorStatus OxDbBlockTableRecord::applyPartialUndo(OxDbDwgFiler* filer, OxRxClass* recorder) {
    if (recorder != desc()) return OxDbSymbolTableRecord::applyPartialUndo(filer, recorder);
    std::uint64_t from = 0, to = 0;
    filer->readUInt64(from);
    if (const auto status = filer->readUInt64(to)) return status;
    // Using `moveEntity` here lets the reversed move write an undo record of its own, in the
    // opposite direction.
    moveEntity(from, to);
    return Quarn::eOk;
}

std::size_t OxDbBlockTableRecord::EntityList::placeOf(OxDbObjectId id) {
    if (places.empty()) {
        // Filled separately and swapped in when complete, so that an exception can't leave a
        // partial index that misses entities.
        std::unordered_map<OxDbObjectId, std::size_t> found;
        for (std::size_t place = 0; place < ids.size(); ++place) found[ids[place]] = place;
        places.swap(found);
    }
    const auto found = places.find(id);
    return found == places.end() ? none : found->second;
}

void OxDbBlockTableRecord::EntityList::append(OxDbObjectId id) {
    ids.push_back(id);
    if (places.empty()) return;
    // The id is already in the list, so a failure here must not reach the caller. An index without
    // it would make `placeOf` return `none`.
    try {
        places[id] = ids.size() - 1;
    } catch (const std::bad_alloc&) {
        places.clear();  // filled again by the next search
    }
}

void OxDbBlockTableRecord::EntityList::move(std::size_t from, std::size_t to) {
    if (from >= ids.size() || to >= ids.size()) return;
    std::swap(ids[from], ids[to]);
    // `find` adds nothing, so an empty index stays empty. A single new entry would make it look
    // complete to `placeOf`.
    if (const auto place = places.find(ids[to]); place != places.end()) place->second = to;
}

// Undo records of a block don't contain its entities. So if the block is replaced, its list needs a separate record.
Quarn::ErrorStatus OxDbBlockTableRecord::subHandOverTo(OxDbObject* newObject) {
    if (const auto status = OxDbSymbolTableRecord::subHandOverTo(newObject)) return status;
    constexpr auto list = [](OxDbObject& block) -> EntityList& {
        return static_cast<OxDbBlockTableRecord&>(block).entities_;
    };
    if (UndoLog* const log = ObjectAccess::undoRecording(*this))
        log->add(std::make_unique<MemberRecord<EntityList>>(objectId(), list, entities_));
    return Quarn::eOk;
}

OxDbBlockTableRecord::Entities OxDbBlockTableRecord::entities() const {
    assertReadEnabled();
    return Entities(*this);
}

// If a copy of a block is in no drawing, or its ids aren't translated yet, its list contains the entities of the
// original block.
bool OxDbBlockTableRecord::holds(OxDbObjectId entity) const {
    const OxDbObject* object = ObjectStore::objectOf(entity);
    if (!object || object->isErased()) return false;
    return objectId().isNull() || isObjectIdsInFlux() || object->ownerId() == objectId();
}

Quarn::ErrorStatus OxDbBlockTableRecord::getBlockReferenceIds(OxArray<OxDbObjectId>& ids) const {
    assertReadEnabled();
    if (!database()) return Quarn::eNoDatabase;
    for (const OxDbObjectId id : database()->blockReferences().referencesTo(objectId()))
        if (!id.isEffectivelyErased()) ids.append(id);
    return Quarn::eOk;
}

void OxDbBlockTableRecord::setXrefDatabase(OxDbDatabase* drawing) {
    xrefDatabase_ = drawing;
    // Null only removes the drawing. The path stays, so the block still names its file.
    if (!drawing) return;
    xrefPath_ = drawing->originalFileName();
    drawing->setXrefBlockId(objectId());
}

OxDbObjectId OxDbBlockTableRecord::boundObject(OxDbHandle handle) const {
    const auto found = boundObjects_.find(handle.value());
    // If undo has restored the path, the drawing isn't bound any more.
    return found == boundObjects_.end() || !xrefPath_.IsEmpty() ? OxDbObjectId() : found->second;
}

// Undo records don't contain the entities, because each entity has undo records of its own.
Quarn::ErrorStatus OxDbBlockTableRecord::dwgOutFields(OxDbDwgFiler* filer) const {
    if (const auto status = OxDbSymbolTableRecord::dwgOutFields(filer)) return status;
    FieldWriter record(filer);
    record.value(origin_);
    record.value(layoutId_);
    record.value(xrefPath_);
    if (filer->filerType() == OxDbDwgFiler::kUndoFiler) return record.status();

    // The count precedes the ids and must match them, so the ids are collected first. A list of
    // five with one erased entity and one that moved to another block gives a count of 3.
    std::vector<OxDbObjectId> held;
    for (const OxDbObjectId id : Entities(*this)) held.push_back(id);
    record.value(static_cast<std::uint32_t>(held.size()));
    for (const OxDbObjectId id : held) filer->writeHardOwnershipId(id);
    return record.status();
}

Quarn::ErrorStatus OxDbBlockTableRecord::dwgInFields(OxDbDwgFiler* filer) {
    if (const auto status = OxDbSymbolTableRecord::dwgInFields(filer)) return status;
    FieldReader record(filer);
    record.value(origin_);
    record.value(layoutId_);
    record.value(xrefPath_);
    if (filer->filerType() == OxDbDwgFiler::kUndoFiler) return record.status();

    EntityList read;
    std::uint32_t count = 0;
    record.value(count);
    // Stops at the first failure, however large the count is.
    for (std::uint32_t i = 0; i < count && !record.status(); ++i) {
        OxDbObjectId id;
        if (!filer->readHardOwnershipId(id) && !id.isNull()) read.append(id);
    }
    // If the fields of another block are copied to a block in a drawing, the block keeps its own entities.
    if (filer->filerType() != OxDbDwgFiler::kCopyFiler || !database()) entities_ = std::move(read);
    return record.status();
}
