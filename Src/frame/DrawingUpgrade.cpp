// Work that is postponed until all objects of a drawing have been read.
#include <utility>

#include "Utils/ModuleText.h"
#include "associative/OxDbAssoc.h"
#include "attributes/IVyreAttributeBin.h"
#include "attributes/ObjectAttributeBin.h"
#include "database/OxDbDatabase.h"
#include "docmanagement/base/StovraSlots.h"
#include "frame/VyreBaseServicesImp.h"
#include "frame/base/VyreDatabaseDataVyreBase.h"
#include "framework/KivAnchor.h"
#include "framework/KivDbEntity.h"
#include "framework/KivDrawingState.h"
#include "framework/KivObjectLists.h"
#include "settings/classes/VyreDbClassNode.h"
#include "settings/tree/VyreDbSettingsNode.h"
#include "utilities/VyreProgress.h"

static void notifyOfChangedAttributes(OxDbObjectId id, const KivULongList& attributeIds) {
    const SmartObject<OxDbObject> object(id);
    if (!object) return;
    // This allows writing even if the object is on a locked layer.
    const accessOxDbObjectForWrite writing(object.get());
    if (IVyreAttributeBin* const attributes = vyreGetAttributeBin(object.get()))
        static_cast<void>(attributes->prepareForWrite(attributeIds));
}

int VyreDatabaseDataVyreBase::applyIdLists() {
    const auto lists = std::exchange(idLists_, {});
    for (const auto& [object, attributeIds] : lists) {
        try {
            notifyOfChangedAttributes(object, attributeIds);
        } catch (...) {
            continue;  // a failure must not prevent the other notifications
        }
    }
    return static_cast<int>(lists.size());
}

int VyreDatabaseDataVyreBase::applyIdListsOf(OxDbDatabase* drawing) {
    auto* data = of(drawing);
    return data ? data->applyIdLists() : 0;
}

int VyreDatabaseDataVyreBase::upgradeRegisteredObjects() {
    if (upgradeIds_.empty()) return 0;
    const VyreProgressTask task(vyreText(21117), upgradeIds_.size());  // "Updating objects"
    int upgraded = 0;
    // Use a copy of the set: an upgrade may register further objects. They are upgraded by the next call.
    for (const OxDbObjectId id : std::set(upgradeIds_)) {
        OxDbObject* const object = id.isErased() ? nullptr : ObjectStore::objectOf(id);
        if (auto* upgradable = dynamic_cast<IVyreDwgUpgradeObject*>(object)) {
            const accessOxDbObjectForWrite writing(object);  // works on locked layers too
            upgradable->upgradeAfterOpen();
            ++upgraded;
        }
        VyreProgress::incProgressStatus();
    }
    return upgraded;
}

// Updates entities that are anchored to an object which was moved while the entities' module wasn't loaded. Most
// drawings have no anchored entities, so only search for them if there are some.
static void updateAnchoredEntities(OxDbDatabase* drawing) {
    const KivDrawingState* const state = KivDrawingState::of(drawing);
    if (!state || state->followers.empty()) return;
    for (const OxDbObjectId id : kivObjectsOfClass(drawing, KivObjectAnchor::desc())) {
        OxDbObjectId entity, followed;
        if (const SmartObject<KivObjectAnchor> anchor(id); anchor && anchor->hasMissedMove()) {
            entity = anchor->ownerId();
            followed = anchor->references().front().first;
        }
        const SmartObject<OxDbObject> object(followed);
        const OpenedObject<KivDbEntity> follower(entity, OxDb::kForNotify);
        if (object && follower) follower->ownerModified(*object);
    }
}

// Marks dependencies on objects that were erased while the dependencies couldn't be notified.
static void markErasedDependencies(const OxDbDatabase* drawing) {
    for (const OxDbObjectId id : kivObjectsOfClass(drawing, OxDbAssocDependency::desc())) {
        const SmartObject<OxDbAssocDependency> dependency(id);
        if (!dependency || !dependency->isObjectMissing()) continue;
        const accessOxDbObjectForWrite writing(dependency.get());
        dependency->setStatus(kAssocErased);
    }
}

void VyreBaseServicesImp::upgradeDatabaseObjects(OxDbDatabase* drawing) {
    VyreDatabaseDataVyreBase::applyIdListsOf(drawing);
    VyreDatabaseDataVyreBase* const data = getDatabaseData(drawing);
    if (!data || VyreDbTreeNode::getRootNode(drawing, false).isNull()) return;
    data->upgradeRegisteredObjects();
    updateAnchoredEntities(drawing);
    markErasedDependencies(drawing);
}

Quarn::ErrorStatus VyreDatabaseDataVyreBase::firstUseInit(OxDbDatabase* drawing) {
    if (!initPending_ || isDrawingUpkeepSuppressed()) return Quarn::eOk;
    const KivDrawingState* const state = KivDrawingState::of(drawing);
    initWaiting_ = state && state->updatesOff;
    if (initWaiting_) return Quarn::eOk;
    initPending_ = false;
    VyreDbClassNode::getContainer(drawing);
    runFirstUseCallbacks(drawing);
    VyreDbSettingsNode::getRootSettingsNode(drawing, true);
    return Quarn::eOk;
}
