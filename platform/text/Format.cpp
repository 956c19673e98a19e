/*
 * Builds text from a format string and typed arguments, either in the style of `printf` or with
 * numbered inserts. `fillIn` copies the plain text and calls back for each conversion; the
 * callbacks parse it with `readForm` into a `Form` and pass this to the writers, which append to
 * the same string. `writeConverted` demands an argument that fits the conversion, whereas
 * `writeInsert` goes by the argument's own type. A refused conversion must leave the output
 * untouched, because `fillIn` then copies its source text instead.
 */
#include <algorithm>
#include <array>
#include <charconv>
#include <cmath>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <optional>

#include "machine/Desktop.h"
#include "text/CString.h"
#include "text/Characters.h"
#include "text/Encodings.h"

namespace {

using Kind = FormatArgument::Kind;

// Larger widths and precisions are limited to this value, because format strings may come from drawings.
constexpr int maximalWidth = 1000;

// Callers pass a negative count when the content is wider than the field, and nothing is added
// then.
void fill(std::u16string& out, int count, char16_t character) {
    if (count > 0) out.append(count, character);
}

// A conversion such as "%-8.2f", split into its parts: flags, width, precision, size of the argument, and the letter
// that names the conversion.
struct Form {
    bool left = false, plus = false, blank = false, zeros = false, alternate = false;
    int width = 0;
    int precision = -1;  // -1 if none is given
    int bytes = 4;
    char16_t conversion = 0;

