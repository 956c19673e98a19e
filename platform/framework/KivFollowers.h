#pragma once

#include <map>
#include <set>
#include <unordered_map>
#include <vector>

#include "runtime/OxDbObjectId.h"

// Which entities of a drawing want to hear of changes to which objects: anchored ones follow what they are anchored to.
//
// After an object was modified and closed, each of its followers hears `ownerModified`; after it was erased or came
// back, the follower's implementation hears `referencesChanged`.
class KivFollowers {
public:
    // Replaces what the follower was registered with. `eNullObjectId` when an id is null, `eWasErased` when an object
    // is erased.
    Quarn::ErrorStatus registerReferences(OxDbObjectId follower, const std::vector<OxDbObjectId>& objects);
    // The same for what was registered before: an erased object may come back. `anchor`: whose references they are.
    void restoreReferences(OxDbObjectId follower, const std::vector<OxDbObjectId>& objects, OxDbObjectId anchor = {});
    // With an anchor only its own references: while entities trade places, another one may have registered already.
    void forget(OxDbObjectId follower, OxDbObjectId anchor = {});
    // Whether one of the objects is the entity, or follows it, also by way of others.
    bool leadBackTo(OxDbObjectId entity, std::vector<OxDbObjectId> objects) const;

    bool empty() const { return followers_.empty(); }
    // In the order of registration.
    std::vector<OxDbObjectId> of(OxDbObjectId object) const;

    // A reported entity leaves its anchor behind when it is cloned.
    bool isReported(OxDbObjectId entity) const { return reported.contains(entity); }
    std::set<OxDbObjectId> reported;

private:
    struct Registration {
        std::uint64_t number = 0;
        OxDbObjectId anchor;
        std::vector<OxDbObjectId> objects;
    };
    void leave(const Registration& registration);

    // By what they follow, then by registration: thousands may follow one object, and leave it again one by one.
    std::unordered_map<OxDbObjectId, std::map<std::uint64_t, OxDbObjectId>> followers_;
    std::unordered_map<OxDbObjectId, Registration> references_;  // by follower
    std::uint64_t lastNumber_ = 0;
};

// Has the database tell all followers. The framework calls it when it starts.
void kivWatchForFollowers();
