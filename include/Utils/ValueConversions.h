#pragma once

#include "machine/Guid.h"
#include "machine/Times.h"
#include "runtime/OxDbObjectId.h"

struct VARIANT;

// Between values of the host, of other programs, and text. Times are seconds since 1970.

// Hexadecimal digits.
CString handleToString(const OxDbHandle& handle);
// Null for a variant that holds no text.
OxDbHandle handleFromVariant(const VARIANT& variant);

// 36 upper-case characters, without braces.
CString guidToString(const GUID& guid);
// From such a text; all zero for any other variant.
GUID guidFromVariant(const VARIANT& variant);

// Date and time as the user's locale writes them. Throw COleException for a time before 1970 or after the year 3000.
CString timeToUtcString(std::int64_t time);
CString timeToLocalString(std::int64_t time);

// A variant's date, or a text with one, is local time. 0 for no date and for one before 1900; throws COleException for
// one between 1900 and 1970.
std::int64_t variantToTime(const VARIANT& variant);
// Both give the local time, and 0 for a time that has none.
double timeToVariantTime(std::int64_t time);
FILETIME timeToLocalFileTime(std::int64_t time);

// Drops the digits that a double of the spacing's size couldn't have: with 2^52, those behind the point.
inline double& snapToPrecisionOf(double& value, double spacing) {
    value += spacing;
    return value -= spacing;
}