    bool isUpper() const { return conversion == u'X' || conversion == u'E' || conversion == u'G'; }
};

constexpr auto conversions = [] {
    std::array<bool, 128> known{};
    for (const char c : std::string_view("diuxXofeEgGsScp")) known[c] = true;
    return known;
}();

// Reads a conversion that begins at `at`, and moves `at` to its end. `star` returns the number for a "*". Returns false
// if there is no valid conversion; `at` then follows the part that was read.
template <class Star>
bool readForm(std::u16string_view format, std::size_t& at, Form& form, Star star) {
    // Yields 0 at the end of the format, which matches no flag or digit, so the loops below stop
    // without their own bounds checks.
    const auto next = [&] { return at < format.size() ? format[at] : u'\0'; };
    const auto skip = [&](char16_t c) { return next() == c && (++at, true); };
    const auto readNumber = [&]() -> std::optional<int> {
        if (skip(u'*')) return star();
        int number = 0;
        // Limiting after each digit prevents overflow: 99999 goes 9, 99, 999, 1000, 1000. Without
        // digits the result is 0, so "%.f" has precision 0.
        for (; isDigit(next()); ++at) number = std::min(number * 10 + (next() - u'0'), maximalWidth);
        return number;
    };

    // A leading 0 is taken as a flag here, so "%08d" gives `zeros` and width 8.
    for (;; ++at) {
        if (next() == u'-')
            form.left = true;
        else if (next() == u'+')
            form.plus = true;
        else if (next() == u' ')
            form.blank = true;
        else if (next() == u'0')
            form.zeros = true;
        else if (next() == u'#')
            form.alternate = true;
        else
            break;
    }
    const auto width = readNumber();
    if (!width) return false;
    // A negative width from a "*" means left alignment: -8 acts like "-8" in the format.
    form.left |= *width < 0;
    form.width = std::min(std::abs(std::max(*width, -maximalWidth)), maximalWidth);
    if (skip(u'.')) {
        const auto precision = readNumber();
        if (!precision) return false;
        form.precision = std::clamp(*precision, -1, maximalWidth);
    }

    if (skip(u'h'))
        form.bytes = skip(u'h') ? 1 : 2;
    else if (skip(u'l'))
        form.bytes = skip(u'l') ? 8 : 4;
    else if (skip(u'I')) {
        const std::u16string_view size = format.substr(at, 2);
        form.bytes = size == u"32" ? 4 : 8;
        if (size == u"32" || size == u"64") at += 2;
    }
    form.conversion = next();
    // A "%" isn't consumed, so it can start the next conversion: in "%5%d", "%5" is copied and
    // "%d" is converted.
    if (form.conversion == u'%' || at == format.size()) return false;
    ++at;
    // An unknown letter has already been passed, so it is copied with the rest of the conversion.
    // The size check must come first, as the table ends at 127.
    return form.conversion < conversions.size() && conversions[form.conversion];
}

void writeText(std::u16string& out, const Form& form, std::u16string_view text) {
    if (form.precision >= 0) text = text.substr(0, form.precision);
    // Limiting the size keeps the cast in range; as no width exceeds `maximalWidth`, longer text
    // needs no padding anyway.
    const int padding = form.width - static_cast<int>(std::min<std::size_t>(text.size(), maximalWidth));
    if (!form.left) fill(out, padding, u' ');
    out += text;
    if (form.left) fill(out, padding, u' ');
}

// `prefix` is the sign or "0x". Zeros are written between the prefix and the digits.
void writeNumber(std::u16string& out, const Form& form, std::string_view prefix, std::string_view digits,
                 int minimalDigits, bool zeroFilled) {
    const int size = static_cast<int>(digits.size()), signs = static_cast<int>(prefix.size());
    // Zero filling is turned into a minimum of digits: "%05d" with -42 needs 5 - 1 = 4 digits,
    // which gives "-0042". Left alignment overrides it.
    if (zeroFilled && !form.left) minimalDigits = std::max(minimalDigits, form.width - signs);
    const int zeros = std::max(minimalDigits - size, 0), padding = form.width - signs - zeros - size;
    if (!form.left) fill(out, padding, u' ');
    out.append(prefix.begin(), prefix.end());
    fill(out, zeros, u'0');
    out.append(digits.begin(), digits.end());
    if (form.left) fill(out, padding, u' ');
}

std::string_view signOf(const Form& form, bool negative) {
    return negative ? "-" : form.plus ? "+" : form.blank ? " " : "";
}

void writeInteger(std::u16string& out, const Form& form, std::int64_t value, int bytes, bool isSigned) {
    // Shifting up and down again drops the bits above the size: 0x1FF with one byte becomes 0xFF.
    // `bytes` must be 1 to 8, because a shift by 64 is undefined.
    const int cut = 64 - 8 * bytes;
    std::uint64_t magnitude = static_cast<std::uint64_t>(value) << cut >> cut;
    const bool negative = isSigned && static_cast<std::int64_t>(magnitude << cut) < 0;
    // Sign-extends the cut value and negates it as unsigned, so even the smallest 64-bit integer
    // has a valid magnitude, 2^63.
    if (negative) magnitude = -static_cast<std::uint64_t>(static_cast<std::int64_t>(magnitude << cut) >> cut);

    char digits[24];
    const bool isHexadecimal = (form.conversion | 32) == u'x', isOctal = form.conversion == u'o';
    char* end = std::to_chars(digits, std::end(digits), magnitude, isHexadecimal ? 16 : isOctal ? 8 : 10).ptr;
    if (form.isUpper()) std::transform(digits, end, digits, [](char c) { return c >= 'a' ? char(c - 32) : c; });
    // As in `printf`, "%.0d" writes no digits for 0.
    if (form.precision == 0 && magnitude == 0) end = digits;

    std::string_view prefix = isSigned ? signOf(form, negative) : "";
    int minimalDigits = form.precision;
    if (form.alternate && magnitude && isHexadecimal) prefix = form.isUpper() ? "0X" : "0x";
    // "#" gives an octal number a leading zero by asking for one digit more than it has: 8 becomes
    // "010". With precision 0, the value 0 thus still gets one "0".
    if (form.alternate && isOctal && (magnitude || end == digits))
        minimalDigits = std::max<int>(minimalDigits, end - digits + 1);
    // A given precision switches zero filling off: "%08.3d" with 5 gives five blanks and "005".
    writeNumber(out, form, prefix, {digits, end}, minimalDigits, form.zeros && form.precision < 0);
}

void writeDouble(std::u16string& out, const Form& form, double value) {
    const std::string_view sign = signOf(form, std::signbit(value));
    value = std::fabs(value);
    if (!std::isfinite(value)) return writeNumber(out, form, sign, std::isnan(value) ? "nan" : "inf", 0, false);

    char digits[maximalWidth + 400];  // the largest double has 309 digits before the point
    int precision = form.precision < 0 ? 6 : form.precision;
    auto kind = (form.conversion | 32) == u'f'   ? std::chars_format::fixed
                : (form.conversion | 32) == u'e' ? std::chars_format::scientific
                                                 : std::chars_format::general;
    if (form.alternate && kind == std::chars_format::general) {
        // With "#", zeros at the end are kept. `std::to_chars` can't do that in its general notation, so choose between
        // fixed and scientific notation here.
        precision = std::max(precision, 1) - 1;
        *std::to_chars(digits, std::end(digits), value, std::chars_format::scientific, precision).ptr = 0;
        // The exponent is taken from the rounded output, because rounding can raise it: 999.9 with
        // "%#.3g" gives "1.00e+03", so 3 exceeds `precision` 2 and the notation stays scientific.
        const int exponent = std::atoi(std::strchr(digits, 'e') + 1);
        const bool isFixed = exponent >= -4 && exponent <= precision;
        kind = isFixed ? std::chars_format::fixed : std::chars_format::scientific;
        // Keeps the count of significant digits: 100 with "%#g" has precision 5 and exponent 2, so
        // three decimals give "100.000".
        if (isFixed) precision -= exponent;
    }
    char* end = std::to_chars(digits, std::end(digits), value, kind, precision).ptr;
    // "#" demands a point even without decimals. It goes before the exponent, as in "2.e+00", or
    // at the end if there is none.
    if (form.alternate && std::find(digits, end, '.') == end) {
        char* exponent = std::find(digits, end, 'e');
        std::copy_backward(exponent, end, end + 1);
        *exponent = '.', ++end;
    }
    if (form.isUpper()) std::transform(digits, end, digits, [](char c) { return c == 'e' ? 'E' : c; });
    writeNumber(out, form, sign, {digits, end}, 0, form.zeros);
}

void writePointer(std::u16string& out, const Form& form, std::int64_t address) {
    char digits[17];
    // Sixteen digits and the terminating zero fill the buffer exactly. A `NullText` argument has
    // `integer` 0 and so gives sixteen zeros.
    std::snprintf(digits, sizeof digits, "%016llX", static_cast<unsigned long long>(address));
    writeNumber(out, form, "", {digits, 16}, 0, false);
}

bool writeAnyText(std::u16string& out, const Form& form, const FormatArgument& argument) {
    if (argument.kind == Kind::WideText)
        writeText(out, form, argument.wide);
    else if (argument.kind == Kind::NarrowText)
        writeText(out, form, textOfUtf8(argument.narrow));
    else if (argument.kind == Kind::NullText)
        writeText(out, form, u"(null)");
    else
        return false;
    return true;
}

void writeCharacter(std::u16string& out, const Form& form, const FormatArgument& argument) {
    const auto character = static_cast<char16_t>(argument.integer);
    writeText(out, form, {&character, 1});
}

// Returns false if the conversion is unknown or doesn't fit the argument.
bool writeConverted(std::u16string& out, const Form& form, const FormatArgument& argument) {
    const Kind kind = argument.kind;
    const bool isHexadecimal = (form.conversion | 32) == u'x';
    // A character counts as an integer, so "%d" writes its code. A pointer fits only hexadecimal
    // conversions and "p".
    const bool isInteger = kind == Kind::Integer || kind == Kind::Character || (kind == Kind::Pointer && isHexadecimal);
    switch (form.conversion) {
        case u'd':
        case u'i':
        case u'u':
        case u'x':
        case u'X':
        case u'o':
            if (!isInteger) return false;
            writeInteger(out, form, argument.integer, form.bytes, form.conversion == u'd' || form.conversion == u'i');
            return true;
        case u'f':
        case u'e':
        case u'E':
        case u'g':
        case u'G':
            if (kind != Kind::Double) return false;
            writeDouble(out, form, argument.real);
            return true;
        case u's':
        case u'S':
            return writeAnyText(out, form, argument);
        case u'c':
            if (!isInteger) return false;
            writeCharacter(out, form, argument);
            return true;
        case u'p':
            if (kind != Kind::Pointer && kind != Kind::NullText) return false;
            writePointer(out, form, argument.integer);
            return true;
        default:
            return false;
    }
}

// Writes an argument according to its own type, whatever type the conversion names. The conversion only adds the width,
// leading zeros, the precision and hexadecimal digits.
void writeInsert(std::u16string& out, const Form& form, const FormatArgument& argument) {
    switch (argument.kind) {
        case Kind::Integer:
            // Hexadecimal output is unsigned and as wide as the argument: a signed one-byte -1
            // gives "ff".
            return writeInteger(out, form, argument.integer, argument.bytes,
                                argument.isSigned && (form.conversion | 32) != u'x');
        case Kind::Double: {
            if (form.precision >= 0 || std::u16string_view(u"feEgG").find(form.conversion) != std::u16string_view::npos)
                return writeDouble(out, form, argument.real);
            // Without a precision or a floating-point conversion, the shortest digits that read
            // back as the same value are written, such as "0.1".
            char digits[32];
            const char* end = std::to_chars(digits, std::end(digits), std::fabs(argument.real)).ptr;
            return writeNumber(out, form, signOf(form, std::signbit(argument.real)), {digits, end}, 0, form.zeros);
        }
        case Kind::Character:
            return writeCharacter(out, form, argument);
        case Kind::Pointer:
            return writePointer(out, form, argument.integer);
        default:
            writeAnyText(out, form, argument);
    }
}

// Copies the format string and calls `convert` for each "%". `convert` writes the converted argument and moves `at` to
// the end of the conversion. If it returns false, the format string is copied up to `at`.
template <class Convert>
CString fillIn(std::u16string_view format, Convert convert) {
    std::u16string out;
    for (std::size_t at = 0;;) {
        const std::size_t percent = std::min(format.find(u'%', at), format.size());
        out += format.substr(at, percent - at);
        if (percent == format.size()) return out;
        at = percent + 1;
        if (format.substr(at, 1) == u"%") {
            out += u'%';
            ++at;
        } else if (!convert(out, at)) {
            // `at` is already beyond the "%", so a refused conversion can't be found again.
            out += format.substr(percent, at - percent);
        }
    }
}

}  // namespace

