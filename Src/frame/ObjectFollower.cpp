#include "frame/ObjectFollower.h"

#include <new>

#include "database/ObjectHooks.h"
#include "dbobject/VyreDbEntity.h"
#include "framework/KivPropertySets.h"
#include "projects/VyreProjectData.h"
#include "settings/classes/VyreDbUserDefinedAttribute.h"
#include "settings/tree/DrawingSettingsData.h"

static void objectOutdated(OxDbObject& object, std::uint32_t keptAfter);

// An erased object may trade ids too.
static void objectComesOrGoes(OxDbObject& object, bool comes) {
    comes = comes && !object.isErased();
    if (const auto* const entity = oxrxCast<VyreDbEntity>(&object)) {
        if (entity->impForRead()) entity->impForRead()->registerDataReference(!comes);
    } else if (auto* const node = oxrxCast<VyreDbTreeNode>(&object)) {
        if (node->isWayToSettings()) DrawingSettingsData::forget(node->database());
        // A new one isn't in its place yet, and finds its type info by itself.
        auto* const definition = oxrxCast<VyreDbUserDefinedAttribute>(node);
        if (!definition || (comes && node->isNewObject())) return;
        try {
            definition->comeOrGo(comes);
        } catch (const std::bad_alloc&) {
            if (comes) throw;  // nothing keeps it from leaving
        }
    } else if (const UndoLog& log = object.database()->undoLog();
               log.isReplaying() && object.isKindOf(KivPropertySetDefinition::desc())) {
        objectOutdated(object, log.replayedAfter());
    }
}

// References take new data without an undo step, so an older step may bring back older ones. They are taken anew.
static void objectOutdated(OxDbObject& object, std::uint32_t keptAfter) {
    // Later updates may have given references property sets that use this definition.
    if (object.isKindOf(KivPropertySetDefinition::desc()))
        if (const DrawingReferences* const references = DrawingReferences::of(object.database()))
            for (const auto& [handle, id] : std::set(references->bySource))
                if (OxDbObject* const reference = ObjectStore::objectOf(id)) objectOutdated(*reference, keptAfter);

    const OxDbObject* owner = &object;
    for (int level = 0; owner && !owner->asEntity() && level < 3; ++level)  // a property set lies so far below
        owner = ObjectStore::objectOf(owner->ownerId());
    const auto* const entity = dynamic_cast<const VyreDbEntity*>(owner ? owner->asEntity() : nullptr);
    const VyreImpEnt* const data = entity ? entity->impForRead() : nullptr;
    if (!data || data->referenceState().unrecordedUpdate <= keptAfter) return;
    data->forgetTakenData();
    data->registerDataReference(entity->isErased());
}

static void objectErased(OxDbObject& object, bool) {
    const auto* const node = oxrxCast<VyreDbTreeNode>(&object);
    if (node && node->isWayToSettings()) DrawingSettingsData::forget(node->database());
    // Whole property sets come and go without a word of changed data.
    if (const UndoLog& log = object.database()->undoLog(); log.isReplaying() && !object.asEntity())
        objectOutdated(object, log.replayedAfter());
}

void followObjects() {
    objectHooks().followers[ObjectHooks::Module] = {
        .erased = objectErased, .appended = objectComesOrGoes, .outdated = objectOutdated};
}

void leaveObjects() {
    objectHooks().followers[ObjectHooks::Module] = {};
}
