#pragma once

#include "grips/VyreGrip.h"

// Creates a grip that moves a sign along the edge of its board. The distance is shown during the drag, and can be
// typed.
std::unique_ptr<KivGrip> makeRoadSignGrip(const OxGePoint3d& position, const OxGeVector3d& direction,
                                          const OxDbObject& sign);
