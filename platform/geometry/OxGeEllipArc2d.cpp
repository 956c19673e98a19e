/*
 * Samples the ellipse by adding cosine and sine multiples of its scaled axis vectors to the
 * centre.
 */
#include "geometry/OxGeEllipArc2d.h"

#include <numbers>

#include "geometry/SamplePoints.h"

OxArray<OxGePoint2d> OxGeEllipArc2d::getSamplePoints(int count) const {
    return samplePoints(count, 0, 2 * std::numbers::pi, true,
                        [&](double t) { return centre_ + major_ * std::cos(t) + minor_ * std::sin(t); });
}
