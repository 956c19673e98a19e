#include "geometry/OxGeContext.h"

// The tolerance must be greater than 1e-12, so that a division by 1e-12 counts as a division by zero, and less than
// 1e-7, so that 0.3333333 doesn't equal 1/3.
constinit OxGeTol OxGeContext::gTol{1e-10, 1e-10};
