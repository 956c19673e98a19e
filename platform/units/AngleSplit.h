#pragma once

#include "text/CString.h"
#include "units/Rounding.h"

// An angle as degrees, minutes and seconds. A part that the precision doesn't reach is empty.
struct AngleSplit {
    CString degrees;   // no leading zeros
    CString minutes;   // two digits
    CString seconds;   // two digits
    CString fraction;  // of the seconds, with its "." in front
};

// Splits the magnitude of an angle. The precision is a code for the last step that shows:
//
//      0   1 degree       1, 2   10 and 1 minutes    13 to 16   30, 20, 15 and 5 minutes
//                         3, 4   10 and 1 seconds    17 to 20   30, 20, 15 and 5 seconds
//      5 to 12 and 21 to 25      precision − 4 decimals of a second
//
// A rounded 60 is carried on, but 360 degrees stay 360. All parts are empty for NaN and infinities.
AngleSplit splitAngle(double degrees, int precision, int roundingCode = kRoundNearest);
