#pragma once

#include <unordered_map>
#include <vector>

#include "database/ObjectStore.h"

// Finds the references that show a given block.
//
// The index is updated at each look-up. This examines only objects that were added or changed since the last look-up.
class BlockReferences {
public:
    explicit BlockReferences(OxDbDatabase& drawing) : drawing_(drawing) {}

    // Returns the references to a block in the order in which they were created, including erased references.
    const std::vector<OxDbObjectId>& referencesTo(OxDbObjectId block);

private:
    void update(OxDbObjectId id);

    OxDbDatabase& drawing_;
    std::unordered_map<OxDbObjectId, std::vector<OxDbObjectId>> byBlock_;
    std::unordered_map<OxDbObjectId, OxDbObjectId> blocks_;  // the block that each reference shows
    std::size_t seen_ = 0;
    ObjectStore::Moment moment_;
};
