/*
 * Shows, reads and checks angles that are stored in radians. A constant table entry for each kind
 * of angle supplies its range, settings group and choices, and VyreAngularTypeInfo does the common
 * work. To show a value, formatValue calls showAngle, which converts it to the unit of the format
 * and makes the text; to read one, parseValue calls readAngle, which reports the unit it found,
 * and converts the result back to radians. The derived classes replace these steps where
 * rotations, directions, azimuths or latitudes and longitudes differ.
 */
#include "typeinfo/AngleTypeInfos.h"

#include <cmath>
#include <limits>
#include <numbers>

#include "database/OxDbDatabase.h"
#include "settings/base/SettingIds.h"
#include "text/Words.h"
#include "typeinfo/MTextEscape.h"
#include "typeinfo/Refusal.h"
#include "units/KivNumberConstants.h"
#include "units/VyreAngle.h"
#include "units/VyreDirection.h"
#include "units/VyreLatLong.h"

VYRE_DEFINE_TYPE_INFO_CLASS(VyreAttributeTypeInfoAngle, VyreAttributeTypeInfoDouble, 21090)
VYRE_DEFINE_TYPE_INFO_CLASS(VyreAttributeTypeInfoRotation, VyreAttributeTypeInfoAngle, 21264)
VYRE_DEFINE_TYPE_INFO_CLASS(VyreAttributeTypeInfoDirection, VyreAttributeTypeInfoDouble, 21096)
VYRE_DEFINE_TYPE_INFO_CLASS(VyreAttributeTypeInfoAzimuth, VyreAttributeTypeInfoDouble, 21092)
VYRE_DEFINE_TYPE_INFO_CLASS(VyreAttributeTypeInfoLatitude, VyreAttributeTypeInfoDouble, 21104)
VYRE_DEFINE_TYPE_INFO_CLASS(VyreAttributeTypeInfoLongitude, VyreAttributeTypeInfoDouble, 21105)

using Codes = std::initializer_list<std::uint32_t>;

// Holds what differs between the kinds of angles. Type infos keep only a pointer to their Kind, so
// a Kind must outlive them; the ones defined below are static constants.
struct VyreAngularTypeInfo::Kind {
    VyreEditorKind editor;
    // Also determines the unit setting: the constructor combines it with kENUM to get the id of
    // that attribute.
    std::uint32_t settingsGroup;
    VyreHostCallbackIndex callback;
    // In radians, like the stored values, whatever unit is shown.
    double minimum, maximum;
    Codes components;
    Codes angleFormats;  // if empty, users can choose all formats
};

namespace {

constexpr double pi = std::numbers::pi, limit = KivNumberConstants::angleLimit,
                 convergenceLimit = KivNumberConstants::convergenceLimit;

// An initializer_list doesn't own its codes. These lists can be copied into the Kind constants
// because their arrays, being at namespace scope, last until the program ends. Azimuths have the
// same components as directions except for the two that drop zeros.
constexpr Codes
    angleComponents = {kUnitComponent,
                       kNumberFormComponent,
                       kPrecisionComponent,
                       kRoundingComponent,
                       kDecimalSymbolComponent,
                       kGroupingSymbolComponent,
                       kGroupingComponent,
                       kSignComponent,
                       kDropZeroFractionComponent,
                       kDropLeadingZerosComponent,
                       kOutputComponent},
    directionComponents = {kUnitComponent,           kNumberFormComponent,       kDirectionStyleComponent,
                           kPrecisionComponent,      kRoundingComponent,         kDecimalSymbolComponent,
                           kGroupingSymbolComponent, kGroupingComponent,         kDirectionComponent,
                           kCaseComponent,           kDropZeroFractionComponent, kDropLeadingZerosComponent,
                           kOutputComponent},
    azimuthComponents = {kUnitComponent,      kNumberFormComponent,    kDirectionStyleComponent, kPrecisionComponent,
                         kRoundingComponent,  kDecimalSymbolComponent, kGroupingSymbolComponent, kGroupingComponent,
                         kDirectionComponent, kCaseComponent,          kOutputComponent},
    latLongComponents = {
        kUnitComponent,          kNumberFormComponent,       kPrecisionComponent,        kRoundingComponent,
        kDecimalSymbolComponent, kGroupingSymbolComponent,   kGroupingComponent,         kDirectionComponent,
        kCaseComponent,          kDropZeroFractionComponent, kDropLeadingZerosComponent, kOutputComponent};
// Bearings and latitudes or longitudes offer only these formats. Angles and convergences have an
// empty list in their Kind, so getAngleFormatEnumMap falls back to the base class for them.
constexpr Codes bearingFormats = {kLettersAround, kNamesAround, kLettersAroundSpaced, kNamesAroundSpaced},
                latLongFormats = {kLetterBefore,     kNameBefore,        kLetterAfter,
                                  kNameAfter,        kSignOnly,          kLetterBeforeSpaced,
                                  kNameBeforeSpaced, kLetterAfterSpaced, kNameAfterSpaced};

}  // namespace

