#pragma once

#include <cstdint>
#include <vector>

#include "geometry/OxGePoint3d.h"

// The shapes of glyphs, which are small marks on the screen (Glyphs.h). A shape consists of points in the order in
// which they are drawn. A closed shape ends with its first point.
//
// A shape lies around its position. One axis of the shape is `direction`. The other axis is `direction` rotated about
// the Z axis by 90°, so a shape is horizontal if its direction is.

struct GlyphPlace {
    OxGePoint3d position;
    OxGeVector3d direction;
};

// Returns a polygon whose corners lie at equal angles around the position. `firstAngle` is the angle between the
// direction and the first corner. The distance from the position alternates between `distance` and `otherDistance`.
std::vector<OxGePoint3d> cornersOutline(const GlyphPlace& place, int corners, double firstAngle, double distance,
                                        double otherDistance);
// Returns a cross: two lines with two points each.
std::vector<OxGePoint3d> crossOutline(const GlyphPlace& place, double size);
// Returns a line as three points: its start, its end, and its start again.
std::vector<OxGePoint3d> lineOutline(const GlyphPlace& place, double length);

struct ArrowShape {
    enum Kind : std::uint32_t {
        kOpenHead = 0,
        kOpenHeadWithTail = 1,
        kClosedHead = 2,
        kClosedHeadWithTail = 3,
        kBlock = 4
    };
    // Which point of the arrow lies at the glyph's position.
    enum Anchor : std::uint32_t { kMiddle = 0, kTip = 1, kEnd = 2 };

    std::uint32_t kind = kOpenHead;
    std::uint32_t anchor = kMiddle;
    double maximumLength = 0;  // 0 for no limit
    double tailRatio = 1;      // length of the tail divided by that of the head

    bool hasTail() const { return kind != kOpenHead && kind != kClosedHead; }
};
// Returns no points if the shape's kind is unknown or the direction is vertical.
std::vector<OxGePoint3d> arrowOutline(const GlyphPlace& place, double size, const ArrowShape& shape);
// Returns the length from the tip to the end of the tail.
double arrowLength(const GlyphPlace& place, double size, const ArrowShape& shape);
