/*
 * Writes dates and times as text and reads them back in the manner of a locale. `Words` gets names
 * and formats from ICU, and `pictureOf` turns ICU patterns into pictures such as "dddd, d MMMM
 * yyyy". `piecesOf` splits a picture into pieces, and both `write` and `read` walk through such
 * pieces. `readDate` tries pairs of a date picture and a time picture until one matches the whole
 * text. Replaced items take precedence over those from ICU. `setName` drops the ICU data, and the
 * next use loads it again.
 */
#include "machine/Locale.h"

#include <unicode/datefmt.h>
#include <unicode/dcfmtsym.h>
#include <unicode/decimfmt.h>
#include <unicode/dtfmtsym.h>
#include <unicode/dtptngen.h>
#include <unicode/locid.h>
#include <unicode/smpdtfmt.h>

#include <algorithm>
#include <memory>
#include <vector>

#include "text/Characters.h"

namespace {

// The length is passed along because the buffer of an ICU string needn't end with a zero.
CString textOf(const icu::UnicodeString& text) {
    return CString(text.getBuffer(), text.length());
}

// Converts a pattern of ICU to a picture. Both mark quoted text in the same way.
CString pictureOf(const icu::UnicodeString& pattern) {
    CString picture;
    bool isQuoted = false;
    // Each round handles one run of equal characters. "EEEE, MMMM d, y" becomes "dddd, MMMM d,
    // yyyy".
    for (std::int32_t at = 0, end; at < pattern.length(); at = end) {
        char16_t letter = pattern[at];
        for (end = at + 1; end < pattern.length() && pattern[end] == letter;) ++end;
        int count = end - at;
        // Only an odd number of quotation marks opens or closes quoted text. A doubled mark inside
        // it stands for the mark itself and leaves the state as it is.
        if (letter == u'\'') isQuoted ^= count % 2 == 1;
        if (!isQuoted) switch (letter) {
                case u'y':
                case u'u':
                case u'r':
                    // In ICU, a single "y" means the full year, and only "yy" means two digits.
                    letter = u'y', count = count == 2 ? 2 : 4;
                    break;
                case u'L':
                    letter = u'M';
                    break;
                case u'E':
                case u'c':
                case u'e':
                    // Weekdays share the letter "d" with the day of the month, so they need at
                    // least three letters to be taken as names.
                    letter = u'd', count = count == 4 ? 4 : 3;
                    break;
                case u'K':
                    // ICU's "K" counts hours from 0 to 11 and "k" from 1 to 24. Pictures have only
                    // "h" for 1 to 12 and "H" for 0 to 23.
                    letter = u'h';
                    break;
                case u'k':
                    letter = u'H';
                    break;
                case u'a':
                case u'b':
                case u'B':
                    letter = u't', count = 2;
                    break;
                case u'G':
                    // The era is left out. `Trim` below removes a blank that this leaves at either
                    // end.
                    count = 0;
                    break;
                case u'\u202F':
                case u'\u00A0':
                    letter = u' ';
                    break;
            }
        picture += CString(letter, count);
    }
    return picture.Trim();
}

}  // namespace

