/*
 * Checks and changes an entity's place. All setters but `setRaw` go through `set`, which asks the
 * owner, if there is one, for write access before any value changes.
 */
#include "framework/KivCoordinateSystem.h"

#include "framework/KivImpObj.h"

bool KivCoordinateSystem::isValid() const {
    // The determinant doesn't depend on the origin, so the origin is tested by itself.
    // Perpendicular unit axes give 1, or -1 if they are left-handed, and both pass.
    return std::isfinite(origin_.x) && std::isfinite(origin_.y) && std::isfinite(origin_.z) &&
           std::abs(matrix().det()) > OxGeContext::gTol.equalVector();
}

void KivCoordinateSystem::setRaw(OxGePoint3d origin, OxGeVector3d xAxis, OxGeVector3d yAxis, OxGeVector3d zAxis) {
    origin_ = origin;
    xAxis_ = xAxis;
    yAxis_ = yAxis;
    zAxis_ = zAxis;
}

void KivCoordinateSystem::set(const OxGePoint3d& origin, const OxGeVector3d& xAxis, const OxGeVector3d& yAxis,
                              const OxGeVector3d& zAxis) {
    if (ownerLink) ownerLink->assertWriteEnabled(true, true);
    setRaw(origin, xAxis, yAxis, zAxis);
}

void KivCoordinateSystem::setMatrix(const OxGeMatrix3d& matrix) {
    OxGePoint3d origin;
    OxGeVector3d xAxis, yAxis, zAxis;
    matrix.getCoordSystem(origin, xAxis, yAxis, zAxis);
    set(origin, xAxis.normalize(), yAxis.normalize(), zAxis.normalize());
}
