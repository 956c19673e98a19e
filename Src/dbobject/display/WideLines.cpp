/*
 * Draws arcs, circles and polylines with a visible width by turning them into an OxDbPolyline of
 * constant width, which drops their z coordinates. The width follows from the line weight in the
 * current traits and a scale factor. Circles and arcs call each other: a closed arc is drawn as a
 * circle, which is in turn split into two open arcs.
 */
#include "dbobject/display/WideLines.h"

#include <cmath>
#include <numbers>

#include "database/OxDbPolyline.h"
#include "framework/KivConversions.h"
#include "geometry/VyreGeUtils.h"
#include "graphics/OxGiDraw.h"

static bool isZero(double value) {
    return VyreGeUtils::fuzzyEqual(value, 0, OxGeContext::gTol);
}

static constexpr double widthOfWeight = 1.0 / 15;

double vyreUnitsPerPixel(OxGiViewportDraw* draw, const OxGePoint3d& point) {
    OxGePoint2d pixels;  // left unchanged by a viewport without a size
    if (draw) draw->viewport().getNumPixelsInUnitSquare(point, pixels);
    // With 4 pixels per unit, a pixel is 0.25 units wide. A count of 0 must not be divided by and
    // gives 1.
    return pixels.x > 0 ? 1 / pixels.x : 1;
}

double vyreLineWeightWidth(std::int32_t lineWeight, double unitsPerPixel) {
    // A line weight of 30 at 0.25 units per pixel gives 30 * 0.25 / 15 = 0.5. Weights below 1 have
    // no width of their own and give 1.
    return isZero(unitsPerPixel) || lineWeight < 1 ? 1 : lineWeight * unitsPerPixel * widthOfWeight;
}

// Draws the circle as two arcs that overlap slightly, so that there is no gap where they meet.
static void drawCircleInParts(OxGiViewportDraw* draw, const OxGePoint2d& centre, double radius, double unitsPerPixel) {
    constexpr double quarter = std::numbers::pi / 2, overlap = 0.001;
    // This part runs from -0.001 to just past a quarter turn, and the second covers the other
    // three quarters. Neither may be a full circle, or vyreDrawWideArc would call back here
    // without end.
    const OxGeCircArc2d first(centre, radius, -overlap, quarter + overlap, OxGeVector2d::kXAxis, false);
    const OxGeCircArc2d second(centre, radius, quarter, 4 * quarter, OxGeVector2d::kXAxis, false);
    vyreDrawWideArc(draw, &first, unitsPerPixel);
    vyreDrawWideArc(draw, &second, unitsPerPixel);
}

void vyreDrawWideCircle(OxGiViewportDraw* draw, const OxGePoint2d& centre, double radius, double unitsPerPixel) {
    if (!isZero(radius)) drawCircleInParts(draw, centre, radius, unitsPerPixel);
}

void vyreDrawWideArc(OxGiViewportDraw* draw, const OxGeCircArc2d* arc, double unitsPerPixel) {
    if (!draw || !arc) return;
    // If an arc is so short that its ends coincide, `isClosed` also returns true. So check its sweep too.
    double sweep = arc->endAngle() - arc->startAngle();
    if (arc->isClosed() && sweep > std::numbers::pi)
        return vyreDrawWideCircle(draw, arc->centre(), arc->radius(), unitsPerPixel);
    sweep = VyreGeUtils::checkAngle(sweep);
    if (isZero(sweep)) return;
    OxDbPolyline line;
    // The bulge of a polyline segment is the tangent of a quarter of its sweep, negative if
    // clockwise: a half circle gives tan(pi / 4) = 1.
    line.addVertexAt(0, arc->startPoint(), std::tan(sweep / 4) * (arc->isClockwise() ? -1 : 1));
    line.addVertexAt(1, arc->endPoint());
    line.setConstantWidth(vyreLineWeightWidth(draw->subEntityTraits().lineWeight(), unitsPerPixel));
    draw->geometry().pline(line);
}

void vyreDrawWideArcFromCurve(OxGiViewportDraw* draw, const OxGeCurve3d* curve, double unitsPerPixel) {
    // The temporary arc lives until the call has returned, so its raw pointer stays valid that
    // long.
    if (curve) vyreDrawWideArc(draw, kivMakeArcInPlan(*curve).get(), unitsPerPixel);
}

void drawWidePolyline(OxGiViewportDraw* draw, std::uint32_t count, const OxGePoint3d* points, double widthFactor) {
    if (!draw || !count || !points) return;
    OxDbPolyline line;
    for (std::uint32_t i = 0; i < count; ++i) line.addVertexAt(i, {points[i].x, points[i].y});
    const std::int32_t weight = draw->subEntityTraits().lineWeight();
    line.setConstantWidth(isZero(widthFactor) || weight <= 0 ? 1 : weight * widthFactor * widthOfWeight);
    draw->geometry().pline(line);
}
