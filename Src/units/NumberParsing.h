#pragma once

#include "runtime/ErrorStatus.h"
#include "units/VyreString.h"

// Functions for reading typed text. Each class of values has its own reader, because the classes refuse different
// things: leading blanks, a second decimal symbol, an unknown word, or text without a number.

// Returns the text with "." as its decimal point and without digit grouping. All readers expect this form.
//
// Grouping symbols are removed only if the format groups digits and the typed groups fit its pattern: "1,234" may be
// 1234, but "2,5" is never 25. Don't call this twice for the same text: with a decimal comma, "1,234" becomes "1.234",
// which may look grouped again.
CString plainNumberText(const VyreString& format, const CString& typed);

// The number at the start of plain text: a decimal number or a fraction such as "1 3/4".
struct TypedNumber {
    enum Result {
        Read,
        NoNumber,   // the text is empty or begins with something else
        Unreadable  // the text begins like a number, but isn't one
    };
    Result result = Read;
    double value = 0;
    CString unitText = {};          // text to search for a unit: all of it, or the text after the fraction separator
    std::u16string_view rest = {};  // text after the number; points into the plain text
};
TypedNumber readTypedNumber(const VyreString& format, const CString& plain);

// Returns whether the text after a number closes a parenthesis. Some formats show -5 as "5)".
bool closesParenthesis(std::u16string_view rest);

// Returns whether the digits of typed text are grouped by the format's pattern.
bool isGroupedNumber(const VyreString& format, const CString& typed);

// A test of the text after a number. If it returns true, the number is malformed.
using RestTest = bool (*)(std::u16string_view rest, std::u16string_view decimalSymbol);
// Returns whether there is a second decimal point ".", whatever the decimal symbol is.
bool hasSecondPoint(std::u16string_view rest, std::u16string_view decimalSymbol);
// Returns whether there is a second decimal point or another digit of any script, so that "1,5" isn't read as 1.
bool hasMoreDigits(std::u16string_view rest, std::u16string_view decimalSymbol);
// Return whether the decimal symbol is found. In plain text, a decimal comma has already become ".", so it isn't found
// there: "1,5,3" is read as 1.5. The second function finds the symbol only next to a digit, because unit words may
// contain it.
bool hasDecimalSymbol(std::u16string_view rest, std::u16string_view decimalSymbol);
bool hasSymbolBesideDigit(std::u16string_view rest, std::u16string_view decimalSymbol);

// Returns the message for refused text.
CString errorMessageFor(const TypedNumber& number, const CString& typed);
// Reads the number and its unit. If the text is refused, sets the message and leaves the unit unchanged.
template <class Value>
int parseQuantity(const Value& format, const CString& typed, const CString& plain, RestTest isMalformed, double* value,
                  std::uint32_t* unit, CString* message) {
    TypedNumber number = readTypedNumber(format, plain);
    *value = number.value;
    if (number.result == TypedNumber::Read) {
        if (number.rest.empty() || !isMalformed(number.rest, format.getDecimalSymbol())) {
            *unit = format.parseUnitWord(number.unitText);
            return Quarn::eOk;
        }
        number.result = TypedNumber::Unreadable;
    }
    if (message) *message = errorMessageFor(number, typed);
    return Quarn::eInvalidInput;
}

// The last step of most readers: an unknown unit is a failure if the caller wants a message.
int refuseMissingUnit(int status, std::uint32_t unit, CString* message);