// Names and items that ICU provides for a locale.
struct Locale::Words {
    explicit Words(const std::string& name) {
        UErrorCode error = U_ZERO_ERROR;
        icu::Locale locale = icu::Locale::forLanguageTag(name, error);
        // An unusable name falls back to US English, so that there are always names and formats to
        // work with.
        if (U_FAILURE(error) || locale.isBogus()) locale = icu::Locale::getUS();
        // ICU functions do nothing when they are passed an earlier error, so the code is reset
        // before each independent step.
        error = U_ZERO_ERROR;
        // Some locales, such as Thai, use another calendar by default, whose years and month names
        // wouldn't fit the dates here.
        locale.setKeywordValue("calendar", "gregorian", error);
        error = U_ZERO_ERROR;

        const icu::DateFormatSymbols symbols(locale, error);
        const auto take = [](std::vector<CString>& names, const icu::UnicodeString* from, std::int32_t count) {
            for (std::int32_t index = 0; index < count; ++index) names.push_back(textOf(from[index]));
        };
        const auto format = icu::DateFormatSymbols::FORMAT;
        std::int32_t count = 0;
        const icu::UnicodeString* names = symbols.getMonths(count, format, icu::DateFormatSymbols::WIDE);
        take(months, names, count);
        names = symbols.getMonths(count, format, icu::DateFormatSymbols::ABBREVIATED);
        take(shortMonths, names, count);
        // Without ICU's unused entry, Sunday has index 0. `write` uses `dayOfWeek` as this index.
        names = symbols.getWeekdays(count, format, icu::DateFormatSymbols::WIDE);
        take(days, names + 1, count - 1);  // ICU doesn't use the first entry
        names = symbols.getWeekdays(count, format, icu::DateFormatSymbols::ABBREVIATED);
        take(shortDays, names + 1, count - 1);
        names = symbols.getAmPmStrings(count);
        take(halfDays, names, count);

        const std::unique_ptr<icu::DateTimePatternGenerator> patterns(
            icu::DateTimePatternGenerator::createInstance(locale, error));
        const auto bestPicture = [&](const char16_t* fields) {
            return pictureOf(patterns->getBestPattern(fields, error));
        };
        items[LocaleItem::ShortDate] = bestPicture(u"yMd");
        items[LocaleItem::LongDate] = bestPicture(u"yMMMMEEEEd");
        // "j" asks ICU for the hour in the form that the locale prefers, so the picture contains
        // either "H" or "h".
        const CString time = items[LocaleItem::Time] = bestPicture(u"jms");

        uses24Hours = time.Find(u'H') >= 0;
        const char16_t hour = uses24Hours ? u'H' : u'h';
        // `start` and `end` enclose the hour letters, and the separator is what follows up to the
        // first "m". In "HH.mm.ss" they are 0 and 2 and the "m" is at 3, so the separator is "."
        // and there is a leading zero.
        const int start = time.Find(hour), end = time.View().find_last_of(hour) + 1;
        CString& separator = items[LocaleItem::TimeSeparator] = time.Mid(end, time.Find(u'm') - end);
        separator.Remove(u'\'');  // some locales use a quoted word as the separator
        items[LocaleItem::TwentyFourHours] = uses24Hours ? u"1" : u"0";
        items[LocaleItem::LeadingZero] = end - start > 1 ? u"1" : u"0";

        const icu::DecimalFormatSymbols numbers(locale, error);
        const CString decimal = textOf(numbers.getSymbol(icu::DecimalFormatSymbols::kDecimalSeparatorSymbol));
        items[LocaleItem::DecimalSymbol] = decimal;
        items[LocaleItem::ThousandsSymbol] =
            textOf(numbers.getSymbol(icu::DecimalFormatSymbols::kGroupingSeparatorSymbol));
        // A comma can't separate list entries if it is also the decimal symbol, because "1,5"
        // would be ambiguous.
        items[LocaleItem::ListSeparator] = decimal == u"," ? u";" : u",";

        const std::unique_ptr<icu::NumberFormat> format3(icu::NumberFormat::createInstance(locale, error));
        const auto* decimals = dynamic_cast<const icu::DecimalFormat*>(format3.get());
        // Groups of three digits give "3;0". Indian grouping, with three digits and then groups of
        // two, gives "3;2;0". No grouping gives "0".
        const int size = decimals && decimals->isGroupingUsed() ? decimals->getGroupingSize() : 0;
        const int next = size ? decimals->getSecondaryGroupingSize() : 0;
        CString& grouping = items[LocaleItem::DigitGrouping];
        if (size > 0) grouping.Format(u"%d;", size);
        if (next > 0 && next != size) grouping.AppendFormat(u"%d;", next);
        grouping += u'0';
    }

    // The index is part of the meaning: January, Sunday and AM are each at 0. `write` and `read`
    // calculate with this.
    std::vector<CString> months, shortMonths, days, shortDays, halfDays;
    bool uses24Hours = false;  // 24-hour clock: "PM" can be read, but isn't written
    std::map<LocaleItem, CString> items;
};