// clang-format off
constinit const VyreAngularTypeInfo::Kind
    VyreAngularTypeInfo::angles = {
        kUnitEditor, kAngleSettings, kPickAngle, -limit, limit, angleComponents, {}},
    VyreAngularTypeInfo::convergences = {
        kUnitEditor, kLatLongSettings, kPickAngle, -convergenceLimit, convergenceLimit, angleComponents, {}},
    VyreAngularTypeInfo::directions = {
        kUnitEditor, kDirectionSettings, kPickDirection, -limit, limit, directionComponents, bearingFormats},
    VyreAngularTypeInfo::azimuths = {
        kUnitEditor, kDirectionSettings, kPickDirection, 0, 2 * pi, azimuthComponents, bearingFormats},
    VyreAngularTypeInfo::latitudes = {
        kPlainUnitEditor, kLatLongSettings, kNoHostCallback, -pi / 2, pi / 2, latLongComponents, latLongFormats},
    VyreAngularTypeInfo::longitudes = {
        kPlainUnitEditor, kLatLongSettings, kNoHostCallback, -pi, pi, latLongComponents, latLongFormats};
// clang-format on

VyreAngularTypeInfo::VyreAngularTypeInfo(const Kind& kind, std::uint32_t rangeMode)
    : VyreAttributeTypeInfoDouble(rangeMode), kind_(&kind) {
    setUp({.editor = kind.editor,
           .settingsGroup = kind.settingsGroup,
           .unitSettingId = VyreAttribute::kENUM | kind.settingsGroup,
           .callback = kind.callback});
    // The base class constructor only gets the range mode, so the bounds are set here. For
    // latitudes they are -pi/2 and pi/2, which is -90° to 90°.
    range_ = {kind.minimum, kind.maximum};
    setUnitAwareness(UnitAwareness::UntilCopied);
}

const VyreEnumMapStatic* VyreAngularTypeInfo::getFormatComponentEnumMap() const {
    return cachedMap(kComponentList, kind_->components);
}
const VyreEnumMap* VyreAngularTypeInfo::getUnitEnumMap() const {
    return cachedMap(kUnitList, {kRadian, kDegree, kGrad});
}
const VyreEnumMap* VyreAngularTypeInfo::getUnitFormatEnumMap() const {
    return cachedMap(kNumberFormList,
                     {kDecimalForm, kDmsSymbols, kDmsSpacedSymbols, kDmsDecimal, kDmsDashes, kDmsSpaces});
}
const VyreEnumMap* VyreAngularTypeInfo::getAngleFormatEnumMap() const {
    return kind_->angleFormats.size() ? cachedMap(kAngleFormatList, kind_->angleFormats)
                                      : VyreAttributeTypeInfoDouble::getAngleFormatEnumMap();
}
const VyreEnumMap* VyreAngularTypeInfo::getFormatEnumMap2609() const {
    return cachedMap(kOutputList, {kWholeText, kLeftOfDecimalSymbol, kRightOfDecimalSymbol, kDecimalSymbolOnly,
                                   kDegreesOnly, kMinutesOnly, kSecondsOnly});
}

