#pragma once

#include <cmath>

#include "runtime/ErrorStatus.h"
#include "units/VyreStringAngular.h"

// What all angular values do alike.

// Clockwise from north (the y axis), in radians: 0 to below a full turn.
inline double azimuthOf(const OxGePoint3d& from, const OxGePoint3d& to) {
    return VyreStringAngular::normalizeAngle(std::atan2(to.x - from.x, to.y - from.y), kRadian);
}

// Takes a typed text over, converted into `unit`.
template <class Value>
int takeTypedAngle(Value& value, const CString& text, int unit) {
    double number = 0;
    int typedUnit = 0;
    if (const int status = value.parseText(CString(text).Trim(), &number, &typedUnit, nullptr)) return status;
    value.setValue(value.convertAngle(number, typedUnit, unit));
    return Quarn::eOk;
}

// Another value's number in this one's unit, normalized if the other one normalizes.
template <class Value>
double angleInUnitOf(const Value& value, const Value& other) {
    Value converted(other);
    converted.setValueInUnit(value.getAngleUnit());
    return converted.getValue();
}
