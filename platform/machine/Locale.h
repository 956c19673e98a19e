#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>

#include "machine/Times.h"
#include "text/CString.h"

enum class LocaleItem {
    ListSeparator = 12,
    DecimalSymbol = 14,
    ThousandsSymbol = 15,
    DigitGrouping = 16,  // "3;0"
    TimeSeparator = 30,
    ShortDate = 31,  // a picture, as the next one
    LongDate = 32,
    TwentyFourHours = 35,  // "1" or "0"
    LeadingZero = 37,      // of the hour, "1" or "0"
    Time = 4099,           // a picture, with seconds
};

// How dates, times and numbers are written here. The process's own locale has no say in it.
//
// Pictures: d dd ddd dddd M MM MMM MMMM yy yyyy for dates, h hh H HH m mm s ss t tt for times, 'quoted text', and
// anything else as written.
class Locale {
public:
    Locale();
    ~Locale();

    // Such as "en-US".
    const std::string& name() const { return name_; }
    void setName(std::string name);

    std::optional<CString> item(LocaleItem item) const;
    // No value makes asking for the item fail.
    void replaceItem(LocaleItem item, std::optional<CString> text);

    // A text as it stands in a picture, whatever letters it has.
    static CString quoted(CString text);
    // Without a picture: "Tuesday, January 31, 2023" and "1:56:07 AM".
    std::optional<CString> dateText(const SYSTEMTIME& date, TextView picture = {}) const;
    std::optional<CString> timeText(const SYSTEMTIME& time, TextView picture = {}) const;

    // A text as an automation date: a date, a time or both, as they are written here, and "yyyy-mm-dd".
    std::optional<double> readDate(TextView text) const;

private:
    struct Words;
    const Words& words() const;

    std::string name_ = "en-US";
    std::map<LocaleItem, std::optional<CString>> replaced_;
    mutable std::unique_ptr<Words> words_;  // made on first use
};
