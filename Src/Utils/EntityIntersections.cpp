#include <cstring>
#include <memory>
#include <source_location>

#include "Utils/VyreDbGeUtils.h"
#include "database/OxDb2dPolyline.h"
#include "database/OxDbLine.h"
#include "database/OxDbPolyline.h"
#include "editor/CommandLine.h"

namespace {

// Returns the status. If it is a failure, also writes it to the command line, with this source line.
Quarn::ErrorStatus reported(Quarn::ErrorStatus status,
                            const std::source_location& place = std::source_location::current()) {
    if (!status) return status;
    const char* const folderEnd = std::strrchr(place.file_name(), '/');
    oxutPrintf(u"!%s@%d: %s", folderEnd ? folderEnd + 1 : place.file_name(), place.line(),
               quarnErrorStatusText(status));
    return status;
}

// Calls `visit` with the polyline's vertices in order.
template <class Visit>
Quarn::ErrorStatus eachVertex(const OxDbVertexPolyline& polyline, Visit&& visit) {
    const std::unique_ptr<OxDbObjectIterator> vertices(polyline.vertexIterator());
    for (; !vertices->done(); vertices->step()) {
        OxDbPolylineVertex* vertex = nullptr;
        if (const auto status = reported(vertices->openVertex(vertex))) return status;
        visit(*vertex);
        vertex->close();
    }
    return Quarn::eOk;
}

// Lets the host intersect each segment with the curve as a spline. Here the spline is the first argument of the host's
// function, so its extension is requested by `kExtendThis`.
Quarn::ErrorStatus intersectWithSpline(const OxArray<OxGePoint3d>& points, const OxDbCurve& curve, OxDb::Intersect type,
                                       const OxGePlane* plane, OxArray<OxGePoint3d>& result) {
    OxDbCurve* made = nullptr;
    const auto status = curve.getSpline(made);
    const std::unique_ptr<OxDbCurve> spline(made);
    if (status) return status;

    const auto splineType = type == OxDb::kExtendOther || type == OxDb::kExtendBoth ? OxDb::kExtendThis : type;
    for (int i = 0; i + 1 < points.length(); ++i) {
        const OxDbLine line(points[i], points[i + 1]);
        if (const auto failure = reported(plane ? spline->intersectWith(&line, splineType, *plane, result)
                                                : spline->intersectWith(&line, splineType, result)))
            return failure;
    }
    return Quarn::eOk;
}

VyreIntersectGeometry geometryOf(const OxDbEntity& entity, std::int64_t marker) {
    VyreIntersectGeometry geometry;
    const auto* source = dynamic_cast<const VyreIntersectGeometrySource*>(&entity);
    if (source && source->getIntersectGeometry(geometry, marker) == Quarn::eOk) return geometry;

    VyreIntersectGeometry itself;
    itself.kind = VyreIntersectGeometry::kEntities;
    itself.entities.append(&entity);
    return itself;
}

// `marker` selects a part of `entity`. It is ignored if a plane is passed, because the host's function for planes has
// no such argument.
Quarn::ErrorStatus intersect(const OxDbEntity& entity, const OxDbEntity& other, OxDb::Intersect type,
                             const OxGePlane* plane, OxArray<OxGePoint3d>& result, std::int64_t marker) {
    return plane ? entity.intersectWith(&other, type, *plane, result)
                 : entity.intersectWith(&other, type, result, marker, 0);
}

}  // namespace

Quarn::ErrorStatus VyreDbGeUtils::get2dPolylineVertices(const OxDb2dPolyline& polyline, Points& points,
                                                        OxArray<double>& bulges) {
    return eachVertex(polyline, [&](const OxDbPolylineVertex& vertex) {
        points.append(vertex.position());
        bulges.append(vertex.bulge());
    });
}

Quarn::ErrorStatus VyreDbGeUtils::get3dPolylineVertices(const OxDb3dPolyline& polyline, Points& points) {
    return eachVertex(polyline, [&](const OxDbPolylineVertex& vertex) { points.append(vertex.position()); });
}

Quarn::ErrorStatus VyreDbGeUtils::makeArcFromBulge(const OxGePoint3d& start, const OxGePoint3d& end, double bulge,
                                                   const OxGeVector3d& normal, OxGeCircArc3d& arc) {
    if (bulge == 0 || start.isEqualTo({end.x, end.y, start.z})) return Quarn::eInvalidInput;
    arc = arcOfBulge(OxGeMatrix3d::planeToWorld(normal), start, end, bulge);
    return Quarn::eOk;
}

