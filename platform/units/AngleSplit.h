#pragma once

#include "text/CString.h"
#include "units/Rounding.h"

// An angle in degrees, minutes and seconds. Parts that are too small for the precision are empty.
struct AngleSplit {
    CString degrees;   // without leading zeros
    CString minutes;   // two digits
    CString seconds;   // two digits
    CString fraction;  // of the seconds, beginning with "."
};

// Splits an angle into its parts, without its sign. The precision is a code for the smallest step that is shown:
//
//      0   1 degree       1, 2   10 and 1 minutes    13 to 16   30, 20, 15 and 5 minutes
//                         3, 4   10 and 1 seconds    17 to 20   30, 20, 15 and 5 seconds
//      5 to 12 and 21 to 25      precision − 4 decimals of a second
//
// If seconds or minutes are rounded up to 60, the next part is increased, but 360 degrees stay 360. All parts are empty
// for NaN and infinity.
AngleSplit splitAngle(double degrees, int precision, int roundingCode = kRoundNearest);
