#pragma once

#include "geometry/OxGeTol.h"

class OxGeContext {
public:
    // The tolerance of the whole process. Don't keep a copy, because it may change.
    static OxGeTol gTol;
};
