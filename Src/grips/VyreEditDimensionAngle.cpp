#include "grips/VyreEditDimensionAngle.h"

#include <numbers>

#include "Utils/ModuleText.h"
#include "geometry/OxGeCircArc3d.h"
#include "geometry/Reach.h"

VYRE_DEFINE_CLASS(VyreEditDimensionAngle, KivEditDimension, .creator = oxrxCreate<VyreEditDimensionAngle>,
                  .module = vyreResourceModule)

static constexpr double quarterTurn = std::numbers::pi / 2, fullTurn = 2 * std::numbers::pi;

std::optional<OxGePoint3d> arcCenter(const OxGePoint3d& first, const OxGePoint3d& second, const OxGePoint3d& third) {
    const OxGeCircArc3d arc(first, second, third);
    if (arc.normal().isZeroLength()) return std::nullopt;
    return arc.centre();
}

// --- construction ---

VyreEditDimensionAngle::VyreEditDimensionAngle(const OxGePoint3d& first, const OxGePoint3d& arcPoint,
                                               const OxGePoint3d& second, const OxGePoint3d& center,
                                               std::int32_t placement, const OxGeVector3d& normal, double offset,
                                               std::shared_ptr<KivValueHandler> handler, const OxDbObjectId& owner,
                                               bool flag)
    : KivEditDimension(owner, std::move(handler), flag),
      current_{center, first, arcPoint, second},
      initial_(current_),
      offset_(offset),
      placement_(placement) {
    setNormal(normal);
}

VyreEditDimensionAngle::VyreEditDimensionAngle(bool flag)
    : VyreEditDimensionAngle({-10, 0, 0}, {0, 10, 0}, {10, 0, 0}, {}, kOutward, OxGeVector3d::kZAxis, 0, nullptr, {},
                             flag) {}

void VyreEditDimensionAngle::reset(const OxGePoint3d& first, const OxGePoint3d& arcPoint, const OxGePoint3d& second,
                                   const OxGePoint3d& center, std::int32_t placement, const OxGeVector3d& normal,
                                   double offset, std::shared_ptr<KivValueHandler> handler, const OxDbObjectId& owner,
                                   bool flag, const OxGeVector3d& reference) {
    serve(owner, std::move(handler), flag);
    current_ = initial_ = {center, first, arcPoint, second};
    setPlacement(placement, offset);
    displayFlag1_ = displayFlag2_ = isArcLength_ = isPlaneTested_ = sense_ = isDirectionSet_ = false;
    thirdFlag_ = true;
    // `setNormal` would keep the second normal of the previous grip if `normal` is zero.
    setSecondNormal({});
    setNormal(normal);
    if (normal_.dotProduct(reference) < 0) setNormal(-normal_);
}

// --- points ---

void VyreEditDimensionAngle::setMovingPoint(const OxGePoint3d& point) {
    setPoints(current_.first, current_.arcPoint, point);
}

void VyreEditDimensionAngle::setPoints(const OxGePoint3d& first, const OxGePoint3d& arcPoint, const OxGePoint3d& second,
                                       const OxGePoint3d& center) {
    if (first == center || arcPoint == center || second == center) return;
    current_ = {center, first, arcPoint, second};
    updateDimension();
}

void VyreEditDimensionAngle::setPoints(const OxGePoint3d& first, const OxGePoint3d& arcPoint,
                                       const OxGePoint3d& second) {
    if (const auto center = arcCenter(first, arcPoint, second)) setPoints(first, arcPoint, second, *center);
}

// --- values ---

void VyreEditDimensionAngle::setSense(bool sense) {
    sense_ = sense;
    isDirectionSet_ = true;
}

double VyreEditDimensionAngle::signedValue(const OxGeVector3d& toInput, double value) const {
    const OxGeVector3d start = (current_.first - current_.center).normal();
    if (!start.isZeroLength()) {
        const bool isClockwise = isDirectionSet_ && !sense_;
        bool isNegative = isClockwise;
        if (isPlaneTested_) {
            OxGeVector3d side = start;
            side.rotateBy(isClockwise ? -quarterTurn : quarterTurn,
                          secondNormal().isZeroLength() ? normal_ : secondNormal());
            isNegative = pointsBackwards(current_.second - current_.center + toInput, current_.second, side);
        }
        if (isNegative) value = -value;
    }
    return std::fmod(value, fullTurn);
}

