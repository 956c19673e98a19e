/*
 * Reads and writes areas and volumes through one class, VyreMeasure, with a Kind that holds what
 * differs: the default units, the message and the words for powers. parseText splits typed text
 * into a number and a word. parseUnitWord takes a missing word, or the name of the value's own
 * unit, as that unit and hands others to Kind::unitOf, which looks for a length in the word, such
 * as "ft" in "sqft". setFromTypedText then converts the number into the value's own unit and
 * stores it.
 */
#include "units/VyreArea.h"

#include <algorithm>

#include "Utils/ModuleText.h"
#include "attributes/IVyreAttributeBin.h"
#include "settings/base/SettingIds.h"
#include "text/Characters.h"
#include "units/NumberParsing.h"
#include "units/UnitQuantity.h"
#include "units/VyreFormatInfo.h"
#include "units/VyreStringLinear.h"

namespace {

constexpr std::uint32_t areaUnit = kAreaSettings | VyreFormatPart::Unit,
                        areaPrecision = kAreaSettings | VyreFormatPart::Precision,
                        areaRounding = kAreaSettings | VyreFormatPart::Rounding;

// Returns 0 if there is no such setting.
std::int32_t settingOf(const IVyreAttributeBin& settings, std::uint32_t id) {
    VyreAttribute setting(id);
    // The stored kind must match the id's kind before the value is read as an integer.
    const bool isThere = settings.getAttribute(setting) && setting.kind() == VyreAttribute::kindOf(id);
    return isThere ? setting.value<std::int32_t>() : 0;
}

// Removes what differs between users from a typed word: upper case, a plural "s", raised digits, and blanks, points and
// hyphens. Before a digit, these become a blank, because "ft 2" isn't "ft2".
CString plainWord(std::u16string_view typed) {
    // "Sq. Yards" becomes "sqyard" and "m²" becomes "m2". Marks at the end are dropped, because
    // only a following digit turns them into a blank.
    CString word;
    bool hasMark = false;
    for (const char16_t c : typed) {
        if (isWhiteSpace(c) || c == u'.' || c == u'-') {
            hasMark = true;
            continue;
        }
        if (hasMark && isDigit(c)) word += u' ';
        hasMark = false;
        word += c == u'²' ? u'2' : c == u'³' ? u'3' : toLower(c);
    }
    return word.TrimRight(u's');
}

}  // namespace

// Longer marks come first, because sideOf uses the first that fits: with "s" in front,
// "squarefoot" would leave "quarefoot".
constinit const VyreMeasure::Kind VyreMeasure::areas = {
    .units = VyreUnit::Area,
    .imperialUnit = kSquareFoot,
    .metricUnit = kSquareMetre,
    .messageId = 19532,
    .power = u'2',
    .marks = {u"square", u"sq", u"s"},
};
constinit const VyreMeasure::Kind VyreMeasure::volumes = {
    .units = VyreUnit::Volume,
    .imperialUnit = kCubicYard,
    .metricUnit = kCubicMetre,
    .messageId = 20984,
    .power = u'3',
    .marks = {u"cubic", u"cu", u"c"},
};

// A unit system other than 0 or 1 leaves the unit as it is.
void VyreMeasure::setDefaultFormat(int unitSystem) {
    setDefaultUnit(*this, unitSystem, kind_->imperialUnit, kind_->metricUnit);
}

CString VyreMeasure::getUnitText(std::uint32_t unit) const {
    // A unit of another kind gives an empty text.
    const VyreUnit* const row = findUnit(unit);
    return row && row->kind == kind_->units ? vyreText(row->textId) : CString();
}

int VyreMeasure::parseText(const CString& text, double* value, std::uint32_t* unit, CString* message) const {
    const CString plain = plainNumberText(*this, CString(text).Trim());
    const TypedNumber number = readTypedNumber(*this, plain);
    *value = number.value;
    // If no number was found, the whole text must be a unit word, and the value is 0.
    CString word = CString(number.result == TypedNumber::Read ? number.rest : plain.View()).Trim();
    word.TrimLeft(u'-');  // as in "5-acre"
    // parseUnitWord skips leading digits, so the word is checked here: in "5 3 m2", the rest "3
    // m2" is refused. An empty word is accepted.
    const bool isKnown = word.IsEmpty() || (findNonNumeric(word) == 0 && parseUnitWord(word));
    if (number.result == TypedNumber::Unreadable || !isKnown) {
        if (message) *message = vyreText(kind_->messageId);
        return Quarn::eInvalidInput;
    }
    *unit = parseUnitWord(word);
    return Quarn::eOk;
}

// Returns the length unit whose power the word names: "ft2" gives the unit of "ft".
std::uint32_t VyreMeasure::Kind::sideOf(std::u16string_view word) const {
    if (word.ends_with(power)) return VyreStringLinear::unitOfWord(word.substr(0, word.size() - 1));
    if (VyreStringLinear::unitOfWord(word)) return kUnitNone;  // "cm" is a length, not a cubic metre
    for (const std::u16string_view mark : marks)
        if (word.starts_with(mark)) return VyreStringLinear::unitOfWord(word.substr(mark.size()));
    return kUnitNone;
}

std::uint32_t VyreMeasure::Kind::unitOf(const CString& typed) const {
    const CString word = plainWord(typed);
    if (word.IsEmpty()) return kUnitNone;
    const std::uint32_t side = sideOf(word);
    // A word built from a length is matched by its side alone; only other words are compared with
    // the row's own list. The first fitting row wins.
    for (const VyreUnit& row : vyreUnits)
        if (row.kind == units && (side ? row.side == side : std::ranges::count(row.words, word.View()) > 0))
            return row.code;
    return kUnitNone;
}

