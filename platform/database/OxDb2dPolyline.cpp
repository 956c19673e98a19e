#include "database/OxDb2dPolyline.h"

#include "database/OxDbPolyline.h"
#include "runtime/HostRuntime.h"

OXRX_DEFINE_MEMBERS(OxDbPolylineVertex)
OXRX_DEFINE_MEMBERS(OxDb2dPolyline)
OXRX_DEFINE_MEMBERS(OxDb3dPolyline)
OXRX_DEFINE_MEMBERS(OxDbSpline)

static const HostClasses classes{
    {u"OxDbPolylineVertex", u"OxDbEntity", oxrxCreate<OxDbPolylineVertex>},
    {u"OxDb2dPolyline", u"OxDbCurve", oxrxCreate<OxDb2dPolyline>},
    {u"OxDb3dPolyline", u"OxDbCurve", oxrxCreate<OxDb3dPolyline>},
    {u"OxDbSpline", u"OxDbCurve", oxrxCreate<OxDbSpline>},
};

OXDB_DEFINE_FILING(OxDbPolylineVertex, OxDbEntity, record(position_), record(bulge_))
OXDB_DEFINE_FILING(OxDb2dPolyline, OxDbVertexPolyline, record(polyType_), record(normal_))
OXDB_DEFINE_FILING(OxDb3dPolyline, OxDbVertexPolyline, record(polyType_))

namespace {

// Reads a list of points. Stops at the first failure, and never reserves memory according to the stored count, which
// may be wrong.
template <class Point, class ReadPoint>
void readPoints(OxDbDwgFiler* filer, std::vector<Point>& points, ReadPoint&& readPoint) {
    points.clear();
    std::uint32_t count = 0;
    filer->readUInt32(count);
    for (std::uint32_t i = 0; i < count; ++i) {
        Point point;
        readPoint(point);
        if (filer->filerStatus()) return;
        points.push_back(point);
    }
}

}  // namespace

Quarn::ErrorStatus OxDbObjectIterator::openVertex(OxDbPolylineVertex*& vertex) {
    vertex = nullptr;
    if (done()) return Quarn::eInvalidInput;
    vertex_.setPosition(vertices_[at_].position);
    vertex_.setBulge(vertices_[at_].bulge);
    vertex = &vertex_;
    return Quarn::eOk;
}

OxDbObjectIterator* OxDbVertexPolyline::vertexIterator() const {
    assertReadEnabled();
    return new OxDbObjectIterator(vertices_);
}

Quarn::ErrorStatus OxDbVertexPolyline::appendVertex(const OxGePoint3d& position, double bulge) {
    assertWriteEnabled();
    vertices_.push_back({position, bulge});
    return Quarn::eOk;
}

bool OxDbVertexPolyline::isClosed() const {
    assertReadEnabled();
    return closed_;
}

Quarn::ErrorStatus OxDbVertexPolyline::setClosed(bool closed) {
    assertWriteEnabled();
    closed_ = closed;
    return Quarn::eOk;
}

Quarn::ErrorStatus OxDbVertexPolyline::getSpline(OxDbCurve*& spline) const {
    assertReadEnabled();
    spline = nullptr;
    std::vector<OxGePoint3d> points;
    for (const auto& vertex : vertices_) {
        if (degree() == 1 && vertex.bulge) return Quarn::eNotImplementedYet;  // not exactly a polynomial
        points.push_back(vertex.position);
    }
    if (points.size() < 2) return Quarn::eInvalidInput;
    spline = new (std::nothrow) OxDbSpline(degree(), closed_, std::move(points));
    return spline ? Quarn::eOk : Quarn::eOutOfMemory;
}

Quarn::ErrorStatus OxDbVertexPolyline::eachPiece(const CurvePieceVisitor& visit, bool extended) const {
    assertReadEnabled();
    if (vertices_.size() < 2) return Quarn::eOk;
    if (degree() > 1) {
        OxDbCurve* spline = nullptr;
        if (const auto status = getSpline(spline)) return status;
        const std::unique_ptr<OxDbCurve> owned(spline);
        return spline->eachPiece(visit, extended);
    }
    const OxGeMatrix3d fromPlane = OxGeMatrix3d::planeToWorld(bulgeNormal()),
                       toPlane = OxGeMatrix3d::worldToPlane(bulgeNormal());
    const auto pieceAt = [&](std::size_t i) -> CurvePiece {
        const auto &start = vertices_[i], &end = vertices_[(i + 1) % vertices_.size()];
        if (isArc(start.position, end.position, start.bulge))
            return arcOfBulge(fromPlane, toPlane * start.position, toPlane * end.position, start.bulge);
        return OxGeLineSeg3d(start.position, end.position);
    };
    visitChain(vertices_.size() - !closed_, extended && !closed_, pieceAt, visit);
    return Quarn::eOk;
}

