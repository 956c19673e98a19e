#include "associative/AssocNotices.h"

#include <algorithm>
#include <map>
#include <unordered_map>

#include "associative/OxDbAssoc.h"
#include "database/CloneOperation.h"
#include "database/ObjectAccess.h"
#include "database/ObjectHooks.h"
#include "database/OxDbDatabase.h"
#include "filers/DwgRecorder.h"
#include "runtime/FirstException.h"
#include "runtime/OxRxEvent.h"

using Quarn::ErrorStatus;

// --- changes that an action makes itself ---

namespace {

// An action, and an object that it reads or writes. The object was changed, but is still open. So listeners are
// notified of the change later, possibly only at the end of a transaction. `seenObjects` stores the object's fields at
// the end of the action. If they are still the same at the notification, nothing has changed the object since then.
struct SeenObject {
    OxDbObjectId object, action;
    auto operator<=>(const SeenObject&) const = default;
};
std::map<SeenObject, DwgRecord>& seenObjects() {
    static auto& objects = *new std::map<SeenObject, DwgRecord>;
    return objects;
}

DwgRecord fieldsOf(const OxDbObject& object) {
    DwgRecord fields;
    DwgRecorder filer(fields, OxDbDwgFiler::kUndoFiler, object.database());
    const ScopedReadAccess access(object);
    object.dwgOutFields(&filer);
    return fields;
}

const OxDbObject* changedObject(OxDbObjectId id) {
    const ObjectStore::Slot* const slot = ObjectStore::slotOf(id);
    return slot && slot->object && slot->object->isModified() ? slot->object : nullptr;
}

}  // namespace

AssocEvaluationScope* AssocEvaluationScope::innermost_ = nullptr;

void AssocEvaluationScope::rememberChanges() const {
    // Remove objects that were closed without a notification. A transaction may hold thousands of other objects, so
    // this is only done when the number of objects has doubled.
    static std::size_t enough = 0;
    if (seenObjects().size() >= enough) {
        std::erase_if(seenObjects(), [](const auto& seen) { return !changedObject(seen.first.object); });
        enough = 2 * seenObjects().size();
    }
    const SmartObject<OxDbAssocAction> action(action_);
    OxDbObjectIdArray objects;
    if (action) action->dependentObjects(true, true, objects);
    for (const OxDbObjectId id : objects)
        if (const OxDbObject* const object = changedObject(id)) seenObjects()[{id, action_}] = fieldsOf(*object);
}

bool AssocEvaluationScope::isRunning(OxDbObjectId action) {
    const AssocEvaluationScope* scope = innermost_;
    while (scope && scope->action_ != action) scope = scope->outer_;
    return scope;
}

bool AssocEvaluationScope::isOwnChange(const OxDbObject& object, OxDbObjectId action) {
    if (innermost_ && innermost_->action_ == action) return true;
    const auto seen = seenObjects().find({object.objectId(), action});
    return seen != seenObjects().end() && seen->second == fieldsOf(object);
}

void AssocEvaluationScope::forget(OxDbObjectId object) {
    auto& seen = seenObjects();
    if (seen.empty()) return;
    const auto first = seen.lower_bound({object, {}});
    seen.erase(first, std::find_if(first, seen.end(), [&](const auto& s) { return s.first.object != object; }));
}

// --- modified and erased objects ---

// Returns whether dependencies must be notified of a change to the object. Undo restores their statuses itself.
static bool hasFollowers(const OxDbObject& object) {
    return hasAssocDependencies(object.objectId()) && !object.database()->undoLog().isReplaying();
}

// Calls `tell` for each dependency on the object, even if an earlier call throws.
template <class Tell>
static void notifyDependencies(const OxDbObject& object, Tell&& tell) {
    OxDbObjectIdArray ids;
    OxDbAssocDependency::dependenciesOnObject(object.objectId(), true, true, ids);
    FirstException thrown;
    for (const OxDbObjectId id : ids)
        if (const SmartObject<OxDbAssocDependency> dependency(id, OxDb::kForWrite); dependency)
            thrown.during([&] { tell(*dependency); });
    thrown.leave();
}

