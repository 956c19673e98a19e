/*
 * Reads integers and floating-point numbers from the start of UTF-16 text, and scans text by a
 * format in the style of `scanf`. `parseInteger` and `parseDouble` skip white space, take a sign
 * and return the value together with the unread rest; if there is no number, the rest is the whole
 * input. Numbers that are too large are limited instead of wrapping around. The public readers
 * wrap these parsers, and `scanItems` calls `scanItem` for each conversion, which works out what
 * it consumed from the length of the rest.
 */
#include "text/Numbers.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <cstring>
#include <limits>
#include <string>

#include "text/Characters.h"

namespace {

std::u16string_view skipWhiteSpace(std::u16string_view text) {
    const auto first = std::find_if_not(text.begin(), text.end(), isWhiteSpace);
    return text.substr(first - text.begin());
}

// Removes a sign from the start of the text. Returns true if it was a minus sign.
bool takeSign(std::u16string_view& text) {
    if (text.empty() || (text[0] != u'-' && text[0] != u'+')) return false;
    const bool negative = text[0] == u'-';
    text.remove_prefix(1);
    return negative;
}

int digitValue(char16_t c) {
    if (isDigit(c)) return c - u'0';
    // Setting bit 32 folds upper case onto lower case. 99 is above the largest digit value, 35,
    // and so ends a number.
    c |= 32;
    return c >= u'a' && c <= u'z' ? c - u'a' + 10 : 99;
}

bool startsHexadecimal(std::u16string_view text) {
    // A digit must follow the "0x"; otherwise just the "0" is read and "x" is left.
    return text.size() > 2 && text[0] == u'0' && (text[1] | 32) == u'x' && digitValue(text[2]) < 16;
}

struct ReadInteger {
    bool found = false, negative = false;
    std::uint64_t magnitude = 0;  // the largest value of the type if the number is too large
    std::u16string_view rest;