Quarn::ErrorStatus OxDbVertexPolyline::subTransformBy(const OxGeMatrix3d& matrix) {
    for (auto& vertex : vertices_) vertex.position.transformBy(matrix);
    return Quarn::eOk;
}

bool OxDbVertexPolyline::hasArcs() const {
    return std::ranges::any_of(vertices_, [](const auto& vertex) { return vertex.bulge != 0; });
}

Quarn::ErrorStatus OxDb2dPolyline::subTransformBy(const OxGeMatrix3d& matrix) {
    OxGeMatrix3d plane = OxGeMatrix3d::planeToWorld(normal_);
    plane.preMultBy(matrix);
    const OxGeVector3d x = plane * OxGeVector3d::kXAxis, y = plane * OxGeVector3d::kYAxis;
    const OxGeVector3d normal = x.crossProduct(y).normal();
    if (normal.isZeroLength() || (hasArcs() && !keepsCircles(x, y))) return Quarn::eInvalidInput;
    normal_ = normal;
    return OxDbVertexPolyline::subTransformBy(matrix);
}

Quarn::ErrorStatus OxDbVertexPolyline::dwgOutFields(OxDbDwgFiler* filer) const {
    if (const auto status = OxDbCurve::dwgOutFields(filer)) return status;
    filer->writeBool(closed_);
    filer->writeUInt32(static_cast<std::uint32_t>(vertices_.size()));
    for (const auto& vertex : vertices_) {
        filer->writePoint3d(vertex.position);
        filer->writeDouble(vertex.bulge);
    }
    return filer->filerStatus();
}

Quarn::ErrorStatus OxDbVertexPolyline::dwgInFields(OxDbDwgFiler* filer) {
    if (const auto status = OxDbCurve::dwgInFields(filer)) return status;
    filer->readBool(closed_);
    readPoints(filer, vertices_, [&](OxDbObjectIterator::Vertex& vertex) {
        filer->readPoint3d(vertex.position);
        filer->readDouble(vertex.bulge);
    });
    return filer->filerStatus();
}

// The knots are whole numbers. At the ends of an open spline, several knots coincide. The curve between two knots is a
// polynomial, which is computed here from four of its points.
Quarn::ErrorStatus OxDbSpline::eachPiece(const CurvePieceVisitor& visit, bool) const {
    assertReadEnabled();
    const int count = static_cast<int>(controlPoints_.size());
    const int degree = std::min({degree_, 3, count - 1});
    if (degree < 1) return Quarn::eInvalidInput;
    const int spans = closed_ ? count : count - degree;

    const auto knot = [&](int i) -> double { return closed_ ? i - degree : std::clamp(i - degree, 0, spans); };
    const auto pointAt = [&](int span, double t) {
        OxGePoint3d points[4];
        for (int i = 0; i <= degree; ++i) points[i] = controlPoints_[(span + i) % count];
        for (int round = 1; round <= degree; ++round)
            for (int i = degree; i >= round; --i) {
                const double from = knot(span + i), to = knot(span + i + degree + 1 - round);
                points[i] = points[i - 1] + (points[i] - points[i - 1]) * ((span + t - from) / (to - from));
            }
        return points[degree];
    };
    for (int span = 0; span < spans; ++span) {
        const OxGePoint3d start = pointAt(span, 0), end = pointAt(span, 1);
        const OxGeVector3d third = pointAt(span, 1 / 3.0) - start, twoThirds = pointAt(span, 2 / 3.0) - start;
        const OxGeVector3d whole = end - start;
        const CubicPiece piece{{start, start + (third * 18 - twoThirds * 9 + whole * 2) / 6,
                                start + (twoThirds * 18 - third * 9 - whole * 5) / 6, end}};
        if (!visit(piece)) break;
    }
    return Quarn::eOk;
}

Quarn::ErrorStatus OxDbSpline::subTransformBy(const OxGeMatrix3d& matrix) {
    for (OxGePoint3d& point : controlPoints_) point.transformBy(matrix);
    return Quarn::eOk;
}

Quarn::ErrorStatus OxDbSpline::dwgOutFields(OxDbDwgFiler* filer) const {
    if (const auto status = OxDbCurve::dwgOutFields(filer)) return status;
    filer->writeInt32(degree_);
    filer->writeBool(closed_);
    filer->writeUInt32(static_cast<std::uint32_t>(controlPoints_.size()));
    for (const OxGePoint3d& point : controlPoints_) filer->writePoint3d(point);
    return filer->filerStatus();
}

Quarn::ErrorStatus OxDbSpline::dwgInFields(OxDbDwgFiler* filer) {
    if (const auto status = OxDbCurve::dwgInFields(filer)) return status;
    filer->readInt32(degree_);
    filer->readBool(closed_);
    readPoints(filer, controlPoints_, [&](OxGePoint3d& point) { filer->readPoint3d(point); });
    return filer->filerStatus();
}