namespace {

// Letters outside the set in use are literal text, so a date picture keeps an "H" and a time
// picture keeps a "d".
constexpr std::u16string_view dateLetters = u"dMy";
constexpr std::u16string_view timeLetters = u"hHmst";

// Either a repeated letter of a picture, such as "MMM", or literal text.
struct Piece {
    // 0 marks literal text. `count` is used only with a letter, and `text` only without one.
    char16_t letter = 0;
    int count = 0;
    CString text;
};

// "d 'of' MMMM" gives three pieces: one "d", the text " of " and four times "M".
std::vector<Piece> piecesOf(std::u16string_view picture, std::u16string_view letters) {
    std::vector<Piece> pieces;
    bool isQuoted = false;
    for (std::size_t at = 0; at < picture.size(); ++at) {
        const char16_t c = picture[at];
        if (c == u'\'') {
            // Two marks in a row stand for one literal mark, inside and outside quoted text. A
            // single mark only switches quoting and adds nothing.
            const bool isDoubled = at + 1 < picture.size() && picture[at + 1] == c;
            if (!isDoubled) {
                isQuoted = !isQuoted;
                continue;
            }
            ++at;
        } else if (!isQuoted && letters.find(c) != letters.npos) {
            if (!pieces.empty() && pieces.back().letter == c)
                ++pieces.back().count;
            else
                pieces.push_back({c, 1, {}});
            continue;
        }
        // Neighbouring literal characters are collected in one piece. A new one is needed only at
        // the start or after a letter.
        if (pieces.empty() || pieces.back().letter) pieces.push_back({});
        pieces.back().text += c;
    }
    return pieces;
}

// Returns the names for a piece such as "MMM", or null if the piece stands for a number.
template <class Words>
const std::vector<CString>* namesOf(const Piece& piece, const Words& words) {
    switch (piece.letter) {
        case u'd':
            // One or two letters mean a number, three the short name, and four or more the full
            // name. The same holds for months.
            return piece.count < 3 ? nullptr : piece.count == 3 ? &words.shortDays : &words.days;
        case u'M':
            return piece.count < 3 ? nullptr : piece.count == 3 ? &words.shortMonths : &words.months;
        case u't':
            return &words.halfDays;
        default:
            return nullptr;
    }
}

template <class Words>
CString write(const std::vector<Piece>& pieces, const SYSTEMTIME& time, const Words& words) {
    CString text;
    // A picture with "H" needs no AM or PM in a 24-hour locale. In a 12-hour locale, "H:mm tt"
    // still writes it, as in "15:05 PM".
    const bool isFullDay = words.uses24Hours && std::ranges::find(pieces, u'H', &Piece::letter) != pieces.end();
    for (const Piece& piece : pieces) {
        if (!piece.letter) {
            text += piece.text;
            continue;
        }
        if (piece.letter == u't' && isFullDay) continue;
        const auto* names = namesOf(piece, words);
        int number = 0;
        switch (piece.letter) {
            case u'd':
                number = names ? time.dayOfWeek : time.day;
                break;
            case u'M':
                number = names ? time.month - 1 : time.month;
                break;
            case u'y':
                number = piece.count > 2 ? time.year : time.year % 100;
                break;
            case u'h':
                // Hours 0 and 12 are both written as 12, and 13 as 1.
                number = time.hour % 12 ? time.hour % 12 : 12;
                break;
            case u'H':
                number = time.hour;
                break;
            case u'm':
                number = time.minute;
                break;
            case u's':
                number = time.second;
                break;
            case u't':
                // 0 to 11 gives AM at index 0, and 12 to 23 gives PM at index 1.
                number = time.hour / 12;
                break;
        }
        // The letter count is the least width, up to four digits: minute 5 is "5" for "m" and "05"
        // for "mm". A longer number isn't cut off.
        if (!names)
            text.AppendFormat(u"%0*d", std::min(piece.count, 4), number);
        else if (piece.letter == u't' && piece.count == 1)
            text += (*names)[number].Left(1);
        else
            text += (*names)[number];
    }
    return text;
}

// Remove a number or a name from the start of the text. Return the number or the index of the name, or -1 if there is
// none.
int takeNumber(std::u16string_view& text, std::size_t leastDigits, std::size_t mostDigits) {
    std::size_t digits = 0;
    int number = 0;
    // Digits beyond `mostDigits` stay in the text for the next piece. With at most two, "1230"
    // gives 12 and leaves "30".
    for (; digits < std::min(text.size(), mostDigits) && isDigit(text[digits]); ++digits)
        number = number * 10 + (text[digits] - u'0');
    text.remove_prefix(digits);
    return digits >= leastDigits ? number : -1;
}

// The longest matching name wins, so that a name that begins another one doesn't leave the rest of
// it behind. Case is ignored, and an empty name never matches.
int takeName(std::u16string_view& text, const std::vector<CString>& names) {
    int found = -1, length = 0;
    for (int index = 0; index < std::ssize(names); ++index)
        if (names[index].GetLength() > length &&
            names[index].CompareNoCase(text.substr(0, names[index].GetLength())) == 0)
            found = index, length = names[index].GetLength();
    text.remove_prefix(length);
    return found;
}

void skipBlanks(std::u16string_view& text) {
    while (!text.empty() && isWhiteSpace(text.front())) text.remove_prefix(1);
}

// Reads a date or time that `write` has written from the same pieces of a picture, and removes it from the start of the
// text. Returns false if the text has another form.
template <class Words>
bool read(const std::vector<Piece>& pieces, std::u16string_view& text, SYSTEMTIME& time, const Words& words) {
    // AM or PM is kept until the end, because a picture may have it before the hour.
    int halfDay = -1;
    for (const Piece& piece : pieces) {
        for (const char16_t c : piece.text.View()) {
            // A blank in the picture matches any number of blanks, even none, so "h:mm tt" also
            // reads "5:07PM".
            if (isWhiteSpace(c)) {
                skipBlanks(text);
            } else {
                if (text.empty() || text.front() != c) return false;
                text.remove_prefix(1);
            }
        }
        if (!piece.letter) continue;
        const auto* names = namesOf(piece, words);
        // Minutes need two digits, so that "12.5" isn't read as a time.
        const int value = names ? takeName(text, *names)
                                : takeNumber(text, piece.letter == u'm' ? 2 : 1, piece.letter == u'y' ? 4 : 2);
        if (value < 0) return false;
        const auto field = static_cast<std::uint16_t>(value);
        switch (piece.letter) {
            case u'd':
                (names ? time.dayOfWeek : time.day) = field;
                break;
            case u'M':
                time.month = names ? field + 1 : field;
                break;
            case u'y':
                // Years below 100 fall between 1930 and 2029: 29 becomes 2029, and 30 becomes
                // 1930. Larger years are taken as they are.
                time.year = value < 30 ? 2000 + value : value < 100 ? 1900 + value : value;
                break;
            case u'h':
            case u'H':
                time.hour = field;
                break;
            case u'm':
                time.minute = field;
                break;
            case u's':
                time.second = field;
                break;
            case u't':
                halfDay = value;
                break;
        }
    }
    // 12 AM is hour 0 and 12 PM stays 12, while 3 PM becomes 15. An hour above 12 isn't changed,
    // so "15:05 PM" is read correctly.
    if (halfDay == 0 && time.hour == 12) time.hour = 0;
    if (halfDay == 1 && time.hour < 12) time.hour += 12;
    // Text may be left over here. The caller checks whether that is allowed.
    return true;
}

}  // namespace