    // A negative number may be one larger in magnitude: with `limit` 2147483647, "-3000000000"
    // gives -2147483648. `limit` + 1 must not wrap around.
    std::int64_t value(std::uint64_t limit) const {
        return static_cast<std::int64_t>(negative ? -std::min(magnitude, limit + 1) : std::min(magnitude, limit));
    }
};

ReadInteger parseInteger(std::u16string_view text, int base) {
    ReadInteger read;
    read.rest = text;
    text = skipWhiteSpace(text);
    read.negative = takeSign(text);
    if ((base == 0 || base == 16) && startsHexadecimal(text)) {
        text.remove_prefix(2);
        base = 16;
    } else if (base == 0) {
        // The "0" stays in the text as an octal digit, so that "0" alone is a number. "010" gives
        // 8.
        base = !text.empty() && text[0] == u'0' ? 8 : 10;
    }
    for (; !text.empty() && digitValue(text[0]) < base; text.remove_prefix(1)) {
        const std::uint64_t digit = digitValue(text[0]);
        read.found = true;
        // Once at the maximum, the multiplication overflows for each further digit, so the value
        // stays there while the digits are still consumed.
        if (__builtin_mul_overflow(read.magnitude, static_cast<std::uint64_t>(base), &read.magnitude) ||
            __builtin_add_overflow(read.magnitude, digit, &read.magnitude))
            read.magnitude = std::numeric_limits<std::uint64_t>::max();
    }
    if (read.found) read.rest = text;
    return read;
}

// Returns whether a number that doesn't fit into a `double` is too large. Otherwise it is too small.
bool isTooLarge(std::string_view number) {
    const std::size_t end = std::min(number.find_first_of("eE"), number.size());
    const std::string_view mantissa = number.substr(0, end);
    long exponent = 0;
    if (end < number.size()) {
        const char* digits = number.data() + end + 1;
        if (*digits == '+') ++digits;
        if (std::from_chars(digits, number.data() + number.size(), exponent).ec == std::errc::result_out_of_range)
            return *digits != '-';
    }
    const auto point = static_cast<long>(std::min(mantissa.find('.'), mantissa.size()));
    // Adds the position of the first non-zero digit relative to the point to the exponent. "1e400"
    // gives 1 - 0 + 400, too large; "0.001e-400" gives 1 - 4 - 400, too small.
    return point - static_cast<long>(mantissa.find_first_not_of("0.")) + exponent > 0;
}

struct ReadDouble {
    bool found = false;
    double value = 0;
    std::u16string_view rest;
    bool isTooLarge = false;
};

// Reads the usual kind of number: a few digits, possibly with a decimal point. The digits and the power of ten are both
// exact then, so a single division gives the correctly rounded result. Returns a result with `found` = false for other
// numbers.
ReadDouble parseShortDecimal(std::u16string_view text) {
    constexpr double powers[] = {1e0, 1e1, 1e2, 1e3, 1e4, 1e5, 1e6, 1e7, 1e8, 1e9, 1e10, 1e11, 1e12, 1e13, 1e14, 1e15};
    constexpr std::size_t mostDigits = std::size(powers) - 1;
    std::uint64_t digits = 0;
    std::size_t at = 0, point = text.size();
    for (; at < text.size(); ++at) {
        if (isDigit(text[at]))
            digits = digits * 10 + (text[at] - u'0');
        else if (text[at] == u'.' && point == text.size())
            point = at;
        else
            break;
        // Lets sixteen characters pass. With a point these are 15 digits, which a `double` holds
        // exactly, and `powers` covers up to 15 decimals. Without one, the division is by 1 and
        // rounds nothing more.
        if (at > mostDigits) return {};
    }
    const bool hasPoint = point < at;
    // Refuses text without a digit, such as ".", and leaves exponents to `parseDouble`.
    if (at == std::size_t{hasPoint} || (at < text.size() && (text[at] | 32) == u'e')) return {};
    // "12.50" has `at` 5 and `point` 2, thus two decimals: 1250 / 100 = 12.5.
    const std::size_t decimals = hasPoint ? at - point - 1 : 0;
    return {.found = true, .value = static_cast<double>(digits) / powers[decimals], .rest = text.substr(at)};
}

ReadDouble parseDouble(std::u16string_view whole) {
    std::u16string_view text = skipWhiteSpace(whole);
    const bool negative = takeSign(text);
    const bool isHexadecimal = startsHexadecimal(text);
    if (isHexadecimal)
        text.remove_prefix(2);
    else if (ReadDouble read = parseShortDecimal(text); read.found) {
        if (negative) read.value = -read.value;
        return read;
    }

    // Pass on only characters that can be part of a number, because `std::from_chars` would also read words such as
    // "inf" and hexadecimal fractions.
    const auto last = isHexadecimal
                          ? std::find_if(text.begin(), text.end(), [](char16_t c) { return digitValue(c) > 15; })
                          : std::find_if_not(text.begin(), text.end(), [](char16_t c) {
                                return isDigit(c) || c == u'.' || (c | 32) == u'e' || c == u'-' || c == u'+';
                            });
    // A sign was already taken, and `std::from_chars` would accept another minus, as in "--5".
    if (last == text.begin() || text[0] == u'-' || text[0] == u'+') return {.rest = whole};
    char some[64];
    std::string many;
    const std::size_t size = last - text.begin();
    char* digits = some;
    if (size > sizeof some) {
        many.resize(size);
        digits = many.data();
    }
    std::copy(text.begin(), last, digits);

    double value = 0;
    const auto read = std::from_chars(digits, digits + size, value,
                                      isHexadecimal ? std::chars_format::hex : std::chars_format::general);
    if (read.ec == std::errc::invalid_argument) return {.rest = whole};
    const bool overflows = read.ec == std::errc::result_out_of_range && isTooLarge({digits, read.ptr});
    // For a number that is too small, `value` keeps its initial 0.
    if (overflows) value = std::numeric_limits<double>::max();
    // `digits` has one character for each unit of `text`, so the offset applies to both: "1.5e+"
    // leaves "e+".
    return {true, negative ? -value : value, text.substr(read.ptr - digits), overflows};
}

}  // namespace

