#include "database/OxDbArc.h"

#include "geometry/Reach.h"
#include "runtime/HostRuntime.h"

OXRX_DEFINE_MEMBERS(OxDbArc)
OXRX_DEFINE_MEMBERS(OxDbCircle)

static const HostClasses classes{
    {u"OxDbArc", u"OxDbCurve", oxrxCreate<OxDbArc>},
    {u"OxDbCircle", u"OxDbCurve", oxrxCreate<OxDbCircle>},
};

OXDB_DEFINE_FILING(OxDbArc, OxDbCurve, record(center_), record(normal_), record(radius_), record(startAngle_),
                   record(endAngle_))
OXDB_DEFINE_FILING(OxDbCircle, OxDbCurve, record(center_), record(normal_), record(radius_))

Quarn::ErrorStatus OxDbArc::eachPiece(const CurvePieceVisitor& visit, bool extended) const {
    assertReadEnabled();
    if (extended)
        visit(OxGeCircArc3d(center_, normal_, radius_));
    else
        visit(OxGeCircArc3d(center_, normal_, normal_.perpVector(), radius_, startAngle_, endAngle_));
    return Quarn::eOk;
}

// Fails if the matrix would turn the arc into an ellipse.
Quarn::ErrorStatus OxDbArc::subTransformBy(const OxGeMatrix3d& matrix) {
    if (!matrix.isScaledOrtho()) return Quarn::eInvalidInput;
    // Mirroring reverses the direction of the arc, and therefore its normal.
    const OxGeVector3d normal = (matrix * normal_).normal() * (matrix.det() < 0 ? -1.0 : 1.0);
    const OxGeVector3d former = normal_.normal(), x = former.perpVector(),
                       start = x * std::cos(startAngle_) + former.crossProduct(x) * std::sin(startAngle_);
    const double sweep = endAngle_ - startAngle_;
    center_.transformBy(matrix);
    startAngle_ = normal.perpVector().angleTo(matrix * start, normal);
    endAngle_ = startAngle_ + sweep;
    radius_ *= matrix.scale();
    normal_ = normal;
    return Quarn::eOk;
}

Quarn::ErrorStatus OxDbCircle::eachPiece(const CurvePieceVisitor& visit, bool) const {
    assertReadEnabled();
    visit(OxGeCircArc3d(center_, normal_, radius_));
    return Quarn::eOk;
}

Quarn::ErrorStatus OxDbCircle::getDistAtPoint(const OxGePoint3d& point, double& distance) const {
    const auto status = OxDbCurve::getDistAtPoint(point, distance);
    // A point just before the start of the circle counts as its start.
    if (!status && 2 * std::numbers::pi * radius_ - distance <= reachAt(point, OxGeContext::gTol)) distance = 0;
    return status;
}

Quarn::ErrorStatus OxDbCircle::getPointAtDist(double distance, OxGePoint3d& point) const {
    assertReadEnabled();
    if (radius_ <= 0 || !std::isfinite(distance)) return Quarn::eInvalidInput;
    point = OxGeCircArc3d(center_, normal_, radius_).evalPoint(distance / radius_);
    return Quarn::eOk;
}

Quarn::ErrorStatus OxDbCircle::subTransformBy(const OxGeMatrix3d& matrix) {
    if (!matrix.isScaledOrtho()) return Quarn::eInvalidInput;
    center_.transformBy(matrix);
    normal_ = (matrix * normal_).normal();
    radius_ *= matrix.scale();
    return Quarn::eOk;
}
