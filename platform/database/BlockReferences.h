#pragma once

#include <unordered_map>
#include <vector>

#include "database/ObjectStore.h"

// Which references of a drawing show a block.
//
// Each object is looked at once: new ones when somebody next asks, and others again after they have changed.
class BlockReferences {
public:
    explicit BlockReferences(OxDbDatabase& drawing) : drawing_(drawing) {}

    // In the order of making, erased ones too.
    const std::vector<OxDbObjectId>& of(OxDbObjectId block);

private:
    void look(OxDbObjectId id);

    OxDbDatabase& drawing_;
    std::unordered_map<OxDbObjectId, std::vector<OxDbObjectId>> byBlock_;
    std::unordered_map<OxDbObjectId, OxDbObjectId> blocks_;  // by reference
    std::size_t seen_ = 0;
    ObjectStore::Moment moment_;
};