double readDouble(TextView text, std::u16string_view* rest, bool* isTooLarge) {
    const ReadDouble read = parseDouble(text);
    if (rest) *rest = read.rest;
    if (isTooLarge) *isTooLarge = read.isTooLarge;
    return read.value;
}

// Returns 0 if there is no number; `rest` then equals the whole text, which tells it from a real
// 0.
std::int64_t readInteger(TextView text, int base, std::u16string_view* rest) {
    const ReadInteger read = parseInteger(text, base);
    if (rest) *rest = read.rest;
    return read.value(std::numeric_limits<std::int64_t>::max());
}

int toInt(TextView text) {
    return static_cast<int>(parseInteger(text, 10).value(std::numeric_limits<std::int32_t>::max()));
}

namespace {

// Reads a value and removes it from the start of the text. Returns false if there is none or the variable has the wrong
// type.
bool scanItem(std::u16string_view& text, char16_t conversion, std::size_t width, const ScanOutput& output) {
    // Unlike the other conversions, "c" neither skips white space nor heeds the width.
    if (conversion == u'c') {
        if (text.empty() || output.isDouble) return false;
        const std::uint64_t character = text[0];
        std::memcpy(output.target, &character, output.bytes);
        text.remove_prefix(1);
        return true;
    }

    text = skipWhiteSpace(text);
    // Width 0 means no limit. "%2d" on "1234" reads 12 and leaves "34".
    const std::u16string_view item = text.substr(0, width ? width : text.size());
    if (std::u16string_view(u"feg").find(conversion) != std::u16string_view::npos) {
        const ReadDouble read = parseDouble(item);
        if (!read.found || !output.isDouble) return false;
        std::memcpy(output.target, &read.value, sizeof read.value);
        text.remove_prefix(item.size() - read.rest.size());
        return true;
    }

    const std::size_t kind = std::u16string_view(u"diuxXo").find(conversion);
    if (kind == std::u16string_view::npos) return false;
    // The bases are in the order of the letters in the search string above; 0 lets the prefix
    // decide.
    const ReadInteger read = parseInteger(item, std::array{10, 0, 10, 16, 16, 8}[kind]);
    if (!read.found || output.isDouble) return false;
    // Largest unsigned value of the variable's size, which must be 1 to 8 bytes. For one byte it
    // is 255, so "300" gives 255 with "u" and 127 with "d".
    const std::uint64_t largest = std::numeric_limits<std::uint64_t>::max() >> (64 - 8 * output.bytes);
    const std::uint64_t magnitude = std::min(read.magnitude, largest);
    const bool isSigned = kind < 2;
    const std::uint64_t value = isSigned ? read.value(largest >> 1) : read.negative ? -magnitude : magnitude;
    std::memcpy(output.target, &value, output.bytes);
    text.remove_prefix(item.size() - read.rest.size());
    return true;
}

}  // namespace

// Stops at the first mismatch and returns how many variables were filled; the later ones keep
// their values.
int scanItems(std::u16string_view text, std::u16string_view format, std::initializer_list<ScanOutput> outputs) {
    auto output = outputs.begin();
    for (std::size_t at = 0; at < format.size();) {
        const char16_t c = format[at++];
        if (isWhiteSpace(c)) {
            text = skipWhiteSpace(text);
        } else if (c != u'%' || format.substr(at, 1) == u"%") {
            if (text.empty() || text[0] != c) break;
            text.remove_prefix(1);
            if (c == u'%') ++at;
        } else {
            std::size_t width = 0;
            for (; at < format.size() && isDigit(format[at]); ++at)
                width = std::min<std::size_t>(width * 10 + (format[at] - u'0'), 1000);
            // Skip the size, because the type of the variable determines it.
            at = std::min(format.find_first_not_of(u"hlI0123456789", at), format.size());
            if (at == format.size() || output == outputs.end() || !scanItem(text, format[at++], width, *output)) break;
            ++output;
        }
    }
    return static_cast<int>(output - outputs.begin());
}
