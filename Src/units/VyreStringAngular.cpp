/*
 * Holds an angle as a number with a unit, and converts it between radians, degrees and grads.
 * Conversions take their factor from one table indexed by unit code, so codes are checked against
 * the range of angle units first. A VyreFormatInfo is applied property by property, and the
 * setters defined here translate its options into plain values for their overloads. Normalizing
 * brings an angle into one turn of its unit.
 */
#include "units/VyreStringAngular.h"

#include <cmath>
#include <numbers>

#include "Utils/ModuleText.h"
#include "units/VyreFormatInfo.h"

namespace {

// The codes from kRadian to kGrad must stay consecutive and in the order of the table below, which
// is indexed by the distance from kRadian.
constexpr bool isAngleUnit(int unit) {
    return unit >= int{kRadian} && unit <= int{kGrad};
}

constexpr double pi = std::numbers::pi;

// Factors from the row's unit to the column's unit: radian, degree, grad.
constexpr double factors[3][3] = {
    {1, 180 / pi, 200 / pi},
    {pi / 180, 1, 10 / 9.0},
    {pi / 200, 0.9, 1},
};

double fullCircleOf(int unit) {
    return unit == int{kDegree} ? 360 : unit == int{kGrad} ? 400 : 2 * pi;
}

}  // namespace

void VyreStringAngular::setDefaultFormat(int unitSystem) {
    VyreString::setDefaultFormat(unitSystem);
    if (unitSystem != 0 && unitSystem != 1) return;
    setAngleFormat(unitSystem == 0 ? kDmsSymbols : kDecimalForm);
    setAngleUnit(unitSystem == 0 ? kDegree : kGrad);
}

void VyreStringAngular::setAngleFormat(const VyreFormatInfo& format) {
    setAngleFormat(format.getFormatCode() ? format.getFormatCode() : int{kDecimalForm});
}
void VyreStringAngular::setAngleOutputPart(const VyreFormatInfo& format) {
    setAngleOutputPart(format.getOutputPart());
}
void VyreStringAngular::setSuppressZeroFraction(const VyreFormatInfo& format) {
    setSuppressZeroFraction(format.getEOption() == kDropZeroFraction);
}
// Leading zeros go unless the format explicitly keeps them, whereas a zero fraction stays unless
// the format explicitly drops it.
void VyreStringAngular::setSuppressLeadingZeros(const VyreFormatInfo& format) {
    setSuppressLeadingZeros(format.getDOption() != kKeepLeadingZeros);
}

void VyreStringAngular::applyAngleFormat(const VyreFormatInfo& format) {
    if (isAngleUnit(format.getUnit())) setAngleUnit(format.getUnit());
    setAngleFormat(format);
    setAngleOutputPart(format);
    setSuppressZeroFraction(format);
    setSuppressLeadingZeros(format);
    setSignFormat(format);
    setRounding(format);
    applySymbols(format);
}

CString VyreStringAngular::getUnitSuffix() const {
    if (angleUnit_ == kRadian) return vyreText(21115);  // "(r)"
    if (angleUnit_ == kGrad) return vyreText(21114);    // "(g)"
    if (angleUnit_ != kDegree) return {};
    // "(d)", "(dm)"
    return angleFormat_ == kDecimalForm ? vyreText(21112) : angleFormat_ == kDmsDecimal ? vyreText(21113) : CString();
}

double VyreStringAngular::convertAngle(double value, int fromUnit, int toUnit, void*) const {
    if (fromUnit == toUnit || !isAngleUnit(fromUnit) || !isAngleUnit(toUnit)) return value;
    // Divide, so that 200 grads are exactly π, which is the largest longitude. The product would be slightly larger.
    if (fromUnit == int{kGrad} && toUnit == int{kRadian}) return value / factors[0][2];
    // For 90 degrees in grads this is row 1, column 2: 90 * 10 / 9 = 100.
    return value * factors[fromUnit - kRadian][toUnit - kRadian];
}

// Takes an unknown unit for radians, whereas convertAngle returns the value unconverted.
double VyreStringAngular::convertAngleUnits(double value, int fromUnit, int toUnit) const {
    return convertAngle(value, isAngleUnit(fromUnit) ? fromUnit : int{kRadian},
                        isAngleUnit(toUnit) ? toUnit : int{kRadian});
}

void VyreStringAngular::setValueInUnit(int newUnit) {
    // The conversion must come before setAngleUnit, because it needs the old unit as its source.
    const double converted = convertAngle(getValue(), getAngleUnit(), newUnit);
    setAngleUnit(newUnit);
    setValue(converted);
}

double VyreStringAngular::getFullCircle() const {
    return fullCircleOf(getAngleUnit());
}

double VyreStringAngular::getNormalizedValue() const {
    return normalizeAngle(getValue(), getAngleUnit());
}

double VyreStringAngular::normalizeAngle(double value, int unit) {
    // fmod keeps the sign of the value: -450 degrees leave -90, and adding the circle gives 270.
    const double circle = fullCircleOf(unit), rest = std::fmod(value, circle);
    const double turned = rest < 0 ? rest + circle : rest;
    return turned >= circle ? 0 : turned;  // adding the circle to a tiny negative number gives the circle itself
}
