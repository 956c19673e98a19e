/*
 * Handles elevations, including points that have none, and heights on a plotted sheet. A missing
 * elevation is stored as the number noElevation, and each method of
 * VyreAttributeTypeInfoElevationPoint tests for it before it passes the work on. Plot heights have
 * either a rule, whose bounds are worked out anew for the units of each drawing, or fixed bounds
 * given to setRange. Parsing rounds plot heights to what is shown, and validation rounds the
 * bounds in the same way, so formatting, parsing and validation depend on each other.
 */
#include "typeinfo/DistanceTypeInfos.h"

#include <algorithm>
#include <limits>

#include "attributes/IVyreAttributeBin.h"
#include "database/OxDbDatabase.h"
#include "database/OxDbObject.h"
#include "host/OxDbHostApplicationServices.h"
#include "settings/base/DrawingSettings.h"
#include "settings/base/SettingIds.h"
#include "typeinfo/Refusal.h"
#include "units/VyreStringLinear.h"

VYRE_DEFINE_TYPE_INFO_CLASS(VyreAttributeTypeInfoDistance, VyreAttributeTypeInfoDouble, 21097)
VYRE_DEFINE_TYPE_INFO_CLASS(VyreAttributeTypeInfoDimension, VyreAttributeTypeInfoDistance, 21095)
VYRE_DEFINE_TYPE_INFO_CLASS(VyreAttributeTypeInfoCoordinate, VyreAttributeTypeInfoDouble, 21094)
VYRE_DEFINE_TYPE_INFO_CLASS(VyreAttributeTypeInfoElevation, VyreAttributeTypeInfoDouble, 21098)

// --- elevations ---

static constexpr double noElevation = -1e20;

// A single dot means the same as empty text here.
bool VyreAttributeTypeInfoElevation::parseValue(const CString& text, VyreAttribute& value, OxDbObjectId object,
                                                CString* message) const {
    return VyreAttributeTypeInfoDistance::parseValue(text == u"." ? CString() : text, value, object, message);
}

// Empty text is stored as noElevation and never reaches the distance parser.
bool VyreAttributeTypeInfoElevationPoint::parseValue(const CString& text, VyreAttribute& value, OxDbObjectId object,
                                                     CString* message) const {
    if (!text.IsEmpty()) return VyreAttributeTypeInfoElevation::parseValue(text, value, object, message);
    storeNumber(value, noElevation);
    return true;
}

// The missing elevation is accepted before the range check, since -1e20 would fall outside
// ordinary bounds.
bool VyreAttributeTypeInfoElevationPoint::validateValue(const VyreAttribute& value, OxDbObjectId object,
                                                        CString* message, char16_t typed) const {
    return value.getNumber() == noElevation ||
           VyreAttributeTypeInfoElevation::validateValue(value, object, message, typed);
}

CString VyreAttributeTypeInfoElevationPoint::formatValue(const VyreAttribute& value, const VyreFormatInfo& format,
                                                         OxDbDatabase* drawing) const {
    if (value.getNumber() == noElevation) return {};
    return VyreAttributeTypeInfoElevation::formatValue(value, format, drawing);
}

CString VyreAttributeTypeInfoElevationPoint::formatValueForObject(const VyreAttribute& value,
                                                                  OxDbObjectId object) const {
    if (value.getNumber() == noElevation) return {};
    return VyreAttributeTypeInfoElevation::formatValueForObject(value, object);
}

VyreUnitConversion VyreAttributeTypeInfoElevationPoint::convertUnits(VyreAttribute& value, const VyreFormatInfo& format,
                                                                     OxDbDatabase* drawing) const {
    // The marker must not be scaled. Converted from feet to metres it would become -3.048e19, and
    // the comparisons with noElevation would no longer recognise it.
    if (value.getNumber() == noElevation) return VyreUnitConversion::NothingToConvert;
    return VyreAttributeTypeInfoElevation::convertUnits(value, format, drawing);
}

// --- heights on a plotted sheet ---

