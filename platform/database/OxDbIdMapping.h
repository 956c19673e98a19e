#pragma once

#include <memory>
#include <unordered_map>
#include <vector>

#include "runtime/OxDbObjectId.h"

class CloneOperation;

// Where an object of the source went. A source with a pair isn't cloned again, and references to it become references
// to the target.
struct OxDbIdPair {
    OxDbObjectId source;
    OxDbObjectId target;
    bool isCloned = true;            // the target is a clone, whose own references are translated too
    bool isOwnerTranslated = false;  // the target's owner is right already
};

// The pairs of one copy operation, in the order of entering.
//
//     for (std::size_t i = 0; i < map.size(); ++i) use(map[i]);
//
// also meets pairs that are entered meanwhile.
//
// Callers may enter pairs before the operation, and listeners change them on the way: both steer what is cloned and
// where references end up.
class OxDbIdMapping {
public:
    // What makes the copies.
    enum Context {
        kCopy = 0,
        kExplode = 1,
        kBind = 3,
        kCopyObjects = 8,  // within a drawing, by any other command
        kBindAsInsert = 9,
        kWblockObjects = 11,
        kInsert = 20,
        kWblock = 21
    };

    explicit OxDbIdMapping(int deepCloneContext = kCopy, OxDbDatabase* destination = nullptr)
        : deepCloneContext_(deepCloneContext), destination_(destination) {}
    OxDbIdMapping(const OxDbIdMapping&) = delete;
    OxDbIdMapping& operator=(const OxDbIdMapping&) = delete;

    // Fills in the pair of `pair.source`; false when there is none.
    bool compute(OxDbIdPair& pair) const;
    // Enters the pair, or replaces the one of the same source in its place.
    void assign(const OxDbIdPair& pair);

    std::size_t size() const { return pairs_.size(); }
    OxDbIdPair operator[](std::size_t index) const { return pairs_[index]; }

    int deepCloneContext() const { return deepCloneContext_; }
    // The drawing that the clones go to: `eNoDatabase` when it isn't known.
    Quarn::ErrorStatus destination(OxDbDatabase*& drawing) const;

    // The copy operation that works with this map, once there is one. It may take several calls.
    CloneOperation* operation() const { return operation_.get(); }
    void begin(std::shared_ptr<CloneOperation> operation, int deepCloneContext, OxDbDatabase* destination);

private:
    int deepCloneContext_;
    OxDbDatabase* destination_;
    std::vector<OxDbIdPair> pairs_;
    std::unordered_map<OxDbObjectId, std::size_t> places_;  // in `pairs_`, by source
    std::shared_ptr<CloneOperation> operation_;
};