// --- functions for all kinds of angles ---

namespace {

// Returns an object whose functions convert angles between units. They don't use the angle that the object itself
// contains.
const VyreStringAngular& converter() {
    static const VyreStringAngular value(0);
    return value;
}

const CString& degreeSymbol() {
    // Loaded once and then kept. formatValueText searches for this symbol, and convergence angles
    // insert it.
    static const CString symbol = vyreText(20495);  // "°"
    return symbol;
}

}  // namespace

VyreUnitConversion VyreAngularTypeInfo::convertUnits(VyreAttribute& value, const VyreFormatInfo& format,
                                                     OxDbDatabase*) const {
    // Overwrites the radians with the number in the unit of the format: pi/2 becomes 90 if that
    // unit is kDegree. Callers that still need the radians must pass a copy.
    storeNumber(value, converter().convertAngleUnits(value.getNumber(), kRadian, format.getUnit()));
    return VyreUnitConversion::Done;
}

// Converts a temporary attribute, so the caller's angle stays in radians. Going through
// convertUnits means that a derived class that replaces it, such as the one for rotations, also
// changes the angle that is shown.
double VyreAngularTypeInfo::toShownAngle(double radians, const VyreFormatInfo& format, OxDbDatabase* drawing) const {
    VyreAttribute angle(VyreAttribute::kDOUBLE);
    storeNumber(angle, radians);
    convertUnits(angle, format, drawing);
    return angle.getNumber();
}

CString VyreAngularTypeInfo::formatValue(const VyreAttribute& value, const VyreFormatInfo& format,
                                         OxDbDatabase* drawing) const {
    return showAngle(value.getNumber(), format, drawing);
}

CString VyreAngularTypeInfo::formatValueForObject(const VyreAttribute& value, OxDbObjectId object) const {
    if (!object.isValid()) return {};
    // The format comes from the object's settings. The VyreAngle below only supplies the unit
    // suffix for that format, so its angle of 0 doesn't matter.
    const VyreFormatInfo format = getShownFormat(object);
    return formatValue(value, format, object.database()) + VyreAngle(0, format, false).getUnitSuffix();
}

CString VyreAngularTypeInfo::formatValueText(const VyreAttribute& value, const VyreFormatInfo& format,
                                             OxDbDatabase* drawing) const {
    // The degree symbol is replaced after escaping, so that the backslash of its MText code
    // doesn't go through escapeMText itself.
    CString text = escapeMText(formatValue(value, format, drawing));
    text.Replace(degreeSymbol(), u"\\U+00B0");
    return text;
}

bool VyreAngularTypeInfo::parseValue(const CString& text, VyreAttribute& value, OxDbObjectId object,
                                     CString* message) const {
    // Without a valid object there is no format to read the text with, so this fails without
    // setting a message.
    if (!object.isValid()) return false;
    int unit = kRadian;
    CString reason;
    // `unit` may come back different from the unit of the format, since the text can name its own.
    // The conversion to radians must therefore use `unit`: 90 read as kDegree is stored as about
    // 1.5708.
    const double angle = readAngle(text, getShownFormat(object), unit, reason);
    // `reason` is the only sign of failure that readAngle gives. It is checked before storing, so
    // `value` keeps its old content if the text is refused.
    if (!reason.IsEmpty()) return refuse(message, reason);
    storeNumber(value, converter().convertAngle(angle, unit, kRadian));
    return true;
}

// Reads an angle from text, and sets `unit` to its unit. `value` only determines the notation of the text: the angle
// that it contains isn't used.
static double read(const VyreStringAngular& value, const CString& text, int& unit, CString& reason) {
    double angle = 0;
    // For empty text, `parseText` can fail without setting a reason. Use this reason then: "Enter a valid number with a
    // known unit."
    if (value.parseText(text, &angle, &unit, &reason) && reason.IsEmpty()) reason = vyreText(19532);
    // This is returned even if parsing failed, so callers must look at `reason` before they use
    // it.
    return angle;
}

