#include "projects/VyreProjectData.h"

#include <algorithm>

#include "database/OxDbDatabase.h"
#include "dbobject/VyreDbEntity.h"
#include "frame/base/VyreDatabaseDataVyreBase.h"
#include "host/OxDbHostApplicationServices.h"
#include "projects/VyreObjectAccess.h"

// The drawing whose project data was last asked for.
static OxDbDatabase* lastDrawing = nullptr;

DrawingReferences::DrawingReferences(VyreDatabaseDataVyreBase& data) : project(data.database()) {}

DrawingReferences* DrawingReferences::of(OxDbDatabase* drawing) {
    auto* const data = VyreDatabaseDataVyreBase::of(drawing ? drawing : oxdbWorkingDatabase());
    return data ? &data->parts.get<DrawingReferences>() : nullptr;
}

void DrawingReferences::noteSilentUpdate(OxDbObjectId reference) {
    const std::size_t done = reference.database()->undoLog().position();
    // A new change has dropped what could be brought back.
    silentUpdates_[reference] = {done, done == replayed_.done ? replayed_.undone : 0};
}

void DrawingReferences::noteReplayed(OxDbDatabase& drawing, const std::vector<OxDbObjectId>& objects, UndoCounts left,
                                     bool redone) {
    auto* const data = VyreDatabaseDataVyreBase::of(&drawing);
    DrawingReferences* const references = data ? data->parts.find<DrawingReferences>() : nullptr;
    if (!references) return;
    references->replayed_ = left;
    if (references->silentUpdates_.empty()) return;
    for (const OxDbObjectId id : objects) {
        // Property sets lie below their entity. No way up is longer than there are objects, unless owners form a ring.
        const OxDbObject* object = ObjectStore::objectOf(id);
        for (std::size_t steps = drawing.objects().size(); object && !object->asEntity() && steps > 0; --steps)
            object = ObjectStore::objectOf(object->ownerId());
        const auto* const entity = dynamic_cast<const VyreDbEntity*>(object);
        const auto update = references->silentUpdates_.find(entity ? entity->objectId() : OxDbObjectId());
        if (update == references->silentUpdates_.end()) continue;
        const UndoCounts& then = update->second;
        if (redone ? left.undone >= then.undone : left.done >= then.done) continue;
        VyreDataShortcutKey* const key = entity->isDataReference() ? entity->impForRead()->referenceKey() : nullptr;
        if (!key) continue;
        key->timeStamp = {};  // of no known state of the source
        key->isSynchronized = false;
        entity->impForRead()->referenceState().status = 0;
        FileTimeCache::removeFileTime(entity->objectId().value());
    }
    // What comes there next is newer than the updates.
    for (auto& [id, then] : references->silentUpdates_)
        then = {std::min(then.done, left.done), std::min(then.undone, left.undone)};
    std::erase_if(references->silentUpdates_,
                  [](const auto& update) { return !update.second.done && !update.second.undone; });
}

VyreProjectData::~VyreProjectData() {
    for (const auto& [id, key] : references_) FileTimeCache::removeFileTime(id.value());
    if (lastDrawing == drawing_) lastDrawing = nullptr;  // another drawing may get its address
}

VyreProjectData* VyreProjectData::getProjectData(OxDbDatabase* drawing) {
    DrawingReferences* const references = DrawingReferences::of(drawing);
    if (!references) return nullptr;
    lastDrawing = references->project.drawing_;
    return &references->project;
}

bool notifySynchronizedReference(const OxDbObjectId& id, VyreProjectData* project) {
    const SmartObject<VyreDbEntity> entity(id);
    if (!entity || !entity->isDataReference() || entity->skipsDataReferenceUpdate()) return true;
    if (!entity->applyPendingDataReferenceUpdate() || !project) return true;
    const VyreDataShortcutKey* const key = entity->dataShortcutKey();
    project->referenceSynchronized(id, key ? key->masterFileId : -1, key ? key->version : -1);
    return true;
}

void VyreProjectData::processModelSpace(OxDbDatabase* drawing) {
    VyreObjectAccess::findObject(drawing,
                                 [this](OxDbObject& object) { notifySynchronizedReference(object.objectId(), this); });
}

// --- listed objects ---

void VyreProjectData::removeListedObject(std::uint64_t id) {
    std::erase_if(listedObjects_, [id](const ListedObject& object) { return object.id == id; });
}

void VyreProjectData::setListedObjectState(std::uint64_t id, std::int32_t state) {
    const auto found = std::ranges::find(listedObjects_, id, &ListedObject::id);
    if (found != listedObjects_.end()) found->state = state;
}

void VyreProjectData::collectSourceMasterFileIds(std::vector<std::int64_t>& ids) const {
    if (listedObjects_.empty() || !lastDrawing) return;
    VyreDataShortcuts* const shortcuts = VyreDataShortcuts::getDataShortcuts(lastDrawing);
    if (!shortcuts) return;
    for (const ListedObject& object : listedObjects_) {
        const SmartObject<VyreDbEntity> entity{OxDbObjectId(object.id)};
        const VyreDataShortcutKey* const key = entity ? entity->dataShortcutKey() : nullptr;
        const VyreDataShortcutValue* const value = key ? shortcuts->findValue(*key, true) : nullptr;
        if (value && std::ranges::find(ids, value->sourceDrawingMasterFileId) == ids.end())
            ids.push_back(value->sourceDrawingMasterFileId);
    }
}