namespace {

constexpr std::uint32_t showsInchFractions = kSettingsPlottedTextDisplayType;

// Prefers the units set in the drawing. Failing that, the measurement flag of the drawing, or of
// the working drawing if none was given, chooses between metres and feet. Without any drawing the
// unit is the metre.
VyreDrawingUnits unitsOf(OxDbDatabase* drawing) {
    if (const auto units = readDrawingUnits(drawing, true)) return *units;
    if (!drawing) drawing = oxdbHostApplicationServices()->workingDatabase();
    return {.linearUnit = !drawing || drawing->measurement() ? kMetre : kFoot};
}

// Returns the range of allowed heights in the drawing's unit. It reaches from -10 to 10 metres, without the numbers
// that the rule forbids.
VyreNumberRange<double> plotHeightRange(std::uint32_t rule, const VyreDrawingUnits& drawing) {
    const bool isMetric = VyreUnitConverter::isMetricUnit(drawing.linearUnit);
    // 32.80839895013124 feet are 10 metres. The limit is then converted to the drawing's own unit,
    // so a drawing in millimetres gets 10000.
    double limit = isMetric ? 10 : 32.80839895013124;
    VyreUnitConverter::convertSettingsUnits(isMetric ? kMetre : kFoot, drawing.scheme, drawing.linearUnit, limit);
    // Stands in for "more than 0" under the rules that forbid 0. It is 0.01 mm, or about 0.0004
    // inches, so it doesn't round to 0 with the two or four decimals that getFormatValue returns.
    const double smallest = limit / 1e6;
    return {rule == kNotNegative ? 0
            : rule == kPositive  ? smallest
                                 : -limit,
            rule == kNotPositive ? 0
            : rule == kNegative  ? -smallest
                                 : limit};
}

}  // namespace

VyreAttributeTypeInfoPlotHeight::VyreAttributeTypeInfoPlotHeight(std::uint32_t rule)
    : VyreMeasuredTypeInfo(VyreMeasured::PlotHeight, rule), rule_(rule) {
    // These bounds fit the working drawing only. As long as rule_ holds a rule other than
    // kWithinBounds, validateValue works out the bounds for the object's drawing instead.
    range_ = plotHeightRange(rule, unitsOf(nullptr));
    setRangeMode(kWithinBounds);
}

// Explicit bounds replace the rule. Without the change of rule_, validateValue would go on using
// the range of the rule and ignore these bounds.
void VyreAttributeTypeInfoPlotHeight::setRange(double minimum, double maximum, bool minimumInclusive,
                                               bool maximumInclusive) {
    VyreMeasuredTypeInfo::setRange(minimum, maximum, minimumInclusive, maximumInclusive);
    rule_ = kWithinBounds;
}

// Supplies the unit and the precision from the drawing that the bin belongs to: millimetres with
// two decimals or inches with four. Other components, and calls without a bin, are left to the
// base class.
std::uint32_t VyreAttributeTypeInfoPlotHeight::getFormatValue(std::uint32_t component,
                                                              const IVyreAttributeBin* bin) const {
    if (!bin || (component != kUnitComponent && component != kPrecisionComponent))
        return VyreMeasuredTypeInfo::getFormatValue(component, bin);
    // A bin that is a database object is asked for the drawing of that object, other bins for
    // their own.
    const OxDbObject* const owner = bin->asDbObject();
    const VyreDrawingUnits units = unitsOf(owner ? owner->database() : bin->database());
    const bool isMetric = VyreUnitConverter::isMetricUnit(units.linearUnit);
    // Precision codes count up from kNoDecimals, so adding 2 means two decimals.
    if (component == kPrecisionComponent) return kNoDecimals + (isMetric ? 2 : 4);
    return VyreFormatInfo::builtinUnitToSettingsUnit(isMetric ? kMillimetre : kInch);
}

