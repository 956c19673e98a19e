/*
 * Converts between seconds since 1970, broken-down fields, file times, system times and automation
 * dates. Calendar work is done on day numbers that count from 1970 and are negative before it,
 * with floorOf rounding the divisions. Local times differ by an offset in seconds, which the clock
 * of the current machine supplies for the moment in question. The conversions that return an
 * optional leave it empty for values outside their range.
 */
#include "machine/Times.h"

#include <chrono>
#include <cmath>

#include "machine/Clock.h"
#include "machine/Locale.h"
#include "machine/Machine.h"

namespace {

constexpr std::int64_t secondsPerDay = 86400;
constexpr std::int64_t millisecondsPerDay = secondsPerDay * 1000;

constexpr std::int64_t dayNumber(int year, int month, int day) {
    using namespace std::chrono;
    return sys_days(std::chrono::year(year) / month / day).time_since_epoch().count();
}

// The end is exclusive: the last valid second is 23:59:59 on December 31, 3000.
constexpr std::int64_t endOfSeconds = dayNumber(3001, 1, 1) * secondsPerDay;
// This is -25569, the distance in days from 1970 back to day 0 of automation dates.
constexpr std::int64_t automationDayZero = dayNumber(1899, 12, 30);
constexpr std::int64_t firstMillisecond = dayNumber(1601, 1, 1) * millisecondsPerDay;
constexpr std::int64_t endOfMilliseconds = dayNumber(10000, 1, 1) * millisecondsPerDay;

// Rounds down, where plain division would round towards zero. The last second of 1969 is -1, and
// (-1 - 86399) / 86400 puts it on day -1, not 0. `unit` must be positive.
constexpr std::int64_t floorOf(std::int64_t value, std::int64_t unit) {
    return (value - (value < 0 ? unit - 1 : 0)) / unit;
}

// Splits seconds into fields, without a time zone. `seconds` may exceed the valid range by the offset of a time zone.
std::tm brokenDown(std::int64_t seconds) {
    using namespace std::chrono;
    const std::int64_t day = floorOf(seconds, secondsPerDay);
    // From 0 to 86399 even before 1970, because `day` was rounded down.
    const int rest = static_cast<int>(seconds - day * secondsPerDay);
    const sys_days date{days(day)};
    const year_month_day calendar(date);
    std::tm time{};
    time.tm_year = int(calendar.year()) - 1900;
    time.tm_mon = static_cast<int>(unsigned(calendar.month())) - 1;
    time.tm_mday = static_cast<int>(unsigned(calendar.day()));
    time.tm_hour = rest / 3600;
    time.tm_min = rest / 60 % 60;
    time.tm_sec = rest % 60;
    time.tm_wday = static_cast<int>(weekday(date).c_encoding());
    time.tm_yday = static_cast<int>(day - dayNumber(int(calendar.year()), 1, 1));
    return time;
}

// Combines fields into seconds, without a time zone. Fields may exceed their range: month 12 is January of the next
// year. The result may be up to a day outside the valid range, because the offset of the time zone isn't applied yet.
std::optional<std::int64_t> secondsAsWritten(const std::tm& time) {
    // Months are counted from January 1900 so that they carry into the year. tm_year 70 and tm_mon
    // -1 give 839, hence year 69 and month 11, December 1969.
    const std::int64_t month = time.tm_year * std::int64_t{12} + time.tm_mon;
    const std::int64_t year = floorOf(month, 12);
    // Keeps the calendar year between 0 and 21900, which fits into int and the years of
    // std::chrono.
    if (year < -1900 || year > 20000) return {};
    // The day is an offset from the first of the month, so day 0 is the last day of the month
    // before.
    const std::int64_t day =
        dayNumber(static_cast<int>(year + 1900), static_cast<int>(month - year * 12) + 1, 1) + time.tm_mday - 1;
    const std::int64_t seconds =
        day * secondsPerDay + time.tm_hour * std::int64_t{3600} + time.tm_min * std::int64_t{60} + time.tm_sec;
    if (seconds < -secondsPerDay || seconds >= endOfSeconds + secondsPerDay) return {};
    return seconds;
}

std::optional<std::int64_t> ifInRange(std::int64_t seconds) {
    if (seconds < 0 || seconds >= endOfSeconds) return {};
    return seconds;
}

// Converts milliseconds since 1970.
std::optional<SYSTEMTIME> systemTimeOf(std::int64_t milliseconds) {
    if (milliseconds < firstMillisecond || milliseconds >= endOfMilliseconds) return {};
    const std::int64_t seconds = floorOf(milliseconds, 1000);
    SYSTEMTIME time = toSystemTime(brokenDown(seconds));
    // toSystemTime has left the milliseconds at 0. For -1, the second is -1 and 999 milliseconds
    // remain.
    time.milliseconds = static_cast<std::uint16_t>(milliseconds - seconds * 1000);
    return time;
}

// Checks the fields instead of carrying them over, so February 30 gives nothing. The day of the
// week isn't read.
std::optional<std::int64_t> millisecondsOf(const SYSTEMTIME& time) {
    using namespace std::chrono;
    const year_month_day date(std::chrono::year(time.year), std::chrono::month(time.month), std::chrono::day(time.day));
    if (!date.ok() || time.year < 1601 || time.year > 9999) return {};
    if (time.hour > 23 || time.minute > 59 || time.second > 59 || time.milliseconds > 999) return {};
    const std::int64_t seconds = (time.hour * 60 + time.minute) * 60 + time.second;
    return sys_days(date).time_since_epoch().count() * millisecondsPerDay + seconds * 1000 + time.milliseconds;
}

}  // namespace

