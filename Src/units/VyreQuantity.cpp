/*
 * Handles numbers with a unit for flow, velocity, acceleration and pressure in one class. What
 * sets them apart is in constant `Kind` records: unit names, words for look-up, default units and
 * parsing rules. The object points to its record, and the methods ask it instead of branching by
 * kind. Metre and foot may stand for a kind's own unit, so `countedUnit` has to translate the
 * stored unit before a conversion.
 */
#include "units/VyreQuantity.h"

#include "Utils/ModuleText.h"
#include "text/Characters.h"
#include "units/NumberParsing.h"
#include "units/UnitQuantity.h"
#include "units/UnitWordTable.h"
#include "units/VyreFormatInfo.h"

struct VyreQuantity::Kind {
    // The words for each unit. The first one is the unit's name. `words` returns the same words for look-ups.
    std::span<const UnitWords> names;
    // A function rather than a table, so that the records can be constants and a table is built at
    // its first use.
    const UnitWordTable& (*words)();
    const char16_t* beforeName = u"";
    std::uint32_t imperialUnit = kFoot;
    std::uint32_t metricUnit = kMetre;
    // The units that metre and foot stand for. `setDefaultFormat` sets metre or foot.
    std::uint32_t perMetre = kMetre;
    std::uint32_t perFoot = kFoot;
    // Set if the unit words may contain the fraction separator, as in "ft/s", or a decimal symbol. Typed text may then
    // also have blanks around it.
    bool hasCompoundWords = false;
    bool takesMissingBlank = true;
};

namespace {

// Metre and foot have rows here because `nameOf` looks for the unit as stored, not for the one it
// stands for.
constexpr UnitWords flowNames[] = {
    {kCubicMetrePerSecond, 19506}, {kMetre, 19506}, {kCubicFootPerSecond, 19505}, {kFoot, 19505}};
// `nameOf` takes the first row of a unit, so the second row of each unit adds words for look-up
// without changing the displayed name.
constexpr UnitWords velocityWords[] = {{kMetrePerSecond, 21153},        {kKilometrePerHour, 21135},
                                       {kFootPerSecond, 21123},         {kMilePerHour, 21165},
                                       {kMetrePerSecond, 21154, 21164}, {kKilometrePerHour, 21136, 21146},
                                       {kFootPerSecond, 21124, 21131},  {kMilePerHour, 21166, 21171}};
constexpr UnitWords accelerationNames[] = {{kMetrePerSecondSquared, 21313}, {kFootPerSecondSquared, 21312}};
constexpr UnitWords pressureNames[] = {
    {kPoundPerSquareInch, 21300}, {kBar, 21301}, {kPascal, 21302}, {kKilopascal, 21303}, {kMegapascal, 21304}};

template <const auto& words, char16_t before = 0>
const UnitWordTable& wordTable() {
    constexpr char16_t text[] = {before, 0};
    static const UnitWordTable table(words, text);
    return table;
}

}  // namespace

// The blank passed to `wordTable` and the one in `beforeName` must match, so that typed text is
// looked up with the same words that are displayed.
constinit const VyreQuantity::Kind VyreQuantity::flows = {.names = flowNames,
                                                          .words = wordTable<flowNames, u' '>,
                                                          .beforeName = u" ",
                                                          .perMetre = kCubicMetrePerSecond,
                                                          .perFoot = kCubicFootPerSecond};
constinit const VyreQuantity::Kind VyreQuantity::velocities = {.names = velocityWords,
                                                               .words = wordTable<velocityWords>,
                                                               .perMetre = kMetrePerSecond,
                                                               .perFoot = kFootPerSecond,
                                                               .hasCompoundWords = true};
constinit const VyreQuantity::Kind VyreQuantity::accelerations = {.names = accelerationNames,
                                                                  .words = wordTable<accelerationNames>,
                                                                  .perMetre = kMetrePerSecondSquared,
                                                                  .perFoot = kFootPerSecondSquared,
                                                                  .takesMissingBlank = false};
