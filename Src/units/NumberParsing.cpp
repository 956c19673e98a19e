/*
 * Turns typed text into a number and the text behind it. plainNumberText comes first: it drops
 * digit grouping that fits the format and turns the decimal symbol into ".". readTypedNumber then
 * asks getTextKind whether the plain text holds a fraction, a decimal number or neither, and reads
 * it accordingly. Tests such as hasSecondPoint judge the text that is left over. That rest is a
 * view into the plain text, so the plain string must outlive the result.
 */
#include "units/NumberParsing.h"

#include <algorithm>
#include <cmath>
#include <optional>

#include "Utils/ModuleText.h"
#include "text/Characters.h"
#include "text/Numbers.h"
#include "units/GroupSizes.h"

namespace {

// The whole-number part at the start of a string: digits with the grouping symbols between them.
struct WholePart {
    std::size_t first = 0;
    // Index just past the last digit; a symbol that no digit follows stays outside.
    std::size_t last = 0;
    // Counts only symbols that a later digit has confirmed: 1 in "1,234,".
    int symbols = 0;
};

WholePart wholePart(std::u16string_view text, std::u16string_view symbol, const VyreString& format) {
    std::size_t at = 0;
    while (at < text.size() && isWhiteSpace(text[at])) ++at;
    if (at < text.size() && (text[at] == u'-' || text[at] == u'+' || text[at] == u'(')) ++at;
    WholePart part{at, at};
    for (int symbols = 0; at < text.size();) {
        if (isDigit(text[at])) {
            part.last = ++at;
            part.symbols = symbols;
        } else if (text[at] == symbol[0] && text.substr(at).starts_with(symbol)) {
            at += symbol.size();
            ++symbols;
        } else {
            break;
        }
    }
    // If blanks group the digits, the last one may still separate the whole number from a fraction: "1 234 1/2".
    if (part.symbols > 0 && symbol == u" ") {
        const CString separator = format.getFractionSeparator();
        if (!separator.IsEmpty() && text.substr(part.last).starts_with(separator.View())) {
            // In "1 234 1/2", the scan runs up to the "/", with last = 7 and 2 symbols. Going back
            // to the blank at 5 leaves "1 234" with 1 symbol.
            part.last = text.rfind(u' ', part.last);
            --part.symbols;
        }
    }
    return part;
}

// Returns whether the digits are grouped, and exactly by this pattern.
bool isGrouped(std::u16string_view digits, int symbols, std::u16string_view pattern, std::u16string_view symbol) {
    // Works from the right. For "1,234,567" with "3;0", 9 characters shrink to 5 and then to 1,
    // which fits a group of 3. "2,5" fails at once, because 3 characters can't hold a group of 3,
    // a symbol and a leading digit.
    GroupSizes sizes(pattern);
    std::size_t left = digits.size(), size = sizes.next();
    for (int i = 0; i < symbols; ++i, size = sizes.next()) {
        const std::size_t group = size + symbol.size();
        if (size == 0 || left <= group || digits.compare(left - group, symbol.size(), symbol) != 0) return false;
        left -= group;
    }
    // A size of 0 means that the pattern has ended, so any number of leading digits may remain:
    // "1234,567" fits "3" but not "3;0".
    return symbols > 0 && (size == 0 || left <= size);
}

// Returns no value if the digits aren't grouped by the format's pattern.
std::optional<WholePart> groupedPart(const VyreString& format, std::u16string_view text, const CString& decimalSymbol) {
    const CString pattern = format.getDigitGrouping();
    if (pattern.IsEmpty()) return std::nullopt;
    const CString symbol = format.getDigitGroupingSymbol();
    // With one symbol for both purposes, "1,234" would be ambiguous, so nothing counts as
    // grouping.
    if (symbol == decimalSymbol) return std::nullopt;
    const WholePart part = wholePart(text, symbol, format);
    const std::u16string_view whole = text.substr(part.first, part.last - part.first);
    if (!isGrouped(whole, part.symbols, pattern, symbol)) return std::nullopt;
    return part;
}

CString withoutGrouping(const VyreString& format, const CString& typed, const CString& decimalSymbol) {
    const std::u16string_view text = typed;
    const std::optional<WholePart> grouped = groupedPart(format, text, decimalSymbol);
    if (!grouped) return typed;
    const WholePart part = *grouped;

    CString plain;
    // Removing symbols can only shorten the text, so its old length is enough. The text around the
    // whole number is kept: "(1,234) m" becomes "(1234) m".
    char16_t* const units = plain.GetBuffer(typed.GetLength());
    char16_t* to = std::copy_n(text.data(), part.first, units);
    for (const char16_t c : text.substr(part.first, part.last - part.first))
        if (isDigit(c)) *to++ = c;
    to = std::copy(text.data() + part.last, text.data() + text.size(), to);
    plain.ReleaseBuffer(static_cast<int>(to - units));
    return plain;
}

// Reads a number. Returns false if anything except blanks follows it.
bool readPart(std::u16string_view text, double& value) {
    std::u16string_view rest;
    value = readDouble(text, &rest);
    return rest.size() < text.size() && std::ranges::all_of(rest, isWhiteSpace);
}

// Reads "3/4" or "1 3/4"; `rest` is set to the text after it. Returns no value unless each part is a number, so that
// "12/" isn't read as 0 or "5'3/4"" as 1.25.
std::optional<double> readFraction(std::u16string_view text, std::size_t separator, std::size_t separatorLength,
                                   std::u16string_view& rest) {
    // A blank before the separator splits off the whole number. A blank at index 0 doesn't, and if
    // there is none, npos lies beyond the separator.
    const std::size_t blank = text.find(u' ');
    const bool isMixed = blank > 0 && blank < separator;
    const std::size_t numeratorAt = isMixed ? blank + 1 : 0;
    double whole = 0, numerator = 0, denominator = 0;
    if (isMixed && !readPart(text.substr(0, blank), whole)) return std::nullopt;
    if (!readPart(text.substr(numeratorAt, separator - numeratorAt), numerator)) return std::nullopt;
    const std::u16string_view behind = text.substr(separator + separatorLength);
    denominator = readDouble(behind, &rest);
    if (rest.size() == behind.size()) return std::nullopt;

    // A minus sign on any part makes the whole number negative, even on a 0: "-0 1/2".
    const double sign = std::signbit(whole) || std::signbit(numerator) || std::signbit(denominator) ? -1 : 1;
    const double part = vyreSameNumber(denominator, 0) ? 0 : std::abs(numerator / denominator);
    // Adds the magnitudes first: "-1 3/4" is -(1 + 0.75) = -1.75, not -1 + 0.75.
    return sign * (std::abs(whole) + part);
}

}  // namespace

