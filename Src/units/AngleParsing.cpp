/*
 * Turns typed angle text into a number and its unit. `parseText` brings the number into a plain
 * form and calls `detectUnitAndFormat`, which looks at what follows the number. A known unit word
 * decides unit and format; other text is tried as degrees, minutes and seconds and rewritten as
 * DD.MMSS. Then `parseDms` or `parseNumber` reads the text, so detection must come first: it may
 * replace the text that they read. The word tables hold text ids, and the localized words are
 * loaded on first use.
 */
#include <array>
#include <optional>

#include "Utils/ModuleText.h"
#include "text/Characters.h"
#include "text/Numbers.h"
#include "units/AngleWords.h"
#include "units/NumberParsing.h"
#include "units/VyreStringAngular.h"

namespace {

// Several words can stand for one unit. Only the row with 21110 says that the number before it is
// DD.MMSS; the others mean a decimal number.
constexpr AngleUnitWord unitWords[] = {
    {20496, kDegree, kDecimalForm}, {20495, kDegree, kDecimalForm}, {20497, kDegree, kDecimalForm},
    {20498, kDegree, kDecimalForm}, {20500, kDegree, kDecimalForm}, {20501, kDegree, kDecimalForm},
    {21110, kDegree, kDmsDecimal},  {20502, kGrad, kDecimalForm},   {20503, kGrad, kDecimalForm},
    {20505, kRadian, kDecimalForm}, {20506, kRadian, kDecimalForm}, {20507, kRadian, kDecimalForm},
};

// What a word says about the number before it. `ByOrder` means that there is no word.
enum class Place { Unknown, ByOrder, Separator, Degrees, Minutes, Seconds };
struct PlaceWord {
    std::uint32_t textId;
    Place place;
};
// The degree words are also in `unitWords`. There they count if nothing follows them, as in "45°";
// here they count if more numbers follow, as in "45°30'".
constexpr PlaceWord placeWords[] = {
    {20499, Place::Separator}, {20496, Place::Degrees}, {20495, Place::Degrees}, {20497, Place::Degrees},
    {20498, Place::Degrees},   {20504, Place::Minutes}, {20508, Place::Seconds},
};

// Returns the row whose text is the word, or null. The strings are loaded once.
template <const auto& rows>
auto findWord(std::u16string_view word) -> decltype(&rows[0]) {
    // Each table gets its own instance of this function and so its own loaded texts.
    static const auto texts = [] {
        std::array<CString, std::size(rows)> loaded;
        for (std::size_t i = 0; i < loaded.size(); ++i) loaded[i] = vyreText(rows[i].textId);
        return loaded;
    }();
    // An empty word matches no row, even if one of the loaded texts is empty. If two rows have the
    // same text, the first one wins.
    for (std::size_t i = 0; i < texts.size() && !word.empty(); ++i)
        if (texts[i].CompareNoCase(word) == 0) return &rows[i];
    return nullptr;
}

Place placeOf(std::u16string_view word) {
    if (word.empty()) return Place::ByOrder;
    const PlaceWord* const known = findWord<placeWords>(word);
    return known ? known->place : Place::Unknown;
}

// Formats minutes or seconds as DD.MMSS needs them: "5" and "005" become "05", "5.25" becomes "0525". Returns no value
// if there are more than two digits before the point.
std::optional<CString> twoDigits(const CString& number) {
    // An empty number gives "00", so seconds that weren't typed still fill their two places. The
    // point is dropped because DD.MMSS has only the one after the degrees; `parseDms` puts it back
    // after the second digit of the seconds.
    const int point = number.Find(u'.');
    CString whole = point < 0 ? number : number.Left(point);
    whole.TrimLeft(u'0');
    if (whole.GetLength() > 2) return std::nullopt;
    return CString(u'0', 2 - whole.GetLength()) + whole + (point < 0 ? CString() : number.Mid(point + 1));
}

// Collects degrees, minutes and seconds.
class TypedDms {
public:
    // Returns false if the part is already there, or if a part other than the seconds has decimals.
    bool add(const CString& number, Place place) {
        // A number without a word after the minutes can only be the seconds. This must be settled
        // before the test for decimals, or the last number of "45 30 15.5" would be refused.
        if (place == Place::ByOrder && !minutes_.IsEmpty()) place = Place::Seconds;
        if (place == Place::Unknown || (place != Place::Seconds && number.Find(u'.') >= 0)) return false;
        if (place == Place::ByOrder || place == Place::Separator)
            place = degrees_.IsEmpty() ? Place::Degrees : Place::Minutes;

        CString& part = place == Place::Degrees ? degrees_ : place == Place::Minutes ? minutes_ : seconds_;
        // A part can be given only once, so "45° 30°" is refused.
        if (!part.IsEmpty()) return false;
        part = number;
        // Larger parts that are missing are filled with zeros: 15 seconds alone become "0", "00"
        // and "15", and later "0.0015". The filled parts also enforce the order, since minutes
        // typed after the seconds find their place taken.
        if (!seconds_.IsEmpty() && minutes_.IsEmpty()) minutes_ = u"00";
        if (!minutes_.IsEmpty() && degrees_.IsEmpty()) degrees_ = u"0";
        return true;
    }

