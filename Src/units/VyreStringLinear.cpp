#include "units/VyreStringLinear.h"

#include <array>
#include <cmath>

#include "Utils/ModuleText.h"
#include "units/NumberParsing.h"
#include "units/UnitQuantity.h"
#include "units/VyreFormatInfo.h"

namespace {

struct LinearUnit {
    std::uint32_t unit;
    std::uint32_t textId;          // of the text behind a number
    std::uint32_t nameId;          // 0: it has no name
    std::u16string_view words[5];  // what users type, besides that text
};

// In the order of look-up. Inches and feet have their symbols behind a number.
constexpr LinearUnit linearUnits[] = {
    {kInch, 0, 20723, {u"inches", u"inch", u"in", u"i", u"\""}},
    {kFoot, 0, 20715, {u"feet", u"foot", u"ft", u"f", u"'"}},
    {kYard, 21177, 0, {u"yards", u"yard", u"yd", u"y"}},
    {kMile, 21111, 0, {u"miles", u"mile"}},
    {kMillimetre, 20751, 20751, {u"millimeters", u"millimetres", u"millimeter", u"millimetre", u"mm"}},
    {kCentimetre, 20471, 20471, {u"centimeters", u"centimetres", u"centimeter", u"centimetre", u"cm"}},
    {kDecimetre, 20687, 20687, {u"decimeters", u"decimetres", u"decimeter", u"decimetre", u"dm"}},
    {kMetre, 20749, 20749, {u"meters", u"metres", u"meter", u"metre", u"m"}},
    {kKilometre, 20727, 20727, {u"kilometers", u"kilometres", u"kilometer", u"kilometre", u"km"}},
};

// The text behind a number, by row; loaded once, since each look-up of a word asks for them.
const CString& textOfRow(std::size_t row) {
    static const auto texts = [] {
        std::array<CString, std::size(linearUnits)> loaded = {u"\"", u"'"};
        for (std::size_t i = 0; i < loaded.size(); ++i)
            if (linearUnits[i].textId) loaded[i] = vyreText(linearUnits[i].textId);
        return loaded;
    }();
    return texts[row];
}

bool sameWord(std::u16string_view a, std::u16string_view b) {
    return a.size() == b.size() && compareTextNoCase(a, b) == 0;
}

}  // namespace

VyreStringLinear::VyreStringLinear(double value, int precision, std::uint32_t unit, std::uint32_t unitScheme)
    : VyreString(value, precision), unit_(unit), unitScheme_(unitScheme) {}

VyreStringLinear::VyreStringLinear(int precision, std::uint32_t unit, std::uint32_t unitScheme)
    : VyreString(precision), unit_(unit), unitScheme_(unitScheme) {}

VyreStringLinear::VyreStringLinear(double value, const VyreFormatInfo& format, std::uint32_t unitScheme)
    : VyreString(value, format), unit_(format.getUnit()), unitScheme_(unitScheme) {}

VyreStringLinear::VyreStringLinear(const CString& prefix, double value, const CString& suffix, int precision,
                                   const CString& decimalSymbol)
    : VyreString(prefix, value, suffix, precision, decimalSymbol) {}

VyreStringLinear::VyreStringLinear(const CString& prefix, const CString& suffix) : VyreString(prefix, suffix) {}

void VyreStringLinear::setDefaultFormat(int unitSystem) {
    VyreString::setDefaultFormat(unitSystem);
    if (unitSystem == 0) setUnit(kFoot);
    if (unitSystem == 1) setUnit(kMetre);
}

int VyreStringLinear::readQuantity(const CString& text, RestTest isMalformed, double* value, std::uint32_t* unit,
                                   CString* message) const {
    const CString plain = plainNumberText(*this, CString(text).Trim());
    return takeQuantity(*this, text, plain, isMalformed, value, unit, message,
                        [this](const CString& unitText) { return parseUnitWord(unitText); });
}

int VyreStringLinear::parseText(const CString& text, double* value, std::uint32_t* unit, CString* message) const {
    const int status = readQuantity(text, hasSecondPoint, value, unit, message);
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
    for (const LinearUnit& row : linearUnits) {
        for (const std::u16string_view known : row.words)
            if (sameWord(word, known)) return row.unit;
        if (sameWord(word, getUnitText(row.unit))) return row.unit;
    }
    return kUnitNone;
}

CString VyreStringLinear::getUnitText(std::uint32_t unit) const {
    for (std::size_t row = 0; row < std::size(linearUnits); ++row)
        if (linearUnits[row].unit == unit) return textOfRow(row);
    return {};
}

CString VyreStringLinear::getUnitName(std::uint32_t unit) {
    for (const LinearUnit& row : linearUnits)
        if (row.unit == unit && row.nameId) return vyreText(row.nameId);
    return {};
}

int VyreStringRatio::parseText(const CString& text, double* value, std::uint32_t* unit, CString* message) const {
    const int status = readQuantity(text, hasMoreDigits, value, unit, message);
    return message && *unit == kUnitNone ? int{Quarn::eInvalidInput} : status;
}

// --- Distances

VyreDistance::VyreDistance(double value, const VyreFormatInfo& format, std::uint32_t unitScheme)
    : VyreStringLinear(value, format, unitScheme) {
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
    return takeTypedText(*this, text, getUnit());
}

double VyreDistance::numberOf(const VyreDistance& other) const {
    return numberInUnitOf(*this, other);
}
