#pragma once

#include <memory>
#include <unordered_map>
#include <vector>

#include "runtime/OxDbObjectId.h"

class CloneOperation;

// Says which object of the target corresponds to an object of the source. A source that has a pair isn't cloned again,
// and references to it are changed to the target.
struct OxDbIdPair {
    OxDbObjectId source;
    OxDbObjectId target;
    bool isCloned = true;            // the target is a clone, so its own references are translated too
    bool isOwnerTranslated = false;  // the target already has the right owner
};

// The pairs of a copy operation, in the order in which they were added.
//
//     for (std::size_t i = 0; i < map.size(); ++i) use(map[i]);
//
// also visits pairs that are added during the loop.
//
// Callers may add pairs before the operation, and listeners may change them during it. Both affect which objects are
// cloned and where references lead.
class OxDbIdMapping {
public:
    // The operation that makes the copies.
    enum Context {
        kCopy = 0,
        kExplode = 1,
        kBind = 3,
        kCopyObjects = 8,  // any other copy within a drawing
        kBindAsInsert = 9,
        kWblockObjects = 11,
        kInsert = 20,
        kWblock = 21
    };

    explicit OxDbIdMapping(int deepCloneContext = kCopy, OxDbDatabase* destination = nullptr)
        : deepCloneContext_(deepCloneContext), destination_(destination) {}
    OxDbIdMapping(const OxDbIdMapping&) = delete;
    OxDbIdMapping& operator=(const OxDbIdMapping&) = delete;

    // Finds the pair with the source `pair.source`, and copies it to `pair`. Returns false if there is no such pair.
    bool compute(OxDbIdPair& pair) const;
    // Adds a pair. If there is a pair with the same source, replaces it in its position.
    void assign(const OxDbIdPair& pair);

    std::size_t size() const { return pairs_.size(); }
    OxDbIdPair operator[](std::size_t index) const { return pairs_[index]; }

    int deepCloneContext() const { return deepCloneContext_; }
    // Returns the drawing that receives the clones. Fails with `eNoDatabase` if that isn't known yet.
    Quarn::ErrorStatus destination(OxDbDatabase*& drawing) const;

    // Returns the copy operation that uses this map, or null before it has begun. An operation may consist of several
    // calls.
    CloneOperation* operation() const { return operation_.get(); }
    void begin(std::shared_ptr<CloneOperation> operation, int deepCloneContext, OxDbDatabase* destination);

private:
    int deepCloneContext_;
    OxDbDatabase* destination_;
    std::vector<OxDbIdPair> pairs_;
    std::unordered_map<OxDbObjectId, std::size_t> places_;  // index in `pairs_`, by source
    std::shared_ptr<CloneOperation> operation_;
};
