#pragma once

#include <vector>

#include "runtime/OxDbObjectId.h"

// Tests whether objects are effectively erased: either themselves, or because an object that owns them directly or
// indirectly is erased. This is faster than `isEffectivelyErased` if a caller tests all objects of a drawing, because
// results are remembered for each owner. While a file is read, objects that haven't been read yet don't count as
// erased.
class ErasedOwners {
public:
    // The object `without` is treated as if it were erased.
    explicit ErasedOwners(const OxDbDatabase& drawing, OxDbObjectId without = {})
        : drawing_(drawing), without_(without) {}

    // Returns whether the object or any of its owners is erased.
    bool isErased(OxDbObjectId id);

private:
    enum State : std::uint8_t { Unknown, Alive, Erased };

    const OxDbDatabase& drawing_;
    const OxDbObjectId without_;
    std::vector<State> states_;     // one for each object, by its index in the drawing
    std::vector<std::size_t> way_;  // indexes of the objects that the current test has visited
};

// Returns whether `owner` is the object itself, or belongs to the object directly or indirectly.
bool isOwnedBy(OxDbObjectId owner, OxDbObjectId object);
