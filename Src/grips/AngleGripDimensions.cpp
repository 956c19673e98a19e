#include <numbers>

#include "editor/KivGrip.h"
#include "grips/GripDimensions.h"

VYRE_DEFINE_CLASS(VyreGripDimensionsAngle, KivGripDimensions)

using Angle = VyreEditDimensionAngle;

VyreGripDimensionsAngle::VyreGripDimensionsAngle(KivGrip* grip, KivValueHandlerPtr handler, const Arc& arc,
                                                 const OxGeVector3d& normal, std::intptr_t baseArgument, double offset,
                                                 std::uint16_t baseFlags, std::uint16_t flags, bool isCenterFixed)
    : KivGripDimensions(grip, baseFlags),
      arcNormal_(normal.normal()),
      initial_(arc),
      current_(arc),
      offset_(offset),
      handler_(std::move(handler)),
      isCenterFixed_(isCenterFixed),
      editFlags_(flags) {
    if (arcNormal_.dotProduct(orientation_) < 0) arcNormal_ = -arcNormal_;
    secondNormal_ = arcNormal_.isZeroLength() ? OxGeVector3d::kZAxis : arcNormal_;
    setUp(baseArgument);
}

VyreGripDimensionsAngle::VyreGripDimensionsAngle(KivGrip* grip, KivValueHandlerPtr handler, const OxGePoint3d& first,
                                                 const OxGePoint3d& arcPoint, const OxGePoint3d& third,
                                                 const OxGePoint3d& center, const OxGeVector3d& normal,
                                                 std::intptr_t baseArgument, double offset, std::uint16_t baseFlags,
                                                 std::uint16_t flags)
    : VyreGripDimensionsAngle(grip, std::move(handler), {center, first, arcPoint, third}, normal, baseArgument, offset,
                              baseFlags, flags, false) {}

VyreGripDimensionsAngle::VyreGripDimensionsAngle(KivGrip* grip, KivValueHandlerPtr handler, const OxGePoint3d& first,
                                                 const OxGePoint3d& arcPoint, const OxGePoint3d& center,
                                                 const OxGeVector3d& normal, std::intptr_t baseArgument, double offset,
                                                 std::uint16_t baseFlags, std::uint16_t flags)
    : VyreGripDimensionsAngle(grip, std::move(handler), {center, first, arcPoint, grip->gripPoint()}, normal,
                              baseArgument, offset, baseFlags, flags, true) {}

// --- creating and placing the dimension ---

std::unique_ptr<Angle> VyreGripDimensionsAngle::makeDimension(KivValueHandlerPtr handler) const {
    const auto& [center, first, arcPoint, third] = initial_;
    return std::make_unique<Angle>(first, arcPoint, third, center, Angle::kInward, arcNormal_, offset_,
                                   std::move(handler), grip()->ownerId(), false);
}

void VyreGripDimensionsAngle::prepare(Angle& dimension) const {
    dimension.setSecondNormal(secondNormal_.isZeroLength() ? dimension.normal() : secondNormal_);
    if (sense_) dimension.setSense(*sense_);
    applyDistance(dimension);
    dimension.setThirdFlag(0, true);
    placeInside(dimension, initial_.arcPoint.distanceTo(initial_.center));
}

void VyreGripDimensionsAngle::placeInside(Angle& dimension, double radius) const {
    if (size_ + offset_ > radius)
        dimension.setPlacement(Angle::kOutward, alternativeOffset());
    else
        dimension.setPlacement(Angle::kInward, offset_);
}

void VyreGripDimensionsAngle::appendStaticDimData(OxDbObjectId entity, double scale, OxArray<OxDbDimData*>& records) {
    if (!canShow(entity)) return;
    setScale(scale);
    const auto shown = makeDimension(nullptr);
    prepare(*shown);
    shown->setFlags(OxDbDimData::kGripState, state_);
    shown->appendDimData(records);
}

void VyreGripDimensionsAngle::appendEditDimData(OxDbObjectId entity, double scale, OxArray<OxDbDimData*>& records) {
    if (!canShow(entity)) return;
    setScale(scale);
    if (!dimension_) dimension_ = makeDimension(handler_);
    prepare(*dimension_);
    dimension_->setPlaneTest(isPlaneTested_);
    dimension_->setEditable(editFlags_ & kEditable);
    dimension_->setFlags(OxDbDimData::kHasFocus, editFlags_ & kHasFocus);
    if (OxDbDimData* const record = dimension_->createDimData()) records.append(record);
    if (handler_) handler_->editDimension = dimension_.get();
}

void VyreGripDimensionsAngle::updateDimensions(OxDbObjectId entity, double, OxArray<OxDbDimData*>&) {
    if (!canShow(entity) || !dimension_) return;
    Arc arc = isCenterFixed_ ? initial_ : current_;
    if (isCenterFixed_) {
        const OxGeVector3d start = arc.first - arc.center, normal = dimension_->normal();
        const double toArcPoint = start.angleTo(arc.arcPoint - arc.center, normal);
        const double toThird = start.angleTo(arc.third - arc.center, normal);
        // If the arc is a full circle, `toThird` is 0, and the arc is treated as counter-clockwise.
        const bool isClockwise = toThird > 1e-8 && toThird < toArcPoint;
        arc.third = grip()->currentPoint();
        const double toGrip = start.angleTo(arc.third - arc.center, normal);
        // The arc point must be between the first point and the grip. Otherwise the dimension would show the other part
        // of the circle. If the grip has passed the arc point, move the arc point halfway between the first point and
        // the grip.
        if ((toGrip < toArcPoint) != isClockwise)
            arc.arcPoint.rotateBy(toGrip / 2 + (isClockwise ? std::numbers::pi : 0) - toArcPoint, normal, arc.center);
    }
    placeInside(*dimension_, arc.arcPoint.distanceTo(arc.center));
    dimension_->setPoints(arc.first, arc.arcPoint, arc.third, arc.center);
}

void VyreGripDimensionsAngle::setState(bool state) {
    KivGripDimensions::setState(state);
    if (dimension_) dimension_->setFlags(OxDbDimData::kGripState, state);
}

// --- the current arc ---

void VyreGripDimensionsAngle::setCurrentPoints(const OxGePoint3d& first, const OxGePoint3d& arcPoint,
                                               const OxGePoint3d& third, const OxGePoint3d& center) {
    if (first == center || arcPoint == center || third == center) return;
    const OxGeVector3d start = first - center;
    const bool hasSweep = start.angleTo(arcPoint - center) > 1e-8 || start.angleTo(third - center) > 1e-8;
    current_ = hasSweep ? Arc{center, first, arcPoint, third} : Arc{center, first, first, first};
}

void VyreGripDimensionsAngle::setCurrentPoints(const OxGePoint3d& first, const OxGePoint3d& arcPoint,
                                               const OxGePoint3d& third) {
    const auto center = isCenterFixed_ ? std::nullopt : arcCenter(first, arcPoint, third);
    current_ = {center.value_or(current_.center), first, arcPoint, third};
}

void VyreGripDimensionsAngle::setSweepAngle(double angle) {
    if (isCenterFixed_) return;
    if (std::abs(angle) <= 1e-8) angle = 0;
    current_.arcPoint = current_.third = current_.first;
    current_.arcPoint.rotateBy(angle / 2, arcNormal_, current_.center);
    current_.third.rotateBy(angle, arcNormal_, current_.center);
}
