#pragma once

#include <vector>

#include "runtime/OxDbObjectId.h"

// `isEffectivelyErased` for whoever asks it of all objects of a drawing: what is found for an owner holds for
// everything below it, so each object is looked at once. Nothing is read from a file for it.
class ErasedOwners {
public:
    // `without`: as if that were erased too.
    explicit ErasedOwners(const OxDbDatabase& drawing, OxDbObjectId without = {})
        : drawing_(drawing), without_(without) {}

    // Itself or any owner above it is erased.
    bool isErased(OxDbObjectId id);

private:
    enum State : std::uint8_t { Unknown, Alive, Erased };

    const OxDbDatabase& drawing_;
    const OxDbObjectId without_;
    std::vector<State> states_;     // by the objects' places in the drawing
    std::vector<std::size_t> way_;  // up from the object that was asked about
};

// Whether the owner is the object, or below it.
bool isBelow(OxDbObjectId owner, OxDbObjectId object);
