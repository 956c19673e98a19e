/*
 * Converts handles, GUIDs and times between their C++ forms, text and automation variants.
 * Failures are reported in two ways: some conversions return a zero or empty value, others throw
 * an OLE exception.
 */
#include "Utils/ValueConversions.h"

#include "palette/Variant.h"

CString handleToString(const OxDbHandle& handle) {
    return handle.text();
}

OxDbHandle handleFromVariant(const VARIANT& variant) {
    // A BSTR may be null, which stands for an empty string, so the pointer is checked as well as
    // the type.
    return variant.vt == VT_BSTR && variant.bstrVal ? OxDbHandle(variant.bstrVal) : OxDbHandle();
}

CString guidToString(const GUID& guid) {
    const auto& d = guid.Data4;
    CString text;
    text.Format(u"%08X-%04X-%04X-%02X%02X-%02X%02X%02X%02X%02X%02X", guid.Data1, guid.Data2, guid.Data3, d[0], d[1],
                d[2], d[3], d[4], d[5], d[6], d[7]);
    return text;
}

GUID guidFromVariant(const VARIANT& variant) {
    const CString text = variant.vt == VT_BSTR && variant.bstrVal ? CString(variant.bstrVal) : CString();
    // 32 hexadecimal digits and 4 hyphens make 36 characters. Text in braces has 38 and gives the
    // zero GUID.
    return text.GetLength() == 36 ? guidOfText(text) : GUID();
}

static CString localeText(const std::optional<std::tm>& time) {
    if (!time) AfxThrowOleException(E_INVALIDARG);
    return formatTime(u"%c", *time);
}

CString timeToUtcString(std::int64_t time) {
    return localeText(utcTime(time));
}

CString timeToLocalString(std::int64_t time) {
    return localeText(localTime(time));
}

static std::optional<SYSTEMTIME> dateOf(const VARIANT& variant) {
    if (variant.vt == VT_DATE) return toSystemTime(variant.dblVal);
    VARIANT date{};
    // Other types, such as text, are converted first. The resulting date owns no memory and needs
    // no clearing.
    if (VariantChangeType(&date, &variant, 0, VT_DATE) < 0) return {};
    return toSystemTime(date.dblVal);
}

std::int64_t variantToTime(const VARIANT& variant) {
    const std::optional<SYSTEMTIME> date = dateOf(variant);
    // An automation date of 0 is 30 December 1899 and so returns 0, as does a value that is no
    // date. Years from 1900 to 1969 throw instead.
    if (!date || date->year < 1900) return 0;
    if (date->year < 1970) AfxThrowOleException(E_FAIL);

    std::tm local{};
    // `std::tm` counts years from 1900 and months from 0: January 2024 becomes 124 and 0.
    local.tm_year = date->year - 1900;
    local.tm_mon = date->month - 1;
    local.tm_mday = date->day;
    local.tm_hour = date->hour;
    local.tm_min = date->minute;
    local.tm_sec = date->second;
    const std::optional<std::int64_t> time = secondsOfLocal(local);
    if (!time) AfxThrowOleException(E_INVALIDARG);
    return *time;
}

static std::optional<SYSTEMTIME> localSystemTime(std::int64_t time) {
    const std::optional<std::tm> local = localTime(time);
    if (!local) return {};
    const auto field = [](int value) { return static_cast<std::uint16_t>(value); };
    // Undoes the offsets of `std::tm`: year 124 and month 0 become 2024 and 1.
    return SYSTEMTIME{.year = field(local->tm_year + 1900),
                      .month = field(local->tm_mon + 1),
                      .dayOfWeek = field(local->tm_wday),
                      .day = field(local->tm_mday),
                      .hour = field(local->tm_hour),
                      .minute = field(local->tm_min),
                      .second = field(local->tm_sec)};
}

double timeToVariantTime(std::int64_t time) {
    const auto local = localSystemTime(time);
    // A time that can't be converted gives 0.
    return local ? toAutomationDate(*local).value_or(0) : 0;
}

FILETIME timeToLocalFileTime(std::int64_t time) {
    const auto local = localSystemTime(time);
    return local ? toFileTime(*local).value_or(FILETIME()) : FILETIME();
}
