#include "geometry/VyreCircularArc.h"

#include "geometry/OxGeCircArc3d.h"
#include "geometry/Reach.h"
#include "geometry/VyreGeUtils.h"

namespace {
OxGePoint3d inSpace(const OxGePoint2d& point) {
    return {point.x, point.y, 0};
}

bool areFinite(std::initializer_list<OxGePoint2d> points, double number = 0) {
    return std::isfinite(number) && std::all_of(points.begin(), points.end(), [](const OxGePoint2d& point) {
               return std::isfinite(point.x) && std::isfinite(point.y);
           });
}
}  // namespace

void VyreCircularArc::set(OxGePoint2d start, OxGePoint2d end, OxGePoint2d centre, bool isClockwise) {
    const OxGeVector2d from = start - centre, to = end - centre;
    const double turn = std::atan2(from.crossProduct(to), from.dotProduct(to));
    const double sweep = VyreGeUtils::checkAngle(isClockwise ? -turn : turn);
    start_ = start;
    end_ = end;
    centre_ = centre;
    radius_ = from.length();
    bulge_ = std::tan(sweep / 4) * (isClockwise ? -1 : 1);
}

bool VyreCircularArc::setThreePoints(const OxGePoint2d& start, const OxGePoint2d& pointOnArc, const OxGePoint2d& end,
                                     double tolerance) {
    if (!areFinite({start, pointOnArc, end}, tolerance)) return false;
    const OxGeCircArc3d arc(inSpace(start), inSpace(pointOnArc), inSpace(end), OxGeTol(tolerance));
    if (arc.normal().isZeroLength()) return false;
    set(start, end, {arc.centre().x, arc.centre().y}, arc.normal().z < 0);
    return true;
}

bool VyreCircularArc::setRadius(const OxGePoint2d& start, const OxGePoint2d& end, double radius, bool isClockwise) {
    if (!areFinite({start, end}, radius)) return false;
    const OxGeVector2d chord = end - start;
    const double half = chord.length() / 2;
    if (chord.isZeroLength() || radius < half - reachAt(inSpace(start), OxGeContext::gTol)) return false;
    const double height = std::sqrt(std::max(0.0, radius * radius - half * half));
    const OxGeVector2d towards = chord.perpVector() * (height / (2 * half));
    set(start, end, start + chord / 2 + (isClockwise ? -towards : towards), isClockwise);
    return true;
}

bool VyreCircularArc::setCentre(const OxGePoint2d& start, const OxGePoint2d& end, const OxGePoint2d& centre,
                                bool isClockwise) {
    if (!areFinite({start, end, centre})) return false;
    double reach = 0;
    for (const OxGePoint2d& point : {start, end, centre})
        reach = std::max(reach, reachAt(inSpace(point), OxGeContext::gTol));
    if (start == centre || !VyreGeUtils::fuzzyEqual(start.distanceTo(centre), end.distanceTo(centre), reach))
        return false;
    set(start, end, centre, isClockwise);
    return true;
}
