/*
 * Turns typed lengths, ratios and distances into a number and a unit, and finds the texts that are
 * shown for a unit. Parsing goes from parseText through readQuantity to the shared parseQuantity,
 * and the classes differ in the test for malformed text and in how they treat a missing unit.
 * Words are matched against the rows of vyreUnits that are lengths, first by the text that is
 * shown and then by the other known words. VyreDistance adds construction from text and measuring
 * between two points.
 */
#include "units/VyreStringLinear.h"

#include <array>
#include <cmath>

#include "Utils/ModuleText.h"
#include "units/NumberParsing.h"
#include "units/UnitQuantity.h"
#include "units/VyreFormatInfo.h"

namespace {

// Returns the text that is shown after a number. The strings are loaded once, because each look-up of a word needs
// them.
const CString& textOf(const VyreUnit& unit) {
    // Rows that aren't lengths keep an empty text. A row without a text id shows its fifth word
    // instead.
    static const auto texts = [] {
        std::array<CString, std::size(vyreUnits)> loaded;
        for (std::size_t i = 0; i < loaded.size(); ++i)
            if (vyreUnits[i].isLength())
                loaded[i] = vyreUnits[i].textId ? vyreText(vyreUnits[i].textId) : CString(vyreUnits[i].words[4]);
        return loaded;
    }();
    // The index is the row's position in the table, so `unit` must refer to an element of
    // vyreUnits itself and never to a copy.
    return texts[&unit - vyreUnits];
}

bool sameWord(std::u16string_view a, std::u16string_view b) {
    return a.size() == b.size() && compareTextNoCase(a, b) == 0;
}

// `shownText` returns what is shown after a number in the unit of a row.
template <class ShownText>
std::uint32_t findUnitByWord(std::u16string_view word, ShownText shownText) {
    // Without this check, an empty word would match the first length whose shown text or one of
    // whose words is empty.
    if (word.empty()) return kUnitNone;
    for (const VyreUnit& row : vyreUnits) {
        if (!row.isLength()) continue;
        // The first match in table order wins, so a word that two rows share belongs to the
        // earlier row.
        if (sameWord(word, shownText(row))) return row.code;
        for (const std::u16string_view known : row.words)
            if (sameWord(word, known)) return row.code;
    }
    return kUnitNone;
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
    setDefaultUnit(*this, unitSystem, kFoot, kMetre);
}

int VyreStringLinear::readQuantity(const CString& text, RestTest isMalformed, double* value, std::uint32_t* unit,
                                   CString* message) const {
    // Trim changes the string it is called on, so it works on a copy. parseQuantity gets the
    // untrimmed text as well.
    const CString plain = plainNumberText(*this, CString(text).Trim());
    return parseQuantity(*this, text, plain, isMalformed, value, unit, message);
}

int VyreStringLinear::parseText(const CString& text, double* value, std::uint32_t* unit, CString* message) const {
    const int status = readQuantity(text, hasSecondPoint, value, unit, message);
    // `unit` is dereferenced whatever the status is, so callers must pass a valid pointer.
    return refuseMissingUnit(status, *unit, message);
}

// A number without a word takes the drawing's unit if that is wanted and can be read, and
// otherwise the unit of this object. With a word, everything from its first character to the end
// of the text must match as a whole.
std::uint32_t VyreStringLinear::parseUnitWord(const CString& text) const {
    const int wordAt = findNonNumeric(text);
    if (wordAt < 0) {
        if (useDrawingUnits_)
            if (const auto drawing = readDrawingUnits(getDatabase(), true))
                return VyreUnitConverter::isMetricUnit(drawing->linearUnit) ? kMillimetre : kInch;
        return getUnit();
    }
    // A derived class may show other texts than the table's.
    return findUnitByWord(text.View().substr(wordAt), [&](const VyreUnit& row) { return getUnitText(row.code); });
}

// Compares with the table's own texts, because there is no object here whose getUnitText could be
// asked.
std::uint32_t VyreStringLinear::unitOfWord(std::u16string_view word) {
    return findUnitByWord(word, textOf);
}

CString VyreStringLinear::getUnitText(std::uint32_t unit) const {
    const VyreUnit* const row = findUnit(unit);
    return row && row->isLength() ? textOf(*row) : CString();
}

CString VyreStringLinear::getUnitName(std::uint32_t unit) {
    const VyreUnit* const row = findUnit(unit);
    return row && row->isLength() && row->nameId ? vyreText(row->nameId) : CString();
}

int VyreStringRatio::parseText(const CString& text, double* value, std::uint32_t* unit, CString* message) const {
    const int status = readQuantity(text, hasMoreDigits, value, unit, message);
    // A caller that passes no message gets the plain status, and has to check itself whether the
    // unit is kUnitNone.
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
    // The call is qualified because an override in a derived class can't run during construction.
    // The precision and unit are already set at this point.
    VyreDistance::setValueFromText(text);
}

CString VyreDistance::toString() const {
    // Infinity and NaN skip the base class's toString and show just what formatValue returns.
    return std::isfinite(getValue()) ? VyreString::toString() : formatValue();
}

void VyreDistance::setFromPoints(const OxGePoint3d& from, const OxGePoint3d& to) {
    // The distance is stored in the unit of the points' coordinates. It isn't converted to the
    // unit of this object.
    setValue(from.distanceTo(to));
}

int VyreDistance::setValueFromText(const CString& text) {
    return setFromTypedText(*this, text, getUnit());
}

double VyreDistance::numberOf(const VyreDistance& other) const {
    return numberInUnitOf(*this, other);
}
