#include "framework/KivFollowers.h"

#include <utility>

#include "database/ObjectHooks.h"
#include "framework/KivAnchor.h"
#include "framework/KivDbEntity.h"
#include "framework/KivDrawingState.h"
#include "framework/KivImpEnt.h"
#include "runtime/FirstException.h"
#include "runtime/ScopedValue.h"

Quarn::ErrorStatus KivFollowers::registerReferences(OxDbObjectId follower, const std::vector<OxDbObjectId>& objects) {
    if (follower.isNull()) return Quarn::eNullObjectId;
    for (const OxDbObjectId object : objects) {
        if (object.isNull()) return Quarn::eNullObjectId;
        if (object.isErased()) return Quarn::eWasErased;
    }
    registerWithoutCheck(follower, objects);
    return Quarn::eOk;
}

void KivFollowers::registerWithoutCheck(OxDbObjectId follower, const std::vector<OxDbObjectId>& objects,
                                        OxDbObjectId anchor) {
    if (const auto known = references_.find(follower); known != references_.end() && anchor.isNull())
        anchor = known->second.anchor;
    if (objects.empty()) return unregister(follower);
    // Add the new registration before removing the old one, so that the old one is kept if memory runs out.
    Registration made{++lastNumber_, anchor, objects};
    try {
        for (const OxDbObjectId object : objects) followers_[object][made.number] = follower;
        references_.try_emplace(follower);
    } catch (...) {
        removeRegistration(made);
        throw;
    }
    Registration& known = references_.find(follower)->second;
    std::swap(known, made);
    removeRegistration(made);
}

bool KivFollowers::wouldFollowItself(OxDbObjectId entity, std::vector<OxDbObjectId> objects) const {
    std::set<OxDbObjectId> seen;
    while (!objects.empty()) {
        const OxDbObjectId object = objects.back();
        objects.pop_back();
        if (object == entity) return true;
        if (!seen.insert(object).second) continue;
        if (const auto known = references_.find(object); known != references_.end())
            objects.insert(objects.end(), known->second.objects.begin(), known->second.objects.end());
    }
    return false;
}

void KivFollowers::unregister(OxDbObjectId follower, OxDbObjectId anchor) {
    const auto registered = references_.find(follower);
    if (registered == references_.end()) return;
    if (!anchor.isNull() && !registered->second.anchor.isNull() && registered->second.anchor != anchor) return;
    removeRegistration(registered->second);
    references_.erase(registered);
}

void KivFollowers::removeRegistration(const Registration& registration) {
    for (const OxDbObjectId object : registration.objects) {
        const auto followed = followers_.find(object);
        if (followed == followers_.end()) continue;
        followed->second.erase(registration.number);
        if (followed->second.empty()) followers_.erase(followed);
    }
}

std::vector<OxDbObjectId> KivFollowers::followersOf(OxDbObjectId object) const {
    std::vector<OxDbObjectId> ids;
    if (const auto found = followers_.find(object); found != followers_.end())
        for (const auto& [number, follower] : found->second) ids.push_back(follower);
    return ids;
}

// Calls `tell` for every follower, even if one of the calls throws. The first exception is thrown again at the end.
template <class Tell>
static void notifyFollowers(const OxDbObject& object, Tell&& tell) {
    const KivDrawingState* const state = KivDrawingState::of(object.database());
    if (!state || state->followers.empty()) return;
    FirstException thrown;
    for (const OxDbObjectId id : state->followers.followersOf(object.objectId()))
        if (const OpenedObject<KivDbEntity> follower(id, OxDb::kForNotify); follower)
            thrown.during([&] { tell(*follower); });
    thrown.leave();
}

static void notifyOfChange(const OxDbObject& object) {
    notifyFollowers(object, [&](KivDbEntity& follower) { follower.ownerModified(object); });
}

// Notifies the followers of a modified object. They usually change too, and are closed, which calls this function again
// for them. In a long chain of followers, this recursion would overflow the stack. So at the depth `deepest`, objects
// are only added to `waiting`. Their followers are notified after the recursion has returned.
static void objectModified(OxDbObject& object) {
    struct Chain {
        int depth = 1;
        std::vector<OxDbObjectId> waiting = {};
    };
    static Chain* running = nullptr;
    constexpr int deepest = 500;

    if (running && running->depth == deepest) return running->waiting.push_back(object.objectId());
    if (running) {
        const ScopedValue deeper(running->depth, running->depth + 1);
        return notifyOfChange(object);
    }
    Chain chain;
    const ScopedValue outermost(running, &chain);
    FirstException thrown;
    thrown.during([&] { notifyOfChange(object); });
    for (std::size_t i = 0; i < chain.waiting.size(); ++i)
        if (const OpenedObject<OxDbObject> changed(chain.waiting[i]); changed)
            thrown.during([&] { notifyOfChange(*changed); });
    thrown.leave();
}

// Registers the anchor's entity as a follower when the anchor enters the drawing, and unregisters it when the anchor
// leaves. A clone is skipped, because it still has the owner id of its original. It registers its own entity when its
// ids are translated.
static void updateAnchorRegistration(OxDbObject& object, bool isThere) {
    const auto* const anchor = oxrxCast<KivObjectAnchor>(&object);
    if (anchor && !(isThere && anchor->isObjectIdsInFlux())) anchor->registerEntity(isThere && !anchor->isErased());
}

void kivStartNotifyingFollowers() {
    objectHooks().followers[ObjectHooks::Framework] = {
        .modified = objectModified,
        .erased =
            [](OxDbObject& object, bool erasing) {
                notifyFollowers(object, [&](KivDbEntity& follower) {
                    if (KivImpEnt* const implementation = follower.entityImplementation())
                        implementation->referencesChanged({object.objectId(), erasing});
                });
                updateAnchorRegistration(object, !erasing);
            },
        .appended = updateAnchorRegistration,
    };
}