std::int64_t nowSeconds() {
    return nowTicks() / ticksPerSecond;
}

// The other functions for the present call this one, so fixing the machine's clock fixes them too.
std::int64_t nowTicks() {
    return Machine::current().clock.now();
}

FILETIME nowFileTime() {
    return FILETIME::ofTicks(nowTicks() + FILETIME::ticksTo1970);
}

std::optional<std::tm> utcTime(std::int64_t seconds) {
    if (!ifInRange(seconds)) return {};
    return brokenDown(seconds);
}

std::optional<std::tm> localTime(std::int64_t seconds) {
    // The range applies to UTC. With an offset of -3600, second 0 is valid and shows 23:00 on
    // December 31, 1969.
    if (!ifInRange(seconds)) return {};
    const Clock::Offset offset = Machine::current().clock.offsetAt(seconds);
    std::tm time = brokenDown(seconds + offset.seconds);
    time.tm_isdst = offset.daylightSaving;
    return time;
}

std::optional<std::int64_t> secondsOfUtc(const std::tm& time) {
    const auto seconds = secondsAsWritten(time);
    return seconds ? ifInRange(*seconds) : std::nullopt;
}

std::optional<std::int64_t> secondsOfLocal(const std::tm& time) {
    const auto seconds = secondsAsWritten(time);
    if (!seconds) return {};
    // UTC isn't known yet, so the clock is asked with the local seconds. The range is checked
    // after the offset: 00:30 on January 1, 1970 at +3600 is -1800 and gives nothing.
    return ifInRange(*seconds - Machine::current().clock.offsetAtLocal(*seconds).seconds);
}

SYSTEMTIME toSystemTime(const std::tm& time) {
    const auto field = [](int value) { return static_cast<std::uint16_t>(value); };
    return {.year = field(time.tm_year + 1900),
            .month = field(time.tm_mon + 1),
            .dayOfWeek = field(time.tm_wday),
            .day = field(time.tm_mday),
            .hour = field(time.tm_hour),
            .minute = field(time.tm_min),
            .second = field(time.tm_sec)};
}

std::optional<SYSTEMTIME> toSystemTime(FILETIME time) {
    // Larger counts would become negative in the cast.
    if (time.ticks() > INT64_MAX) return {};
    // A millisecond has 10000 ticks; the rest is dropped.
    return systemTimeOf(floorOf(static_cast<std::int64_t>(time.ticks()) - FILETIME::ticksTo1970, 10000));
}