// --- angles ---

bool VyreAttributeTypeInfoAngle::parseValue(const CString& text, VyreAttribute& value, OxDbObjectId object,
                                            CString* message) const {
    // The enum map is tried first. Only text that it doesn't accept is read as an angle.
    return parseValueByEnumMap(text, value) || VyreAngularTypeInfo::parseValue(text, value, object, message);
}

CString VyreAttributeTypeInfoAngle::formatValue(const VyreAttribute& value, const VyreFormatInfo& format,
                                                OxDbDatabase* drawing) const {
    CString text;
    if (formatValueByEnumMap(text, value, format, drawing)) return text;
    return VyreAngularTypeInfo::formatValue(value, format, drawing);
}

CString VyreAttributeTypeInfoAngle::formatValueForObject(const VyreAttribute& value, OxDbObjectId object) const {
    CString text;
    // Text from the enum map is returned as it is, without the unit suffix that the base class
    // adds to angles.
    if (formatValueByEnumMap(text, value, object)) return text;
    return VyreAngularTypeInfo::formatValueForObject(value, object);
}

CString VyreAttributeTypeInfoAngle::showAngle(double radians, const VyreFormatInfo& format,
                                              OxDbDatabase* drawing) const {
    // VyreAngle gets the angle already converted, so the number and the format must agree about
    // the unit.
    return VyreAngle(toShownAngle(radians, format, drawing), format, false).toString();
}

double VyreAttributeTypeInfoAngle::readAngle(const CString& text, const VyreFormatInfo& format, int& unit,
                                             CString& reason) const {
    const double angle = read(VyreAngle(0, format, false), text, unit, reason);
    // Normalizes in the unit that was read, because parseValue converts to radians only
    // afterwards.
    return normalizes_ ? VyreStringAngular::normalizeAngle(angle, unit) : angle;
}

// Switches between the stored angle and the one measured in the drawing's direction. Apart from
// full turns, the step undoes itself, so that showing and reading can share it: if angles run
// clockwise, pi/2 becomes 3pi/2, and 3pi/2 becomes pi/2 again.
void VyreAttributeTypeInfoRotation::turn(VyreAttribute& value, const OxDbDatabase* drawing) const {
    // Without a drawing the direction isn't known, and the angle stays as it is.
    if (!drawing) return;
    double radians = value.getNumber();
    applyAngleDirection(drawing->angdir() == 1, 0, getNormalizeToCircle(), radians);
    storeNumber(value, radians);
}

VyreUnitConversion VyreAttributeTypeInfoRotation::convertUnits(VyreAttribute& value, const VyreFormatInfo& format,
                                                               OxDbDatabase* drawing) const {
    // Must come before the conversion, because `turn` calculates in radians.
    turn(value, drawing);
    return VyreAttributeTypeInfoAngle::convertUnits(value, format, drawing);
}

bool VyreAttributeTypeInfoRotation::parseValue(const CString& text, VyreAttribute& value, OxDbObjectId object,
                                               CString* message) const {
    if (!VyreAttributeTypeInfoAngle::parseValue(text, value, object, message)) return false;
    // The text has been converted to radians by now, as `turn` needs. The drawing is that of the
    // object whose format was used.
    turn(value, object.database());
    return true;
}

CString VyreAttributeTypeInfoConvergenceAngle::formatValue(const VyreAttribute& value, const VyreFormatInfo& format,
                                                           OxDbDatabase* drawing) const {
    // Goes straight to VyreAngularTypeInfo and so leaves out the enum map that
    // VyreAttributeTypeInfoAngle tries first.
    return VyreAngularTypeInfo::formatValue(value, format, drawing);
}