OxGeVector3d& VyreEditDimensionAngle::displacementForValue(OxGeVector3d& displacement, double value) const {
    // If angles are measured clockwise, the value must be made negative. Unless `isPlaneTested_` is set, `signedValue`
    // has already done so.
    const double angle = isPlaneTested_ && isDirectionSet_ && !sense_ ? -value : value;
    OxGePoint3d end = initial_.first;
    end.rotateBy(angle, normal_, initial_.center);
    return displacement = end - initial_.second;
}

Quarn::ErrorStatus VyreEditDimensionAngle::setEnteredValue(double value) {
    if (std::abs(value) > 1e-8) enteredValue_ = value;
    return Quarn::eOk;
}

double VyreEditDimensionAngle::measureFromEntry() const {
    const double value = KivEditDimension::measureFromEntry();
    return isArcLength_ && radius() > OxGeContext::gTol.equalPoint() ? value / radius() : value;
}

// Angles that differ by full turns are treated as equal. `typed` is compared with both signs, because the dimension may
// show the angle of the remaining part of the circle.
bool VyreEditDimensionAngle::showsValue(double typed) const {
    const double unit = isArcLength_ ? radius() : 1;
    const auto isWhole = [&](double difference) {
        return std::abs(std::remainder(difference, fullTurn * unit)) <= 1e-6 * unit;
    };
    return isWhole(measuredValue_ - typed) || isWhole(measuredValue_ + typed);
}

void VyreEditDimensionAngle::valueText(CString& text) const {
    text.Format(u"%0.2f", measuredValue_);
}

// --- the host's dimension ---

void VyreEditDimensionAngle::place(OxDb3PointAngularDimension& dimension, const OxGePoint3d& elevationPoint) {
    const auto& [center, first, arcPoint, second] = current_;
    // Moves a point by `offset`, away from the centre or towards it. This is used for the points where the extension
    // lines begin, and for the point through which the dimension's arc passes.
    const auto beyond = [&](const OxGePoint3d& point, double offset) {
        const OxGeVector3d outward = (point - center).normal();
        if (placement_ == kFromCenter) return center + outward * (offset + 0.025);
        return point + outward * (placement_ == kInward ? -offset : offset);
    };
    dimension.setCenterPoint(center);
    dimension.setXLine1Point(beyond(first, offset_));
    dimension.setXLine2Point(beyond(second, offset_));
    dimension.setArcPoint(beyond(arcPoint, offset_ + distance()));
    dimension.setNormal(normal_);
    dimension.setElevation(normal_.dotProduct(elevationPoint - OxGePoint3d::kOrigin));

    measuredValue_ = dimension.measurement() * (isArcLength_ ? radius() : 1);
    const OxGeVector3d start = (dimension.xLine1Point() - center).normal();
    if (isDirectionSet_ && !start.isZeroLength()) {
        const OxGePlane plane(center, start, normal_.crossProduct(start));
        const double toArc = plane.angleOnPlane(dimension.arcPoint() - center);
        const double toSecond = plane.angleOnPlane(dimension.xLine2Point() - center);
        if (sense_ ? toSecond < toArc : toArc < toSecond) measuredValue_ = -measuredValue_;
    }
    if (isArcLength_) {
        CString text;
        valueText(text);
        dimension.setDimensionText(text);
    }
}

OxDbDimData* VyreEditDimensionAngle::createDimData() {
    if (record()) return record();
    std::unique_ptr<OxDb3PointAngularDimension> dimension(new (std::nothrow) OxDb3PointAngularDimension);
    if (!dimension) return nullptr;
    place(*dimension, current_.first);
    dimension->setDisplayFlag1(displayFlag1_);
    dimension->setDisplayFlag2(displayFlag2_);
    return createRecord(std::move(dimension));
}

void VyreEditDimensionAngle::updateDimension() {
    if (auto* const dimension = hostDimension<OxDb3PointAngularDimension>()) place(*dimension, current_.center);
}

void VyreEditDimensionAngle::setDisplayFlags(bool first, bool second) {
    displayFlag1_ = first;
    displayFlag2_ = second;
    if (auto* const dimension = hostDimension<OxDb3PointAngularDimension>()) {
        dimension->setDisplayFlag1(first);
        dimension->setDisplayFlag2(second);
    }
}
