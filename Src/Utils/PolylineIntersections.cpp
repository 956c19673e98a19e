/*
 * Finds the points where a polyline, given as a list of vertices, meets a line, an arc, a circle,
 * another polyline or itself, and appends them to the caller's `result`. Curves are tested against
 * each segment in turn, while pairs of polyline segments first pass a filter of bounding boxes.
 * With a plane, intersections are sought along its normal, so curves at different heights can
 * meet; without one, they must meet in space. Finding nothing still returns `eOk`. The last
 * function is independent of the rest and builds a matrix that scales about a point.
 */
#include <algorithm>
#include <limits>
#include <vector>

#include "Utils/VyreDbGeUtils.h"
#include "database/OxDbArc.h"
#include "database/OxDbLine.h"
#include "geometry/OxGeLine3d.h"
#include "geometry/Reach.h"
#include "geometry/VyreGeUtils.h"

namespace {

// Only the argument can be extended, not the polyline in `points`, so the other extension types
// act like `kAsTheyAre`.
bool extendsOther(OxDb::Intersect type) {
    return type == OxDb::kExtendOther || type == OxDb::kExtendBoth;
}

OxGeLinearEnt3d argument(const OxGeLineSeg3d& segment, OxDb::Intersect type) {
    if (extendsOther(type)) return OxGeLine3d(segment.startPoint(), segment.endPoint());
    return segment;
}

void appendIntersection(const OxGeLinearEnt3d& line, const OxGeLinearEnt3d& other, const OxGePlane* plane,
                        OxArray<OxGePoint3d>& result) {
    // With a plane, the two curves may pass at different heights, which gives one point on each.
    // The one on `line` is kept, so the order of the arguments decides where the result lies.
    OxGePoint3d point, onOther;
    if (plane ? line.projIntersectWith(other, plane->normal(), point, onOther) : line.intersectWith(other, point))
        result.append(point);
}

void appendIntersections(const OxArray<OxGePoint3d>& points, const OxGeLinearEnt3d& line, const OxGePlane* plane,
                         OxArray<OxGePoint3d>& result) {
    // Fewer than two points form no segment, and the loop doesn't run.
    for (int i = 0; i + 1 < points.length(); ++i)
        appendIntersection(OxGeLineSeg3d(points[i], points[i + 1]), line, plane, result);
}

void appendIntersections(const OxArray<OxGePoint3d>& points, const OxGeCircArc3d& arc, const OxGePlane* plane,
                         OxArray<OxGePoint3d>& result) {
    for (int i = 0; i + 1 < points.length(); ++i) {
        const OxGeLineSeg3d segment(points[i], points[i + 1]);
        int count = 0;
        // A segment can cross an arc twice, hence two slots. `count` tells how many of them are
        // filled.
        OxGePoint3d onArc[2], onSegment[2];
        if (plane)
            arc.projIntersectWith(segment, plane->normal(), count, onArc[0], onArc[1], onSegment[0], onSegment[1]);
        else
            arc.intersectWith(segment, count, onArc[0], onArc[1]);
        // With a plane, these points lie on the arc and not on the polyline segment, unlike those
        // of `appendIntersection` for a line.
        for (int k = 0; k < count; ++k) result.append(onArc[k]);
    }
}

struct Box {
    OxGePoint3d low, high;

    bool touches(const Box& other) const {
        // Boxes that only share a border count as touching: x ranges 0 to 2 and 2 to 5 pass
        // because 2 <= 2. A strict comparison would lose intersections at the border.
        return low.x <= other.high.x && other.low.x <= high.x && low.y <= other.high.y && other.low.y <= high.y &&
               low.z <= other.high.z && other.low.z <= high.z;
    }
    void add(const Box& other) {
        for (int axis = 0; axis < 3; ++axis) {
            low[axis] = std::min(low[axis], other.low[axis]);
            high[axis] = std::max(high[axis], other.high[axis]);
        }
    }
};

// The segments of a polyline with their bounding boxes. With a plane, the boxes are those of the segments' projections
// onto the plane.
//
// Most segments of two polylines are far apart. Comparing boxes is faster than computing an intersection, and comparing
// the boxes of groups of 16 segments is faster still.
class SegmentsWithBoxes {
public:
    struct Segment {
        OxGeLinearEnt3d line;
        Box box;
    };

