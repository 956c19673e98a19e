/*
 * Connects the host's grip records to `KivGrip` objects and carries out a drag. The callbacks of a
 * record find their object through `applicationData` and forward to it. During a drag, `beginDrag`
 * saves the glyph, `dragTo` passes each cursor position through the constraint and then updates
 * the glyph and the dimensions, and `endDrag` restores the glyph and releases the dimensions. A
 * typed value is turned into a target point and also goes through `dragTo`; if the dimension then
 * doesn't show the value, the former state is restored.
 */
#include "editor/KivGrip.h"

#include <unordered_set>

#include "database/OxDbEntity.h"
#include "editor/OxDbGripModes.h"
#include "runtime/HostRuntime.h"

OXRX_DEFINE_MEMBERS(KivGrip)
OXRX_DEFINE_MEMBERS(KivGripConstraint)
OXRX_DEFINE_MEMBERS(KivGripDimensions)
OXRX_DEFINE_MEMBERS(OxDbMultiModesGripPE)

static const HostClasses classes{{u"KivGrip", u"OxRxObject"},
                                 {u"KivGripConstraint", u"OxRxObject"},
                                 {u"KivGripDimensions", u"OxRxObject"},
                                 {u"OxDbMultiModesGripPE", u"OxRxObject"}};

using Quarn::ErrorStatus;

// --- host records ---

static std::unordered_set<const OxDbGripData*>& aliveGrips() {
    // Never deleted, so that grips destroyed at program exit can still remove themselves from the
    // set.
    static auto& all = *new std::unordered_set<const OxDbGripData*>;
    return all;
}

const std::unordered_set<const OxDbGripData*>& OxDbGripData::alive() {
    return aliveGrips();
}

OxDbGripData::OxDbGripData() : OxDbGripData(OxGePoint3d()) {}

OxDbGripData::OxDbGripData(const OxGePoint3d& point, OxRxObject* data) : gripPoint(point), applicationData(data) {
    aliveGrips().insert(this);
}

OxDbGripData::~OxDbGripData() {
    aliveGrips().erase(this);
}

// --- grips of the framework ---

static KivGrip& gripOf(OxDbGripData* record) {
    // Valid only for records whose `applicationData` is a `KivGrip`, as the constructor below sets
    // it. For other records the cast would give a wrong object.
    return *static_cast<KivGrip*>(record->applicationData);
}

KivGrip::KivGrip() : record_(OxGePoint3d(), this) {
    record_.hotGrip = [](OxDbGripData* record, OxDbObjectId entity, int flags) {
        return gripOf(record).hotGrip(entity, flags);
    };
    record_.viewportDraw = [](OxDbGripData* record, OxGiViewportDraw* draw, OxDbObjectId, OxDb::GripDrawType type,
                              const OxGePoint3d*, int size) {
        KivStreamOxGi stream(draw, nullptr);
        gripOf(record).drawGlyph(stream, type, size);
    };
    record_.hoverDimension = [](OxDbGripData* record, OxDbObjectId entity, double scale,
                                OxArray<OxDbDimData*>& records) {
        if (KivGripDimensions* const shown = gripOf(record).dimensions())
            shown->appendStaticDimData(entity, scale, records);
    };
    record_.hotGripDimension = [](OxDbGripData* record, OxDbObjectId entity, double scale,
                                  OxArray<OxDbDimData*>& records) {
        gripOf(record).appendEditDimensions(entity, scale, records);
    };
    // The record is a member of the grip, so this also destroys the record that was passed in. It
    // can't be used after the call.
    record_.dispose = [](OxDbGripData* record) { delete &gripOf(record); };
}

KivGrip::KivGrip(const OxGePoint3d& gripPoint, const OxDbObject& entity) : KivGrip() {
    setGripPoint(gripPoint);
    owner_ = entity.objectId();
}

// Deletes the dimensions first, because they may still use their grip.
KivGrip::~KivGrip() {
    dimensions_.reset();
}

void KivGrip::setGripPoint(const OxGePoint3d& point) {
    record_.gripPoint = inputPoint_ = glyph_.point = point;
    hasGripPoint_ = true;
}