CString VyreAttributeTypeInfoPlotHeight::formatValueForObject(const VyreAttribute& value, OxDbObjectId object) const {
    CString text;
    if (!object.isValid() || formatValueByEnumMap(text, value, object)) return text;
    const VyreFormatInfo format = getShownFormat(object);
    // The conversion works on a copy, because convertUnits changes the attribute it is given and
    // the caller's value must stay in the drawing's unit.
    VyreAttribute shown(VyreAttribute::kDOUBLE);
    storeNumber(shown, value.getNumber());
    convertUnits(shown, format, object.database());
    VyreDistance height(shown.getNumber(), format, kStandardUnits);
    if (format.getUnit() == kInch && readObjectSetting(object, showsInchFractions).value<std::int32_t>())
        height.setNumberFormat(1);
    return height.toString();
}

CString VyreAttributeTypeInfoPlotHeight::formatValue(const VyreAttribute& value, const VyreFormatInfo& format,
                                                     OxDbDatabase* drawing) const {
    CString text;
    if (formatValueByEnumMap(text, value, format, drawing)) return text;
    return VyreMeasuredTypeInfo::formatValue(value, format, drawing);
}

// Words from the enum map come first. Other text is parsed, formatted and parsed again, so that
// the stored height equals the one shown: with two decimals, 2.346 mm is stored as 2.35 mm. If the
// first parse fails, the second doesn't run.
bool VyreAttributeTypeInfoPlotHeight::parseValue(const CString& text, VyreAttribute& value, OxDbObjectId object,
                                                 CString* message) const {
    return parseValueByEnumMap(text, value) ||
           (VyreMeasuredTypeInfo::parseValue(text, value, object, message) &&
            VyreMeasuredTypeInfo::parseValue(formatValueForObject(value, object), value, object, message));
}

bool VyreAttributeTypeInfoPlotHeight::validateValue(const VyreAttribute& value, OxDbObjectId object, CString* message,
                                                    char16_t typed) const {
    if (validateValueByEnumMap(value, object, message, typed)) return true;
    if (object.isNull()) object = getAmbientSettingsNodeId(nullptr);
    // The bounds of a rule depend on the drawing's units, so they can't be worked out without an
    // object. Fixed bounds don't need one for this.
    if (!object.isValid() && rule_ != kWithinBounds) return false;
    if (value.kind() != VyreAttribute::kDOUBLE) return refuseKind(message, u"kDOUBLE", value);
    const double number = value.getNumber();
    // Has to come before the range check, because showBound clamps the bounds to finite numbers.
    if (isInfinityAllowed() && number == std::numeric_limits<double>::infinity()) return true;

    // Typed heights are rounded to the decimals that are shown. Round the bounds in the same way, so that users can
    // type them.
    VyreNumberRange<double> range =
        rule_ == kWithinBounds ? range_ : plotHeightRange(rule_, unitsOf(object.database()));
    // Whether a bound itself is allowed always comes from range_, even if the numbers were just
    // worked out from the rule.
    range.minimumInclusive = range_.minimumInclusive;
    range.maximumInclusive = range_.maximumInclusive;
    RangeTexts texts;
    // Replaces a bound by the number that its shown text parses to and keeps the text for the
    // message. In a drawing in feet, the upper limit of 32.80839895 feet is 393.7007874 inches,
    // shown with four decimals as 393.7008. Typing that gives 32.8084 feet, slightly more than the
    // exact limit, and would be refused if the bound weren't rounded too.
    const auto showBound = [&](double& bound, CString& text) {
        VyreAttribute shown(value);
        storeNumber(shown, std::clamp(bound, -vyreNumberLimit, vyreNumberLimit));
        text = formatValueForObject(shown, object);
        parseValue(text, shown, object, nullptr);
        bound = shown.getNumber();
    };
    showBound(range.minimum, texts.minimum);
    showBound(range.maximum, texts.maximum);
    if (range.contains(number)) return checkDigits(value, message);
    if (message) {
        texts.value = formatValueForObject(value, object);
        explainRange(value, texts, *message);
    }
    return false;
}