    // `type` only applies to the last segment, because only that one can be extended.
    SegmentsWithBoxes(const OxArray<OxGePoint3d>& points, OxDb::Intersect type, const OxGePlane* plane) {
        for (int i = 0; i + 1 < points.length(); ++i) {
            // Four points give the segments 0, 1 and 2, and 2 + 2 == 4 marks the last one.
            const auto own = i + 2 == points.length() ? type : OxDb::kAsTheyAre;
            // An extended segment has no finite bounds, so it gets the infinite box and is never
            // filtered out. Its group's box becomes infinite too, so the other segments of that
            // group are then told apart only by their own boxes.
            segments.push_back({argument({points[i], points[i + 1]}, own),
                                extendsOther(own) ? everywhere : boxOf(points[i], points[i + 1], plane)});
            const Box& box = segments.back().box;
            // Segment i belongs to group i / 16, so new groups start at 0, 16, 32 and so on.
            // `eachNear` relies on this numbering.
            if (i % groupSize == 0)
                groups_.push_back(box);
            else
                groups_.back().add(box);
        }
    }

    // Calls `visit` for each segment, starting with the number `first`, that may intersect a segment with this bounding
    // box.
    template <class Visit>
    void eachNear(const Box& box, std::size_t first, Visit&& visit) const {
        // With `first` 17, the search starts in group 1 and, within it, at segment 17 instead of
        // 16.
        for (std::size_t group = first / groupSize; group < groups_.size(); ++group) {
            if (!box.touches(groups_[group])) continue;
            // The last group may be shorter: with 20 segments, group 1 ends at 20 and not at 32.
            const std::size_t end = std::min(segments.size(), (group + 1) * groupSize);
            for (std::size_t i = std::max(first, group * groupSize); i < end; ++i)
                if (box.touches(segments[i].box)) visit(segments[i].line);
        }
    }

    std::vector<Segment> segments;

private:
    static constexpr std::size_t groupSize = 16;
    static constexpr double infinity = std::numeric_limits<double>::infinity();
    static constexpr Box everywhere{{-infinity, -infinity, -infinity}, {infinity, infinity, infinity}};

    static Box boxOf(const OxGePoint3d& start, const OxGePoint3d& end, const OxGePlane* plane) {
        // The projection of a segment is the segment between its projected end points, so the
        // boxes of these two points suffice to bound it.
        Box box = pointBox(plane ? plane->closestPointTo(start) : start);
        box.add(pointBox(plane ? plane->closestPointTo(end) : end));
        return box;
    }
    // The box is as large as the tolerance within which two points are considered equal.
    static Box pointBox(const OxGePoint3d& point) {
        // A segment parallel to an axis would otherwise have a box without thickness, and a
        // neighbour that meets it only within the tolerance would be filtered out.
        const double reach = 2 * reachAt(point, OxGeContext::gTol);
        const OxGeVector3d room(reach, reach, reach);
        return {point - room, point + room};
    }

    std::vector<Box> groups_;
};

}  // namespace

Quarn::ErrorStatus VyreDbGeUtils::intersectWithSegment(const Points& points, const OxGeLineSeg3d& segment,
                                                       OxDb::Intersect type, const OxGePlane* plane, Points& result) {
    appendIntersections(points, argument(segment, type), plane, result);
    return Quarn::eOk;
}

Quarn::ErrorStatus VyreDbGeUtils::intersectWithLine(const Points& points, const OxDbLine& line, OxDb::Intersect type,
                                                    const OxGePlane* plane, Points& result) {
    return intersectWithSegment(points, {line.startPoint(), line.endPoint()}, type, plane, result);
}

// The line is used as the caller passes it, and without a plane it must meet the polyline in
// space.
Quarn::ErrorStatus VyreDbGeUtils::intersectWithLinearEnt(const Points& points, const OxGeLinearEnt3d& line,
                                                         Points& result) {
    appendIntersections(points, line, nullptr, result);
    return Quarn::eOk;
}

Quarn::ErrorStatus VyreDbGeUtils::intersectWithCircArc(const Points& points, const OxGeCircArc3d& arc,
                                                       OxDb::Intersect type, const OxGePlane* plane, Points& result) {
    // Extending an arc means completing its circle.
    appendIntersections(points, extendsOther(type) ? arc.fullCircle() : arc, plane, result);
    return Quarn::eOk;
}

