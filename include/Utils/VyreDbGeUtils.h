#pragma once

#include "Utils/VyreIntersectGeometry.h"
#include "database/OxDbEntity.h"
#include "geometry/OxGeCircArc3d.h"
#include "geometry/OxGeLineSeg3d.h"

class OxDb2dPolyline;
class OxDb3dPolyline;
class OxDbArc;
class OxDbCircle;
class OxDbLine;

// Where polylines meet other things. The product's entities use it when the host asks for their intersections.
//
// A polyline is an array of points here; one with arcs is an OxDbPolyline, and has `intersectWith`. The results lie on
// the polyline and are appended to `result`, one for each pair of pieces that meet: a meeting at a vertex counts for
// both its segments.
//
// Only the argument, never the polyline, is extended, and only for `kExtendOther` and `kExtendBoth`. Of an argument
// with several segments that is the last one, in both directions; a closed one has no end to extend. With a plane, the
// two meet as seen along its normal.
class VyreDbGeUtils {
public:
    using Points = OxArray<OxGePoint3d>;
    using Entities = OxArray<const OxDbEntity*>;

    // --- with one line, arc or circle ---
    static Quarn::ErrorStatus intersectWithSegment(const Points& points, const OxGeLineSeg3d& segment,
                                                   OxDb::Intersect type, const OxGePlane* plane, Points& result);
    static Quarn::ErrorStatus intersectWithLine(const Points& points, const OxDbLine& line, OxDb::Intersect type,
                                                const OxGePlane* plane, Points& result);
    static Quarn::ErrorStatus intersectWithLinearEnt(const Points& points, const OxGeLinearEnt3d& line, Points& result);
    // The results lie on the arc.
    static Quarn::ErrorStatus intersectWithCircArc(const Points& points, const OxGeCircArc3d& arc, OxDb::Intersect type,
                                                   const OxGePlane* plane, Points& result);
    static Quarn::ErrorStatus intersectWithArc(const Points& points, const OxDbArc& arc, OxDb::Intersect type,
                                               const OxGePlane* plane, Points& result);
    static Quarn::ErrorStatus intersectWithFullCircle(const Points& points, const OxGeCircArc3d& circle,
                                                      OxDb::Intersect type, const OxGePlane* plane, Points& result);
    static Quarn::ErrorStatus intersectWithCircle(const Points& points, const OxDbCircle& circle, OxDb::Intersect type,
                                                  const OxGePlane* plane, Points& result);

    // --- with other polylines ---
    // Ordered along `points`, and for each of its segments along `others`.
    static Quarn::ErrorStatus intersectPolylines(const Points& points, const Points& others, OxDb::Intersect type,
                                                 const OxGePlane* plane, Points& result);
    // Ordered along `others`, and for each of its segments along `points`.
    static Quarn::ErrorStatus intersectPolylineSegments(const Points& points, const Points& others,
                                                        OxDb::Intersect type, const OxGePlane* plane, Points& result);
    static Quarn::ErrorStatus intersectWith2dPolyline(const Points& points, const OxDb2dPolyline& polyline,
                                                      OxDb::Intersect type, const OxGePlane* plane, Points& result);
    static Quarn::ErrorStatus intersectWith3dPolyline(const Points& points, const OxDb3dPolyline& polyline,
                                                      OxDb::Intersect type, const OxGePlane* plane, Points& result);
    // Neighbouring segments don't count, but the closing point of a closed polyline does.
    static Quarn::ErrorStatus getPolylineSelfIntersections(const Points& points, const OxGePlane* plane,
                                                           Points& result);

    // --- with any entity ---
    // The marker names the part of `entity` that counts. `normal` is that of the segments while they are lines of the
    // host.
    static Quarn::ErrorStatus intersectWithEntity(const OxDbEntity& entity, const VyreIntersectGeometry& other,
                                                  OxDb::Intersect type, const OxGePlane* plane,
                                                  const OxGeVector3d& normal, Points& result, std::int64_t marker);
    static Quarn::ErrorStatus intersectEntityWithPoints(const OxDbEntity& entity, const Points& points,
                                                        OxDb::Intersect type, const OxGePlane* plane,
                                                        const OxGeVector3d& normal, Points& result,
                                                        std::int64_t marker);
    static Quarn::ErrorStatus intersectSegmentsWithEntities(const Points& points, const Entities& entities,
                                                            OxDb::Intersect type, const OxGePlane* plane,
                                                            const OxGeVector3d& normal, Points& result,
                                                            std::int64_t marker);
    // The results lie on the entities of `others`, whose part the marker names.
    static Quarn::ErrorStatus intersectEntities(const Entities& entities, const Entities& others, OxDb::Intersect type,
                                                const OxGePlane* plane, Points& result, std::int64_t marker);

    // --- parts of polylines ---
    // Both append.
    static Quarn::ErrorStatus get2dPolylineVertices(const OxDb2dPolyline& polyline, Points& points,
                                                    OxArray<double>& bulges);
    static Quarn::ErrorStatus get3dPolylineVertices(const OxDb3dPolyline& polyline, Points& points);
    // The points are those of the polyline's plane, and lie as high as the first. `eInvalidInput` where there is no
    // arc: without a bulge, or from a point to itself.
    static Quarn::ErrorStatus makeArcFromBulge(const OxGePoint3d& start, const OxGePoint3d& end, double bulge,
                                               const OxGeVector3d& normal, OxGeCircArc3d& arc);

    // Scales about a point. `eInvalidInput` for a factor of 0.
    static Quarn::ErrorStatus makeScaling(const OxGePoint3d& base, double x, double y, double z, OxGeMatrix3d& matrix);
};