// The constructor and destructor are defined here because `Words` is a complete type only in this
// place, and a `std::unique_ptr` needs that to delete it.
Locale::Locale() = default;
Locale::~Locale() = default;

void Locale::setName(std::string name) {
    name_ = std::move(name);
    // References from `words()` end here. Replaced items are kept for the new locale.
    words_.reset();
}

const Locale::Words& Locale::words() const {
    // Loading is put off until the data is needed, because it takes many ICU calls. The first call
    // therefore changes `words_`, although the method is const.
    if (!words_) words_ = std::make_unique<Words>(name_);
    return *words_;
}

std::optional<CString> Locale::item(LocaleItem item) const {
    // A replacement without a value counts too: it hides the item from ICU, and the caller gets no
    // value.
    if (const auto found = replaced_.find(item); found != replaced_.end()) return found->second;
    const auto& items = words().items;
    const auto found = items.find(item);
    return found == items.end() ? std::nullopt : std::optional(found->second);
}

void Locale::replaceItem(LocaleItem item, std::optional<CString> text) {
    // Passing no text doesn't bring back the item from ICU. It makes the item missing.
    replaced_[item] = std::move(text);
}

CString Locale::quoted(CString text) {
    if (text.IsEmpty()) return text;  // a picture writes '' as a quotation mark
    // "o'clock" becomes "'o''clock'", which `piecesOf` turns back into the original text.
    text.Replace(u"'", u"''");
    return u'\'' + text + u'\'';
}

