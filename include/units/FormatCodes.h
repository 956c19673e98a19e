#pragma once

#include "units/Rounding.h"

// Codes that say how a number is shown. They are ids of built-in atoms. Settings store the same codes, except that they
// store units (VyreUnitCode), precisions and minimum widths as plain numbers. Rounding codes are in Rounding.h, letter
// cases in text/Words.h.

// Add the number of decimals to get a precision code. 13 to 20 aren't decimals but steps of angles: see AngleSplit.h.
inline constexpr int kNoDecimals = 2385;

// How the sign is shown. The comments show -5 and 5 as examples.
enum VyreSignFormat : int {
    kMinusSign = 2593,         // -5   5   (also for any other code)
    kParentheses = 2594,       // (5)  5
    kBothSigns = 2595,         // -5   +5
    kNoSign = 2596,            // 5    5
    kLeftParenthesis = 2597,   // (5   5
    kRightParenthesis = 2598,  // 5)   5
    kHideNegative = 2599       //      5
};

enum VyreOutputPart : int {
    kWholeText = 2609,
    kLeftOfDecimalSymbol = 2610,
    kRightOfDecimalSymbol = 2611,
    kDecimalSymbolOnly = 2612,
    // For angles only.
    kDegreesOnly = 2613,
    kMinutesOnly = 2614,
    kSecondsOnly = 2616,
    // For stations only.
    kLeftOfStationSymbol = 2617,
    kRightOfStationSymbol = 2618,
    kBetweenSymbols = 2619,
    kStationSymbolOnly = 2620
};

// How grades, angles and stations are written.
enum VyreNumberForm : int {
    kRatioOneToN = 2465,
    kRatioNToOne = 2466,
    kPercentForm = 2467,
    kDecimalForm = 2468,
    kDmsSymbols = 2469,        // 45°30'15"
    kDmsSpacedSymbols = 2470,  // 45° 30' 15"
    kDmsDecimal = 2471,        // 45.3015
    kDmsSpaces = 2472,         // 45 30 15
    kDmsDashes = 2473,         // 45-30-15
    kStationForm = 2474,
    kStationIntervalForm = 2475,
    kPerMilleForm = 2476
};

// Whether cardinal directions are written as letters or names, and on which side of the angle. Bearings have them on
// both sides.
enum VyreDirectionFormat : int {
    kLetterBefore = 2545,
    kNameBefore = 2546,
    kLetterAfter = 2547,
    kNameAfter = 2548,
    kLettersAround = 2549,
    kNamesAround = 2550,
    kSignOnly = 2551,
    // The same, with a space between direction and angle.
    kLetterBeforeSpaced = 2552,
    kNameBeforeSpaced = 2553,
    kLetterAfterSpaced = 2554,
    kNameAfterSpaced = 2555,
    kLettersAroundSpaced = 2556,
    kNamesAroundSpaced = 2557
};

enum VyreDirectionStyle : int { kBearing = 2785, kNorthAzimuth = 2786, kSouthAzimuth = 2787 };

// Codes of symbols and of grouping patterns. VyreFormatInfo stores their text next to the code. For
// `kLocaleDecimalSymbol` and the other locale codes, the text comes from the machine's locale. `kCustomDecimalSymbol`,
// `kFreeGroupingSymbol` and `kFreeStationSymbol` stand for text that the user has chosen.
enum VyreDecimalSymbol : int {
    kDecimalPoint = 2657,
    kDecimalComma = 2658,
    kLocaleDecimalSymbol = 2659,
    kCustomDecimalSymbol = 2660
};

enum VyreGroupingSymbol : int {
    kGroupingBlank = 2801,
    kGroupingPoint = 2802,
    kGroupingComma = 2803,
    kLocaleGroupingSymbol = 2804,
    kFreeGroupingSymbol = 2805
};

enum VyreDigitGrouping : int {
    kNoGrouping = 2817,
    kGroupsOfThree = 2818,  // 123,456,789
    kGroupsOfTwo = 2819,    // 12,34,56,789
    kGroupsOfFour = 2820,   // 1,2345,6789
    kLocaleGrouping = 2821
};

enum VyreStationSymbol : int {
    kStationPlus = 2689,
    kStationMinus = 2690,
    kStationPlusMinus = 2691,  // "+" or "-", by the sign of the station
    kStationUnderscore = 2692,
    kStationBlank = 2693,
    kStationWithoutSymbol = 2694,
    kStationSlash = 2695,
    kStationC = 2696,
    kStationK = 2697,
    kFreeStationSymbol = 2698
};

// For stations. Add the number of digits between the station symbol and the decimal symbol, 1 to 5, to the first code,
// and the minimum width, 0 to 32, to the second.
inline constexpr int kNoStationDigits = 2672, kNoStationWidth = 2721;

// Options that are on or off. Each has two codes.
enum VyreFormatSwitch : int {
    kDropZeroFraction = 2705,
    kKeepZeroFraction = 2706,
    kDropLeadingZeros = 2707,
    kKeepLeadingZeros = 2708,
    kDropTrailingZeros = 2709,
    kKeepTrailingZeros = 2710
};
