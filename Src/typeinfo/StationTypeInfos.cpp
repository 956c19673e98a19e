/*
 * Formats, reads and validates stations, which are stored as numbers in the drawing's unit.
 * Formatting converts a number to the unit of the format and lets VyreStation build the text,
 * while parsing runs the other way and also understands interval notation. The derived station
 * class shows a number that is calculated from an equation source, and validates against that
 * source. Both of these go through hooks that are set at run time, so without a hook the station
 * is shown unchanged and the equation check is skipped.
 */
#include "typeinfo/StationTypeInfos.h"

#include <algorithm>
#include <cmath>

#include "runtime/UnloadingModule.h"
#include "settings/base/DrawingSettings.h"
#include "settings/base/SettingIds.h"
#include "typeinfo/Refusal.h"
#include "typeinfo/UnitChoices.h"
#include "units/VyreStation.h"

VYRE_DEFINE_TYPE_INFO_CLASS(VyreAttributeTypeInfoStation, VyreAttributeTypeInfoDouble, 20144)

static ModuleHook<VyreStationCheck> stationCheck;
// Both hooks can be empty, so the code that calls one must test it first.
static ModuleHook<VyreStationDerivation> stationDerivation;

void setStationCheckHook(VyreStationCheck check) {
    stationCheck = check;
}
VyreStationCheck getStationCheckHook() {
    return stationCheck;
}
void setStationDerivationHook(VyreStationDerivation derivation) {
    stationDerivation = derivation;
}

VyreAttributeTypeInfoStation::VyreAttributeTypeInfoStation(bool picksOtherStation, std::uint32_t rangeMode,
                                                           OxDbObjectId equationSource)
    : VyreAttributeTypeInfoDouble(rangeMode), equationSource_(equationSource) {
    setUp({.editor = kUnitEditor,
           .settingsGroup = kStationSettings,
           .unitSettingId = kStationSettings | VyreFormatPart::Unit,
           .callback = picksOtherStation ? kPickOtherStation : kPickStation});
    // The range is symmetrical around 0, so it includes negative stations.
    range_ = {-vyreNumberLimit, vyreNumberLimit};
    setUnitAwareness(UnitAwareness::Always);
}

const VyreEnumMapStatic* VyreAttributeTypeInfoStation::getFormatComponentEnumMap() const {
    return cachedMap(kComponentList,
                     {kUnitComponent, kNumberFormComponent, kPrecisionComponent, kRoundingComponent,
                      kDecimalSymbolComponent, kGroupingSymbolComponent, kGroupingComponent, kSignComponent,
                      kStationSymbolComponent, kStationSymbolPositionComponent, kDropZeroFractionComponent,
                      kDropLeadingZerosComponent, kMinimumWidthComponent, kOutputComponent});
}
const VyreEnumMap* VyreAttributeTypeInfoStation::getUnitEnumMap() const {
    return cachedMap(kUnitList, UnitChoices::stations);
}
const VyreEnumMap* VyreAttributeTypeInfoStation::getUnitFormatEnumMap() const {
    return cachedMap(kNumberFormList, {kStationForm, kStationIntervalForm, kDecimalForm});
}
const VyreEnumMap* VyreAttributeTypeInfoStation::getFormatEnumMap2609() const {
    return cachedMap(kOutputList, {kWholeText, kLeftOfDecimalSymbol, kRightOfDecimalSymbol, kDecimalSymbolOnly,
                                   kLeftOfStationSymbol, kRightOfStationSymbol, kBetweenSymbols, kStationSymbolOnly});
}

// --- formatting and reading ---

// Returns the text of a station, optionally with its suffix. Returns an empty string if the format's unit isn't a unit
// of length.
static CString textOf(double station, const VyreFormatInfo& format, OxDbDatabase* drawing, double parameter,
                      bool withSuffix) {
    // `station` is a copy that the conversion changes in place, from the drawing's unit to the
    // unit of the format. A status other than 0 means that the conversion failed.
    const auto [unit, scheme] = VyreUnitConverter::getDrawingUnits(drawing, true);
    if (VyreUnitConverter::convertSettingsUnits(unit, scheme, format.getUnit(), station)) return {};
    const VyreStation shown(station, format, scheme, format.getStationIndexCode(), parameter);
    CString text;
    shown.formatNumber(text);
    return withSuffix ? text + shown.getSuffix() : text;
}

// Returns the number without its suffix, unlike formatStation. The units are those of the database
// that owns the ambient settings, and without valid settings the text is empty.
CString VyreAttributeTypeInfoStation::formatValue(const VyreAttribute& value, const VyreFormatInfo& format,
                                                  OxDbDatabase* drawing) const {
    const OxDbObjectId settings = getAmbientSettingsNodeId(drawing);
    return settings.isValid() ? textOf(value.getNumber(), format, settings.database(), parameter_, false) : CString();
}

CString VyreAttributeTypeInfoStation::formatStation(const VyreAttribute& value, OxDbObjectId object,
                                                    bool inIntervals) const {
    if (!object.isValid()) return {};
    VyreFormatInfo format = getShownFormat(object);
    // This changes only the local copy of the format, so the interval form applies to this one
    // text and the settings keep their own form.
    if (inIntervals) format.setFormatCode(kStationIntervalForm);
    return textOf(value.getNumber(), format, object.database(), parameter_, true);
}

