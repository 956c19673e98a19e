#pragma once

#include "units/VyreUnitConverter.h"

// Functions for all values that have a unit and a scheme.

// Converts a number between units that may have different schemes. A number that can't be converted is left unchanged.
struct UnitInScheme {
    std::uint32_t unit;
    std::uint32_t scheme;

    std::uint32_t builtin() const { return VyreUnitConverter::toBuiltinUnit(unit, scheme); }
};
inline double convertedNumber(double number, UnitInScheme from, UnitInScheme to) {
    VyreUnitConverter::convertBuiltinUnits(from.builtin(), to.builtin(), number);
    return number;
}
template <class Value>
double numberInUnitOf(const Value& value, const Value& other) {
    return convertedNumber(other.getValue(), {other.getUnit(), other.getUnitScheme()},
                           {value.getUnit(), value.getUnitScheme()});
}

// Sets the default format, and the default unit for imperial (0) or metric (1) units.
template <class Value>
void setDefaultUnit(Value& value, int unitSystem, std::uint32_t imperialUnit, std::uint32_t metricUnit) {
    value.VyreString::setDefaultFormat(unitSystem);
    if (unitSystem == 0) value.setUnit(imperialUnit);
    if (unitSystem == 1) value.setUnit(metricUnit);
}

// Reads typed text and stores its number, converted into `ownUnit`. An unknown unit is refused, so that "12 in" never
// becomes 12 metres.
template <class Value>
int setFromTypedText(Value& value, CString text, std::uint32_t ownUnit) {
    double number = 0;
    std::uint32_t unit = kUnitNone;
    if (const int status = value.parseText(text.Trim(), &number, &unit, nullptr)) return status;
    if (unit == kUnitNone && ownUnit != kUnitNone) return Quarn::eInvalidInput;
    VyreUnitConverter::convertTypedNumber(unit, value.getUnitScheme(), ownUnit, number);
    value.setValue(number);
    return Quarn::eOk;
}