// Returns 1 for a fraction, 0 for a decimal number and 2 for neither. The separator decides
// wherever it stands, so with "/" even "5 m/s" counts as a fraction, which readFraction then
// refuses.
int VyreString::getTextKind(const CString& text) const {
    if (text.IsEmpty()) return 2;
    const CString separator = getFractionSeparator();
    if (!separator.IsEmpty() && text.Find(separator) >= 0) return 1;
    return !isDigit(text[0]) && findNonNumeric(text) == 0 ? 2 : 0;
}

// Returns the index of the first character that can't belong to a number, or -1: 4 for "12.5 m". A
// "." is accepted whatever the decimal symbol is, a sign only at index 0.
int VyreString::findNonNumeric(const CString& text) const {
    const std::u16string_view units = text;
    char16_t point = 0;  // fetched only if needed
    for (std::size_t i = 0; i < units.size(); ++i) {
        const char16_t c = units[i];
        if (isDigit(c) || c == u'.' || (i == 0 && (c == u'+' || c == u'-'))) continue;
        if (!point) point = getDecimalSymbol()[0];
        if (c != point) return static_cast<int>(i);
    }
    return -1;
}

CString plainNumberText(const VyreString& format, const CString& typed) {
    const CString decimalSymbol = format.getDecimalSymbol();
    // Grouping must go first. For "1.234,5" with a decimal comma, this gives "1234,5" and then
    // "1234.5"; the other order would leave two points that look alike.
    CString plain = withoutGrouping(format, typed, decimalSymbol);
    if (decimalSymbol != u".") plain.Replace(decimalSymbol, u".");
    return plain;
}

bool closesParenthesis(std::u16string_view rest) {
    for (const char16_t c : rest)
        if (c == u'(' || c == u')') return c == u')';
    return false;
}

TypedNumber readTypedNumber(const VyreString& format, const CString& plain) {
    const int kind = format.getTextKind(plain);
    std::u16string_view rest;
    // Call this only after `rest` has been set, because it reads `rest` by reference.
    const auto result = [&] { return closesParenthesis(rest) ? TypedNumber::Unreadable : TypedNumber::Read; };
    if (kind == 1) {
        const CString separator = format.getFractionSeparator();
        const int at = plain.Find(separator), length = separator.GetLength();
        const std::optional<double> value = readFraction(plain, at, length, rest);
        if (!value) return {.result = TypedNumber::Unreadable};
        // The unit is searched for behind the separator, because findNonNumeric would stop at the
        // "/" in "3/4 m".
        return {.result = result(), .value = *value, .unitText = plain.Mid(at + length), .rest = rest};
    }
    if (kind != 0) return {.result = TypedNumber::NoNumber};

    const double value = readDouble(plain, &rest);
    if (rest.size() == plain.View().size()) return {.result = TypedNumber::Unreadable};
    return {.result = result(), .value = value, .unitText = plain, .rest = rest};
}

// Needs the text as typed, because plainNumberText removes the symbols that this looks for.
bool isGroupedNumber(const VyreString& format, const CString& typed) {
    return groupedPart(format, typed, format.getDecimalSymbol()).has_value();
}

bool hasSecondPoint(std::u16string_view rest, std::u16string_view) {
    return rest.find(u'.') != rest.npos;
}

bool hasMoreDigits(std::u16string_view rest, std::u16string_view decimalSymbol) {
    return hasSecondPoint(rest, decimalSymbol) || containsNumerals(rest);
}

bool hasDecimalSymbol(std::u16string_view rest, std::u16string_view decimalSymbol) {
    return rest.find(decimalSymbol) != rest.npos;
}

bool hasSymbolBesideDigit(std::u16string_view rest, std::u16string_view decimalSymbol) {
    for (std::size_t at = rest.find(decimalSymbol); at != rest.npos; at = rest.find(decimalSymbol, at + 1)) {
        const std::u16string_view behind = rest.substr(at + decimalSymbol.size());
        if ((at > 0 && isDigit(rest[at - 1])) || (!behind.empty() && isDigit(behind[0]))) return true;
    }
    return false;
}

CString errorMessageFor(const TypedNumber& number, const CString& typed) {
    // "Enter a valid number with a known unit.", "'%1!s!' is not a valid number."
    return number.result == TypedNumber::NoNumber ? vyreText(19532) : vyreFormattedText(19525, typed);
}

// Without a message, the status passes through and the caller must check the unit itself, as
// setFromTypedText does.
int refuseMissingUnit(int status, std::uint32_t unit, CString* message) {
    if (!message || unit != kUnitNone) return status;
    *message = vyreText(19532);  // "Enter a valid number with a known unit."
    return Quarn::eInvalidInput;
}
