#include "frame/ObjectFollower.h"

#include <new>

#include "database/ObjectHooks.h"
#include "dbobject/VyreDbEntity.h"
#include "framework/KivPropertySets.h"
#include "framework/KivSetupVars.h"
#include "projects/VyreProjectData.h"
#include "settings/base/DrawingSettings.h"
#include "settings/classes/VyreDbUserDefinedAttribute.h"
#include "settings/tree/DrawingSettingsData.h"

static void objectOutdated(OxDbObject& object, std::uint32_t keptAfter);

// An erased object can be added too, because it may swap its id with another object. Treat it as removed.
static void objectAddedOrRemoved(OxDbObject& object, bool comes) {
    comes = comes && !object.isErased();
    if (const auto* const entity = oxrxCast<VyreDbEntity>(&object)) {
        if (entity->impForRead()) entity->impForRead()->registerDataReference(!comes);
    } else if (auto* const node = oxrxCast<VyreDbTreeNode>(&object)) {
        if (node->isOnPathToSettings()) DrawingSettingsData::forget(node->database());
        // A new definition isn't in its place in the tree yet, so it looks up its type info itself later.
        auto* const definition = oxrxCast<VyreDbUserDefinedAttribute>(node);
        if (!definition || (comes && node->isNewObject())) return;
        try {
            definition->updateTypeInfoRegistration(comes);
        } catch (const std::bad_alloc&) {
            if (comes) throw;  // removing an object must not fail
        }
    } else if (const UndoLog& log = object.database()->undoLog();
               log.isReplaying() && object.isKindOf(KivPropertySetDefinition::desc())) {
        objectOutdated(object, log.replayedAfter());
    }
}

// When a data reference is updated from its source, the change isn't recorded for undo. So an undo step may restore
// older data. In that case, the reference has to copy the data of its source again.
static void objectOutdated(OxDbObject& object, std::uint32_t keptAfter) {
    // A later update may have added property sets with this definition to any data reference, so check all references.
    if (object.isKindOf(KivPropertySetDefinition::desc()))
        if (const DrawingReferences* const references = DrawingReferences::of(object.database()))
            for (const auto& [handle, id] : std::set(references->bySource))
                if (OxDbObject* const reference = ObjectStore::objectOf(id)) objectOutdated(*reference, keptAfter);

    const OxDbObject* owner = &object;
    // A property set is at most three levels below its entity.
    for (int level = 0; owner && !owner->asEntity() && level < 3; ++level)
        owner = ObjectStore::objectOf(owner->ownerId());
    const auto* const entity = dynamic_cast<const VyreDbEntity*>(owner ? owner->asEntity() : nullptr);
    const VyreImpEnt* const data = entity ? entity->impForRead() : nullptr;
    if (!data || data->referenceState().unrecordedUpdate <= keptAfter) return;
    data->markSourceDataOutdated();
    data->registerDataReference(entity->isErased());
}

static void objectErased(OxDbObject& object, bool) {
    VyreDbTreeNode::dropAllCachedAttributes();  // they may refer to this object
    const auto* const node = oxrxCast<VyreDbTreeNode>(&object);
    if (node && node->isOnPathToSettings()) DrawingSettingsData::forget(node->database());
    // Undo and redo may add or remove a whole property set without reporting that the data of an object has changed.
    if (const UndoLog& log = object.database()->undoLog(); log.isReplaying() && !object.asEntity())
        objectOutdated(object, log.replayedAfter());
}

// If undo changes the drawing's unit or scale, which are set-up variables, the entities that watch the drawing's
// settings must be drawn again. Don't call `attributeChanged`: if an entity changed its data when the setting changed,
// undo has already restored them.
static void objectRestored(OxDbObject& object) {
    if (object.isA() != KivSetupVars::desc()) return;
    const SmartObject<VyreDbTreeNode> settings(getRootSettingsNodeId(object.database(), false));
    if (!settings) return;
    std::set<OxDbObjectId> watchers;
    for (const auto& [attribute, watcher] : settings->watchers().all()) watchers.insert(watcher);
    for (const OxDbObjectId id : watchers) {
        const SmartObject<OxDbEntity> entity(id);
        if (!entity) continue;
        const accessOxDbObjectForWrite writing(entity.get());  // even if its layer is locked
        entity->recordGraphicsModified();
    }
}

void startFollowingObjects() {
    objectHooks().followers[ObjectHooks::Module] = {.erased = objectErased,
                                                    .appended = objectAddedOrRemoved,
                                                    .outdated = objectOutdated,
                                                    .restored = objectRestored};
}

void stopFollowingObjects() {
    objectHooks().followers[ObjectHooks::Module] = {};
}
