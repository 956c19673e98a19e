#include "units/VyreStringLinear.h"

#include <cmath>

#include "Utils/ModuleText.h"
#include "units/NumberParsing.h"
#include "units/UnitQuantity.h"
#include "units/VyreFormatInfo.h"

namespace {

struct LinearUnit {
    std::uint32_t unit;
    std::uint32_t textId;       // of the text behind a number
    const char16_t* ownSymbol;  // in place of that text
    const char16_t* words[5];   // what users type, besides that text
};

// In the order of look-up.
constexpr LinearUnit linearUnits[] = {
    {kInch, 0, u"\"", {u"inches", u"inch", u"in", u"i"}},
    {kFoot, 0, u"'", {u"feet", u"foot", u"ft", u"f"}},
    {kYard, 21177, nullptr, {u"yards", u"yard", u"yd", u"y"}},
    {kMile, 21111, nullptr, {u"miles", u"mile"}},
    {kMillimetre, 20751, nullptr, {u"millimeters", u"millimetres", u"millimeter", u"millimetre", u"mm"}},
    {kCentimetre, 20471, nullptr, {u"centimeters", u"centimetres", u"centimeter", u"centimetre", u"cm"}},
    {kDecimetre, 20687, nullptr, {u"decimeters", u"decimetres", u"decimeter", u"decimetre", u"dm"}},
    {kMetre, 20749, nullptr, {u"meters", u"metres", u"meter", u"metre", u"m"}},
    {kKilometre, 20727, nullptr, {u"kilometers", u"kilometres", u"kilometer", u"kilometre", u"km"}},
};

bool isOneOf(std::u16string_view word, const char16_t* const (&words)[5]) {
    for (const char16_t* known : words)
        if (known && compareTextNoCase(word, known) == 0) return true;
    return false;
}

}  // namespace

VyreStringLinear::VyreStringLinear(double value, int precision, std::uint32_t unit, std::uint32_t unitScheme)
    : VyreString(value, precision), unit_(unit), unitScheme_(unitScheme) {}

VyreStringLinear::VyreStringLinear(int precision, std::uint32_t unit, std::uint32_t unitScheme)
    : VyreString(precision), unit_(unit), unitScheme_(unitScheme) {}

VyreStringLinear::VyreStringLinear(const CString& prefix, double value, const CString& suffix, int precision,
                                   const CString& decimalSymbol)
    : VyreString(prefix, value, suffix, precision, decimalSymbol) {}

VyreStringLinear::VyreStringLinear(const CString& prefix, const CString& suffix) : VyreString(prefix, suffix) {}

void VyreStringLinear::setDefaultFormat(int unitSystem) {
    VyreString::setDefaultFormat(unitSystem);
    if (unitSystem == 0) setUnit(kFoot);
    if (unitSystem == 1) setUnit(kMetre);
}

int VyreStringLinear::readQuantity(const CString& text, double* value, std::uint32_t* unit, CString* message) const {
    const CString plain = plainNumberText(*this, CString(text).Trim());
    return takeQuantity(*this, text, plain, hasSecondPoint, value, unit, message,
                        [this](const CString& unitText) { return parseUnitWord(unitText); });
}

int VyreStringLinear::parseText(const CString& text, double* value, std::uint32_t* unit, CString* message) const {
    const int status = readQuantity(text, value, unit, message);
    return refuseMissingUnit(status, *unit, message);
}

std::uint32_t VyreStringLinear::parseUnitWord(const CString& text) const {
    const int wordAt = findNonNumeric(text);
    if (wordAt < 0) {
        if (useDrawingUnits_)
            if (const auto drawing = readDrawingUnits(getDatabase(), true))
                return VyreUnitConverter::isMetricUnit(drawing->linearUnit) ? kMillimetre : kInch;
        return getUnit();
    }
    const std::u16string_view word = text.View().substr(wordAt);
    for (const LinearUnit& row : linearUnits)
        if (isOneOf(word, row.words) || compareTextNoCase(word, getUnitText(row.unit)) == 0) return row.unit;
    return kUnitNone;
}

CString VyreStringLinear::getUnitText(std::uint32_t unit) const {
    for (const LinearUnit& row : linearUnits)
        if (row.unit == unit) return row.ownSymbol ? CString(row.ownSymbol) : vyreText(row.textId);
    return {};
}

CString VyreStringLinear::getUnitName(std::uint32_t unit) {
    switch (unit) {
        case kInch:
            return vyreText(20723);
        case kFoot:
            return vyreText(20715);
        case kMillimetre:
            return vyreText(20751);
        case kCentimetre:
            return vyreText(20471);
        case kDecimetre:
            return vyreText(20687);
        case kMetre:
            return vyreText(20749);
        case kKilometre:
            return vyreText(20727);
        default:
            return {};
    }
}

int VyreStringRatio::parseText(const CString& text, double* value, std::uint32_t* unit, CString* message) const {
    const int status = readQuantity(text, value, unit, message);
    return message && *unit == kUnitNone ? int{Quarn::eInvalidInput} : status;
}

// --- Distances

VyreDistance::VyreDistance(double value, const VyreFormatInfo& format, std::uint32_t unitScheme)
    : VyreStringLinear(value, format.getPrecision(), format.getUnit(), unitScheme) {
    applyNumberFormat(format);
    setSuffix(getUnitText(format.getUnit()));
}

VyreDistance::VyreDistance(double value, int precision, std::uint32_t unit, std::uint32_t unitScheme)
    : VyreStringLinear(value, precision, unit, unitScheme) {}

VyreDistance::VyreDistance(const CString& text, int precision, std::uint32_t unit, std::uint32_t unitScheme)
    : VyreStringLinear(precision, unit, unitScheme) {
    VyreDistance::setValueFromText(text);
}

CString VyreDistance::toString() const {
    return std::isfinite(getValue()) ? VyreString::toString() : formatValue();
}

void VyreDistance::setFromPoints(const OxGePoint3d& from, const OxGePoint3d& to) {
    setValue(from.distanceTo(to));
}

int VyreDistance::setValueFromText(const CString& text) {
    return takeTypedText(*this, text);
}

double VyreDistance::numberOf(const VyreDistance& other) const {
    return numberInUnitOf(*this, other);
}
