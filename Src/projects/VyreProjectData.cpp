/*
 * Keeps the state of the data references in each drawing. `DrawingReferences` watches its drawing
 * as a reactor, and when the drawing unit changes, it marks the references outdated and registers
 * them again. `VyreProjectData` records which versions the references were synchronized with and
 * keeps a list of objects, from which it collects the master file ids of their sources.
 */
#include "projects/VyreProjectData.h"

#include <algorithm>

#include "database/OxDbDatabase.h"
#include "dbobject/VyreDbEntity.h"
#include "frame/base/VyreDatabaseDataVyreBase.h"
#include "framework/KivSetupVars.h"
#include "host/OxDbHostApplicationServices.h"
#include "projects/VyreObjectAccess.h"
#include "settings/tree/VyreDbRootSettingsNode.h"
#include "units/VyreUnitConverter.h"

DrawingReferences* DrawingReferences::of(OxDbDatabase* drawing) {
    // Null stands for the working database. The result is null if the database has no data
    // attached.
    auto* const data = VyreDatabaseDataVyreBase::of(drawing ? drawing : oxdbWorkingDatabase());
    return data ? &data->parts.get<DrawingReferences>() : nullptr;
}

DrawingReferences::DrawingReferences(VyreDatabaseDataVyreBase& data) : drawing_(*data.database()) {
    // The destructor uses the drawing again to remove the reactor, so the drawing must outlive
    // this object.
    drawing_.addReactor(this);
}

DrawingReferences::~DrawingReferences() {
    drawing_.removeReactor(this);
}

static bool containsUnits(const OxDbObject& object) {
    const OxRxClass* const type = object.isA();
    // Compares the exact class, so objects of derived classes don't count.
    return type == KivSetupVars::desc() || type == VyreDbRootSettingsNode::desc();
}

void DrawingReferences::followUnit() {
    const auto present = VyreUnitConverter::getDrawingUnits(&drawing_, false);
    // `units_` is empty at the first call, so `value_or` yields the present unit and nothing
    // happens. After a change from feet to metres, the exchange returns feet, which differs from
    // metres, and the references are processed.
    if (std::exchange(units_, present).value_or(present) == present) return;
    // Walks a copy, so that registering a reference may change the project's own map during the
    // loop.
    for (const auto& [id, key] : std::map(project.references())) {
        const SmartObject<VyreDbEntity> reference(id);
        // References that are being copied from another drawing still have the lengths in its unit. They are checked at
        // the end of the copy (frame/CopiesBetweenDrawings.cpp).
        if (!reference || reference->isObjectIdsInFlux()) continue;
        reference->impForRead()->markSourceDataOutdated();
        reference->impForRead()->registerDataReference(false);
    }
}

// The first call of `followUnit` only stores the unit. This call ensures that it is the unit before the change.
void DrawingReferences::objectOpenedForModify(const OxDbDatabase*, const OxDbObject* object) {
    if (containsUnits(*object)) followUnit();
}

// Undo, redo and aborted transactions also cause this notification.
void DrawingReferences::objectModified(const OxDbDatabase*, const OxDbObject* object) {
    if (!containsUnits(*object)) return;
    forgetDrawingUnits(&drawing_);  // after undo, the cached units are still the former ones
    followUnit();
}

VyreProjectData::~VyreProjectData() {
    // The cache is keyed by object id and isn't owned by this object, so its entries would
    // otherwise remain.
    for (const auto& [id, key] : references_) FileTimeCache::removeFileTime(id.value());
}

VyreProjectData* VyreProjectData::getProjectData(OxDbDatabase* drawing) {
    DrawingReferences* const references = DrawingReferences::of(drawing);
    return references ? &references->project : nullptr;
}

// The result is true in every case, even if the entity can't be opened or isn't a reference, so it
// doesn't tell whether an update took place.
bool notifySynchronizedReference(const OxDbObjectId& id, VyreProjectData* project) {
    const SmartObject<VyreDbEntity> entity(id);
    if (!entity || !entity->isDataReference() || entity->skipsDataReferenceUpdate()) return true;
    // The pending update is applied even without a project. Only the record of it is then left
    // out.
    if (!entity->applyPendingDataReferenceUpdate() || !project) return true;
    const VyreDataShortcutKey* const key = entity->dataShortcutKey();
    // The key is read after the update, and -1 stands for the id and version of a missing key.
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
    // An unknown id is ignored.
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
        // Ids that the caller already had in the list count as duplicates too: with 9 in the list,
        // sources 7, 7 and 9 add only 7.
        if (std::ranges::find(ids, id) == ids.end()) ids.push_back(id);
    }
}
