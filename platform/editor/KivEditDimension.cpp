/*
 * Implements the dimensions that are shown while a grip is dragged: their handler, limits, flags
 * and host record. A typed value enters through `valueTyped`, which finds the grip through the
 * dimension's record, and the grip then asks the dimension for its limits and displacement. The
 * dimension refers to its record only weakly, so `record()` can become null between two calls and
 * has to be checked each time.
 */
#include "editor/KivEditDimension.h"

#include "editor/KivGrip.h"
#include "geometry/Reach.h"
#include "runtime/HostRuntime.h"

using Quarn::ErrorStatus;

OXRX_DEFINE_MEMBERS(KivEditDimension)

static const HostClasses classes{{u"KivEditDimension", u"OxRxObject"}};

// --- records ---

OxDbDimRecords* OxDbDimRecords::current_ = nullptr;

OxDbDimRecords& OxDbDimRecords::unclaimed() {
    static OxDbDimRecords records;
    return records;
}

// --- typed values ---

ErrorStatus KivValueHandler::valueTyped(double value) {
    const OxDbDimData* const record = editDimension ? editDimension->record() : nullptr;
    // `KivGrip::appendEditDimensions` enters the grip in the record. Without a record or a grip
    // there is nothing to move, so the value is refused.
    return record && record->grip ? record->grip->applyTypedValue(*editDimension, value) : Quarn::eInvalidInput;
}

// --- dimensions ---

KivEditDimension::KivEditDimension(OxDbObjectId owner, std::shared_ptr<KivValueHandler> handler, bool flag)
    : handler_(std::move(handler)), owner_(owner), flag_(flag) {}

void KivEditDimension::setHandler(std::shared_ptr<KivValueHandler> handler) {
    // A handler can be shared and may already serve another dimension, so its pointer is cleared
    // only if it still points here. The destructor passes null to get the same cleanup.
    if (handler_ && handler_ != handler && handler_->editDimension == this) handler_->editDimension = nullptr;
    handler_ = std::move(handler);
}

void KivEditDimension::serve(OxDbObjectId owner, std::shared_ptr<KivValueHandler> handler, bool flag) {
    setHandler(std::move(handler));
    owner_ = owner;
    flag_ = flag;
}

OxGeVector3d& KivEditDimension::displacementForValue(OxGeVector3d& displacement, double) const {
    return displacement = OxGeVector3d();
}

void KivEditDimension::appendDimData(OxArray<OxDbDimData*>& records) {
    if (record()) return;
    if (OxDbDimData* const made = createDimData()) records.append(made);
}

ErrorStatus KivEditDimension::setEnteredValue(double value) {
    enteredValue_ = value;
    return Quarn::eOk;
}

KivEditDimension::LimitCheck KivEditDimension::checkLimits(double value) const {
    if (!lowerLimit_ && !upperLimit_) return kNoLimit;
    // The limits themselves are allowed. With limits 2 and 5, the values 2 and 5 are inside, 1.9
    // is below and 5.1 is above.
    if (lowerLimit_ && value < lowerLimit_->value) return kBelow;
    return upperLimit_ && value > upperLimit_->value ? kAbove : kInside;
}

// The tolerance allows for rounding errors in the points that the dimension measures.
bool KivEditDimension::showsValue(double typed) const {
    const OxDbDimData* const shown = record();
    // Without a record the tolerance is 0, so only an exact match counts.
    const double slack = shown ? 4 * reachAt(shown->dimension->xLine2Point(), OxGeContext::gTol) : 0;
    return std::abs(std::abs(measuredValue_) - std::abs(typed)) <= slack;
}

void KivEditDimension::setNormal(const OxGeVector3d& normal) {
    if (normal.isZeroLength())
        normal_ = OxGeVector3d::kZAxis;
    else
        normal_ = secondNormal_ = normal.normal();
}

void KivEditDimension::setFlags(std::uint32_t mask, bool on) {
    flags_ = on ? flags_ | mask : flags_ & ~mask;
    // Replaces all flags of the record, so a bit that was set only in the record is lost here.
    if (OxDbDimData* const shown = record()) shown->flags = flags_;
}

void KivEditDimension::setEditable(bool on) {
    setFlags(OxDbDimData::kEditable, on);
    if (on) setFlags(OxDbDimData::kReadOnly, false);
}

OxDbDimData* KivEditDimension::createRecord(std::unique_ptr<OxDbDimension> dimension) {
    if (!dimension) return nullptr;
    // The record takes over the dimension and starts with the flags set so far, so flags may be
    // set before there is a record.
    record_ = OxDbDimRecords::current().add({std::move(dimension), owner_, flags_, handler_});
    return record();
}
