#include <vector>

#include "Utils/VyreDbGeUtils.h"
#include "database/OxDbArc.h"
#include "database/OxDbLine.h"
#include "geometry/OxGeLine3d.h"
#include "geometry/VyreGeUtils.h"

namespace {

bool extendsOther(OxDb::Intersect type) {
    return type == OxDb::kExtendOther || type == OxDb::kExtendBoth;
}

OxGeLinearEnt3d argument(const OxGeLineSeg3d& segment, OxDb::Intersect type) {
    if (extendsOther(type)) return OxGeLine3d(segment.startPoint(), segment.endPoint());
    return segment;
}

void appendMeeting(const OxGeLinearEnt3d& line, const OxGeLinearEnt3d& other, const OxGePlane* plane,
                   OxArray<OxGePoint3d>& result) {
    OxGePoint3d point, onOther;
    if (plane ? line.projIntersectWith(other, plane->normal(), point, onOther) : line.intersectWith(other, point))
        result.append(point);
}

void appendMeetings(const OxArray<OxGePoint3d>& points, const OxGeLinearEnt3d& line, const OxGePlane* plane,
                    OxArray<OxGePoint3d>& result) {
    for (int i = 0; i + 1 < points.length(); ++i)
        appendMeeting(OxGeLineSeg3d(points[i], points[i + 1]), line, plane, result);
}

void appendMeetings(const OxArray<OxGePoint3d>& points, const OxGeCircArc3d& arc, const OxGePlane* plane,
                    OxArray<OxGePoint3d>& result) {
    for (int i = 0; i + 1 < points.length(); ++i) {
        const OxGeLineSeg3d segment(points[i], points[i + 1]);
        int count = 0;
        OxGePoint3d onArc[2], onSegment[2];
        if (plane)
            arc.projIntersectWith(segment, plane->normal(), count, onArc[0], onArc[1], onSegment[0], onSegment[1]);
        else
            arc.intersectWith(segment, count, onArc[0], onArc[1]);
        for (int k = 0; k < count; ++k) result.append(onArc[k]);
    }
}

// The segments of a polyline, of which the last one may be extended.
std::vector<OxGeLinearEnt3d> argumentSegments(const OxArray<OxGePoint3d>& points, OxDb::Intersect type) {
    std::vector<OxGeLinearEnt3d> segments;
    for (int j = 0; j + 1 < points.length(); ++j)
        segments.push_back(argument({points[j], points[j + 1]}, j + 2 < points.length() ? OxDb::kAsTheyAre : type));
    return segments;
}

OxGeCircArc3d fullCircle(const OxGeCircArc3d& arc) {
    return {arc.centre(), arc.normal(), arc.radius()};
}

}  // namespace

Quarn::ErrorStatus VyreDbGeUtils::intersectWithSegment(const Points& points, const OxGeLineSeg3d& segment,
                                                       OxDb::Intersect type, const OxGePlane* plane, Points& result) {
    appendMeetings(points, argument(segment, type), plane, result);
    return Quarn::eOk;
}

Quarn::ErrorStatus VyreDbGeUtils::intersectWithLine(const Points& points, const OxDbLine& line, OxDb::Intersect type,
                                                    const OxGePlane* plane, Points& result) {
    return intersectWithSegment(points, {line.startPoint(), line.endPoint()}, type, plane, result);
}

Quarn::ErrorStatus VyreDbGeUtils::intersectWithLinearEnt(const Points& points, const OxGeLinearEnt3d& line,
                                                         Points& result) {
    appendMeetings(points, line, nullptr, result);
    return Quarn::eOk;
}

Quarn::ErrorStatus VyreDbGeUtils::intersectWithCircArc(const Points& points, const OxGeCircArc3d& arc,
                                                       OxDb::Intersect type, const OxGePlane* plane, Points& result) {
    appendMeetings(points, extendsOther(type) ? fullCircle(arc) : arc, plane, result);
    return Quarn::eOk;
}

Quarn::ErrorStatus VyreDbGeUtils::intersectWithArc(const Points& points, const OxDbArc& arc, OxDb::Intersect type,
                                                   const OxGePlane* plane, Points& result) {
    const OxGeVector3d normal = arc.normal();
    return intersectWithCircArc(
        points, {arc.center(), normal, normal.perpVector(), arc.radius(), arc.startAngle(), arc.endAngle()}, type,
        plane, result);
}

Quarn::ErrorStatus VyreDbGeUtils::intersectWithFullCircle(const Points& points, const OxGeCircArc3d& circle,
                                                          OxDb::Intersect, const OxGePlane* plane, Points& result) {
    appendMeetings(points, fullCircle(circle), plane, result);
    return Quarn::eOk;
}

Quarn::ErrorStatus VyreDbGeUtils::intersectWithCircle(const Points& points, const OxDbCircle& circle,
                                                      OxDb::Intersect type, const OxGePlane* plane, Points& result) {
    return intersectWithFullCircle(points, {circle.center(), circle.normal(), circle.radius()}, type, plane, result);
}

Quarn::ErrorStatus VyreDbGeUtils::intersectPolylines(const Points& points, const Points& others, OxDb::Intersect type,
                                                     const OxGePlane* plane, Points& result) {
    const auto segments = argumentSegments(others, type);
    for (int i = 0; i + 1 < points.length(); ++i) {
        const OxGeLineSeg3d segment(points[i], points[i + 1]);
        for (const OxGeLinearEnt3d& other : segments) appendMeeting(segment, other, plane, result);
    }
    return Quarn::eOk;
}

Quarn::ErrorStatus VyreDbGeUtils::intersectPolylineSegments(const Points& points, const Points& others,
                                                            OxDb::Intersect type, const OxGePlane* plane,
                                                            Points& result) {
    for (const OxGeLinearEnt3d& other : argumentSegments(others, type)) appendMeetings(points, other, plane, result);
    return Quarn::eOk;
}

Quarn::ErrorStatus VyreDbGeUtils::getPolylineSelfIntersections(const Points& points, const OxGePlane* plane,
                                                               Points& result) {
    for (int i = 0; i + 1 < points.length(); ++i) {
        const OxGeLineSeg3d segment(points[i], points[i + 1]);
        for (int j = i + 2; j + 1 < points.length(); ++j)
            appendMeeting(OxGeLineSeg3d(points[j], points[j + 1]), segment, plane, result);
    }
    return Quarn::eOk;
}

Quarn::ErrorStatus VyreDbGeUtils::makeScaling(const OxGePoint3d& base, double x, double y, double z,
                                              OxGeMatrix3d& matrix) {
    const OxGeTol& tol = OxGeContext::gTol;
    bool same = true;
    for (const double factor : {x, y, z}) {
        if (VyreGeUtils::fuzzyEqual(factor, 0, tol)) return Quarn::eInvalidInput;
        same = same && VyreGeUtils::fuzzyEqual(factor, 1, tol);
    }
    if (same)
        matrix.setToIdentity();
    else
        matrix = OxGeMatrix3d().setToTranslation(base - OxGePoint3d::kOrigin) * OxGeMatrix3d().setToScaling(x, y, z) *
                 OxGeMatrix3d().setToTranslation(OxGePoint3d::kOrigin - base);
    return Quarn::eOk;
}
