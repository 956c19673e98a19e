#include "frame/ObjectFollower.h"

#include <new>

#include "database/ObjectHooks.h"
#include "dbobject/VyreDbEntity.h"
#include "projects/VyreProjectData.h"
#include "settings/classes/VyreDbUserDefinedAttribute.h"
#include "settings/tree/DrawingSettingsData.h"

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
    }
}

static void objectErased(OxDbObject& object, bool) {
    const auto* const node = oxrxCast<VyreDbTreeNode>(&object);
    if (node && node->isWayToSettings()) DrawingSettingsData::forget(node->database());
}

void followObjects() {
    objectHooks().followers[ObjectHooks::Module] = {
        .erased = objectErased, .appended = objectComesOrGoes, .replayed = DrawingReferences::noteReplayed};
}

void leaveObjects() {
    objectHooks().followers[ObjectHooks::Module] = {};
}