static void notifyOfChange(const OxDbObject& object, OxDbAssocDependency& dependency) {
    if (!dependency.isRead()) return;
    dependency.modified(&object);
    if (AssocEvaluationScope::isOwnChange(object, dependency.ownerId())) return;
    bool isRelevant = true;
    const SmartObject<OxDbAssocAction> action(dependency.ownerId());
    if (const SmartObject<OxDbAssocActionBody> body(action ? action->actionBody() : OxDbObjectId()); body)
        body->isDependencyChangeRelevant(&dependency, isRelevant);
    if (isRelevant) dependency.setStatus(kAssocChanged);
}

static void objectModified(OxDbObject& object) {
    FirstException thrown;
    if (hasFollowers(object) && !object.isErased())
        thrown.during(
            [&] { notifyDependencies(object, [&](auto& dependency) { notifyOfChange(object, dependency); }); });
    AssocEvaluationScope::forget(object.objectId());
    thrown.leave();
}

static void objectErased(OxDbObject& object, bool erasing) {
    if (hasFollowers(object))
        notifyDependencies(object, [&](auto& dependency) { dependency.erased(&object, erasing); });
}

void watchAssocObjects() {
    objectHooks().followers[ObjectHooks::Associative] = {.modified = objectModified, .erased = objectErased};
}

// --- copies ---

namespace {

OxDbObjectId cloneOf(const OxDbIdMapping& map, OxDbObjectId source) {
    OxDbIdPair pair{source, {}};
    return map.compute(pair) && pair.isCloned ? pair.target : OxDbObjectId();
}

// Copies actions together with objects. An action is copied if everything that it writes is copied. If it writes
// nothing, everything that it reads must be copied.
class CopyListener final : public OxRxEventReactor {
public:
    void beginDeepCloneXlation(OxDbIdMapping& map, ErrorStatus* status) override {
        // For each action that isn't copied, an object that prevents this because it isn't copied itself. Avoids
        // repeated searches if many objects belong to the same action.
        std::unordered_map<OxDbObjectId, OxDbObjectId> heldBack;
        // Copied actions are added to the map too, so the loop also reaches them.
        for (std::size_t i = 0; i < map.size() && !*status; ++i) {
            const OxDbIdPair pair = map[i];
            if (!pair.isCloned) continue;
            OxDbObjectIdArray actions;
            OxDbAssocAction::actionsOnObject(pair.source, true, true, actions);
            for (const OxDbObjectId id : actions) {
                OxDbObjectId& by = heldBack[id];
                if (*status || !cloneOf(map, id).isNull() || (!by.isNull() && cloneOf(map, by).isNull())) continue;
                by = findUncopiedObject(map, id);
                if (by.isNull()) *status = clone(map, id);
            }
            if (const SmartObject<OxDbAssocActionBody> body(pair.source); body) {
                OxDbObjectIdArray owners;
                body->collectOwnerForCopy(nullptr, owners);
                for (const OxDbObjectId id : owners)
                    if (!*status) *status = clone(map, id);
            }
        }
    }