CString VyreAttributeTypeInfoConvergenceAngle::formatValueForObject(const VyreAttribute& value,
                                                                    OxDbObjectId object) const {
    CString text = VyreAngularTypeInfo::formatValueForObject(value, object);
    // %%d is the control code for a degree symbol in drawing text. It is replaced because this
    // text should contain the symbol itself.
    text.Replace(u"%%d", degreeSymbol());
    return text;
}

// --- directions and azimuths ---

CString VyreAttributeTypeInfoDirection::showAngle(double radians, const VyreFormatInfo& format,
                                                  OxDbDatabase* drawing) const {
    // The case is changed last, on the finished text, so that it also applies to the letters or
    // names of the compass directions.
    return convertCase(VyreDirection(toShownAngle(radians, format, drawing), format, true).toString(),
                       format.getCaseCode());
}

double VyreAttributeTypeInfoDirection::readAngle(const CString& text, const VyreFormatInfo& format, int& unit,
                                                 CString& reason) const {
    return read(VyreDirection(0, format, true), text, unit, reason);
}

VyreFormatInfo VyreAttributeTypeInfoAzimuth::getObjectFormat(OxDbObjectId object) const {
    VyreFormatInfo format = getFormatInfo(object);
    // An azimuth is counted from north or from south. Each style other than kSouthAzimuth,
    // including one meant for bearings, is therefore treated as kNorthAzimuth.
    if (format.getDirectionStyle() != kSouthAzimuth) format.setDirectionStyle(kNorthAzimuth);
    return format;
}

CString VyreAttributeTypeInfoAzimuth::formatValue(const VyreAttribute& value, const VyreFormatInfo& format,
                                                  OxDbDatabase* drawing) const {
    // Counted from south, directions below 180° would be negative, so add a full turn. But a direction due south
    // remains 0 if it has a rounding error.
    const double direction = value.getNumber();
    // For example, 90° counted from south would be -90°, so 360° is added and 270° is shown. A
    // value of pi - 1e-13 lies within the tolerance and is left alone; otherwise it would be shown
    // as almost a full turn.
    const bool isNegative = format.getDirectionStyle() == kSouthAzimuth && direction < pi - 1e-12;
    return showAngle(normalizes_ && isNegative ? direction + 2 * pi : direction, format, drawing);
}

CString VyreAttributeTypeInfoAzimuth::showAngle(double radians, const VyreFormatInfo& format,
                                                OxDbDatabase* drawing) const {
    return convertCase(VyreDirection(toShownAngle(radians, format, drawing), format, false).toString(),
                       format.getCaseCode());
}

double VyreAttributeTypeInfoAzimuth::readAngle(const CString& text, const VyreFormatInfo& format, int& unit,
                                               CString& reason) const {
    return read(VyreDirection(0, format, normalizes_), text, unit, reason);
}

bool VyreAttributeTypeInfoAzimuth::validateValue(const VyreAttribute& value, OxDbObjectId object, CString* message,
                                                 char16_t) const {
    // The order of the checks matters. Positive infinity, if allowed, must be accepted before the
    // range rule and the limit could refuse it. NaN can't pass the comparison with the limit at
    // the end, even if the range rule lets it through.
    if (value.kind() != VyreAttribute::kDOUBLE) return refuseKind(message, u"kDOUBLE", value);
    const double number = value.getNumber();
    if (isInfinityAllowed() && number == std::numeric_limits<double>::infinity()) return true;
    if (!obeysRule(number)) {
        // Callers that only want to know whether the value is valid can pass a null message.
        if (message) explainRule(value, object, *message);
        return false;
    }
    // "%1!s! isn't a number that can be used."
    return std::abs(number) <= vyreNumberLimit ? checkDigits(value, message)
                                               : refuse(message, 19518, value.getAttrNameText(true));
}

