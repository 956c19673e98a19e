#pragma once

#include <map>
#include <set>
#include <unordered_map>
#include <vector>

#include "runtime/OxDbObjectId.h"

// Records which entities of a drawing follow which objects. An anchored entity, for example, follows the objects that
// it is anchored to.
//
// After an object was modified and closed, `ownerModified` is called for each of its followers. After an object was
// erased or restored, `referencesChanged` is called for the implementation of each follower.
class KivFollowers {
public:
    // Sets the objects that the follower follows, in place of the former ones. Returns `eNullObjectId` if an id is
    // null, and `eWasErased` if an object is erased.
    Quarn::ErrorStatus registerReferences(OxDbObjectId follower, const std::vector<OxDbObjectId>& objects);
    // Does the same, but also accepts erased objects, because they may be restored later. `anchor` is the follower's
    // anchor, which refers to the objects.
    void registerWithoutCheck(OxDbObjectId follower, const std::vector<OxDbObjectId>& objects,
                              OxDbObjectId anchor = {});
    // Unregisters the follower. If `anchor` is given, does nothing if another anchor has registered the follower in the
    // meantime, as happens when entities swap their ids.
    void unregister(OxDbObjectId follower, OxDbObjectId anchor = {});
    // Returns whether one of the objects is the entity, or follows it directly or through other objects.
    bool wouldFollowItself(OxDbObjectId entity, std::vector<OxDbObjectId> objects) const;

    bool empty() const { return followers_.empty(); }
    // Returns the followers of an object, in the order of their registration.
    std::vector<OxDbObjectId> followersOf(OxDbObjectId object) const;

    // Entities in `withoutAnchorInClones` don't pass their anchor on to their clones.
    bool losesAnchorInClones(OxDbObjectId entity) const { return withoutAnchorInClones.contains(entity); }
    std::set<OxDbObjectId> withoutAnchorInClones;

private:
    struct Registration {
        std::uint64_t number = 0;
        OxDbObjectId anchor;
        std::vector<OxDbObjectId> objects;
    };
    void removeRegistration(const Registration& registration);

    // The followers of each object, by the number of their registration. Thousands of entities may follow one object
    // and unregister one by one, so removing one must be fast.
    std::unordered_map<OxDbObjectId, std::map<std::uint64_t, OxDbObjectId>> followers_;
    std::unordered_map<OxDbObjectId, Registration> references_;  // the registration of each follower
    std::uint64_t lastNumber_ = 0;
};

// Makes the database notify all followers. Called when the framework starts.
void kivStartNotifyingFollowers();
