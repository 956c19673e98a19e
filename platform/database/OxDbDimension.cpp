#include "database/OxDbDimension.h"

#include <numbers>

#include "runtime/HostRuntime.h"

OXRX_DEFINE_MEMBERS(OxDbDimension)
OXRX_DEFINE_MEMBERS(OxDbAlignedDimension)
OXRX_DEFINE_MEMBERS(OxDb3PointAngularDimension)

static const HostClasses classes{
    {u"OxDbDimension", u"OxDbEntity"},
    {u"OxDbAlignedDimension", u"OxDbDimension", oxrxCreate<OxDbAlignedDimension>},
    {u"OxDb3PointAngularDimension", u"OxDbDimension", oxrxCreate<OxDb3PointAngularDimension>},
};

OXDB_DEFINE_FILING(OxDbDimension, OxDbEntity, record(xLine1Point_), record(xLine2Point_), record(normal_),
                   record(elevation_), record(displayFlag1_), record(displayFlag2_), record(dimensionText_))
OXDB_DEFINE_FILING(OxDbAlignedDimension, OxDbDimension, record(dimLinePoint_))
OXDB_DEFINE_FILING(OxDb3PointAngularDimension, OxDbDimension, record(centerPoint_), record(arcPoint_))

double OxDbAlignedDimension::measurement() const {
    return xLine1Point().distanceTo(xLine2Point());
}

double OxDb3PointAngularDimension::measurement() const {
    const OxGeVector3d first = xLine1Point() - centerPoint(), axis = normal();
    const double toSecond = first.angleTo(xLine2Point() - centerPoint(), axis);
    const double toArcPoint = first.angleTo(arcPoint() - centerPoint(), axis);
    return toArcPoint <= toSecond ? toSecond : 2 * std::numbers::pi - toSecond;
}

namespace {

Quarn::ErrorStatus transformPoints(OxDbDimension& dimension, const OxGeMatrix3d& matrix) {
    dimension.setXLine1Point(matrix * dimension.xLine1Point());
    dimension.setXLine2Point(matrix * dimension.xLine2Point());
    dimension.setNormal((matrix * dimension.normal()).normal());
    return dimension.setElevation(dimension.normal().dotProduct(dimension.xLine1Point() - OxGePoint3d::kOrigin));
}

}  // namespace

Quarn::ErrorStatus OxDbAlignedDimension::subTransformBy(const OxGeMatrix3d& matrix) {
    dimLinePoint_.transformBy(matrix);
    return transformPoints(*this, matrix);
}

Quarn::ErrorStatus OxDb3PointAngularDimension::subTransformBy(const OxGeMatrix3d& matrix) {
    centerPoint_.transformBy(matrix);
    arcPoint_.transformBy(matrix);
    return transformPoints(*this, matrix);
}
