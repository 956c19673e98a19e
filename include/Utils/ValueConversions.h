#pragma once

#include "machine/Guid.h"
#include "machine/Times.h"
#include "runtime/OxDbObjectId.h"

struct VARIANT;

// Conversions between the host's values, variants and text. Times are seconds since 1970.

// Returns the handle in hexadecimal digits.
CString handleToString(const OxDbHandle& handle);
// Returns a null handle if the variant isn't a string.
OxDbHandle handleFromVariant(const VARIANT& variant);

// Returns 36 characters in upper case, without braces.
CString guidToString(const GUID& guid);
// Converts a string in the form that `guidToString` returns. For any other variant, all bytes of the result are 0.
GUID guidFromVariant(const VARIANT& variant);

// Return the date and time in the format of the user's locale. Throw `COleException` if the time is before 1970 or
// after the year 3000.
CString timeToUtcString(std::int64_t time);
CString timeToLocalString(std::int64_t time);

// Converts a date, or a string that contains one, from local time. Returns 0 if there is no date or if it is before
// 1900. Throws `COleException` if it is between 1900 and 1970.
std::int64_t variantToTime(const VARIANT& variant);
// Return the local time, or 0 if the time can't be converted.
double timeToVariantTime(std::int64_t time);
FILETIME timeToLocalFileTime(std::int64_t time);

// Rounds a value to the precision that a double of the size of `spacing` has. With 2^52, the value is rounded to an
// integer.
inline double& snapToPrecisionOf(double& value, double spacing) {
    value += spacing;
    return value -= spacing;
}
