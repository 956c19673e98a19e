#pragma once

#include "assoc/VyreDbAssocActionBody.h"

// An action that keeps the board of one sign as wide as another sign's text requires, even when that text changes.
//
// If both signs are copied together, the copies are linked in the same way. If only the following sign is copied, the
// copy follows the original sign. When the followed sign is erased, the other board fits its own text again, and the
// action erases itself.
class WidthFollower : public VyreDbAssocActionBody {
    VYRE_DECLARE_CLASS(WidthFollower);

    // Makes `follower` follow `sign` from the next evaluation on. Returns false if there is no such sign, or if
    // `follower` is itself followed by others.
    static bool follow(OxDbObjectId follower, OxDbObjectId sign);

    Quarn::ErrorStatus evaluateBody() override;
};