ErrorStatus KivGrip::applyDrag(const OxGeVector3d& offset) {
    const SmartObject<OxDbEntity> owner(owner_, OxDb::kForWrite);
    if (!owner) return owner.status();
    OxArray<void*> grips;
    // The entity receives the `KivGrip` object, not the host record.
    grips.append(record_.applicationData);
    return owner->moveGripPointsAt(grips, offset, 0);
}

void KivGrip::drawGlyph(KivStreamQuarn& context, OxDb::GripDrawType, double size) {
    OxGiViewportDraw* const draw = context.viewportDraw();
    if (!draw) return;
    OxGePoint2d pixels(1, 1);
    const OxGePoint3d& center = glyph_.point;
    // Gets the pixels per drawing unit at the glyph, which turn `size` into a length in the
    // drawing. With size 5 and 10 pixels per unit, half a side is 0.5 units, so the square is 10
    // pixels wide.
    draw->viewport().getNumPixelsInUnitSquare(center, pixels);
    // The axes may have any length, because they can come from a constraint.
    const OxGeVector3d x = glyph_.xAxis.normal() * (size / pixels.x), y = glyph_.yAxis.normal() * (size / pixels.y);
    const OxGePoint3d corners[] = {center - x - y, center + x - y, center + x + y, center - x + y};
    draw->geometry().polygon(4, corners);
}

// --- a drag ---

bool KivGripConstraint::isConstraintCursorOn = false;

KivGripConstraint::KivGripConstraint(KivGrip* grip) : grip_(grip) {
    if (grip) inputPoint_ = grip->gripPoint();
}

KivGripConstraint::Drawing::Drawing(KivStreamQuarn& context, bool isAtLimit)
    : context_(context), color_(context.properties().trueColor()) {
    constexpr std::uint16_t red = 1;
    if (isAtLimit) context.properties().setColor(red);
}

KivGripDimensions::KivGripDimensions(KivGrip* grip, std::uint16_t flags) : grip_(grip), flags_(flags) {
    if (grip) orientation_ = grip->xAxis().crossProduct(grip->yAxis());
    // Gives the orientation a length even if the axes are parallel or there is no grip.
    if (orientation_.isZeroLength()) orientation_ = OxGeVector3d::kZAxis;
}

void KivGrip::beginDrag(bool isFree) {
    isFree_ = isFree;
    // Must come before the next line, which moves the glyph to the grip point. `endDrag` returns
    // to the state saved here.
    beforeDrag_ = glyph_;
    inputPoint_ = glyph_.point = gripPoint();
    if (constraint_) constraint_->setInputPoint(inputPoint_);
}

void KivGrip::appendEditDimensions(OxDbObjectId entity, double scale, OxArray<OxDbDimData*>& records) {
    if (!dimensions_) return;
    dimensions_->appendEditDimData(entity, scale, records);
    // `KivValueHandler::valueTyped` needs this pointer to reach the grip.
    for (OxDbDimData* const record : records) record->grip = this;
    dimensions_->setState(true);
    scale_ = scale;
    // Kept for the rest of the drag, because `dragTo` and `applyTypedValue` pass these records on
    // for each update.
    shown_ = records;
}

ErrorStatus KivGrip::dragTo(const OxGePoint3d& input) {
    OxGePoint3d allowed = input;
    if (constraint_ && !isFree_) {
        constraint_->setInputPoint(input);
        if (const ErrorStatus status = constraint_->constrainPoint(allowed)) {
            // The constraint has already taken the refused input. Giving it the last accepted one
            // keeps it in step with the grip, which hasn't moved.
            constraint_->setInputPoint(inputPoint_);
            return status;
        }
    }
    // The raw cursor position and the allowed point are kept apart. `moveToShowValue` uses their
    // difference to find the side on which the cursor is.
    inputPoint_ = input;
    glyph_.point = allowed;
    if (constraint_) {
        OxGeVector3d x = glyph_.xAxis, y = glyph_.yAxis;
        if (!constraint_->glyphOrientation(x, y)) setGlyphAxes(x, y);
    }
    if (dimensions_) dimensions_->updateDimensions(owner_, scale_, shown_);
    return Quarn::eOk;
}

