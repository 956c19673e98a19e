#include "projects/VyreProjectData.h"

#include <algorithm>

#include "database/OxDbDatabase.h"
#include "dbobject/VyreDbEntity.h"
#include "frame/base/VyreDatabaseDataVyreBase.h"
#include "host/OxDbHostApplicationServices.h"
#include "projects/VyreObjectAccess.h"

// The drawing for which `getProjectData` was last called.
static OxDbDatabase* lastDrawing = nullptr;

DrawingReferences::DrawingReferences(VyreDatabaseDataVyreBase& data) : project(data.database()) {}

DrawingReferences* DrawingReferences::of(OxDbDatabase* drawing) {
    auto* const data = VyreDatabaseDataVyreBase::of(drawing ? drawing : oxdbWorkingDatabase());
    return data ? &data->parts.get<DrawingReferences>() : nullptr;
}

VyreProjectData::~VyreProjectData() {
    for (const auto& [id, key] : references_) FileTimeCache::removeFileTime(id.value());
    if (lastDrawing == drawing_) lastDrawing = nullptr;  // another drawing may get the same address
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
