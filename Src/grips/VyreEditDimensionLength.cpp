#include "grips/VyreEditDimensionLength.h"

#include "Utils/ModuleText.h"
#include "geometry/Reach.h"

VYRE_DEFINE_CLASS(VyreEditDimensionLength, KivEditDimension, .creator = oxrxCreate<VyreEditDimensionLength>,
                  .module = vyreResourceModule)

// --- construction ---

VyreEditDimensionLength::VyreEditDimensionLength(const OxGePoint3d& start, const OxGePoint3d& end, bool isFlipped,
                                                 const OxGeVector3d& normal, double offset,
                                                 std::shared_ptr<KivValueHandler> handler, const OxDbObjectId& owner,
                                                 bool flag)
    : KivEditDimension(owner, std::move(handler), flag), isFlipped_(isFlipped) {
    begin(start, end, {}, normal, offset);
}

VyreEditDimensionLength::VyreEditDimensionLength(const OxGePoint3d& start, const OxGePoint3d& end,
                                                 const OxGeVector3d& offsetDirection, const OxGeVector3d& normal,
                                                 double offset, std::shared_ptr<KivValueHandler> handler,
                                                 const OxDbObjectId& owner, bool flag)
    : KivEditDimension(owner, std::move(handler), flag) {
    begin(start, end, offsetDirection, normal, offset);
}

VyreEditDimensionLength::VyreEditDimensionLength(bool flag) : KivEditDimension({}, nullptr, flag) {
    begin({}, {10, 0, 0}, {}, OxGeVector3d::kZAxis, 0);
}

void VyreEditDimensionLength::reset(const OxGePoint3d& start, const OxGePoint3d& end, bool isFlipped,
                                    const OxGeVector3d& normal, double offset, std::shared_ptr<KivValueHandler> handler,
                                    const OxDbObjectId& owner, bool flag, const OxGeVector3d& reference) {
    serve(owner, std::move(handler), flag);
    isFlipped_ = isFlipped;
    begin(start, end, {}, normal, offset, reference);
}

void VyreEditDimensionLength::reset(const OxGePoint3d& start, const OxGePoint3d& end,
                                    const OxGeVector3d& offsetDirection, const OxGeVector3d& normal, double offset,
                                    std::shared_ptr<KivValueHandler> handler, const OxDbObjectId& owner, bool flag,
                                    const OxGeVector3d& reference) {
    serve(owner, std::move(handler), flag);
    begin(start, end, offsetDirection, normal, offset, reference);
}

// Sets the points and directions of the dimension. If the normal points away from `reference`, it is reversed, but only
// at the end: the side of the dimension line must be chosen by the normal that the caller has passed.
void VyreEditDimensionLength::begin(const OxGePoint3d& start, const OxGePoint3d& end,
                                    const OxGeVector3d& offsetDirection, const OxGeVector3d& normal, double offset,
                                    const OxGeVector3d& reference) {
    setNormal(normal);
    offset_ = offset;
    current_ = initial_ = {start, end};
    initialOffsetDirection_ = offsetDirection.normal();
    direction_ = directionBetween(start, end);
    offsetDirection_ = initialOffsetDirection_.isZeroLength() ? OxGeVector3d::kYAxis : initialOffsetDirection_;
    if (direction_.isZeroLength()) {
        direction_ = offsetDirection_.crossProduct(normal_);
    } else {
        if (initialOffsetDirection_.isZeroLength()) chooseSide();
        // The constraint direction was set for the previous points. Keep it only if it is parallel to the new measured
        // line.
        if (constraintDirection_ && !constraintDirection_->isParallelTo(direction_, computedDirectionTol))
            constraintDirection_.reset();
    }
    if (normal_.dotProduct(reference) < 0) normal_ = -normal_;
}

// --- sides and directions ---

void VyreEditDimensionLength::chooseSide() {
    const OxGeVector3d way = directionBetween(current_.start, current_.end);
    if (way.isZeroLength()) return;
    offsetDirection_ = normal_.crossProduct(way);
    const bool isOtherSide =
        initialOffsetDirection_.isZeroLength() ? isFlipped_ : offsetDirection_.dotProduct(initialOffsetDirection_) < 0;
    if (isOtherSide) offsetDirection_ = -offsetDirection_;
}

void VyreEditDimensionLength::setConstraintDirection(const OxGeVector3d& direction) {
    if (!direction.isZeroLength()) constraintDirection_ = direction.normal();
}

bool VyreEditDimensionLength::constraintDirection(OxGeVector3d& direction) const {
    if (constraintDirection_) direction = *constraintDirection_;
    return constraintDirection_.has_value();
}

void VyreEditDimensionLength::setOffsetDirection(const OxGeVector3d& direction) {
    if (direction.isZeroLength()) return;
    const OxGeVector3d side = direction.normal(), way = directionBetween(current_.start, current_.end);
    if (side.isPerpendicularTo(way, computedDirectionTol) && side.isPerpendicularTo(normal_, computedDirectionTol))
        offsetDirection_ = side;
    updateDimension();
}

void VyreEditDimensionLength::flipSide() {
    offsetDirection_ = -offsetDirection_;
    updateDimension();
}

// --- points and values ---

void VyreEditDimensionLength::setPoints(const OxGePoint3d& start, const OxGePoint3d& end, bool update) {
    current_ = {start, end};
    chooseSide();
    if (update) updateDimension();
}

void VyreEditDimensionLength::setMovingPoint(const OxGePoint3d& point) {
    setPoints(current_.start, point, true);
}

double VyreEditDimensionLength::signedValue(const OxGeVector3d&, double value) const {
    return pointsBackwards(current_.end - current_.start, current_.end, measuringDirection()) ? -value : value;
}

OxGeVector3d& VyreEditDimensionLength::displacementForValue(OxGeVector3d& displacement, double value) const {
    return displacement = initial_.start + measuringDirection() * value - initial_.end;
}

// --- the host's dimension ---

void VyreEditDimensionLength::place(OxDbAlignedDimension& dimension) {
    const OxGePoint3d first = current_.start + offsetDirection_ * offset_;
    dimension.setXLine1Point(first);
    dimension.setXLine2Point(current_.end + offsetDirection_ * offset_);
    dimension.setDimLinePoint(current_.start + offsetDirection_ * (distance() + offset_));
    dimension.setNormal(normal_);
    dimension.setElevation(normal_.dotProduct(first - OxGePoint3d::kOrigin));

    measuredValue_ = dimension.measurement();
    if (constraintDirection_ &&
        directionBetween(current_.end, current_.start).isEqualTo(*constraintDirection_, computedDirectionTol))
        measuredValue_ = -measuredValue_;
}

OxDbDimData* VyreEditDimensionLength::createDimData() {
    if (record()) return record();
    std::unique_ptr<OxDbAlignedDimension> dimension(new (std::nothrow) OxDbAlignedDimension);
    if (!dimension) return nullptr;
    place(*dimension);
    dimension->setDisplayFlag1(displayFlag1_);
    dimension->setDisplayFlag2(displayFlag2_);
    return createRecord(std::move(dimension));
}

void VyreEditDimensionLength::updateDimension() {
    if (auto* const dimension = hostDimension<OxDbAlignedDimension>()) place(*dimension);
}

void VyreEditDimensionLength::setDisplayFlags(bool first, bool second) {
    displayFlag1_ = first;
    displayFlag2_ = second;
    if (auto* const dimension = hostDimension<OxDbAlignedDimension>()) {
        dimension->setDisplayFlag1(first);
        dimension->setDisplayFlag2(second);
    }
}
