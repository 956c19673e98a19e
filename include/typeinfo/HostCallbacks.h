#pragma once

#include <array>
#include <cstdint>

// Calls to the dialogs in which users edit attributes, for example to choose a layer or to pick a distance in the
// drawing. The product's user interface provides a function for each dialog, called a hook. It can set the table of
// hooks at any time.
//
// Type infos don't call the hooks directly. They store a function from the callback table, which is created when the
// module starts. This function calls the hook at the same position. It returns false if there is no hook or the hook
// throws, because nothing was edited.

// `edit` is the property palette's record of the value that is being edited. Returns true if the value has changed.
using VyreHostCallback = bool (*)(void* edit);
using VyreHostCallbackTable = std::array<VyreHostCallback, 64>;

// Positions in both tables. Positions without a constant are only used by the user interface.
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
    kPickOtherStation = 40,  // this module has no callback here: null unless `setCallbackTable` sets one
    kPickGrade = 41,
    kPickDirection = 43,
    kPickAngle = 44,
    kPickDistance = 45,
    kPickElevation = 48,
    kPickCoordinates = 54,
    kEditSignedNumber = 55,    // null unless `setCallbackTable` sets one
    kEditPositiveNumber = 56,  // null unless `setCallbackTable` sets one
    kEditLineWeight = 59,
    kEditText = 60,
    kImportToSite = 62,
    kNoHostCallback = 0xFFFFFFFF
};

// Fills the callback table. Type infos that were created before have no callback.
void installHostCallbacks();
