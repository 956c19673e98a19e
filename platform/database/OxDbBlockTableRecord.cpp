#include "database/OxDbBlockTableRecord.h"

#include "database/OxDbBlockReference.h"
#include "database/OxDbDatabase.h"
#include "runtime/HostRuntime.h"

OXRX_DEFINE_MEMBERS(OxDbBlockTableRecord)

static const HostClasses classes{{u"OxDbBlockTableRecord", u"OxDbSymbolTableRecord", oxrxCreate<OxDbBlockTableRecord>}};

Quarn::ErrorStatus OxDbBlockTableRecord::appendEntity(OxDbObjectId& id, OxDbEntity* entity) {
    const bool wasInDrawing = entity && entity->database();
    return adopt(*this, entity, id, [&] {
        if (wasInDrawing) std::erase(entities_, id);  // it may have been here before
        entities_.push_back(id);
    });
}

OxDbBlockTableRecord::Entities OxDbBlockTableRecord::entities() const {
    assertReadEnabled();
    return Entities(*this);
}

// A copy of a block that is in no drawing, or whose ids await translation, still lists the original's entities.
bool OxDbBlockTableRecord::holds(OxDbObjectId entity) const {
    const OxDbObject* object = ObjectStore::objectOf(entity);
    if (!object || object->isErased()) return false;
    return objectId().isNull() || isObjectIdsInFlux() || object->ownerId() == objectId();
}

Quarn::ErrorStatus OxDbBlockTableRecord::getBlockReferenceIds(OxArray<OxDbObjectId>& ids) const {
    assertReadEnabled();
    if (!database()) return Quarn::eNoDatabase;
    const ObjectStore& objects = database()->objects();
    for (std::size_t i = 0; i < objects.size(); ++i) {
        const auto* reference = dynamic_cast<const OxDbBlockReference*>(ObjectStore::objectOf(objects.idAt(i)));
        if (reference && reference->blockTableRecord_ == objectId() && !objects.idAt(i).isEffectivelyErased())
            ids.append(objects.idAt(i));
    }
    return Quarn::eOk;
}

// An undo record leaves the entities out: each has its own.
Quarn::ErrorStatus OxDbBlockTableRecord::dwgOutFields(OxDbDwgFiler* filer) const {
    if (const auto status = OxDbSymbolTableRecord::dwgOutFields(filer)) return status;
    FieldWriter record(filer);
    record.value(origin_);
    record.value(layoutId_);
    if (filer->filerType() == OxDbDwgFiler::kUndoFiler) return record.status();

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
    if (filer->filerType() == OxDbDwgFiler::kUndoFiler) return record.status();

    entities_.clear();
    std::uint32_t count = 0;
    record.value(count);
    for (std::uint32_t i = 0; i < count && !record.status(); ++i) {
        OxDbObjectId id;
        if (!filer->readHardOwnershipId(id) && !id.isNull()) entities_.push_back(id);
    }
    return record.status();
}