Quarn::ErrorStatus VyreDbGeUtils::intersectWith2dPolyline(const Points& points, const OxDb2dPolyline& polyline,
                                                          OxDb::Intersect type, const OxGePlane* plane,
                                                          Points& result) {
    const std::int32_t polyType = polyline.polyType();
    if (polyType < OxDb::kSimple2d || polyType > OxDb::kCubic2d) return Quarn::eInvalidInput;
    if (polyType >= OxDb::kQuadratic2d) return intersectWithSpline(points, polyline, type, plane, result);

    Points vertices;
    OxArray<double> bulges;
    if (const auto status = get2dPolylineVertices(polyline, vertices, bulges)) return status;
    if (vertices.isEmpty()) return Quarn::eOk;
    if (polyline.isClosed()) vertices.append(vertices[0]);

    const OxGeMatrix3d toPlane = OxGeMatrix3d::worldToPlane(polyline.normal());
    for (int j = 0; j + 1 < vertices.length(); ++j) {
        const bool extends = j + 2 == vertices.length() && !polyline.isClosed();
        const auto segmentType = extends ? type : OxDb::kAsTheyAre;
        OxGeCircArc3d arc;
        const bool isArc =
            std::abs(bulges[j]) > 1e-10 && makeArcFromBulge(toPlane * vertices[j], toPlane * vertices[j + 1], bulges[j],
                                                            polyline.normal(), arc) == Quarn::eOk;
        if (const auto status =
                isArc ? intersectWithCircArc(points, arc, segmentType, plane, result)
                      : intersectWithSegment(points, {vertices[j], vertices[j + 1]}, segmentType, plane, result))
            return status;
    }
    return Quarn::eOk;
}

Quarn::ErrorStatus VyreDbGeUtils::intersectWith3dPolyline(const Points& points, const OxDb3dPolyline& polyline,
                                                          OxDb::Intersect type, const OxGePlane* plane,
                                                          Points& result) {
    const std::int32_t polyType = polyline.polyType();
    if (polyType < OxDb::kSimple3d || polyType > OxDb::kCubic3d) return Quarn::eInvalidInput;
    if (polyType >= OxDb::kQuadratic3d) return intersectWithSpline(points, polyline, type, plane, result);

    Points vertices;
    if (const auto status = get3dPolylineVertices(polyline, vertices)) return status;
    if (!polyline.isClosed() || vertices.isEmpty())
        return intersectPolylineSegments(points, vertices, type, plane, result);
    vertices.append(vertices[0]);
    return intersectPolylineSegments(points, vertices, OxDb::kAsTheyAre, plane, result);
}

Quarn::ErrorStatus VyreDbGeUtils::intersectWithEntity(const OxDbEntity& entity, const VyreIntersectGeometry& other,
                                                      OxDb::Intersect type, const OxGePlane* plane,
                                                      const OxGeVector3d& normal, Points& result, std::int64_t marker) {
    const VyreIntersectGeometry mine = geometryOf(entity, marker);
    const bool minePoints = mine.kind == VyreIntersectGeometry::kPoints;
    const bool otherPoints = other.kind == VyreIntersectGeometry::kPoints;
    if (minePoints && otherPoints) return intersectPolylineSegments(mine.points, other.points, type, plane, result);
    if (minePoints) return intersectSegmentsWithEntities(mine.points, other.entities, type, plane, normal, result, 0);
    if (otherPoints)
        return intersectSegmentsWithEntities(other.points, mine.entities, type, plane, normal, result, marker);
    return intersectEntities(mine.entities, other.entities, type, plane, result, 0);
}

Quarn::ErrorStatus VyreDbGeUtils::intersectEntityWithPoints(const OxDbEntity& entity, const Points& points,
                                                            OxDb::Intersect type, const OxGePlane* plane,
                                                            const OxGeVector3d& normal, Points& result,
                                                            std::int64_t marker) {
    return intersectWithEntity(entity, {VyreIntersectGeometry::kPoints, points, {}}, type, plane, normal, result,
                               marker);
}

Quarn::ErrorStatus VyreDbGeUtils::intersectSegmentsWithEntities(const Points& points, const Entities& entities,
                                                                OxDb::Intersect type, const OxGePlane* plane,
                                                                const OxGeVector3d& normal, Points& result,
                                                                std::int64_t marker) {
    Quarn::ErrorStatus status = Quarn::eOk;
    OxDbLine line;
    line.setNormal(normal);
    for (int i = 0; i + 1 < points.length() && !status; ++i) {
        line.setStartPoint(points[i]);
        line.setEndPoint(points[i + 1]);
        for (const OxDbEntity* entity : entities)
            if (entity) status = intersect(line, *entity, type, plane, result, marker);
    }
    return status;
}

Quarn::ErrorStatus VyreDbGeUtils::intersectEntities(const Entities& entities, const Entities& others,
                                                    OxDb::Intersect type, const OxGePlane* plane, Points& result,
                                                    std::int64_t marker) {
    Quarn::ErrorStatus status = Quarn::eOk;
    for (const OxDbEntity* entity : entities) {
        if (!entity) continue;
        for (const OxDbEntity* other : others)
            if (other) status = intersect(*other, *entity, type, plane, result, marker);
        if (status) break;
    }
    return status;
}
