/*
 * Converts quantities between the number an attribute stores and the text a user sees or types.
 * Rainfall intensity and flow take their unit from whether the drawing's linear unit is metric,
 * whereas a duration takes its unit from the format settings. Durations are stored in hours, so
 * formatting converts from hours and parsing converts back to them. A typed flow is first read as
 * a plain number in metres or feet and then converted to the drawing's unit.
 */
#include "typeinfo/QuantityTypeInfos.h"

#include "attributes/IVyreAttributeBin.h"
#include "settings/base/DrawingSettings.h"
#include "settings/base/SettingIds.h"
#include "text/Words.h"
#include "typeinfo/Refusal.h"
#include "units/VyreQuantity.h"
#include "units/VyreTime.h"

VYRE_DEFINE_TYPE_INFO_CLASS(VyreAttributeTypeInfoArea, VyreAttributeTypeInfoDouble, 21091)
VYRE_DEFINE_TYPE_INFO_CLASS(VyreAttributeTypeInfoVolume, VyreAttributeTypeInfoDouble, 21107)

static bool isMetric(OxDbDatabase* drawing) {
    return VyreUnitConverter::isMetricUnit(VyreUnitConverter::getDrawingLinearUnit(drawing, true));
}

std::uint32_t VyreAttributeTypeInfoRainfallIntensity::getFormatValue(std::uint32_t component,
                                                                     const IVyreAttributeBin* bin) const {
    // The drawing decides only the unit component. The base class answers for the other
    // components.
    if (component != kUnitComponent) return VyreMeasuredTypeInfo::getFormatValue(component, bin);
    const bool metric = isMetric(bin ? bin->database() : nullptr);
    return VyreFormatInfo::builtinUnitToSettingsUnit(metric ? kMillimetre : kInch);
}

// --- flows ---

VyreFormatInfo VyreAttributeTypeInfoFlow::getObjectFormat(OxDbObjectId object) const {
    static const VyreAttributeTypeInfoDouble plainNumber;
    VyreFormatInfo format = plainNumber.getFormatInfo(object);
    // This replaces the unit from the plain number's settings and leaves the rest of that format
    // as it was.
    format.setUnit(isMetric(object.database()) ? kMetre : kFoot);
    return format;
}

// Ignores the caller's format and builds one from the ambient settings. The unit then comes from
// the same metric test that parseValue uses for typed text.
CString VyreAttributeTypeInfoFlow::formatValue(const VyreAttribute& value, const VyreFormatInfo&,
                                               OxDbDatabase* drawing) const {
    return VyreMeasuredTypeInfo::formatValue(value, getObjectFormat(getAmbientSettingsNodeId(drawing)), drawing);
}

bool VyreAttributeTypeInfoFlow::parseValue(const CString& text, VyreAttribute& value, OxDbObjectId object,
                                           CString* message) const {
    const std::uint32_t ownUnit = isMetric(object.database()) ? kMetre : kFoot;
    CString typed = text;
    // Users may type the unit after the number. Remove the unit, because the rest of the text is read as a plain
    // number.
    if (const CString name = VyreFlow::getUnitName(ownUnit); typed.Right(name.GetLength()) == name)
        typed = typed.Left(typed.GetLength() - name.GetLength());
    // The base parser puts the typed number into `value`, still in metres or feet. The steps below
    // read it back, convert it and store it again, so they must follow a successful parse.
    if (!VyreAttributeTypeInfoDouble::parseValue(typed, value, object, message)) return false;
    const auto [unit, scheme] = VyreUnitConverter::getDrawingUnits(object.database(), true);
    double number = value.getNumber();
    VyreUnitConverter::convertTypedNumber(ownUnit, scheme, unit, number);
    storeNumber(value, number);
    return true;
}

// --- durations ---

VyreAttributeTypeInfoTime::VyreAttributeTypeInfoTime(std::uint32_t rangeMode) : VyreAttributeTypeInfoDouble(rangeMode) {
    setUp(
        {.editor = kTextEditor, .settingsGroup = kTimeSettings, .unitSettingId = kTimeSettings | VyreFormatPart::Unit});
    setUnitAwareness(UnitAwareness::Always);
}

static VyreTime timeOf(const VyreAttribute& value, const VyreFormatInfo& format) {
    return VyreTime(VyreTime::convertTime(value.getNumber(), kHour, format.getUnit(), nullptr), format);
}

CString VyreAttributeTypeInfoTime::formatValueForObject(const VyreAttribute& value, OxDbObjectId object) const {
    if (!object.isValid()) return {};
    const VyreFormatInfo format = getShownFormat(object);
    return convertCase(timeOf(value, format).toString(), format.getCaseCode());
}

CString VyreAttributeTypeInfoTime::formatValue(const VyreAttribute& value, const VyreFormatInfo& format,
                                               OxDbDatabase*) const {
    return convertCase(timeOf(value, format).formatValue(), format.getCaseCode());
}

// Works in the opposite direction to timeOf: 90 typed as minutes is stored as 1.5. `value` changes
// only after both the reading and the conversion have succeeded.
bool VyreAttributeTypeInfoTime::parseValue(const CString& text, VyreAttribute& value, OxDbObjectId object,
                                           CString* message) const {
    if (!object.isValid()) return false;
    const std::uint32_t ownUnit = getFormatInfo(object).getUnit();
    // If the settings give 0 as the unit, hours are used, which is also the unit of the stored
    // number.
    const VyreTime time(0, 3, ownUnit ? ownUnit : kHour);
    double number = 0;
    std::uint32_t unit = kUnitNone;
    CString reason;
    if (time.parseText(text, &number, &unit, &reason)) return refuse(message, reason);
    number = VyreTime::convertTime(number, unit, kHour, &reason);
    // convertTime reports a failure through `reason`, so the text is tested here and not the
    // number.
    if (!reason.IsEmpty()) return refuse(message, reason);
    storeNumber(value, number);
    return true;
}

const VyreEnumMapStatic* VyreAttributeTypeInfoTime::getFormatComponentEnumMap() const {
    return cachedMap(kComponentList, {kUnitComponent, kPrecisionComponent, kRoundingComponent});
}
const VyreEnumMap* VyreAttributeTypeInfoTime::getUnitEnumMap() const {
    return cachedMap(kUnitList, {kSecond, kMinute, kHour, kDay, kYear});
}
