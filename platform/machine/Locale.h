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
    DigitGrouping = 16,  // such as "3;0": groups of three digits
    TimeSeparator = 30,
    ShortDate = 31,  // a picture, see below
    LongDate = 32,
    TwentyFourHours = 35,  // "1" or "0"
    LeadingZero = 37,      // whether hours have two digits: "1" or "0"
    Time = 4099,           // a picture, including seconds
};

// How dates, times and numbers are written on this machine. The locale of the process has no influence.
//
// A picture is a pattern for a date or time. Its letters stand for parts: d dd ddd dddd M MM MMM MMMM yy yyyy in dates,
// h hh H HH m mm s ss t tt in times. 'Quoted text' and all other characters are copied.
class Locale {
public:
    Locale();
    ~Locale();

    // Returns a language tag such as "en-US".
    const std::string& name() const { return name_; }
    void setName(std::string name);

    std::optional<CString> item(LocaleItem item) const;
    // Replaces an item. Without a value, `item` fails for this item.
    void replaceItem(LocaleItem item, std::optional<CString> text);

    // Quotes text for use in a picture, so that its letters don't stand for parts of a date or time.
    static CString quoted(CString text);
    // Format a date or time by a picture. The default pictures write "Tuesday, January 31, 2023" and "1:56:07 AM".
    std::optional<CString> dateText(const SYSTEMTIME& date, TextView picture = {}) const;
    std::optional<CString> timeText(const SYSTEMTIME& time, TextView picture = {}) const;

    // Reads a date, a time or both, written as this locale writes them. A date can also be written as "yyyy-mm-dd".
    // Returns an automation date, see machine/Times.h.
    std::optional<double> readDate(TextView text) const;

private:
    struct Words;
    const Words& words() const;

    std::string name_ = "en-US";
    std::map<LocaleItem, std::optional<CString>> replaced_;
    mutable std::unique_ptr<Words> words_;  // created on first use
};
