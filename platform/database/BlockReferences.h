#pragma once

#include <unordered_map>
#include <vector>

#include "runtime/OxDbObjectId.h"

// Which references of a drawing show a block.
//
// Each object is looked at once: new ones when somebody next asks, and all again after one that was there before has
// come to show another block.
class BlockReferences {
public:
    explicit BlockReferences(const OxDbDatabase& drawing) : drawing_(drawing) {}

    // In the order of making, erased ones too.
    const std::vector<OxDbObjectId>& of(OxDbObjectId block);
    void lookAgain() {
        if (seen_) byBlock_.clear(), seen_ = 0;
    }

private:
    const OxDbDatabase& drawing_;
    std::unordered_map<OxDbObjectId, std::vector<OxDbObjectId>> byBlock_;
    std::size_t seen_ = 0;
};