std::uint32_t VyreMeasure::parseUnitWord(const CString& text) const {
    // Skips a number in front: "12 m2" is looked up as "m2".
    const int wordAt = findNonNumeric(text);
    const CString word = wordAt < 0 ? CString() : text.Mid(wordAt).Trim();
    // A translated release shows names that aren't among the known words.
    const bool isOwnUnit = word.IsEmpty() || word.CompareNoCase(getUnitText(getUnit()).Trim()) == 0;
    return isOwnUnit ? getUnit() : kind_->unitOf(word);
}

// --- Areas

VyreStringArea::VyreStringArea(int precision, std::uint32_t unit, std::uint32_t unitScheme)
    : VyreMeasure(areas, VyreString(precision), unit, unitScheme) {}

VyreStringArea::VyreStringArea(const CString& prefix, double value, const CString& suffix, int precision,
                               const CString& decimalSymbol)
    : VyreMeasure(areas, VyreString(prefix, value, suffix, precision, decimalSymbol), kSquareMetre, kStandardUnits) {}

VyreStringArea::VyreStringArea(const CString& prefix, const CString& suffix)
    : VyreMeasure(areas, VyreString(prefix, suffix), kSquareMetre, kStandardUnits) {}

VyreStringArea::VyreStringArea(double value, const IVyreAttributeBin& settings)
    : VyreStringArea(value, settingOf(settings, areaPrecision), settingOf(settings, areaUnit),
                     settingOf(settings, kSettingsFootToMeterConversion)) {
    // The base constructor got the number in drawing units; the power of 2 converts it as an area.
    // This needs the unit and scheme, which are set by then.
    VyreUnitConverter::convertUnitPowers(settingOf(settings, kSettingsDrawingUnit), 2, getUnitScheme(), getUnit(), 1,
                                         value);
    setValue(value);
    setRounding(settingOf(settings, areaRounding));
    setSuffix(getUnitText(getUnit()));
}

VyreStringArea::VyreStringArea(double value, int precision, std::uint32_t unit, std::uint32_t unitScheme)
    : VyreMeasure(areas, VyreString(value, precision), unit, unitScheme) {}

VyreArea::VyreArea(double value, const VyreFormatInfo& format, std::uint32_t unitScheme)
    : VyreStringArea(value, format.getPrecision(), format.getUnit(), unitScheme) {
    applyNumberFormat(format);
    // The suffix makes the unit visible, since toString adds no unit of its own.
    setSuffix(getUnitText(format.getUnit()));
}

// Accepts text in another known unit and stores it in this area's unit. Refused text leaves the
// number unchanged.
int VyreArea::setValueFromText(const CString& text) {
    return setFromTypedText(*this, text, getUnit());
}

double VyreArea::numberOf(const VyreArea& other) const {
    return numberInUnitOf(*this, other);
}

// --- Volumes

VyreStringVolume::VyreStringVolume(int precision, std::uint32_t unit, std::uint32_t unitScheme)
    : VyreMeasure(volumes, VyreString(precision), unit, unitScheme) {}

// There is no unit argument, so the value counts as cubic metres in standard units.
VyreStringVolume::VyreStringVolume(const CString& prefix, double value, const CString& suffix, int precision,
                                   const CString& decimalSymbol)
    : VyreMeasure(volumes, VyreString(prefix, value, suffix, precision, decimalSymbol), kCubicMetre, kStandardUnits) {}

VyreStringVolume::VyreStringVolume(const CString& prefix, const CString& suffix)
    : VyreMeasure(volumes, VyreString(prefix, suffix), kCubicMetre, kStandardUnits) {}

VyreStringVolume::VyreStringVolume(double value, const VyreFormatInfo& format, std::uint32_t unitScheme)
    : VyreStringVolume(value, format.getPrecision(), format.getUnit(), unitScheme) {
    applySymbols(format);
    setSuffix(getUnitText(format.getUnit()));
}

VyreStringVolume::VyreStringVolume(double value, int precision, std::uint32_t unit, std::uint32_t unitScheme)
    : VyreMeasure(volumes, VyreString(value, precision), unit, unitScheme) {}

VyreVolume::VyreVolume(double value, const VyreFormatInfo& format, std::uint32_t unitScheme)
    : VyreStringVolume(value, format, unitScheme) {
    // The base constructor has already applied the format's symbols and set the suffix.
    applyNumberFormat(format);
}

// Sets no suffix, unlike the constructor from a format.
VyreVolume::VyreVolume(double value, int precision, std::uint32_t unit, std::uint32_t unitScheme)
    : VyreStringVolume(value, precision, unit, unitScheme) {}

VyreVolume::VyreVolume(const CString& text, int precision, std::uint32_t unit, std::uint32_t unitScheme)
    : VyreStringVolume(precision, unit, unitScheme) {
    // Needs the unit and scheme from the base constructor, because the typed number is converted
    // into that unit.
    VyreVolume::setValueFromText(text);
}

int VyreVolume::setValueFromText(const CString& text) {
    return setFromTypedText(*this, text, getUnit());
}

// Returns the other volume's number in this volume's unit and scheme and changes neither object.
double VyreVolume::numberOf(const VyreVolume& other) const {
    return numberInUnitOf(*this, other);
}
