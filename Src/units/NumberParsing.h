#pragma once

#include "runtime/ErrorStatus.h"
#include "units/VyreString.h"

// What the readers of typed text share. Each kind of value has a reader of its own, since they differ in what they
// refuse: blanks in front, a second decimal symbol, an unknown word, no number at all.

// The text with "." as decimal point and without digit grouping, which is how all readers want it.
//
// A grouping symbol is only dropped where the value groups its digits and the typed groups fit the pattern: "1,234" may
// be 1234, but "2,5" never is 25. Not to be done twice: "1,234" with a decimal comma becomes "1.234", which may look
// grouped again.
CString plainNumberText(const VyreString& format, const CString& typed);

// The number at the front of a plain text, a decimal or a mixed fraction such as "1 3/4".
struct TypedNumber {
    enum Result {
        Read,
        NoNumber,   // empty, or beginning with something else
        Unreadable  // begins like a number, but is none
    };
    Result result = Read;
    double value = 0;
    CString unitText = {};          // where a unit word is looked up: all of it, or what follows the fraction separator
    std::u16string_view rest = {};  // what follows the number; looks into the plain text
};
TypedNumber readTypedNumber(const VyreString& format, const CString& plain);

// Whether what follows a number closes a parenthesis: "5)" is how some formats show -5.
bool closesParenthesis(std::u16string_view rest);

// Whether the digits of a typed text are grouped just as the format groups them.
bool isGroupedNumber(const VyreString& format, const CString& typed);

// What makes a number malformed by what follows it.
using RestTest = bool (*)(std::u16string_view rest, std::u16string_view decimalSymbol);
// A second decimal point, whatever the symbol is.
bool hasSecondPoint(std::u16string_view rest, std::u16string_view decimalSymbol);
// The same, and any other digit, of whatever script: "1,5" isn't 1.
bool hasMoreDigits(std::u16string_view rest, std::u16string_view decimalSymbol);
// The symbol as it is typed, where "1,5,3" is 1.5; unit words may hold it, so that for some only one beside a digit
// counts.
bool hasDecimalSymbol(std::u16string_view rest, std::u16string_view decimalSymbol);
bool hasSymbolBesideDigit(std::u16string_view rest, std::u16string_view decimalSymbol);

// Hands out number and unit, or refuses with the message for it. A refusal leaves the unit alone.
CString refusalOf(const TypedNumber& number, const CString& typed);
template <class Value>
int takeQuantity(const Value& format, const CString& typed, const CString& plain, RestTest isMalformed, double* value,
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
    if (message) *message = refusalOf(number, typed);
    return Quarn::eInvalidInput;
}

// The last step of most readers: who wants a message wants a unit too.
int refuseMissingUnit(int status, std::uint32_t unit, CString* message);
