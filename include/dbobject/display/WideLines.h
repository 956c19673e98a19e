#pragma once

#include "geometry/OxGeCircArc2d.h"
#include "geometry/OxGePoint3d.h"

class OxGeCurve3d;
class OxGiViewportDraw;

// Lines that are as wide on the screen as their line weight says, drawn as polylines in plan.

// How many drawing units a pixel covers at the point; 1 where nobody knows.
double vyreUnitsPerPixel(OxGiViewportDraw* draw, const OxGePoint3d& point);
// The width of a line weight in drawing units; 1 for one below 1, such as "by layer".
double vyreLineWeightWidth(std::int32_t lineWeight, double unitsPerPixel);

// With the line weight of the draw's traits.
void vyreDrawWideArc(OxGiViewportDraw* draw, const OxGeCircArc2d* arc, double unitsPerPixel);
// Nothing for a curve that is no arc in plan.
void vyreDrawWideArcFromCurve(OxGiViewportDraw* draw, const OxGeCurve3d* curve, double unitsPerPixel);
void vyreDrawWideCircle(OxGiViewportDraw* draw, const OxGePoint2d& centre, double radius, double unitsPerPixel);
// A factor of 0 gives the width 1, whatever the line weight is.
void drawWidePolyline(OxGiViewportDraw* draw, std::uint32_t count, const OxGePoint3d* points, double widthFactor);
