#pragma once

#include <array>
#include <cstdint>

// Functions that open the dialogs in which users edit attributes, for example to choose a layer or to pick a distance
// in the drawing. The product's user interface provides a function for each dialog, which is called a hook. It can set
// the table of hooks at any time.
//
// Type infos don't store the hooks, because a hook may be set later. They store functions from the callback table,
// which is created when the module starts. Each of these functions calls the hook at the same position. It returns
// false if there is no hook or the hook throws an exception.

// Lets the user edit a value. `edit` is the record in which the property palette describes the value. Returns true if
// the value has changed.
using VyreHostCallback = bool (*)(void* edit);
using VyreHostCallbackTable = std::array<VyreHostCallback, 64>;

// The position of each dialog in the callback table and in the table of hooks. Positions without a constant are only
// used by the user interface.
enum VyreHostCallbackIndex : std::uint32_t {
    kEditMText = 0,
    kChooseColor = 1,
    kChooseLayer = 2,
    kChooseLineType = 3,
    kChooseLineWeight = 4,
    kChooseEntityStyle = 5,
    kChooseLabelStyle = 6,
    kChooseBandStyle = 7,
    kChooseLabelSetStyle = 8,
    kChooseEntity = 9,
    kChooseTableStyle = 12,
    kChoosePointMode = 13,
    kChooseHatchPattern = 14,
    kChoosePlotStyle = 15,
    kChooseView = 16,
    kChooseBlock = 17,
    kChooseUcs = 18,
    kChooseViewport = 19,
    kChooseGradingCriteriaSet = 21,
    kChooseGradingCriteria = 22,
    kEditNameTemplate = 23,
    kChooseFile = 24,
    kEditNameTemplateWithoutFormat = 25,
    kChoosePageLayout = 26,
    kChooseTextStyle = 27,
    kChooseDesignStandardFile = 29,
    kEditExpressionDefinition = 30,
    kOrderFeatureLineStyles = 38,
    kPickStation = 39,
    kPickOtherStation = 40,  // no callback, unless another module sets one by `setCallbackTable`
    kPickGrade = 41,
    kPickDirection = 43,
    kPickAngle = 44,
    kPickDistance = 45,
    kPickElevation = 48,
    kPickCoordinates = 54,
    kEditSignedNumber = 55,    // no callback, unless another module sets one by `setCallbackTable`
    kEditPositiveNumber = 56,  // no callback, unless another module sets one by `setCallbackTable`
    kEditLineWeight = 59,
    kEditText = 60,
    kImportToSite = 62,
    kNoHostCallback = 0xFFFFFFFF
};

// Fills the callback table. This must happen before type infos are created, because they get their callbacks from the
// table when they are created.
void installHostCallbacks();
