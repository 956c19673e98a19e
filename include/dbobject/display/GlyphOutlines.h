#pragma once

#include <vector>

#include "geometry/OxGePoint3d.h"

// The shapes of glyphs, as points in the order in which they are drawn. A closed shape ends with its first point.
// Corners are turned about the Z axis, so a shape lies in plan as long as its direction does.

struct GlyphPlace {
    OxGePoint3d position;
    OxGeVector3d direction;
};

// Corners at equal angles, the first one `firstAngle` from the direction; every second one lies at the other distance.
std::vector<OxGePoint3d> cornersOutline(const GlyphPlace& place, int corners, double firstAngle, double distance,
                                        double otherDistance);
// Two strokes of two points each.
std::vector<OxGePoint3d> crossOutline(const GlyphPlace& place, double size);
// There and back.
std::vector<OxGePoint3d> lineOutline(const GlyphPlace& place, double length);

struct ArrowShape {
    enum Kind : std::uint32_t {
        kOpenHead = 0,
        kOpenHeadWithTail = 1,
        kClosedHead = 2,
        kClosedHeadWithTail = 3,
        kBlock = 4
    };
    // What lies at the position.
    enum Anchor : std::uint32_t { kMiddle = 0, kTip = 1, kEnd = 2 };

    std::uint32_t kind = kOpenHead;
    std::uint32_t anchor = kMiddle;
    double maximumLength = 0;  // 0: none
    double tailRatio = 1;      // of the tail to the head

    bool hasTail() const { return kind != kOpenHead && kind != kClosedHead; }
};
// No points for an unknown kind, and for a direction that has no length in plan.
std::vector<OxGePoint3d> arrowOutline(const GlyphPlace& place, double size, const ArrowShape& shape);
// From the tip to the end.
double arrowLength(const GlyphPlace& place, double size, const ArrowShape& shape);