CString formatText(std::u16string_view format, std::span<const FormatArgument> arguments) {
    // Shared by all conversions; a "*" takes its argument before the value, so "%*d" with 6 and 42
    // gives 42 in six columns.
    std::size_t used = 0;
    const auto starArgument = [&]() -> std::optional<int> {
        if (used == arguments.size() || arguments[used].kind != Kind::Integer) return std::nullopt;
        return static_cast<int>(std::clamp<std::int64_t>(arguments[used++].integer, -maximalWidth, maximalWidth));
    };
    return fillIn(format, [&](std::u16string& out, std::size_t& at) {
        Form form;
        // `used` advances even if the argument doesn't fit, so later conversions still get their
        // own arguments.
        if (readForm(format, at, form, starArgument) && used < arguments.size() &&
            writeConverted(out, form, arguments[used++]))
            return true;
        writeDebugOutput(u"Format with a conversion that can't be written: " + CString(format));
        return false;
    });
}

CString formatInserts(std::u16string_view format, std::span<const FormatArgument> arguments) {
    const auto noStar = [] { return std::optional<int>(); };
    return fillIn(format, [&](std::u16string& out, std::size_t& at) {
        std::size_t number = 0;
        // At most two digits belong to the number: "%123" is insert 12 followed by "3". Insert 0
        // is refused.
        for (const std::size_t end = std::min(at + 2, format.size()); at < end && isDigit(format[at]); ++at)
            number = number * 10 + (format[at] - u'0');
        if (!number) return false;

        // After the number, a conversion may follow between two exclamation marks, as in "%1!d!". Any other exclamation
        // mark is ordinary text.
        Form form, read;
        // Parsing uses the separate variables `end` and `read`, so a failed attempt leaves `at`
        // behind the number and `form` at its defaults.
        std::size_t end = at + 1;
        if (format.substr(at, 1) == u"!" && readForm(format, end, read, noStar) && format.substr(end, 1) == u"!") {
            form = read;
            at = end + 1;
        }
        // `at` is past any closing exclamation mark here, so a missing argument leaves the whole
        // insert in the text.
        if (number > arguments.size()) return false;
        writeInsert(out, form, arguments[number - 1]);
        return true;
    });
}