    // Returns DD.MMSS, or no value if nothing was added or there are 60 minutes or more.
    std::optional<CString> text() const {
        const std::optional<CString> minutes = twoDigits(minutes_), seconds = twoDigits(seconds_);
        // Seconds of 60 or more pass here: 45°30'75" gives "45.3075", which `parseDms` then
        // refuses with a message about the seconds.
        if (degrees_.IsEmpty() || !minutes || !seconds || toInt(*minutes) >= 60) return std::nullopt;
        return degrees_ + u'.' + *minutes + *seconds;
    }

private:
    CString degrees_, minutes_, seconds_;
};

std::u16string_view trimmed(std::u16string_view text) {
    while (!text.empty() && isWhiteSpace(text.front())) text.remove_prefix(1);
    while (!text.empty() && isWhiteSpace(text.back())) text.remove_suffix(1);
    return text;
}

// Converts text such as "45°30'15"" or "45 30 15" to DD.MMSS.
std::optional<CString> readDms(const VyreStringAngular& angle, std::u16string_view text) {
    text = trimmed(text);
    // The sign is taken off here and put back in front of the finished text. That keeps it when
    // there are no degrees: "-30'" becomes "-0.3000". A second sign is an error.
    const bool isNegative = text.starts_with(u'-');
    if (isNegative || text.starts_with(u'+')) text.remove_prefix(1);
    if (text.starts_with(u'-') || text.starts_with(u'+')) return std::nullopt;

    TypedDms parts;
    // Each pass takes a number and then everything up to the next digit as its word. For 45°30'15"
    // the pairs are 45 with °, 30 with ' and 15 with ". At the end of the text the word is empty,
    // and the number is placed by its order.
    while (!text.empty()) {
        const int found = angle.findNonNumeric(text);
        const std::size_t wordAt = found < 0 ? text.size() : found;
        const CString number = text.substr(0, wordAt);
        text.remove_prefix(wordAt);
        const std::size_t digitAt = std::min(text.find_first_of(u"0123456789"), text.size());
        const std::u16string_view word = trimmed(text.substr(0, digitAt));
        text.remove_prefix(digitAt);

        double value = 0;
        // `parseNumber` only checks the number here, and its value is dropped. The digits stay
        // text, so nothing is lost to rounding before `parseDms` reads them.
        if (angle.parseNumber(number, &value, nullptr) || !parts.add(number, placeOf(word))) return std::nullopt;
    }
    std::optional<CString> dms = parts.text();
    if (dms && isNegative) dms->Insert(0, u'-');
    return dms;
}

}  // namespace

const AngleUnitWord* findAngleUnit(std::u16string_view word) {
    return findWord<unitWords>(word);
}

bool isDirectionName(std::u16string_view text, std::size_t position, std::size_t length) {
    constexpr std::size_t longestWord = 50;  // no unit or direction is longer
    // `position` and `length` must lie inside the text. The match is widened to the whole run of
    // letters around it, and the limit on the length keeps the search short in long texts. If
    // there are no letters beside it, the name stands alone.
    std::size_t first = position, last = position + length;
    while (first > 0 && isLetter(text[first - 1]) && last - first <= longestWord) --first;
    while (last < text.size() && isLetter(text[last]) && last - first <= longestWord) ++last;
    if (last - first == length) return true;
    const std::u16string_view word = text.substr(first, last - first);
    if (findAngleUnit(word)) return false;
    // The 24 texts come in groups of three, and the indices 1, 4, 7 and so on to 22 are the
    // upper-case ones. They are compared exactly, so the text must be in upper case.
    for (int i = 1; i < 24; i += 3)
        if (VyreStringAngular::cardinalTextAt(i) == word) return false;
    return true;
}

int VyreStringAngular::parseText(const CString& text, double* value, int* unit, CString* message) const {
    *unit = getAngleUnit();
    int format = getAngleFormat();
    CString plain = CString(text).Trim();
    // Don't remove grouping symbols from DD.MMSS: it is never grouped, but may look as if it were.
    if (format == kDecimalForm || *unit != kDegree)
        plain = plainNumberText(*this, plain);
    else
        plain.Replace(getDecimalSymbol(), u".");
    // Unit and format may both change here, and `plain` may be replaced by DD.MMSS. Afterwards the
    // format is `kDecimalForm` or `kDmsDecimal`, even if the object's own format uses symbols. A
    // unit of -1 means that the text after the number wasn't understood.
    detectUnitAndFormat(plain, unit, &format);

    if (*unit == kDegree && format == kDmsDecimal) return parseDms(plain, value, message);
    if (*unit == kRadian || *unit == kGrad || (*unit == kDegree && format == kDecimalForm))
        return parseNumber(plain, value, message);

    if (message && *unit != kDegree) *message = vyreText(19532);  // "Enter a valid number with a known unit."
    *unit = kRadian;
    *value = 0;
    // On this path the caller gets 0 radians instead of the unit -1, which stands for no real
    // unit.
    return Quarn::eInvalidInput;
}

