#pragma once

#include "units/VyreUnitConverter.h"

// What all values with a unit and a scheme do alike.

// Another value's number in this one's unit. A number that can't be converted is taken as it is.
template <class Value>
double numberInUnitOf(const Value& value, const Value& other) {
    double number = other.getValue();
    VyreUnitConverter::convertBuiltinUnits(VyreUnitConverter::toBuiltinUnit(other.getUnit(), other.getUnitScheme()),
                                           VyreUnitConverter::toBuiltinUnit(value.getUnit(), value.getUnitScheme()),
                                           number);
    return number;
}

// Takes a typed text over, converted into the value's own unit. An unknown unit is refused, so that "12 in" never
// becomes 12 metres.
template <class Value>
int takeTypedText(Value& value, CString text) {
    double number = 0;
    std::uint32_t unit = kUnitNone;
    if (const int status = value.parseText(text.Trim(), &number, &unit, nullptr)) return status;
    if (unit == kUnitNone && value.getUnit() != kUnitNone) return Quarn::eInvalidInput;
    VyreUnitConverter::convertSettingsUnits(unit, value.getUnitScheme(), value.getUnit(), number);
    value.setValue(number);
    return Quarn::eOk;
}