// Converts a station in interval notation to a distance. For example, "6+13.45" is 6 major intervals and 13.45.
static double distanceOf(const VyreStation& station, std::u16string_view typed, double interval) {
    constexpr std::u16string_view digits = u"0123456789";
    const double number = station.getStation();
    // Skips the leading text, so that a digit or a mark in it isn't taken for part of the station.
    typed.remove_prefix(station.getLeadingText().GetLength());
    // Users can type "+", "-" or "_" instead of the symbol from the settings. A mark before the first digit is a sign.
    const CString symbols = u"+-_" + station.getStationSymbol();
    // The search starts at the first digit, which skips a sign. In "-6+13.45" it finds the "+" and
    // not the "-".
    const std::size_t at = typed.find_first_of(symbols.View(), typed.find_first_of(digits));
    const std::size_t first = typed.find_first_of(digits, at);
    // Without a symbol after the first digit, or without digits after that symbol, there are no
    // intervals to count and the number is used as it is. A search that starts at npos also ends
    // here.
    if (first == typed.npos) return number;
    // If the digits run to the end of the text, the search returns npos, and std::min turns that
    // into the text's length.
    const std::size_t last = std::min(typed.find_first_not_of(digits, first), typed.size());
    // The number of digits between the symbol and the decimal symbol shows where the number has to
    // be split. In "6+13.45" there are two digits, so `place` is 100 and 613.45 splits into 6 and
    // 13.45. With an interval of 20, the result is 6 * 20 + 13.45 = 133.45. Both trunc and fmod
    // keep the sign, so -613.45 gives -133.45.
    const double place = std::pow(10, last - first);
    return std::trunc(number / place) * interval + std::fmod(number, place);
}

bool VyreAttributeTypeInfoStation::parseValue(const CString& text, VyreAttribute& value, OxDbObjectId object,
                                              CString* message) const {
    if (!object.isValid()) return false;
    const auto [drawingUnit, scheme] = VyreUnitConverter::getDrawingUnits(object.database(), true);
    const VyreFormatInfo format = getObjectFormat(object);
    VyreStation station(0, format, scheme, format.getStationIndexCode(), noParameter);
    station.setDatabase(object.database());
    CString reason;  // if `parseWithMarker` gets no string for the reason, it accepts invalid text
    if (station.parseWithMarker(text, u" ", &reason)) return refuse(message, reason);
    // Interval notation needs a positive interval length in parameter_. Without one, the parsed
    // number is taken as the station even if the settings ask for intervals.
    const bool inIntervals = format.getFormatCode() == kStationIntervalForm && parameter_ > 0;
    double number = inIntervals ? distanceOf(station, text, parameter_) : station.getStation();
    // The unit of the parsed station takes priority. If it is 0, the number is taken to be in the
    // drawing's unit already.
    const std::uint32_t unit = station.getUnit() ? station.getUnit() : drawingUnit;
    // A status other than 0 is a failure, and it also selects the text that explains the refusal.
    // `value` is still unchanged at this point.
    if (const int status = VyreUnitConverter::convertTypedNumber(unit, scheme, drawingUnit, number))
        return refuse(message, VyreUnitConverter::getUnitKindName(status));
    storeNumber(value, number);
    return true;
}

// --- station equations ---

bool VyreAttributeTypeInfoStation::validateStation(VyreAttribute& value, OxDbObjectId object,
                                                   const OxDbObjectId& equationSource, CString* message,
                                                   bool asksEquations, std::uintptr_t word,
                                                   const OxDbObjectId& other) const {
    // The ordinary number check comes first, so the hook never sees a number that this check
    // refuses.
    if (!VyreAttributeTypeInfoDouble::validateValue(value, object, message, noTyping)) return false;
    if (!asksEquations || !stationCheck) return true;
    double station = value.getNumber();
    std::uint64_t scratch = 0;
    const bool exists = stationCheck(equationSource, station, scratch, object, word, other);
    // The hook works on a local number, which is stored back whether or not the check succeeds. A
    // caller that must keep its value has to pass a copy.
    storeNumber(value, station);
    return exists;
}

bool VyreAttributeTypeInfoDerivedStation::validateValue(const VyreAttribute& value, OxDbObjectId object,
                                                        CString* message, char16_t typed) const {
    OxDbObjectId source;
    getEquationSource(source);
    // Without an equation source there is nothing to check against, so the station is validated
    // like an ordinary one.
    if (source.isNull()) return VyreAttributeTypeInfoStation::validateValue(value, object, message, typed);
    // validateStation can write to its value, but this value is const. The copy takes any change
    // and is then dropped, so validation leaves the caller's number as it was.
    VyreAttribute checked(value);
    return validateStation(checked, object, source, message, true, 0, {});
}

// Returns a copy of the value for display. The copy holds the derived station only if there is a
// source, the hook is set and the hook succeeds. Otherwise it keeps the original number. The
// stored value itself isn't changed.
VyreAttribute VyreAttributeTypeInfoDerivedStation::derived(const VyreAttribute& value) const {
    VyreAttribute shown(value);
    OxDbObjectId source;
    getEquationSource(source);
    double station = 0;
    if (!source.isNull() && stationDerivation && stationDerivation(source, value.getNumber(), station))
        storeNumber(shown, station);
    return shown;
}

CString VyreAttributeTypeInfoDerivedStation::formatValue(const VyreAttribute& value, const VyreFormatInfo& format,
                                                         OxDbDatabase* drawing) const {
    return VyreAttributeTypeInfoStation::formatValue(derived(value), format, drawing);
}
CString VyreAttributeTypeInfoDerivedStation::formatValueForObject(const VyreAttribute& value,
                                                                  OxDbObjectId object) const {
    return formatStation(derived(value), object, false);
}