// `perMetre` and `perFoot` keep their defaults, as the default units here are real pressure units
// and need no translation.
constinit const VyreQuantity::Kind VyreQuantity::pressures = {.names = pressureNames,
                                                              .words = wordTable<pressureNames>,
                                                              .imperialUnit = kPoundPerSquareInch,
                                                              .metricUnit = kKilopascal,
                                                              .hasCompoundWords = true};

VyreQuantity::VyreQuantity(const Kind& kind, double value, const VyreFormatInfo& format, std::uint32_t unitScheme)
    : VyreQuantity(kind, value, format.getPrecision(), format.getUnit(), unitScheme) {
    applyNumberFormat(format);
    // A unit without a row has an empty name and so gets no suffix.
    setSuffix(nameOf(kind, unit_));
}

void VyreQuantity::setDefaultFormat(int unitSystem) {
    setDefaultUnit(*this, unitSystem, kind_->imperialUnit, kind_->metricUnit);
}

CString VyreQuantity::nameOf(const Kind& kind, std::uint32_t unit) {
    for (const UnitWords& row : kind.names)
        if (row.unit == unit) return CString(kind.beforeName) + vyreText(row.firstTextId);
    return {};
}

CString VyreQuantity::getUnitText(std::uint32_t unit) const {
    return nameOf(*kind_, unit);
}

std::uint32_t VyreQuantity::countedUnit() const {
    // For a flow, metre counts as cubic metre per second. A unit such as `kKilopascal` passes
    // through unchanged.
    return unit_ == kMetre ? kind_->perMetre : unit_ == kFoot ? kind_->perFoot : unit_;
}

double VyreQuantity::convertedNumberOf(const VyreQuantity& other) const {
    // Both units are translated first; otherwise a flow stored as metre would be converted as a
    // length. The two objects must be of the same kind.
    return convertedNumber(other.getValue(), {other.countedUnit(), other.unitScheme_}, {countedUnit(), unitScheme_});
}

void VyreQuantity::setFromPoints(const OxGePoint3d& from, const OxGePoint3d& to, const double& time) {
    // The time must not be 0. Points 30 apart with a time of 2 give 15; no unit is converted.
    setValue(from.distanceTo(to) / time);
}

int VyreQuantity::setValueFromText(const CString& text) {
    return setFromTypedText(*this, text, countedUnit());
}

int VyreQuantity::getTextKind(const CString& text) const {
    const int kind = VyreString::getTextKind(text);
    if (!kind_->hasCompoundWords || kind != 1) return kind;
    if (findNonNumeric(text) == 0) return 2;
    // A fraction separator that isn't next to a digit belongs to a unit word.
    const int at = text.Find(getFractionSeparator());
    if (at == 0 || at == text.GetLength() - 1) return 1;
    // In "12 ft/s" the neighbours are "t" and "s", which gives 0; "1/2" gives 1.
    return isDigit(text[at - 1]) || isDigit(text[at + 1]) ? 1 : 0;
}

int VyreQuantity::parseText(const CString& text, double* value, std::uint32_t* unit, CString* message) const {
    const bool compound = kind_->hasCompoundWords;
    const CString plain = plainNumberText(*this, compound ? CString(text).Trim() : text);
    // A unit word may contain a decimal symbol, so for compound words only one beside a digit
    // counts as part of the number.
    const int status =
        parseQuantity(*this, text, plain, compound ? hasSymbolBesideDigit : hasDecimalSymbol, value, unit, message);
    return refuseMissingUnit(status, *unit, message);
}

std::uint32_t VyreQuantity::parseUnitWord(const CString& text) const {
    const int wordAt = findNonNumeric(text);
    // A bare number is taken in the object's current unit.
    if (wordAt < 0) return getUnit();
    const std::u16string_view word = text.View().substr(wordAt);
    return kind_->takesMissingBlank ? kind_->words().findWithBlank(word) : kind_->words().find(word);
}
