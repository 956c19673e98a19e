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

// Intersections of polylines with other geometry. The product's entities use these functions when the host asks for
// their intersections.
//
// Here, a polyline is an array of points, so it has no arcs. For an OxDbPolyline, which can have arcs, call its
// `intersectWith` instead. The results are points on the polyline and are appended to `result`. There is a result for
// each pair of segments that intersect, so an intersection at a vertex is found for both of its segments.
//
// With `kExtendOther` or `kExtendBoth`, the other geometry is extended, but never the polyline. If the other geometry
// has several segments, only the last one is extended, in both directions. If it is closed, nothing is extended. If a
// plane is passed, the geometries only need to cross as seen along its normal.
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
    // The results are points on the arc.
    static Quarn::ErrorStatus intersectWithCircArc(const Points& points, const OxGeCircArc3d& arc, OxDb::Intersect type,
                                                   const OxGePlane* plane, Points& result);
    static Quarn::ErrorStatus intersectWithArc(const Points& points, const OxDbArc& arc, OxDb::Intersect type,
                                               const OxGePlane* plane, Points& result);
    static Quarn::ErrorStatus intersectWithFullCircle(const Points& points, const OxGeCircArc3d& circle,
                                                      OxDb::Intersect type, const OxGePlane* plane, Points& result);
    static Quarn::ErrorStatus intersectWithCircle(const Points& points, const OxDbCircle& circle, OxDb::Intersect type,
                                                  const OxGePlane* plane, Points& result);

    // --- with other polylines ---
    // The results are ordered by the segments of `points`, and for each of them by the segments of `others`.
    static Quarn::ErrorStatus intersectPolylines(const Points& points, const Points& others, OxDb::Intersect type,
                                                 const OxGePlane* plane, Points& result);
    // The results are ordered by the segments of `others`, and for each of them by the segments of `points`.
    static Quarn::ErrorStatus intersectPolylineSegments(const Points& points, const Points& others,
                                                        OxDb::Intersect type, const OxGePlane* plane, Points& result);
    static Quarn::ErrorStatus intersectWith2dPolyline(const Points& points, const OxDb2dPolyline& polyline,
                                                      OxDb::Intersect type, const OxGePlane* plane, Points& result);
    static Quarn::ErrorStatus intersectWith3dPolyline(const Points& points, const OxDb3dPolyline& polyline,
                                                      OxDb::Intersect type, const OxGePlane* plane, Points& result);
    // Finds the intersections of a polyline with itself. The common vertex of two consecutive segments isn't an
    // intersection, but the closing point of a closed polyline is.
    static Quarn::ErrorStatus getPolylineSelfIntersections(const Points& points, const OxGePlane* plane,
                                                           Points& result);

    // --- with any entity ---
    // `marker` selects a part of `entity` if that is a `VyreIntersectGeometrySource`; 0 selects the whole entity. If
    // segments have to be passed to the host as lines, these lines have the given `normal`.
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
    // The results are points on the entities of `others`. `marker` selects a part of these entities.
    static Quarn::ErrorStatus intersectEntities(const Entities& entities, const Entities& others, OxDb::Intersect type,
                                                const OxGePlane* plane, Points& result, std::int64_t marker);

    // --- parts of polylines ---
    // These two append the vertices to `points` and `bulges`.
    static Quarn::ErrorStatus get2dPolylineVertices(const OxDb2dPolyline& polyline, Points& points,
                                                    OxArray<double>& bulges);
    static Quarn::ErrorStatus get3dPolylineVertices(const OxDb3dPolyline& polyline, Points& points);
    // Creates the arc of a polyline segment. The points are in the coordinate system of the polyline's plane, and the
    // arc has the elevation of `start`. Fails with `eInvalidInput` if the bulge is 0 or if both points are the same.
    static Quarn::ErrorStatus makeArcFromBulge(const OxGePoint3d& start, const OxGePoint3d& end, double bulge,
                                               const OxGeVector3d& normal, OxGeCircArc3d& arc);

    // Creates a matrix that scales about a point. Fails with `eInvalidInput` if a factor is 0.
    static Quarn::ErrorStatus makeScaling(const OxGePoint3d& base, double x, double y, double z, OxGeMatrix3d& matrix);
};
