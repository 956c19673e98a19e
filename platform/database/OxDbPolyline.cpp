#include "database/OxDbPolyline.h"

#include "geometry/Reach.h"
#include "runtime/HostRuntime.h"

OXRX_DEFINE_MEMBERS(OxDbPolyline)

static const HostClasses classes{{u"OxDbPolyline", u"OxDbCurve", oxrxCreate<OxDbPolyline>}};

OxGeCircArc3d arcOfBulge(const OxGeMatrix3d& plane, const OxGePoint3d& start, const OxGePoint3d& end, double bulge) {
    const OxGeVector3d chord(end.x - start.x, end.y - start.y, 0);
    const OxGeVector3d toCentre = chord / 2 + OxGeVector3d(-chord.y, chord.x, 0) * ((1 - bulge * bulge) / (4 * bulge));
    const OxGeVector3d normal = plane * (bulge < 0 ? -OxGeVector3d::kZAxis : OxGeVector3d::kZAxis);
    return OxGeCircArc3d(plane * start, plane * toCentre, normal, 4 * std::atan(std::abs(bulge)));
}

bool isArc(const OxGePoint3d& start, const OxGePoint3d& end, double bulge) {
    return std::abs(bulge) * start.distanceTo(end) / 2 > reachAt(start, OxGeContext::gTol);
}

bool keepsCircles(const OxGeVector3d& x, const OxGeVector3d& y) {
    return x.isPerpendicularTo(y) && std::abs(x.length() - y.length()) <= OxGeContext::gTol.equalVector() * x.length();
}

unsigned int OxDbPolyline::numVerts() const {
    assertReadEnabled();
    return static_cast<unsigned int>(vertices_.size());
}

Quarn::ErrorStatus OxDbPolyline::getPointAt(unsigned int index, OxGePoint3d& point) const {
    assertReadEnabled();
    if (index >= vertices_.size()) return Quarn::eInvalidInput;
    point = toWorld(OxGeMatrix3d::planeToWorld(normal_), vertices_[index].point);
    return Quarn::eOk;
}

Quarn::ErrorStatus OxDbPolyline::getPointAt(unsigned int index, OxGePoint2d& point) const {
    assertReadEnabled();
    if (index >= vertices_.size()) return Quarn::eInvalidInput;
    point = vertices_[index].point;
    return Quarn::eOk;
}

Quarn::ErrorStatus OxDbPolyline::getBulgeAt(unsigned int index, double& bulge) const {
    assertReadEnabled();
    if (index >= vertices_.size()) return Quarn::eInvalidInput;
    bulge = vertices_[index].bulge;
    return Quarn::eOk;
}

Quarn::ErrorStatus OxDbPolyline::getWidthsAt(unsigned int index, double& start, double& end) const {
    assertReadEnabled();
    if (index >= vertices_.size()) return Quarn::eInvalidInput;
    start = vertices_[index].startWidth;
    end = vertices_[index].endWidth;
    return Quarn::eOk;
}

bool OxDbPolyline::isClosed() const {
    assertReadEnabled();
    return closed_;
}

std::size_t OxDbPolyline::segmentCount() const {
    if (vertices_.size() < 2) return 0;
    return vertices_.size() - !closed_;
}

OxDbPolyline::SegType OxDbPolyline::segType(unsigned int index) const {
    assertReadEnabled();
    if (index >= vertices_.size()) return kEmpty;
    if (index >= segmentCount()) return kPoint;
    if (vertices_[index].point == segmentEnd(index).point) return kCoincident;
    return vertices_[index].bulge ? kArc : kLine;
}

Quarn::ErrorStatus OxDbPolyline::getArcSegAt(unsigned int index, OxGeCircArc3d& arc) const {
    if (segType(index) != kArc) return Quarn::eInvalidInput;
    arc = arcAt(OxGeMatrix3d::planeToWorld(normal_), index);
    return Quarn::eOk;
}

OxGeCircArc3d OxDbPolyline::arcAt(const OxGeMatrix3d& plane, std::size_t index) const {
    const Vertex &start = vertices_[index], &end = segmentEnd(index);
    return arcOfBulge(plane, {start.point.x, start.point.y, elevation_}, {end.point.x, end.point.y, elevation_},
                      start.bulge);
}

Quarn::ErrorStatus OxDbPolyline::addVertexAt(unsigned int index, const OxGePoint2d& point, double bulge,
                                             double startWidth, double endWidth) {
    assertWriteEnabled();
    if (index > vertices_.size()) return Quarn::eInvalidInput;
    vertices_.insert(vertices_.begin() + index, {point, bulge, startWidth, endWidth});
    return Quarn::eOk;
}

Quarn::ErrorStatus OxDbPolyline::setConstantWidth(double width) {
    assertWriteEnabled();
    for (Vertex& vertex : vertices_) vertex.startWidth = vertex.endWidth = width;
    return Quarn::eOk;
}

void OxDbPolyline::setClosed(bool closed) {
    assertWriteEnabled();
    closed_ = closed;
}

Quarn::ErrorStatus OxDbPolyline::reset() {
    assertWriteEnabled();
    vertices_.clear();
    return Quarn::eOk;
}

Quarn::ErrorStatus OxDbPolyline::getStartPoint(OxGePoint3d& point) const {
    return getPointAt(0, point);
}

