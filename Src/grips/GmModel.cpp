#include "grips/GmModel.h"

#include "filers/OxDbDwgFiler.h"
#include "geometry/OxGeLine3d.h"
#include "geometry/VyreGeUtils.h"

using Quarn::ErrorStatus;

VyreGmType VyreGmEntity::type("VyreGmEntity", nullptr, 0);
VyreGmType VyreGmCurve::type("VyreGmCurve", &VyreGmEntity::type, 1);
VyreGmType VyreGmLinearCurve::type("VyreGmLinearCurve", &VyreGmCurve::type, 2);
VyreGmType VyreGmLineSeg::type("VyreGmLineSeg", &VyreGmLinearCurve::type, 3);
VyreGmType VyreGmConicCurve::type("VyreGmConicCurve", &VyreGmCurve::type, 4);
VyreGmType VyreGmCircularCurve::type("VyreGmCircularCurve", &VyreGmConicCurve::type, 5);
VyreGmType VyreGmArcSeg::type("VyreGmArcSeg", &VyreGmCircularCurve::type, 6);

const VyreGmType& gmTypeRoot() {
    return VyreGmEntity::type;
}

// --- curves ---

static OxGePoint3d inSpace(const OxGePoint2d& point) {
    return {point.x, point.y, 0};
}

bool VyreGmLineSeg::closestPointOnLine(const OxGePoint2d& point, OxGePoint3d& closest) const {
    closest = OxGeLine3d(inSpace(startPoint()), inSpace(endPoint())).closestPointTo(inSpace(point));
    return true;
}

bool VyreGmLineSeg::closestPointAlongDirection(const OxGePoint2d& point, OxGePoint3d& closest) const {
    closest = OxGeLine3d(inSpace(startPoint()), inSpace(startPoint() + direction())).closestPointTo(inSpace(point));
    return true;
}

OxGeCircArc2d VyreGmArcSeg::circularArc2d() const {
    return isFullCircle() ? OxGeCircArc2d(center(), radius()) : OxGeCircArc2d(startPoint(), endPoint(), bulge());
}

double VyreGmArcSeg::tangentLength() const {
    const double b = bulge();
    if (isFullCircle() || VyreGeUtils::fuzzyEqual(std::abs(b), 1, OxGeContext::gTol)) return 0;
    return std::abs(2 * radius() * b / (1 - b * b));
}

// --- operations that depend on the types of two objects ---

void dispatchApply(VyreGmEntity& a, VyreGmEntity& b) {
    const auto [method, isSwapped] = a.dispatchRow().at(b.typeId());
    if (method) isSwapped ? method->apply(b, a) : method->apply(a, b);
}

bool dispatchTest(const VyreGmEntity& a, const VyreGmEntity& b) {
    const auto [method, isSwapped] = a.dispatchRow().at(b.typeId());
    return method && (isSwapped ? method->test(b, a) : method->test(a, b));
}

// --- filing ---

ErrorStatus readGmObject(std::unique_ptr<VyreGmEntity>& object, OxDbDwgFiler* filer, std::int16_t version) {
    std::int32_t id = -1;
    if (const ErrorStatus status = filer->readInt32(id)) return status;
    const VyreGmType* const type = findGmType(static_cast<std::uint32_t>(id));
    if (!type) return filer->filerStatus();
    object = type->creator() ? type->creator()(0) : nullptr;
    if (object)
        if (const ErrorStatus status = object->readFields(filer, version)) return status;
    return filer->filerStatus();
}

ErrorStatus writeGmObject(const VyreGmEntity* object, OxDbDwgFiler* filer, std::int16_t version) {
    if (!object) return filer->filerStatus();
    filer->writeInt32(static_cast<std::int32_t>(object->typeId()));
    if (const ErrorStatus status = object->writeFields(filer, version)) return status;
    return filer->filerStatus();
}
