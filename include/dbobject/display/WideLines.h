#pragma once

#include "geometry/OxGeCircArc2d.h"
#include "geometry/OxGePoint3d.h"

class OxGeCurve3d;
class OxGiViewportDraw;

// Functions that draw lines as wide on the screen as their line weight says. The lines are drawn as polylines in plan.

// Returns how many drawing units a pixel covers at the point, or 1 if the viewport has no size.
double vyreUnitsPerPixel(OxGiViewportDraw* draw, const OxGePoint3d& point);
// Returns the width of a line weight in drawing units, or 1 if the line weight is below 1, such as "by layer".
double vyreLineWeightWidth(std::int32_t lineWeight, double unitsPerPixel);

// Draws the arc with the line weight that is set in the traits of `draw`.
void vyreDrawWideArc(OxGiViewportDraw* draw, const OxGeCircArc2d* arc, double unitsPerPixel);
// Draws nothing if the curve isn't an arc in plan.
void vyreDrawWideArcFromCurve(OxGiViewportDraw* draw, const OxGeCurve3d* curve, double unitsPerPixel);
void vyreDrawWideCircle(OxGiViewportDraw* draw, const OxGePoint2d& centre, double radius, double unitsPerPixel);
// `widthFactor` is the number of drawing units that a pixel covers. If it is 0, the line has the width 1, whatever its
// line weight.
void drawWidePolyline(OxGiViewportDraw* draw, std::uint32_t count, const OxGePoint3d* points, double widthFactor);
