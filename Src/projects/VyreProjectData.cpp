#include "projects/VyreProjectData.h"

#include <algorithm>

#include "dbobject/VyreDbEntity.h"
#include "frame/base/VyreDatabaseDataVyreBase.h"
#include "host/OxDbHostApplicationServices.h"
#include "projects/VyreObjectAccess.h"

DrawingReferences* DrawingReferences::of(OxDbDatabase* drawing) {
    auto* const data = VyreDatabaseDataVyreBase::of(drawing ? drawing : oxdbWorkingDatabase());
    return data ? &data->parts.get<DrawingReferences>() : nullptr;
}

VyreProjectData::~VyreProjectData() {
    for (const auto& [id, key] : references_) FileTimeCache::removeFileTime(id.value());
}

VyreProjectData* VyreProjectData::getProjectData(OxDbDatabase* drawing) {
    DrawingReferences* const references = DrawingReferences::of(drawing);
    return references ? &references->project : nullptr;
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
    for (const ListedObject& object : listedObjects_) {
        const SmartObject<VyreDbEntity> entity{OxDbObjectId(object.id)};
        if (!entity || !entity->isDataReference() || !entity->dataShortcutKey()) continue;
        const VyreDataShortcutKey& key = *entity->dataShortcutKey();
        VyreDataShortcuts* const shortcuts = VyreDataShortcuts::getDataShortcuts(entity->database());
        const VyreDataShortcutValue* const published = shortcuts ? shortcuts->findValue(key, false) : nullptr;
        // The collection doesn't contain the shortcuts of projects on the server. The key then has the id.
        const bool isKnown = published && published->sourceDrawingMasterFileId >= 0;
        const std::int64_t id = isKnown ? published->sourceDrawingMasterFileId : key.masterFileId;
        if (std::ranges::find(ids, id) == ids.end()) ids.push_back(id);
    }
}