std::optional<CString> Locale::dateText(const SYSTEMTIME& date, TextView picture) const {
    // Calculate the day of the week from the date, because the field in `date` may be wrong.
    const auto day = toAutomationDate({.year = date.year, .month = date.month, .day = date.day});
    const auto full = picture.empty() ? item(LocaleItem::LongDate) : CString(picture);
    // There is no `day` if the date can't be converted, and no `full` if the long date was
    // replaced by no value.
    if (!day || !full) return {};
    return write(piecesOf(*full, dateLetters), *toSystemTime(*day), words());
}

std::optional<CString> Locale::timeText(const SYSTEMTIME& time, TextView picture) const {
    const auto full = picture.empty() ? item(LocaleItem::Time) : CString(picture);
    // The range check also protects the lookup of AM and PM: hour 24 would give index 2, past the
    // end of the names.
    if (!full || time.hour > 23 || time.minute > 59 || time.second > 59) return {};
    return write(piecesOf(*full, timeLetters), time, words());
}

std::optional<double> Locale::readDate(TextView text) const {
    // A missing picture gives no pieces. `read` then succeeds without taking any text, just as for
    // the empty entries in the lists below.
    const auto pieces = [](const std::optional<CString>& picture, std::u16string_view letters) {
        return picture ? piecesOf(*picture, letters) : std::vector<Piece>();
    };
    // Quote the separator, because it may contain letters, as in " h ".
    const CString shortTime = u'H' + quoted(item(LocaleItem::TimeSeparator).value_or(u":")) + u"mm";
    // The order matters, because the first pair that fits the whole text is used. The locale's own
    // forms come before the general one.
    const std::vector<Piece> dates[] = {pieces(item(LocaleItem::ShortDate), dateLetters),
                                        pieces(item(LocaleItem::LongDate), dateLetters),
                                        pieces(u"yyyy-MM-dd", dateLetters),
                                        {}};  // only a time
    // `read` treats "H" and "h" alike, so these pictures also accept hours of a 12-hour clock. The
    // empty last entry allows a date without a time.
    const std::vector<Piece> times[] = {pieces(item(LocaleItem::Time), timeLetters),
                                        pieces(shortTime + u" tt", timeLetters),
                                        pieces(shortTime, timeLetters),
                                        pieces(u"H:mm", timeLetters),
                                        {}};

    // In locales that separate both dates and times with full stops, "05.04.03" can be either. It is read as a time if
    // the locale would write that time in exactly this way.
    SYSTEMTIME clock{.year = 1899, .month = 12, .day = 30};
    std::u16string_view behind = text;
    // With the picture "HH.mm.ss", "05.04.03" is written back unchanged and is a time. "5.04.03"
    // would be written as "05.04.03", so it goes on to the date pictures.
    if (read(times[0], behind, clock, words()) && behind.empty() && timeText(clock) == CString(text))
        return toAutomationDate(clock);

    for (const auto& date : dates) {
        for (const auto& time : times) {
            // Each attempt needs a fresh moment and a fresh copy of the text, because a failed
            // `read` may have changed both. 30 December 1899 is day 0 of automation dates, so a
            // time alone gives just the fraction of a day: 18:00 is 0.75.
            SYSTEMTIME moment{.year = 1899, .month = 12, .day = 30};
            std::u16string_view rest = text;
            skipBlanks(rest);
            // Empty text must be refused here, as the pair of two empty pictures would match it.
            if (rest.empty() || !read(date, rest, moment, words())) continue;
            skipBlanks(rest);
            if (!read(time, rest, moment, words())) continue;
            skipBlanks(rest);
            if (!rest.empty()) continue;
            // If the fields don't form a valid date, the remaining pairs are still tried.
            if (const auto found = toAutomationDate(moment)) return found;
        }
    }
    return {};
}
