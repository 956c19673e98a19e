#include "editor/KivGrip.h"

#include <unordered_map>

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

// An entity may have thousands of grips, so each record's place in the list is known.
struct AliveRecords {
    std::vector<OxDbGripData*> list;
    std::unordered_map<const OxDbGripData*, std::size_t> places;
};
static AliveRecords& aliveRecords() {
    static auto& all = *new AliveRecords;
    return all;
}

const std::vector<OxDbGripData*>& OxDbGripData::alive() {
    return aliveRecords().list;
}

OxDbGripData::OxDbGripData() : OxDbGripData(OxGePoint3d()) {}

OxDbGripData::OxDbGripData(const OxGePoint3d& point, OxRxObject* data) : gripPoint(point), applicationData(data) {
    auto& [list, places] = aliveRecords();
    places[this] = list.size();
    list.push_back(this);
}

// The last one takes its place.
OxDbGripData::~OxDbGripData() {
    auto& [list, places] = aliveRecords();
    const std::size_t place = places[this];
    places[list[place] = list.back()] = place;
    list.pop_back();
    places.erase(this);
}

// --- grips of the framework ---

static KivGrip& gripOf(OxDbGripData* record) {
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
    record_.dispose = [](OxDbGripData* record) { delete &gripOf(record); };
}

KivGrip::KivGrip(const OxGePoint3d& gripPoint, const OxDbObject& entity) : KivGrip() {
    setGripPoint(gripPoint);
    owner_ = entity.objectId();
}

// Dimensions first: they may look at their grip.
KivGrip::~KivGrip() {
    dimensions_.reset();
}

void KivGrip::setGripPoint(const OxGePoint3d& point) {
    record_.gripPoint = inputPoint_ = currentPoint_ = point;
    hasGripPoint_ = true;
}

ErrorStatus KivGrip::applyDrag(const OxGeVector3d& offset) {
    const SmartObject<OxDbEntity> owner(owner_, OxDb::kForWrite);
    if (!owner) return owner.status();
    OxArray<void*> grips;
    grips.append(this);
    return owner->moveGripPointsAt(grips, offset, 0);
}

void KivGrip::drawGlyph(KivStreamQuarn& context, OxDb::GripDrawType, double size) {
    OxGiViewportDraw* const draw = context.viewportDraw();
    if (!draw) return;
    OxGePoint2d pixels(1, 1);
    draw->viewport().getNumPixelsInUnitSquare(currentPoint_, pixels);
    const OxGeVector3d x = currentXAxis_ * (size / pixels.x), y = currentYAxis_ * (size / pixels.y);
    const OxGePoint3d corners[] = {currentPoint_ - x - y, currentPoint_ + x - y, currentPoint_ + x + y,
                                   currentPoint_ - x + y};
    draw->geometry().polygon(4, corners);
}

// --- a drag ---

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
    if (orientation_.isZeroLength()) orientation_ = OxGeVector3d::kZAxis;
}

void KivGrip::beginDrag(bool isFree) {
    isFree_ = isFree;
    inputPoint_ = currentPoint_ = gripPoint();
    if (constraint_) constraint_->setInputPoint(inputPoint_);
}

void KivGrip::appendEditDimensions(OxDbObjectId entity, double scale, OxArray<OxDbDimData*>& records) {
    if (!dimensions_) return;
    dimensions_->appendEditDimData(entity, scale, records);
    for (OxDbDimData* const record : records) record->grip = this;
    dimensions_->setState(true);
    scale_ = scale;
    shown_ = records;
}

ErrorStatus KivGrip::dragTo(const OxGePoint3d& input) {
    OxGePoint3d allowed = input;
    if (constraint_ && !isFree_) {
        constraint_->setInputPoint(input);
        if (const ErrorStatus status = constraint_->constrainPoint(allowed)) {
            constraint_->setInputPoint(inputPoint_);
            return status;
        }
    }
    inputPoint_ = input;
    currentPoint_ = allowed;
    if (constraint_) {
        OxGeVector3d x = currentXAxis_, y = currentYAxis_;
        if (!constraint_->glyphOrientation(x, y) && (x != currentXAxis_ || y != currentYAxis_)) {
            currentXAxis_ = x;
            currentYAxis_ = y;
            constraint_->orientationChanged(x, y);
        }
    }
    if (dimensions_) dimensions_->updateDimensions(owner_, scale_, shown_);
    return Quarn::eOk;
}

void KivGrip::drawDrag(KivStreamQuarn& context) {
    if (constraint_ && !isFree_) constraint_->draw(context);
    if (dimensions_) dimensions_->draw(context);
}

// A constraint may let the grip go somewhere else than it was sent to. That counts where the dimension shows the value
// all the same.
ErrorStatus KivGrip::typeValue(KivEditDimension& dimension, double value) {
    const OxGePoint3d formerInput = inputPoint_;
    const double formerEntry = dimension.enteredValue();
    const auto isTaken = [&] {
        if (dimension.setEnteredValue(value)) return false;
        const double measure = dimension.measureFromEntry();
        const auto check = dimension.checkLimits(measure);
        if (check == KivEditDimension::kBelow || check == KivEditDimension::kAbove) return false;
        OxGeVector3d way;
        dimension.displacementForValue(way, dimension.signedValue(inputPoint_ - currentPoint_, measure));
        if (dragTo(gripPoint() + way)) return false;
        if (dimension.showsValue(value)) return true;
        dragTo(formerInput);
        return false;
    };
    if (isTaken()) return Quarn::eOk;
    dimension.restoreEnteredValue(formerEntry);
    return Quarn::eInvalidInput;
}

void KivGrip::endDrag() {
    if (constraint_) constraint_->resetCursor();
    if (!dimensions_) return;
    dimensions_->setState(false);
    dimensions_->releaseDimensions();
    shown_.removeAll();
}