Quarn::ErrorStatus OxDbPolyline::getEndPoint(OxGePoint3d& point) const {
    const unsigned int count = numVerts();
    return count ? getPointAt(closed_ ? 0 : count - 1, point) : Quarn::eInvalidInput;
}

template <class IsFar>
void OxDbPolyline::visitPieces(const CurvePieceVisitor& visit, bool extended, IsFar&& isFar) const {
    assertReadEnabled();
    const OxGeMatrix3d plane = OxGeMatrix3d::planeToWorld(normal_);
    const auto pieceAt = [&](std::size_t i) -> CurvePiece {
        const Vertex &start = vertices_[i], &end = segmentEnd(i);
        const OxGePoint3d from = toWorld(plane, start.point), to = toWorld(plane, end.point);
        if (isArc(from, to, start.bulge)) return arcAt(plane, i);
        return OxGeLineSeg3d(from, to);
    };
    visitChain(segmentCount(), extended && !closed_, pieceAt, visit, isFar);
}

Quarn::ErrorStatus OxDbPolyline::eachPiece(const CurvePieceVisitor& visit, bool extended) const {
    visitPieces(visit, extended, [](std::size_t) { return false; });
    return Quarn::eOk;
}

Quarn::ErrorStatus OxDbPolyline::eachPieceNear(const CurvePiece& other, const OxGeVector3d* sight,
                                               const CurvePieceVisitor& visit, bool extended) const {
    const auto* const line = std::get_if<OxGeLinearEnt3d>(&other);
    if (!line) return eachPiece(visit, extended);
    const OxGeMatrix3d toPlane = OxGeMatrix3d::worldToPlane(normal_);
    double from = 0, to = 1;
    line->getInterval(from, to);
    const SidesOfLine sides(toPlane * line->startPoint(), toPlane * line->endPoint(), from < 0 || to > 1,
                            sight ? toPlane * *sight : OxGeVector3d::kZAxis);
    const auto pointOf = [&](const Vertex& vertex) { return OxGePoint3d(vertex.point.x, vertex.point.y, elevation_); };
    visitPieces(visit, extended, [&](std::size_t i) {
        return !vertices_[i].bulge && sides.areOnSameSide(pointOf(vertices_[i]), pointOf(segmentEnd(i)));
    });
    return Quarn::eOk;
}

void OxDbPolyline::getEcs(OxGeMatrix3d& system) const {
    system = OxGeMatrix3d::planeToWorld(normal());
}

Quarn::ErrorStatus OxDbPolyline::subTransformBy(const OxGeMatrix3d& matrix) {
    bool hasArcs = false;
    for (const Vertex& vertex : vertices_) hasArcs = hasArcs || vertex.bulge;
    const OxGeMatrix3d fromPlane = matrix * OxGeMatrix3d::planeToWorld(normal_);
    const OxGeVector3d x = fromPlane * OxGeVector3d::kXAxis, y = fromPlane * OxGeVector3d::kYAxis;
    const OxGeVector3d normal = x.crossProduct(y).normal();
    if (normal.isZeroLength() || (hasArcs && !keepsCircles(x, y))) return Quarn::eInvalidInput;
    const OxGeMatrix3d toPlane = OxGeMatrix3d::worldToPlane(normal) * fromPlane;
    const double widthScale = std::sqrt(x.length() * y.length());
    double elevation = (toPlane * OxGePoint3d(0, 0, elevation_)).z;
    for (Vertex& vertex : vertices_) {
        const OxGePoint3d moved = toPlane * OxGePoint3d(vertex.point.x, vertex.point.y, elevation_);
        vertex.point = {moved.x, moved.y};
        vertex.startWidth *= widthScale;
        vertex.endWidth *= widthScale;
    }
    normal_ = normal;
    elevation_ = elevation;
    return Quarn::eOk;
}

template <class Record>
void OxDbPolyline::fileVertex(const Record& record, Vertex& vertex) {
    record(vertex.point);
    record(vertex.bulge);
    record(vertex.startWidth);
    record(vertex.endWidth);
}

Quarn::ErrorStatus OxDbPolyline::dwgOutFields(OxDbDwgFiler* filer) const {
    if (const auto status = OxDbCurve::dwgOutFields(filer)) return status;
    const FieldRecord<FieldWriter> record(filer);
    filer->writeVector3d(normal_);
    filer->writeDouble(elevation_);
    filer->writeBool(closed_);
    filer->writeUInt32(static_cast<std::uint32_t>(vertices_.size()));
    for (Vertex vertex : vertices_) fileVertex(record, vertex);
    return filer->filerStatus();
}

Quarn::ErrorStatus OxDbPolyline::dwgInFields(OxDbDwgFiler* filer) {
    if (const auto status = OxDbCurve::dwgInFields(filer)) return status;
    const FieldRecord<FieldReader> record(filer);
    filer->readVector3d(normal_);
    filer->readDouble(elevation_);
    filer->readBool(closed_);
    std::uint32_t count = 0;
    filer->readUInt32(count);
    vertices_.clear();
    for (std::uint32_t i = 0; i < count; ++i) {
        Vertex vertex;
        fileVertex(record, vertex);
        if (filer->filerStatus()) break;
        vertices_.push_back(vertex);
    }
    return filer->filerStatus();
}
