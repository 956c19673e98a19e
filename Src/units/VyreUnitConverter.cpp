/*
 * Converts numbers, points and lists between units that may be raised to a power, and supplies the
 * factors for this. Unit codes are first mapped to built-in codes through the standard or survey
 * column of the unit table, and KivUnit and KivQuantity then do the calculation. Functions that
 * take a scheme do this mapping themselves, while those without one expect built-in codes. Typed
 * numbers take a separate path that works with decimals to avoid visible rounding errors.
 */
#include "units/VyreUnitConverter.h"

#include <charconv>
#include <cmath>
#include <limits>

#include "Utils/ModuleText.h"
#include "units/DecimalNumber.h"
#include "units/KivUnit.h"
#include "units/UnitTable.h"

VyreUnitConverter::VyreUnitConverter(std::uint32_t fromCode, std::uint32_t scheme, std::uint32_t toCode)
    : VyreUnitConverter(fromCode, 1, scheme, toCode, 1) {}

VyreUnitConverter::VyreUnitConverter(std::uint32_t fromCode, int fromPower, std::uint32_t scheme, std::uint32_t toCode,
                                     int toPower)
    : VyreUnitConverter(toBuiltinUnit(fromCode, scheme), fromPower, toBuiltinUnit(toCode, scheme), toPower) {}

VyreUnitConverter::VyreUnitConverter(std::uint32_t fromBuiltin, int fromPower, std::uint32_t toBuiltin, int toPower)
    : from_(fromBuiltin), to_(toBuiltin), fromPower_(fromPower), toPower_(toPower) {}

VyreUnitConverter::VyreUnitConverter(std::uint32_t fromBuiltin, std::uint32_t toBuiltin)
    : VyreUnitConverter(fromBuiltin, 1, toBuiltin, 1) {}

// The value changes only if the conversion succeeds.
int VyreUnitConverter::convertValue(double& value) const {
    KivQuantity quantity(value, KivUnit(from_), fromPower_);
    const int status = quantity.convertTo(KivUnit(to_, toPower_));
    if (status == kKivUnitDone) value = quantity.number();
    return status;
}

int VyreUnitConverter::convertValue(OxGePoint3d& point) const {
    convertValue(point.x);
    convertValue(point.y);
    return convertValue(point.z);
}

int VyreUnitConverter::convertValue(OxGePoint2d& point) const {
    convertValue(point.x);
    return convertValue(point.y);
}

int VyreUnitConverter::convertValue(std::vector<double>& values) const {
    for (double& value : values)
        if (const int status = convertValue(value)) return status;
    return kKivUnitDone;
}

// Removes the rounding error of a typed fraction: 1/3 yd would otherwise differ slightly from 1 ft. If a number differs
// only in its last bits from one with 12 digits, the user means that one.
static double withoutTrace(double value) {
    // 12 digits need at most 19 characters, as in -1.23456789012e-308, so the buffer is large
    // enough.
    char digits[32];
    double plain = value;
    std::from_chars(digits, std::to_chars(digits, std::end(digits), value, std::chars_format::general, 12).ptr, plain);
    // 0.9999999999999999 becomes 1, because the two differ by about 1e-16. 0.1234567890123 stays,
    // because rounding it to 12 digits changes it by 3e-13. Infinity and NaN stay as well, because
    // their difference is NaN and the comparison fails.
    return std::abs(plain - value) <= 2 * std::numeric_limits<double>::epsilon() * std::abs(value) ? plain : value;
}

int VyreUnitConverter::convertTypedNumber(std::uint32_t fromCode, std::uint32_t scheme, std::uint32_t toCode,
                                          double& value, int toPower) {
    double factor = 1, divisor = 1;
    const int status = getConversionFactor(fromCode, 1, scheme, toCode, toPower, &factor);
    // With a factor of 1 the typed number is kept exactly, without even the rounding below.
    if (status || factor == 1) return status;
    getConversionFactor(toCode, toPower, scheme, fromCode, 1, &divisor);
    // Use the factor or the divisor, whichever has fewer decimals, because that one is exact: inches are divided by 12
    // to get feet.
    const bool isShorter = DecimalNumber(factor).scale() < DecimalNumber(divisor).scale();
    // For 30 inches in feet, the factor 0.08333... has many decimals and the divisor 12 has none,
    // so the result is 30 / 12 = 2.5. From feet to inches the factor is 12, and the product is
    // used. If both have equally many decimals, the divisor is used.
    const double converted = isShorter ? decimalProduct(value, factor) : decimalQuotient(value, divisor);
    // Only a finite number that becomes infinite is an overflow. The caller's value is still
    // unchanged at this point.
    if (std::isinf(converted) && !std::isinf(value)) return kKivUnitOverflow;
    value = withoutTrace(converted);
    return kKivUnitDone;
}

int VyreUnitConverter::getConversionFactor(std::uint32_t fromBuiltin, std::uint32_t toBuiltin, double* factor) {
    return getConversionFactor(fromBuiltin, 1, toBuiltin, 1, factor);
}

int VyreUnitConverter::getConversionFactor(std::uint32_t fromBuiltin, int fromPower, std::uint32_t toBuiltin,
                                           int toPower, double* factor) {
    return KivUnit(fromBuiltin, fromPower).factorTo(KivUnit(toBuiltin, toPower), *factor);
}

int VyreUnitConverter::getConversionFactor(std::uint32_t fromCode, std::uint32_t scheme, std::uint32_t toCode,
                                           double* factor) {
    return getConversionFactor(fromCode, 1, scheme, toCode, 1, factor);
}

int VyreUnitConverter::getConversionFactor(std::uint32_t fromCode, int fromPower, std::uint32_t scheme,
                                           std::uint32_t toCode, int toPower, double* factor) {
    return getConversionFactor(toBuiltinUnit(fromCode, scheme), fromPower, toBuiltinUnit(toCode, scheme), toPower,
                               factor);
}

// A code that isn't in the table passes through unchanged, and so does every code if the scheme is
// neither standard nor survey.
std::uint32_t VyreUnitConverter::toBuiltinUnit(std::uint32_t code, std::uint32_t scheme) {
    const VyreUnit* const unit = findUnit(code);
    return !unit ? code : scheme == kStandardUnits ? unit->standard : scheme == kSurveyUnits ? unit->survey : code;
}

// Returns 0 for unknown codes and for units that aren't lengths. The standard column is used
// whatever scheme the caller works with.
int VyreUnitConverter::toHostInsertionUnits(const std::uint32_t& code) {
    const VyreUnit* const unit = findUnit(code);
    return unit && unit->isLength() ? kivInsertionUnits(unit->standard) : 0;
}

std::uint32_t VyreUnitConverter::drawingUnitToLinearUnitCode(int insunits) {
    const std::uint32_t length = kivLengthOfInsertion(insunits).value_or(kUnitNone);
    // Accepts the length only if it maps back to the same insertion unit. An insertion unit that
    // merely shares a length with another one gives kUnitNone.
    return kivInsertionUnits(length) == insunits ? length : std::uint32_t{kUnitNone};
}

CString VyreUnitConverter::getUnitKindName(int status) {
    constexpr std::uint32_t texts[] = {21108, 20726, 20993, 21109, 20485};
    // Status 1 takes the first text. The size is compared as a signed number, so a negative status
    // can't turn into a large index.
    return status < 1 || status > std::ssize(texts) ? CString() : vyreText(texts[status - 1]);
}
