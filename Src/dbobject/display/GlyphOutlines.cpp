/*
 * Computes the points of glyph outlines from a position, a direction and a size. Polygons and
 * crosses come from turning the direction about the Z axis. Arrows are measured first, so that
 * their length can be asked for without building points. The functions keep no state.
 */
#include "dbobject/display/GlyphOutlines.h"

#include <numbers>

#include "geometry/OxGeVector2d.h"

using Points = std::vector<OxGePoint3d>;

static OxGeVector3d turned(OxGeVector3d direction, double angle) {
    return direction.rotateBy(angle, OxGeVector3d::kZAxis);
}

// Even corners lie at `distance` and odd ones at `otherDistance`. Needs at least one corner,
// because the first point is repeated at the end to close the outline.
Points cornersOutline(const GlyphPlace& place, int corners, double firstAngle, double distance, double otherDistance) {
    Points points;
    points.reserve(corners + 1);
    OxGeVector3d direction = firstAngle == 0 ? place.direction : turned(place.direction, firstAngle);
    for (int i = 0; i < corners; ++i) {
        points.push_back(place.position + direction * (i % 2 ? otherDistance : distance));
        direction = turned(direction, 2 * std::numbers::pi / corners);
    }
    points.push_back(points.front());
    return points;
}

// The four points are two separate strokes, 0 to 1 and 2 to 3, at 45 degrees to the direction.
Points crossOutline(const GlyphPlace& place, double size) {
    const OxGeVector3d first = turned(place.direction, std::numbers::pi / 4) * size;
    const OxGeVector3d second = turned(first, std::numbers::pi / 2);
    return {place.position + first, place.position - first, place.position + second, place.position - second};
}

Points lineOutline(const GlyphPlace& place, double length) {
    return {place.position, place.position + place.direction * length, place.position};
}

namespace {

// The measurements of an arrow. `direction` has the length 1 when seen in plan, so `head` and `tail` are lengths in
// plan. Both are 0 if there is nothing to draw.
struct ArrowMeasures {
    ArrowMeasures(const GlyphPlace& place, double size, const ArrowShape& shape) {
        const OxGeVector3d unit = place.direction.normal();
        const double inPlan = OxGeVector2d(unit.x, unit.y).length();
        if (size <= 0 || inPlan <= OxGeContext::gTol.equalVector()) return;
        // Keeps the slope but makes the length in plan 1: (0.6, 0, 0.8) becomes (1, 0, 1.33).
        direction = unit / inPlan;
        head = 2 * size;
        tail = shape.hasTail() ? head * shape.tailRatio : 0;
        const double maximum = shape.maximumLength / inPlan;
        // A maximum of 0 or less means no limit. Otherwise head and tail shrink by the same
        // factor: with 2 each and a maximum of 3, both become 1.5.
        if (maximum <= 0 || maximum >= head + tail) return;
        const double factor = maximum / (head + tail);
        head *= factor;
        tail *= factor;
    }
    double length() const { return head + tail; }

    OxGeVector3d direction;
    double head = 0, tail = 0;
};

}  // namespace

double arrowLength(const GlyphPlace& place, double size, const ArrowShape& shape) {
    return ArrowMeasures(place, size, shape).length();
}

Points arrowOutline(const GlyphPlace& place, double size, const ArrowShape& shape) {
    const ArrowMeasures arrow(place, size, shape);
    if (arrow.length() <= 0) return {};
    // Distances from the glyph's position to the tip of the arrow, one for each value of `ArrowShape::Anchor`.
    const double beyond[] = {arrow.length() / 2, 0, arrow.length()};
    // Anchor 0 puts the position at the arrow's middle, 1 at its tip and 2 at its rear end. A
    // larger value acts like 1.
    const OxGePoint3d tip = place.position + arrow.direction * (shape.anchor < 3 ? beyond[shape.anchor] : 0);
    const OxGePoint3d base = tip - arrow.direction * arrow.head, end = base - arrow.direction * arrow.tail;
    // The half width depends on `size` alone, so a shortened arrow keeps its width: size 5 gives 3
    // to each side.
    const OxGeVector3d across = OxGeVector3d(-arrow.direction.y, arrow.direction.x, 0) * (0.6 * size);
    const OxGePoint3d right = base - across, left = base + across;
    switch (shape.kind) {
        case ArrowShape::kOpenHead:
            return {right, tip, left};
        case ArrowShape::kOpenHeadWithTail:
            return {right, tip, end, tip, left};
        case ArrowShape::kClosedHead:
            return {right, tip, left, right};
        case ArrowShape::kClosedHeadWithTail:
            return {right, tip, left, base, end, base, right};
        case ArrowShape::kBlock:
            return {right, tip, left, base + across / 2, end + across / 2, end - across / 2, base - across / 2, right};
        default:
            return {};
    }
}
