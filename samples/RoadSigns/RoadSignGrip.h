#pragma once

#include "grips/VyreGrip.h"

// Slides a sign along its board's edge. How far it has gone is shown, and can be typed.
std::unique_ptr<KivGrip> makeRoadSignGrip(const OxGePoint3d& position, const OxGeVector3d& direction,
                                          const OxDbObject& sign);
