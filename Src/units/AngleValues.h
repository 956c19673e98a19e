#pragma once

#include <cmath>

#include "runtime/ErrorStatus.h"
#include "units/VyreStringAngular.h"

// Functions for all classes of angles.

// Returns the direction from one point to another in radians, clockwise from north (the y axis): at least 0 and below a
// full turn.
inline double azimuthOf(const OxGePoint3d& from, const OxGePoint3d& to) {
    return VyreStringAngular::normalizeAngle(std::atan2(to.x - from.x, to.y - from.y), kRadian);
}

// Reads typed text and stores its number, converted into `unit`.
template <class Value>
int takeTypedAngle(Value& value, const CString& text, int unit) {
    double number = 0;
    int typedUnit = 0;
    if (const int status = value.parseText(CString(text).Trim(), &number, &typedUnit, nullptr)) return status;
    value.setValue(value.convertAngle(number, typedUnit, unit));
    return Quarn::eOk;
}

// Returns the number of `other`, converted into the unit of `value`. If the normalize flag of `other` is set, the
// result is within one turn.
template <class Value>
double angleInUnitOf(const Value& value, const Value& other) {
    Value converted(other);
    converted.setValueInUnit(value.getAngleUnit());
    return converted.getValue();
}