Quarn::ErrorStatus VyreDbGeUtils::intersectWithArc(const Points& points, const OxDbArc& arc, OxDb::Intersect type,
                                                   const OxGePlane* plane, Points& result) {
    // The start and end angles count from the reference vector, here `normal.perpVector()`. A
    // different vector would turn the arc about its center.
    const OxGeVector3d normal = arc.normal();
    return intersectWithCircArc(
        points, {arc.center(), normal, normal.perpVector(), arc.radius(), arc.startAngle(), arc.endAngle()}, type,
        plane, result);
}

// The extension type is ignored because a full circle has no ends to extend.
Quarn::ErrorStatus VyreDbGeUtils::intersectWithFullCircle(const Points& points, const OxGeCircArc3d& circle,
                                                          OxDb::Intersect, const OxGePlane* plane, Points& result) {
    appendIntersections(points, circle.fullCircle(), plane, result);
    return Quarn::eOk;
}

Quarn::ErrorStatus VyreDbGeUtils::intersectWithCircle(const Points& points, const OxDbCircle& circle,
                                                      OxDb::Intersect type, const OxGePlane* plane, Points& result) {
    return intersectWithFullCircle(points, {circle.center(), circle.normal(), circle.radius()}, type, plane, result);
}

Quarn::ErrorStatus VyreDbGeUtils::intersectPolylines(const Points& points, const Points& others, OxDb::Intersect type,
                                                     const OxGePlane* plane, Points& result) {
    // `type` goes to `theirs` alone, so only the last segment of `others` can be extended.
    const SegmentsWithBoxes mine(points, OxDb::kAsTheyAre, plane), theirs(others, type, plane);
    // The outer loop runs over `points`, so the results are ordered by the segments of `points`.
    for (const auto& [line, box] : mine.segments)
        theirs.eachNear(box, 0, [&](const OxGeLinearEnt3d& other) { appendIntersection(line, other, plane, result); });
    return Quarn::eOk;
}

Quarn::ErrorStatus VyreDbGeUtils::intersectPolylineSegments(const Points& points, const Points& others,
                                                            OxDb::Intersect type, const OxGePlane* plane,
                                                            Points& result) {
    const SegmentsWithBoxes mine(points, OxDb::kAsTheyAre, plane), theirs(others, type, plane);
    // This tests the same pairs as `intersectPolylines`, but the results are ordered by the
    // segments of `others`. With a plane, they still lie on `points`, because `line` remains the
    // first argument.
    for (const auto& [other, box] : theirs.segments)
        mine.eachNear(box, 0, [&](const OxGeLinearEnt3d& line) { appendIntersection(line, other, plane, result); });
    return Quarn::eOk;
}

Quarn::ErrorStatus VyreDbGeUtils::getPolylineSelfIntersections(const Points& points, const OxGePlane* plane,
                                                               Points& result) {
    const SegmentsWithBoxes placed(points, OxDb::kAsTheyAre, plane);
    for (std::size_t i = 0; i < placed.segments.size(); ++i) {
        const auto& [line, box] = placed.segments[i];
        // Segment i + 1 is skipped because it shares a vertex with segment i, which would be
        // reported as an intersection. Starting after i also tests each pair only once.
        placed.eachNear(box, i + 2,
                        [&](const OxGeLinearEnt3d& later) { appendIntersection(later, line, plane, result); });
    }
    return Quarn::eOk;
}

Quarn::ErrorStatus VyreDbGeUtils::makeScaling(const OxGePoint3d& base, double x, double y, double z,
                                              OxGeMatrix3d& matrix) {
    const OxGeTol& tol = OxGeContext::gTol;
    bool same = true;
    for (const double factor : {x, y, z}) {
        // A factor of 0 would flatten the drawing and give a matrix without an inverse. `matrix`
        // is unchanged in this case.
        if (VyreGeUtils::fuzzyEqual(factor, 0, tol)) return Quarn::eInvalidInput;
        same = same && VyreGeUtils::fuzzyEqual(factor, 1, tol);
    }
    // Otherwise the product works from right to left: move `base` to the origin, scale, move back.
    // With base (10, 0, 0) and x = 2, the point (12, 0, 0) becomes (2, 0, 0), then (4, 0, 0), then
    // (14, 0, 0).
    if (same)
        matrix.setToIdentity();
    else
        matrix = OxGeMatrix3d().setToTranslation(base - OxGePoint3d::kOrigin) * OxGeMatrix3d().setToScaling(x, y, z) *
                 OxGeMatrix3d().setToTranslation(OxGePoint3d::kOrigin - base);
    return Quarn::eOk;
}
