#include "geometry/OxGeContext.h"

// Above 1e-12, so that a division by 1e-12 counts as one by zero; below 1e-7, so that 0.3333333 isn't 1/3.
constinit OxGeTol OxGeContext::gTol{1e-10, 1e-10};