VyreAttributeTypeInfoDouble::RangeTexts VyreAttributeTypeInfoAzimuth::formatForRange(const VyreAttribute& value,
                                                                                     OxDbObjectId object) const {
    VyreFormatInfo format = getObjectFormat(object);
    // Replaces the precision from the object's settings, so that the value and both bounds are
    // shown with the same one.
    format.setPrecision(8);
    // Made before `bound` is called, because `bound` changes the rounding of this same format. It
    // uses showAngle directly, so neither the value nor the bounds get the full turn that
    // formatValue can add.
    const CString shown = showAngle(value.getNumber(), format, object.database());
    const auto bound = [&](double radians, bool up) {
        format.setRounding(up ? kRoundUp : kRoundTruncate);
        return showAngle(radians, format, object.database());
    };
    // Rounds each bound towards the inside of the range, so that the message doesn't name an angle
    // that would be refused. The minimum of 0 is rounded up and the maximum of 2 pi is truncated.
    // For bounds below zero the modes are swapped, since truncating a negative number makes it
    // larger.
    return {shown, bound(range_.minimum, range_.minimum >= 0), bound(range_.maximum, range_.maximum < 0)};
}

// --- latitudes and longitudes ---

VyreAttributeTypeInfoLatLong::VyreAttributeTypeInfoLatLong(std::uint32_t kind)
    : VyreAngularTypeInfo(kind == VyreLatLong::Longitude ? longitudes : latitudes, kWithinBounds), latLongKind_(kind) {}
VyreAttributeTypeInfoLatitude::VyreAttributeTypeInfoLatitude() : VyreAttributeTypeInfoLatLong(VyreLatLong::Latitude) {}
VyreAttributeTypeInfoLongitude::VyreAttributeTypeInfoLongitude()
    : VyreAttributeTypeInfoLatLong(VyreLatLong::Longitude) {}

VyreUnitConversion VyreAttributeTypeInfoLatLong::convertUnits(VyreAttribute& value, const VyreFormatInfo& format,
                                                              OxDbDatabase*) const {
    // The unit comes from VyreLatLong and not directly from the format, so that the number matches
    // the text that VyreLatLong makes.
    const int unit = VyreLatLong(0, latLongKind_, format).getAngleUnit();
    storeNumber(value, converter().convertAngle(value.getNumber(), kRadian, unit));
    return VyreUnitConversion::Done;
}

// Passes the angle to VyreLatLong in radians, because VyreLatLong converts it to the shown unit itself.
CString VyreAttributeTypeInfoLatLong::showAngle(double radians, const VyreFormatInfo& format, OxDbDatabase*) const {
    return convertCase(VyreLatLong(radians, latLongKind_, format).toString(), format.getCaseCode());
}

double VyreAttributeTypeInfoLatLong::readAngle(const CString& text, const VyreFormatInfo& format, int& unit,
                                               CString& reason) const {
    // The kind is passed on here too, so that the text is read as a latitude or a longitude to
    // match how showAngle writes it.
    return read(VyreLatLong(0, latLongKind_, format), text, unit, reason);
}

// --- for other modules ---

void getAngleUnitAndFormat(std::uint32_t angleKind, std::uint32_t& unit, std::uint32_t& numberForm) {
    // Kind 1 gives degrees in the kDmsDecimal form, 2 gives grads and 3 gives radians. Other
    // numbers, such as 0 or 4, give decimal degrees.
    unit = angleKind == 2 ? kGrad : angleKind == 3 ? kRadian : kDegree;
    numberForm = angleKind == 1 ? kDmsDecimal : kDecimalForm;
}

bool applyAngleDirection(bool clockwise, std::uintptr_t, bool normalize, double& radians) {
    // Reversing comes first because it can leave the range that the next line restores: a
    // clockwise 0 becomes 2 pi, which normalizing turns back into 0.
    if (clockwise) radians = 2 * pi - radians;
    // Adds or subtracts one full turn at most. The result is only sure to be from 0 up to 2 pi if
    // the angle was at least -2 pi and less than 4 pi: 5 pi would become 3 pi.
    if (normalize) radians += radians < 0 ? 2 * pi : radians >= 2 * pi ? -2 * pi : 0;
    return true;
}