    void endDeepClone(OxDbIdMapping& map) override {
        for (std::size_t i = 0; i < map.size(); ++i) {
            const OxDbIdPair pair = map[i];
            if (!pair.isCloned) continue;
            // Test the class before opening the clone, because opening takes as long as copying, and most clones have
            // other classes.
            if (pair.target.isKindOf(OxDbAssocDependency::desc())) updateCopiedDependency(map, pair);
            if (pair.target.isKindOf(OxDbAssocActionBody::desc())) dropInvalidDependencies(pair.target);
            if (pair.target.isKindOf(OxDbAssocAction::desc())) enterInNetwork(map, pair.target);
            notifyDependenciesOfCopy(pair);
        }
    }

private:
    // Returns an object that prevents the action from being copied, or null.
    static OxDbObjectId findUncopiedObject(const OxDbIdMapping& map, OxDbObjectId id) {
        const SmartObject<OxDbAssocAction> action(id);
        if (!action) return id;
        OxDbObjectIdArray objects;
        action->dependentObjects(false, true, objects);
        if (objects.isEmpty()) action->dependentObjects(true, false, objects);
        for (const OxDbObjectId object : objects)
            if (cloneOf(map, object).isNull()) return object;
        return {};
    }

    static ErrorStatus clone(OxDbIdMapping& map, OxDbObjectId id) {
        OxDbIdPair pair{id, {}};
        if (id.isNull() || id.isErased() || map.compute(pair)) return Quarn::eOk;
        OxDbDatabase* target = nullptr;
        map.destination(target);
        const SmartObject<OxDbObject> action(id);
        const OxDbObjectId network = !target || target == id.database()
                                         ? action->ownerId()
                                         : OxDbAssocNetwork::getInstanceFromObject(target->modelSpaceId(), true, true);
        if (network.isNull()) return Quarn::eOk;
        OxDbObjectIdArray ids;
        ids.append(id);
        if (const ErrorStatus status = map.operation()->clone(ids, network)) return status;
        return map.operation()->followPointers();
    }

    // Marks the action as changed if its dependency has lost its object, or has a different one. This happens if the
    // object wasn't copied to the other drawing, or if an object of that drawing was used instead.
    static void updateCopiedDependency(const OxDbIdMapping& map, const OxDbIdPair& pair) {
        const SmartObject<OxDbAssocDependency> source(pair.source), clone(pair.target);
        if (!source || !clone || source->dependsOn().isNull()) return;
        const OxDbObjectId former = source->dependsOn(), present = clone->dependsOn();
        if (!present.isNull() && (present == former || present == cloneOf(map, former))) return;
        const SmartObject<OxDbAssocAction> action(clone->ownerId());
        const SmartObject<OxDbAssocActionBody> body(action ? action->actionBody() : OxDbObjectId());
        if (!body) return;
        if (present.isNull()) body->removeDependency(pair.target, true);
        body->setStatus(kAssocChanged);
    }

    static void dropInvalidDependencies(OxDbObjectId id) {
        if (const SmartObject<OxDbAssocActionBody> body(id, OxDb::kForWrite); body) body->removeInvalidDependencies();
    }

    // The network already owns the clone, but its list doesn't contain the clone yet.
    static void enterInNetwork(const OxDbIdMapping& map, OxDbObjectId id) {
        const SmartObject<OxDbAssocAction> action(id, OxDb::kForWrite);
        if (!action) return;
        // Exploding a block transforms the copied objects, so the action must run again.
        if (map.deepCloneContext() == OxDbIdMapping::kExplode) action->setStatus(kAssocChanged, false);
        if (const SmartObject<OxDbAssocNetwork> network(action->ownerId(), OxDb::kForWrite); network)
            network->addAction(id, false);
    }

    static void notifyDependenciesOfCopy(const OxDbIdPair& pair) {
        if (!hasAssocDependencies(pair.source)) return;
        OxDbObjectIdArray ids;
        OxDbAssocDependency::dependenciesOnObject(pair.source, true, true, ids);
        const SmartObject<OxDbObject> source(pair.source), copy(pair.target);
        for (const OxDbObjectId id : ids)
            if (const SmartObject<OxDbAssocDependency> dependency(id, OxDb::kForWrite); dependency && source && copy)
                dependency->copied(source.get(), copy.get());
    }
};

}  // namespace

void watchAssocCopies() {
    static CopyListener& listener = *new CopyListener;
    oxrxEvent()->addReactor(&listener);
}