std::optional<FILETIME> toFileTime(const SYSTEMTIME& time) {
    const auto milliseconds = millisecondsOf(time);
    if (!milliseconds) return {};
    return FILETIME::ofTicks(*milliseconds * 10000 + FILETIME::ticksTo1970);
}

std::optional<FILETIME> toLocalFileTime(FILETIME time) {
    if (!toSystemTime(time)) return {};
    const std::int64_t ticks = static_cast<std::int64_t>(time.ticks());
    const std::int64_t seconds = floorOf(ticks - FILETIME::ticksTo1970, ticksPerSecond);
    const std::int64_t local = ticks + Machine::current().clock.offsetAt(seconds).seconds * ticksPerSecond;
    // Happens in the first hours of 1601 with a negative offset.
    if (local < 0) return {};
    return FILETIME::ofTicks(local);
}

std::optional<SYSTEMTIME> toSystemTime(double automationDate) {
    // Written as a negation so that NaN fails too. The limit also keeps the cast to an integer in
    // range.
    if (!(std::fabs(automationDate) < 1e7)) return {};
    const double day = std::trunc(automationDate);
    const double fraction = std::fabs(automationDate - day);
    // The fraction counts forward within the day even if the date is negative: -1.25 is 6:00 on
    // December 29, 1899. A fraction that rounds up to a whole day carries into the next one.
    return systemTimeOf((automationDayZero + static_cast<std::int64_t>(day)) * millisecondsPerDay +
                        std::llround(fraction * millisecondsPerDay));
}

std::optional<double> toAutomationDate(const SYSTEMTIME& time) {
    const auto milliseconds = millisecondsOf(time);
    if (!milliseconds) return {};
    const std::int64_t day = floorOf(*milliseconds, millisecondsPerDay);
    const double fraction = static_cast<double>(*milliseconds - day * millisecondsPerDay) / millisecondsPerDay;
    const double whole = static_cast<double>(day - automationDayZero);
    // Before day 0 the fraction is subtracted, as toSystemTime expects: day -1 at 6:00 becomes -1
    // - 0.25, that is -1.25.
    return whole < 0 ? whole - fraction : whole + fraction;
}

CString formatTime(TextView format, const std::tm& time) {
    CString text;
    for (std::size_t at = 0; at < format.size(); ++at) {
        // A "%" at the very end is copied, so reading the next character below stays within the
        // format.
        if (format[at] != u'%' || at + 1 == format.size()) {
            text += format[at];
            continue;
        }
        // Hours 0 and 12 both show as 12, and 13 as 1.
        const int halfDay = time.tm_hour % 12 ? time.tm_hour % 12 : 12;
        switch (const char16_t form = format[++at]) {
            case u'Y':
                text.AppendFormat(u"%04d", time.tm_year + 1900);
                break;
            case u'y':
                text.AppendFormat(u"%02d", time.tm_year % 100);
                break;
            case u'm':
                text.AppendFormat(u"%02d", time.tm_mon + 1);
                break;
            case u'd':
                text.AppendFormat(u"%02d", time.tm_mday);
                break;
            case u'H':
                text.AppendFormat(u"%02d", time.tm_hour);
                break;
            case u'I':
                text.AppendFormat(u"%02d", halfDay);
                break;
            case u'M':
                text.AppendFormat(u"%02d", time.tm_min);
                break;
            case u'S':
                text.AppendFormat(u"%02d", time.tm_sec);
                break;
            case u'p':
                text += time.tm_hour < 12 ? u"AM" : u"PM";
                break;
            case u'%':
                text += u'%';
                break;
            case u'c': {
                const SYSTEMTIME moment = toSystemTime(time);
                const Locale& locale = Machine::current().locale;
                const auto picture = locale.item(LocaleItem::ShortDate);
                const auto date = picture ? locale.dateText(moment, *picture) : std::nullopt;
                const auto clock = locale.timeText(moment);
                // Adds nothing if the locale can't supply the date or the time.
                if (date && clock) text += *date + u' ' + *clock;
                break;
            }
            // Unknown forms are copied with their "%".
            default:
                (text += u'%') += form;
        }
    }
    return text;
}
