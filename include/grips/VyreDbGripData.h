#pragma once

#include "editor/OxDbGripData.h"
#include "frame/base/ClassRegistration.h"

// A grip whose behaviour is defined by virtual functions. The host only knows grip records with callbacks
// (OxDbGripData.h), so this class contains such a record, whose callbacks call the virtual functions. A derived class
// overrides the functions that it needs, and passes their flags to the constructor.
//
//     class SignGrip : public VyreDbGripData {
//         explicit SignGrip(const OxGePoint3d& foot) : VyreDbGripData(foot, kViewportDraw | kToolTip, 0) {}
//         const char16_t* toolTip() override { return u"Moves the sign"; }
//     …
//     grips.emplace_back(std::make_unique<SignGrip>(position()));  // VyreDbEntity::collectGripRecords
class VyreDbGripData : public OxRxObject {
    VYRE_DECLARE_CLASS(VyreDbGripData);

    // Each flag stands for a virtual function that the host should call. Beware: in the constructor with a point, the
    // meanings of `kHoverDimension` and `kHotGripDimension` are swapped. Existing callers rely on that.
    enum Callback : std::int32_t {
        kHotGrip = 0x1,
        kHover = 0x2,
        kWorldDraw = 0x4,  // the flag `kViewportDraw` is always added to this one
        kViewportDraw = 0x8,
        kOperationStatus = 0x10,
        kHoverDimension = 0x20,
        kHotGripDimension = 0x40,
        kInputPoint = 0x100,
        kToolTip = 0x200,
        kRightClick = 0x400,
    };
    enum HostFlag : std::uint32_t { kDrawAtImagePoint = 0x8, kHostRightClickMenu = 0x800 };

    VyreDbGripData(const OxGePoint3d& point, std::int32_t callbacks, std::uint32_t hostFlags,
                   OxGePoint3d* alternateBasePoint = nullptr);
    explicit VyreDbGripData(std::int32_t callbacks = 0, std::uint32_t hostFlags = 2,
                            OxGePoint3d* alternateBasePoint = nullptr);
    ~VyreDbGripData() override;
    VyreDbGripData(const VyreDbGripData&) = delete;
    VyreDbGripData& operator=(const VyreDbGripData&) = delete;

    // Return the record for the host. The record is part of this object. When the host disposes of the record, this
    // object is deleted.
    OxDbGripData* gripData() { return &record_; }
    OxDbGripData* hostRecord() { return &record_; }
    operator OxDbGripData*() { return &record_; }
    operator OxDbGripData&() { return record_; }

    // Installs the callbacks for the flags in `callbacks`, or removes them if `on` is 0. The callbacks for other flags
    // are left unchanged.
    virtual void setCallbacks(std::int32_t callbacks, const std::int32_t& on);
    virtual OxDb::GripOpStatus hotGrip(OxDbObjectId /*entity*/, int /*contextFlags*/) { return OxDb::kGripOpDone; }
    virtual OxDb::GripOpStatus hoverGrip(OxDbObjectId /*entity*/, int /*contextFlags*/) { return OxDb::kGripOpDone; }
    virtual bool worldDraw(OxGiWorldDraw* /*draw*/, OxDbObjectId /*entity*/, OxDb::GripDrawType,
                           const OxGePoint3d* /*imagePoint*/, double /*gripSize*/) {
        return false;
    }
    // Draws a square.
    virtual void viewportDraw(OxGiViewportDraw* draw, OxDbObjectId entity, OxDb::GripDrawType type,
                              const OxGePoint3d* imagePoint, int gripSize);
    virtual void gripOpStatus(OxDbObjectId /*entity*/, OxDb::GripOpState) {}
    virtual const char16_t* toolTip() { return nullptr; }
    // Returns the menu that a right-click on the hot grip opens, or null if there is none.
    virtual void* rtClkMenu(OxDbObjectId /*null*/, CString& /*menuName*/, void*& /*menu*/) { return nullptr; }
    virtual void rtClkMenuItem(std::uint32_t /*index*/) {}
    virtual void hoverDimension(OxDbObjectId /*entity*/, double /*scale*/, OxArray<OxDbDimData*>& /*records*/) {}
    virtual void hotGripDimension(OxDbObjectId /*entity*/, double /*scale*/, OxArray<OxDbDimData*>& /*records*/) {}
    // Not called by the host itself. Other modules can install `auxiliaryCallback` as a callback, which calls this
    // function.
    virtual void auxiliaryOperation() {}
    virtual bool inputPoint(OxGePoint3d& /*point*/) { return true; }

    // --- functions for the host's record, which call the functions above ---
    static void auxiliaryCallback(OxDbGripData* record);
    static Quarn::ErrorStatus rightClickHandler(OxArray<OxDbGripData*>& hotGrips, const OxArray<OxDbObjectId>& entities,
                                                CString& menuName, void*& menu, OxDbGripData::ItemChosen& chosen);
    static void rightClickItemChosen(std::uint32_t index);

private:
    OxDbGripData record_;
};

// A grip that can be drawn with different shapes.
class VyreDbGripData2 : public VyreDbGripData {
public:
    VyreDbGripData2(const OxGePoint3d& point, std::int32_t callbacks, std::uint32_t hostFlags,
                    OxGePoint3d* alternateBasePoint = nullptr)
        : VyreDbGripData(point, callbacks | kViewportDraw, hostFlags, alternateBasePoint) {}
    explicit VyreDbGripData2(std::int32_t callbacks = 0, std::uint32_t hostFlags = 2,
                             OxGePoint3d* alternateBasePoint = nullptr)
        : VyreDbGripData(callbacks, hostFlags, alternateBasePoint) {}

    void viewportDraw(OxGiViewportDraw* draw, OxDbObjectId entity, OxDb::GripDrawType type,
                      const OxGePoint3d* imagePoint, int gripSize) override;

    // `firstTag`, `number` and `secondTag` aren't used by this class: the module that creates the grip can store its
    // own data in them. `glyphKind` is the number of a shape from GripGlyph.h.
    std::intptr_t firstTag = 0;
    std::uint8_t glyphKind = 7;
    std::int32_t number = 0;
    std::intptr_t secondTag = 0;
};

// A grip that can be in one of two states, for example on or off. `drawTwoStateGripGlyph` shows the state by drawing
// one of two blocks over the grip.
class VyreTwoStateGripData : public VyreDbGripData2 {
public:
    using VyreDbGripData2::VyreDbGripData2;

    std::int32_t displayState = 0;  // 1 or 2; 0 means neither of the two states
    std::intptr_t stateTag = 0;
    OxDbObjectId stateBlocks[2];
};
