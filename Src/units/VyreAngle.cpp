/*
 * Stores an angle in its own unit and normalizes it in setValue if the flag is set. The
 * constructors set the format and unit first and the value last, so that normalization sees the
 * final unit.
 */
#include "units/VyreAngle.h"

#include "runtime/ErrorStatus.h"
#include "units/AngleValues.h"
#include "units/VyreDirection.h"
#include "units/VyreFormatInfo.h"

VyreAngle::VyreAngle(double value, int precision, int unit, int angleFormat, bool normalize)
    : VyreStringAngular(value, precision), normalizes_(normalize) {
    setAngleFormat(angleFormat);
    setAngleUnit(unit);
    VyreAngle::setValue(value);
}

VyreAngle::VyreAngle(double value, const VyreFormatInfo& format, bool normalize)
    : VyreStringAngular(value, format.getPrecision()), normalizes_(normalize) {
    applyAngleFormat(format);
    VyreAngle::setValue(value);
}

VyreAngle::VyreAngle(const CString& text, int precision, int unit, int angleFormat, bool normalize)
    : VyreAngle(0, precision, unit, angleFormat, normalize) {
    VyreAngle::setValueFromText(text);
}

void VyreAngle::setDefaultFormat(int unitSystem) {
    VyreStringAngular::setDefaultFormat(unitSystem);
    setNormalizeFlag(true);
}

void VyreAngle::setValue(double value) {
    VyreStringAngular::setValue(value);
    // The base stores the value first, because getNormalizedValue takes no argument and works on
    // what is stored.
    if (getNormalizeFlag()) VyreStringAngular::setValue(getNormalizedValue());
}

int VyreAngle::setValueFromText(const CString& text) {
    return takeTypedAngle(*this, text, getAngleUnit());
}

void VyreAngle::setFromThreePoints(const OxGePoint3d& vertex, const OxGePoint3d& a, const OxGePoint3d& b, bool bFirst) {
    // With azimuths of 0.5 for a and 2.0 for b, bFirst gives 1.5 radians, otherwise -1.5, before
    // conversion and normalization.
    const double toA = azimuthOf(vertex, a), toB = azimuthOf(vertex, b);
    setValue(convertAngle(bFirst ? toB - toA : toA - toB, kRadian, getAngleUnit()));
}

double VyreAngle::numberOf(const VyreAngle& other) const {
    return angleInUnitOf(*this, other);
}