void KivGrip::setGlyphAxes(const OxGeVector3d& xAxis, const OxGeVector3d& yAxis) {
    // Without this check, the constraint would be told of a change of orientation on each move of
    // the cursor, even if the axes stay the same.
    if (xAxis == glyph_.xAxis && yAxis == glyph_.yAxis) return;
    glyph_.xAxis = xAxis;
    glyph_.yAxis = yAxis;
    if (constraint_) constraint_->orientationChanged(xAxis, yAxis);
}

void KivGrip::drawDrag(KivStreamQuarn& context) {
    if (constraint_ && !isFree_) constraint_->draw(context);
    if (dimensions_) dimensions_->draw(context);
}

// --- typed values ---

ErrorStatus KivGrip::applyTypedValue(KivEditDimension& dimension, double value) {
    // Saved before the attempt, because `moveToShowValue` may call `dragTo` up to twice and leave
    // the grip at a point that doesn't show the value.
    const OxGePoint3d formerInput = inputPoint_;
    const Glyph former = glyph_;
    const double formerEntry = dimension.enteredValue();
    if (moveToShowValue(dimension, value)) return Quarn::eOk;
    dimension.restoreEnteredValue(formerEntry);
    if (constraint_ && !isFree_) {
        // The constraint remembers the last point that it was called with, so call it again with the former one. Its
        // result isn't used, because the grip may have been somewhere else.
        constraint_->setInputPoint(formerInput);
        OxGePoint3d answer;
        constraint_->constrainPoint(answer);
    }
    inputPoint_ = formerInput;
    glyph_.point = former.point;
    setGlyphAxes(former.xAxis, former.yAxis);
    // The dimensions followed the failed attempts, so they are updated again once the glyph is
    // back.
    if (dimensions_) dimensions_->updateDimensions(owner_, scale_, shown_);
    return Quarn::eInvalidInput;
}

// Moves the grip to the point where the dimension shows the typed value. If the constraint moves the grip to another
// point, the dimension must show the typed value there too. Returns false if it doesn't, or if the value isn't allowed.
bool KivGrip::moveToShowValue(KivEditDimension& dimension, double value) {
    if (dimension.setEnteredValue(value)) return false;
    const double measure = dimension.measureFromEntry();
    const auto check = dimension.checkLimits(measure);
    // A value without limits passes, like one inside them. Nothing has moved yet at this point,
    // only the entered value has changed.
    if (check == KivEditDimension::kBelow || check == KivEditDimension::kAbove) return false;
    OxGeVector3d way;
    dimension.displacementForValue(way, dimension.signedValue(inputPoint_ - glyph_.point, measure));
    // This test moves the grip. If the point is allowed but the dimension shows another value, the
    // grip stays there until the next attempt or until `applyTypedValue` puts it back.
    const auto showsAt = [&](const OxGePoint3d& point) { return !dragTo(point) && dimension.showsValue(value); };
    // `way` starts at the point where the drag began. First try to keep the distance that the grip has moved at right
    // angles to the dimension, because other dimensions may have set it. If the dimension then doesn't show the value,
    // try without that distance.
    if (OxGeVector3d along; dimension.constraintDirection(along)) {
        // Removes the part of the movement that lies along the dimension, which requires `along`
        // to have unit length. If `along` is (1, 0, 0) and the grip has moved by (3, 4, 0),
        // `across` is (0, 4, 0). With `way` (5, 0, 0), the grip is first tried at an offset of (5,
        // 4, 0) and then at (5, 0, 0).
        const OxGeVector3d moved = glyph_.point - gripPoint(), across = moved - along * moved.dotProduct(along);
        // If `across` is zero, this attempt would be the same as the one below, so it is skipped.
        if (!across.isZeroLength() && showsAt(gripPoint() + way + across)) return true;
    }
    return showsAt(gripPoint() + way);
}

void KivGrip::endDrag() {
    // Empty if no drag has begun or the drag has already ended, so a repeated call leaves the
    // glyph where it is.
    if (beforeDrag_) {
        glyph_.point = beforeDrag_->point;
        setGlyphAxes(beforeDrag_->xAxis, beforeDrag_->yAxis);
        beforeDrag_.reset();
    }
    if (constraint_) constraint_->resetCursor();
    if (!dimensions_) return;
    dimensions_->setState(false);
    dimensions_->releaseDimensions();
    // The records last only until the end of the drag, so the pointers to them must not be kept.
    shown_.removeAll();
}
