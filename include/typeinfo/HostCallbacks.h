#pragma once

#include <array>
#include <cstdint>

// The dialogs by which users edit attributes: choosing a layer, picking a distance in the drawing, … The product's user
// interface supplies them; it fills the hook table whenever it likes.
//
// Type infos don't call the hooks. Each keeps a function of the callback table, made when the module starts, which
// calls the hook of the same place. Without a hook, and when the hook throws, the answer is false: nothing was edited.

// The argument is the palette's record of the value being edited. True when it has changed.
using VyreHostCallback = bool (*)(void* edit);
using VyreHostCallbackTable = std::array<VyreHostCallback, 64>;

// Places in both tables. Those without a name belong to the user interface alone.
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
    kPickOtherStation = 40,  // has no callback of the module: null unless a table brings one
    kPickGrade = 41,
    kPickDirection = 43,
    kPickAngle = 44,
    kPickDistance = 45,
    kPickElevation = 48,
    kPickCoordinates = 54,
    kEditSignedNumber = 55,    // null like 40
    kEditPositiveNumber = 56,  // null like 40
    kEditLineWeight = 59,
    kEditText = 60,
    kImportToSite = 62,
    kNoHostCallback = 0xFFFFFFFF
};

// Fills the callback table. Type infos that were made before have no callback.
void installHostCallbacks();
