#include "grips/VyreDbGripData.h"

#include "Utils/ModuleText.h"
#include "grips/GripGlyph.h"

VYRE_DEFINE_CLASS(VyreDbGripData, OxRxObject, .creator = oxrxCreate<VyreDbGripData>, .module = vyreResourceModule)

namespace {

// Provides the callback `call` for the host's record. It calls the member function `Operation` of the grip to which the
// record belongs.
template <auto Operation>
struct Forward;
template <class Result, class... Argument, Result (VyreDbGripData::*Operation)(Argument...)>
struct Forward<Operation> {
    static Result call(OxDbGripData* record, Argument... arguments) {
        return (static_cast<VyreDbGripData*>(record->applicationData)->*Operation)(arguments...);
    }
};

template <auto Field, auto Callback>
void install(OxDbGripData& record, bool on) {
    record.*Field = on ? Callback : nullptr;
}
template <auto Field, auto Operation>
constexpr auto forward = install<Field, &Forward<Operation>::call>;

using Record = OxDbGripData;
using Grip = VyreDbGripData;

constexpr struct {
    std::int32_t flag, pointFormFlag;
    void (*install)(OxDbGripData&, bool on);
} gripCallbacks[] = {
    {Grip::kHotGrip, Grip::kHotGrip, forward<&Record::hotGrip, &Grip::hotGrip>},
    {Grip::kHover, Grip::kHover, forward<&Record::hover, &Grip::hoverGrip>},
    {Grip::kWorldDraw, Grip::kWorldDraw, forward<&Record::worldDraw, &Grip::worldDraw>},
    {Grip::kViewportDraw, Grip::kViewportDraw, forward<&Record::viewportDraw, &Grip::viewportDraw>},
    {Grip::kOperationStatus, Grip::kOperationStatus, forward<&Record::operationStatus, &Grip::gripOpStatus>},
    {Grip::kHoverDimension, Grip::kHotGripDimension, forward<&Record::hoverDimension, &Grip::hoverDimension>},
    {Grip::kHotGripDimension, Grip::kHoverDimension, forward<&Record::hotGripDimension, &Grip::hotGripDimension>},
    {Grip::kInputPoint, Grip::kInputPoint, forward<&Record::inputPoint, &Grip::inputPoint>},
    {Grip::kToolTip, Grip::kToolTip, forward<&Record::tooltip, &Grip::toolTip>},
    {Grip::kRightClick, Grip::kRightClick, install<&Record::rightClick, &Grip::rightClickHandler>},
};

std::int32_t withDrawing(std::int32_t callbacks) {
    return callbacks & Grip::kWorldDraw ? callbacks | Grip::kViewportDraw : callbacks;
}

// The grip whose right-click menu is open.
VyreDbGripData* menuOwner = nullptr;

}  // namespace

VyreDbGripData::VyreDbGripData(std::int32_t callbacks, std::uint32_t hostFlags, OxGePoint3d* alternateBasePoint)
    : record_(OxGePoint3d(), this) {
    record_.alternateBasePoint = alternateBasePoint;
    record_.bitFlags = hostFlags;
    record_.dispose = [](OxDbGripData* record) { delete static_cast<VyreDbGripData*>(record->applicationData); };
    for (const auto& callback : gripCallbacks)
        if (withDrawing(callbacks) & callback.flag) callback.install(record_, true);
}

VyreDbGripData::VyreDbGripData(const OxGePoint3d& point, std::int32_t callbacks, std::uint32_t hostFlags,
                               OxGePoint3d* alternateBasePoint)
    : VyreDbGripData(0, hostFlags & ~kHostRightClickMenu, alternateBasePoint) {
    record_.gripPoint = point;
    for (const auto& callback : gripCallbacks)
        if (withDrawing(callbacks) & callback.pointFormFlag) callback.install(record_, true);
}

VyreDbGripData::~VyreDbGripData() {
    if (menuOwner == this) menuOwner = nullptr;
}

void VyreDbGripData::setCallbacks(std::int32_t callbacks, const std::int32_t& on) {
    for (const auto& callback : gripCallbacks)
        if (withDrawing(callbacks) & callback.flag) callback.install(record_, on != 0);
    if (callbacks & kRightClick) record_.bitFlags &= ~kHostRightClickMenu;
}

// --- drawing ---

void VyreDbGripData::viewportDraw(OxGiViewportDraw* draw, OxDbObjectId, OxDb::GripDrawType type,
                                  const OxGePoint3d* imagePoint, int gripSize) {
    drawGripGlyph(record_, GripGlyph::kSquare, draw, type, imagePoint, gripSize);
}

void VyreDbGripData2::viewportDraw(OxGiViewportDraw* draw, OxDbObjectId, OxDb::GripDrawType type,
                                   const OxGePoint3d* imagePoint, int gripSize) {
    drawGripGlyph(*gripData(), glyphKind, draw, type, imagePoint, gripSize);
}

// --- callbacks ---

void VyreDbGripData::auxiliaryCallback(OxDbGripData* record) {
    static_cast<VyreDbGripData*>(record->applicationData)->auxiliaryOperation();
}

// Opens the menu of the first hot grip. Does nothing if that grip isn't a `VyreDbGripData`.
Quarn::ErrorStatus VyreDbGripData::rightClickHandler(OxArray<OxDbGripData*>& hotGrips, const OxArray<OxDbObjectId>&,
                                                     CString& menuName, void*& menu, OxDbGripData::ItemChosen& chosen) {
    auto* const grip = hotGrips.isEmpty() ? nullptr : oxrxCast<VyreDbGripData>(hotGrips[0]->applicationData);
    if (!grip) return Quarn::eOk;
    menu = grip->rtClkMenu({}, menuName, menu);
    chosen = rightClickItemChosen;
    menuOwner = grip;
    return Quarn::eOk;
}

void VyreDbGripData::rightClickItemChosen(std::uint32_t index) {
    if (VyreDbGripData* const grip = std::exchange(menuOwner, nullptr)) grip->rtClkMenuItem(index);
}
