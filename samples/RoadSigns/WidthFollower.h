#pragma once

#include "assoc/VyreDbAssocActionBody.h"

// Makes the board of a sign fit another sign's text, so that both are equally wide wherever that text goes.
//
// Copies of both follow each other; a copy of the follower alone follows the same sign as before. When the sign that it
// follows is gone, the board fits its own text again. An evaluation that finds only one left removes the action.
class WidthFollower : public VyreDbAssocActionBody {
    VYRE_DECLARE_CLASS(WidthFollower);

    // Takes effect at the next evaluation. False when there is no such sign, and for one that others follow.
    static bool follow(OxDbObjectId follower, OxDbObjectId sign);

    Quarn::ErrorStatus evaluateBody() override;
};