void VyreStringAngular::detectUnitAndFormat(CString& text, int* unit, int* format) const {
    // The unit of a fraction follows the denominator.
    const bool isFraction = getTextKind(text) == 1;
    const CString separator = getFractionSeparator();
    // For "1/4g" with "/" as the separator, `numberAt` is 2 and only "4g" is searched for the
    // unit.
    const int numberAt = isFraction ? text.Find(separator) + separator.GetLength() : 0;
    const CString end = text.Mid(numberAt);
    const int wordAt = findNonNumeric(end);

    *unit = getAngleUnit();
    *format = kDecimalForm;
    if (wordAt < 0) {
        // A number without a word follows the object's own settings. If they show degrees in any
        // form but the decimal one, "45.3015" is read as DD.MMSS; a fraction stays decimal.
        if (!isFraction && *unit == kDegree && getAngleFormat() != kDecimalForm) *format = kDmsDecimal;
        return;
    }
    CString word = end.Mid(wordAt);
    // In "(45g)" the closing parenthesis of the negative number sticks to the word. It is removed
    // from the word only, since the sign of the number depends on it.
    word.Remove(u'(');
    word.Remove(u')');
    // `word` runs to the end of the text. For "45°" it is just the symbol and names the unit, but
    // for "45°30'" it is "°30'", which is no unit and leads on to `readDms`.
    if (const AngleUnitWord* const known = findAngleUnit(word.Trim())) {
        *unit = static_cast<int>(known->unit);
        *format = known->format;
    } else if (const std::optional<CString> dms = readDms(*this, text)) {
        text = *dms;
        *unit = kDegree;
        *format = kDmsDecimal;
    } else {
        *unit = -1;
    }
}

int VyreStringAngular::parseNumber(const CString& text, double* value, CString* message) const {
    const TypedNumber number = readTypedNumber(*this, text);
    *value = number.value;
    // A unit word may still follow the number, because `detectUnitAndFormat` doesn't cut it off. A
    // point beside a digit in the rest means a malformed number. `*value` is set even if the text
    // is refused.
    if (number.result == TypedNumber::Read && !hasSymbolBesideDigit(number.rest, u".")) return Quarn::eOk;
    if (message) *message = vyreText(19532);  // "Enter a valid number with a known unit."
    return Quarn::eInvalidInput;
}

int VyreStringAngular::parseDms(const CString& text, double* value, CString* message) const {
    const int end = findNonNumeric(text);
    const CString number = end < 0 ? text : text.Left(end);
    const int point = number.Find(u'.');
    // Without exactly one point and at least one digit there are no minutes to split off, so
    // `parseNumber` reads or refuses the text.
    const bool isPlain = point < 0 || number.FindOneOf(u"0123456789") < 0 || number.Find(u'.', point + 1) >= 0;
    if (isPlain || (end >= 0 && closesParenthesis(text.View().substr(end)))) return parseNumber(text, value, message);

    // A single digit after the point means tens of minutes: "45.3" is 45°30'.
    CString minutesText = number.Mid(point + 1, 2), secondsText = number.Mid(point + 3);
    if (minutesText.GetLength() == 1) minutesText += u'0';
    if (secondsText.GetLength() == 1) secondsText += u'0';
    // Digits after the second one are decimals of the seconds: in "45.30155" the seconds "155"
    // become "15.5".
    if (secondsText.GetLength() > 2) secondsText.Insert(2, u'.');
    // "45.3015" gives 45, 30 and 15, and so 45 + 30/60 + 15/3600, about 45.5042 degrees.
    const double degrees = readDouble(number.Left(point)), minutes = readDouble(minutesText),
                 seconds = readDouble(secondsText);
    // Values of 60 or more are refused, not carried over into the next part. `*value` isn't
    // touched in that case.
    if (minutes >= 60 || seconds >= 60) {
        if (message) *message = vyreText(minutes >= 60 ? 20698 : 20699);
        return Quarn::eInvalidInput;
    }
    // Take the sign from the text, since the degrees of "-0.3000" are 0.
    const double part = minutes / 60 + seconds / 3600;
    *value = hasNegativeSign(number, kMinusSign) ? degrees - part : degrees + part;
    return Quarn::eOk;
}
