#pragma once

#include "geometry/OxGeTol.h"

class OxGeContext {
public:
    // The one tolerance of the process. Read it anew at each use: it may change.
    static OxGeTol gTol;
};
