/*
 * Holds a time as a number with a unit from second to year, reads it from text and converts it.
 * Typed text passes through parseText, which finds the number and the unit word, and
 * setValueFromText then converts the result to the unit that the object already has. Names and
 * factors are both looked up by the distance of a unit code from kSecond.
 */
#include "units/VyreTime.h"

#include "Utils/ModuleText.h"
#include "units/NumberParsing.h"
#include "units/UnitWordTable.h"
#include "units/VyreFormatInfo.h"

namespace {

// The entries must follow the order of the unit codes without gaps, because getUnitName uses the
// code as an index.
constexpr UnitWords timeNames[] = {{kSecond, 21219}, {kMinute, 21220}, {kHour, 21221}, {kDay, 21253}, {kYear, 21254}};

constexpr bool isTimeUnit(std::uint32_t unit) {
    return unit >= kSecond && unit <= kYear;
}

// Factors from the row's unit to the column's unit.
constexpr double factors[5][5] = {
    {1, 1 / 60.0, 1 / 3600.0, 1 / 86400.0, 1 / 31556952.0},
    {60, 1, 1 / 60.0, 1 / 1440.0, 1 / 525949.2},
    {3600, 60, 1, 1 / 24.0, 1 / 8765.82},
    {86400, 1440, 24, 1, 1 / 365.2425},
    {31556952, 525949.2, 8765.82, 365.2425, 1},
};

}  // namespace

VyreTime::VyreTime(double value, const VyreFormatInfo& format) : VyreString(value, format), unit_(format.getUnit()) {
    setSuffix(getUnitName(unit_));
}

VyreTime::VyreTime(double value, int precision, std::uint32_t unit) : VyreString(value, precision), unit_(unit) {}

// The delegated constructor sets the unit first, because the typed value is converted to it. If
// the text can't be read, the value stays 0.
VyreTime::VyreTime(const CString& text, int precision, std::uint32_t unit) : VyreTime(0, precision, unit) {
    VyreTime::setValueFromText(text);
}

void VyreTime::setDefaultFormat(int unitSystem) {
    VyreString::setDefaultFormat(unitSystem);
    setUnit(kHour);
}

CString VyreTime::getUnitName(std::uint32_t unit) {
    return isTimeUnit(unit) ? vyreText(timeNames[unit - kSecond].firstTextId) : CString();
}

double VyreTime::convertTime(double value, std::uint32_t fromUnit, std::uint32_t toUnit, CString* message) {
    // The message concerns only the source unit. An unknown target unit leaves the message empty
    // and the value unconverted.
    if (message) *message = isTimeUnit(fromUnit) ? CString() : vyreText(20726);  // "The unit of the value isn't known."
    if (fromUnit == toUnit || !isTimeUnit(fromUnit) || !isTimeUnit(toUnit)) return value;
    // 2 days in hours use row 3, column 2: 2 * 24 = 48.
    return value * factors[fromUnit - kSecond][toUnit - kSecond];
}

VyreTime VyreTime::inHours(char operation, const VyreTime& other) const {
    const auto hoursOf = [](const VyreTime& time) {
        return convertTime(time.getValue(), time.getUnit(), kHour, nullptr);
    };
    return VyreTime(vyreCombine(operation, hoursOf(*this), hoursOf(other)), getPrecision(), kHour);
}

int VyreTime::parseText(const CString& text, double* value, std::uint32_t* unit, CString* message) const {
    const CString plain = plainNumberText(*this, CString(text).Trim());
    const int status = parseQuantity(*this, text, plain, hasSymbolBesideDigit, value, unit, message);
    return refuseMissingUnit(status, *unit, message);
}

std::uint32_t VyreTime::parseUnitWord(const CString& text) const {
    static const UnitWordTable words(timeNames);
    const int wordAt = findNonNumeric(text);
    return wordAt < 0 ? getUnit() : words.findWithBlank(text.View().substr(wordAt));
}

int VyreTime::setValueFromText(const CString& text) {
    double value = 0;
    std::uint32_t unit = kUnitNone;
    if (const int status = parseText(text, &value, &unit, nullptr)) return status;
    // A number without a known unit is accepted only if this object has no unit either.
    // convertTime then finds equal units and returns the number as it is.
    if (unit == kUnitNone && getUnit() != kUnitNone) return Quarn::eInvalidInput;
    setValue(convertTime(value, unit, getUnit(), nullptr));
    return Quarn::eOk;
}
