/*
 * Writes, reads and converts numbers that measure something, such as lengths, areas or pressures.
 * A table holds one row for each kind of quantity, with its stored unit, its settings, its
 * notation functions and its choices of units. The class template keeps only the kind and looks up
 * the row when it needs it. For display, a number goes from the stored unit to the format's unit
 * and then to the notation. Typed text takes the opposite path: the notation reads a number and a
 * unit, and the number is converted to the stored unit.
 */
#include "typeinfo/MeasuredTypeInfo.h"

#include "settings/base/DrawingSettings.h"
#include "settings/base/SettingIds.h"
#include "typeinfo/Refusal.h"
#include "typeinfo/SignRuleTypeInfos.h"
#include "typeinfo/UnitChoices.h"
#include "units/VyreArea.h"
#include "units/VyreQuantity.h"
#include "units/VyreStringLinear.h"

namespace {

using namespace UnitChoices;

// The unit in which a quantity is stored. Some quantities have one unit for metric drawings and another for imperial
// drawings. The others use the drawing's linear unit, or its square or cube for areas and volumes.
struct StoredUnit {
    std::uint32_t metric = 0, imperial = 0;
    int power = 1;

    // A metric code of 0 means that the quantity follows the drawing. The result is then the plain
    // linear unit even for areas and volumes, so callers must pass `power` to the converter as
    // well. For velocities, a drawing in metres gives kilometres per hour and a drawing in feet
    // gives miles per hour.
    std::uint32_t in(const VyreDrawingUnits& drawing) const {
        if (!metric) return drawing.linearUnit;
        return VyreUnitConverter::isMetricUnit(drawing.linearUnit) ? metric : imperial;
    }
};
// All three leave `metric` at 0, which makes `in` return the drawing's linear unit. They differ
// only in the power: 1, 2 and 3.
constexpr StoredUnit drawingUnit, squareDrawingUnit = {.power = 2}, cubicDrawingUnit = {.power = 3};

// Functions that write and read the text of a quantity. They use the class for this quantity, such as VyreDistance.
struct Notation {
    CString (*text)(double number, const VyreFormatInfo& format, bool whole);
    // Returns 0 if the text could be read; otherwise the caller refuses the text with `message`.
    // The caller sets `unit` to the format's unit beforehand and converts from whatever unit it
    // holds afterwards.
    int (*read)(const CString& text, const VyreFormatInfo& format, std::uint32_t scheme, double& number,
                std::uint32_t& unit, CString& message);
};
template <class Value>
constexpr Notation notation = {
    [](double number, const VyreFormatInfo& format, bool whole) {
        const Value value(number, format, kStandardUnits);  // the length of a foot doesn't matter here
        return whole ? value.toString() : value.formatValue();
    },
    [](const CString& text, const VyreFormatInfo& format, std::uint32_t scheme, double& number, std::uint32_t& unit,
       CString& message) { return Value(0, format, scheme).parseText(text, &number, &unit, &message); }};

// What `formatValue` returns: only the number, or also the name of the unit.
enum Bare : bool { numberAlone = false, wholeText = true };

struct Quantity {
    VyreMeasured kind;
    VyreEditorKind editor;
    std::uint32_t settingsGroup;
    VyreHostCallbackIndex callback;
    StoredUnit kept;
    const Notation& notation;
    std::uint32_t scheme;  // defines the length of a foot; 0: as in the drawing
    // Passed on as `whole` by formatValue. The text for an object ignores it and is written in
    // whole.
    Bare bare;
    Codes components;
    Codes units;
};

constexpr Codes signedComponents = {kUnitComponent,          kPrecisionComponent,      kRoundingComponent,
                                    kDecimalSymbolComponent, kGroupingSymbolComponent, kGroupingComponent,
                                    kSignComponent,          kOutputComponent},
                unsignedComponents = {kUnitComponent,          kPrecisionComponent,      kRoundingComponent,
                                      kDecimalSymbolComponent, kGroupingSymbolComponent, kGroupingComponent,
                                      kOutputComponent},
                pressureComponents = {kUnitComponent, kPrecisionComponent, kRoundingComponent, kSignComponent};

// clang-format off
constexpr Quantity quantities[] = {
    {VyreMeasured::Distance, kUnitEditor, kDistanceSettings, kPickDistance,
     drawingUnit, notation<VyreDistance>, 0, numberAlone, signedComponents, lengths},
    {VyreMeasured::Dimension, kUnitEditor, kDimensionSettings, kPickDistance,
     drawingUnit, notation<VyreDistance>, 0, numberAlone, signedComponents, dimensions},
    {VyreMeasured::Coordinate, kTextEditor, kCoordinateSettings, kNoHostCallback,
     drawingUnit, notation<VyreDistance>, 0, numberAlone, signedComponents, lengths},
    {VyreMeasured::CoordinatePair, kUnitEditor, kCoordinateSettings, kPickCoordinates,
     drawingUnit, notation<VyreDistance>, 0, numberAlone, signedComponents, lengths},
    {VyreMeasured::Elevation, kUnitEditor, kElevationSettings, kPickElevation,
     drawingUnit, notation<VyreDistance>, 0, numberAlone, signedComponents, lengths},
    {VyreMeasured::PlotHeight, kTextEditor, kNumberSettings, kNoHostCallback,
     drawingUnit, notation<VyreDistance>, 0, numberAlone, unsignedComponents, {kInch, kMillimetre}},
    {VyreMeasured::Area, kPlainUnitEditor, kAreaSettings, kNoHostCallback,
     squareDrawingUnit, notation<VyreArea>, 0, numberAlone, signedComponents, areas},
    {VyreMeasured::Volume, kPlainUnitEditor, kVolumeSettings, kNoHostCallback,
     cubicDrawingUnit, notation<VyreVolume>, 0, numberAlone, signedComponents, volumes},
    {VyreMeasured::Velocity, kUnitEditor, kVelocitySettings, kNoHostCallback,
     {kKilometrePerHour, kMilePerHour}, notation<VyreVelocity>, kStandardUnits, wholeText, signedComponents, velocities},
    {VyreMeasured::RunoffVelocity, kUnitEditor, kVelocitySettings, kNoHostCallback,
     {kMetrePerSecond, kFootPerSecond}, notation<VyreVelocity>, kStandardUnits, wholeText, unsignedComponents,
     {kMetrePerSecond, kFootPerSecond}},
    {VyreMeasured::Acceleration, kUnitEditor, kAccelerationSettings, kNoHostCallback,
     {kMetrePerSecondSquared, kFootPerSecondSquared}, notation<VyreAcceleration>, 0, wholeText, signedComponents,
     {kMetrePerSecondSquared, kFootPerSecondSquared}},
    {VyreMeasured::Flow, kTextEditor, kFlowSettings, kNoHostCallback,
     drawingUnit, notation<VyreFlow>, 0, numberAlone, signedComponents, flows},
    {VyreMeasured::Pressure, kUnitEditor, kPressureSettings, kNoHostCallback,
     {kKilopascal, kPoundPerSquareInch}, notation<VyrePressure>, kStandardUnits, wholeText, pressureComponents, pressures},
    {VyreMeasured::RainfallIntensity, kUnitEditor, kNumberSettings, kEditSignedNumber,
     {kCentimetre, kInch}, notation<VyreDistance>, 0, numberAlone, unsignedComponents, {kInch, kCentimetre, kMillimetre}},
};
// clang-format on

constexpr const Quantity& quantityOf(VyreMeasured kind) {
    // The numeric value of the kind is the index, so the rows must stand in the order of the
    // enumerators.
    return quantities[static_cast<int>(kind)];
}
// Stops compilation if a row stands in the wrong place. If the rows for areas and volumes changed
// places, looking up the area would give the address of the volume row, and the comparison would
// fail.
static_assert([] {
    for (const Quantity& row : quantities)
        if (&quantityOf(row.kind) != &row) return false;
    return true;
}());

VyreDrawingUnits unitsOf(OxDbDatabase* drawing) {
    const auto [unit, scheme] = VyreUnitConverter::getDrawingUnits(drawing, true);
    return {unit, scheme};
}

// Converts a number from the unit in which the quantity is stored to the unit of the format. Returns 0, or an error
// code if the units don't match.
int toShownUnit(const Quantity& quantity, double& number, const VyreFormatInfo& format,
                const VyreDrawingUnits& drawing) {
    // The power belongs to the stored unit only. The format's unit already stands for the whole
    // quantity, so its power is 1: an area goes from the second power of the metre to a unit of
    // area.
    return VyreUnitConverter::convertUnitPowers(quantity.kept.in(drawing), quantity.kept.power, drawing.scheme,
                                                format.getUnit(), 1, number);
}

// The way back, for typed numbers. Here the power applies to the target, and `unit` is the one the
// reader left after reading the text. Returns 0, or a status that parseValue turns into the name
// of a kind of unit for its message.
int toStoredUnit(const Quantity& quantity, double& number, std::uint32_t unit, const VyreDrawingUnits& drawing) {
    return VyreUnitConverter::convertTypedNumber(unit, drawing.scheme, quantity.kept.in(drawing), number,
                                                 quantity.kept.power);
}

}  // namespace

template <class Base>
VyreMeasuredTypeInfo<Base>::VyreMeasuredTypeInfo(VyreMeasured kind, std::uint32_t rangeMode)
    : Base(rangeMode), kind_(kind) {
    const Quantity& quantity = quantityOf(kind);
    // Quantities that use the format settings for plain numbers have no unit setting.
    const bool hasUnitSetting = quantity.settingsGroup != kNumberSettings;
    // The id of the unit setting is the code of the settings group combined with the type bits for
    // an enumeration. An id of 0 stands for no such setting, which applies to plot heights and
    // rainfall intensities.
    this->setUp({.editor = quantity.editor,
                 .settingsGroup = quantity.settingsGroup,
                 .unitSettingId = hasUnitSetting ? VyreAttribute::kENUM | quantity.settingsGroup : 0,
                 .callback = quantity.callback});
    this->setUnitAwareness(kind == VyreMeasured::PlotHeight ? Base::UnitAwareness::UntilCopied
                                                            : Base::UnitAwareness::Always);
}

template <class Base>
VyreUnitConversion VyreMeasuredTypeInfo<Base>::convertUnits(VyreAttribute& value, const VyreFormatInfo& format,
                                                            OxDbDatabase* drawing) const {
    double number = value.getNumber();
    // The conversion works on the local number, so a failure leaves the attribute as it was.
    if (toShownUnit(quantityOf(kind_), number, format, unitsOf(drawing))) return VyreUnitConversion::Failed;
    this->storeNumber(value, number);
    return VyreUnitConversion::Done;
}

// Shared by both ways of formatting. The number goes into a temporary attribute because
// convertUnits changes its argument, and the caller's value must stay in the stored unit. The text
// is empty if the units don't match.
template <class Base>
CString VyreMeasuredTypeInfo<Base>::textOf(double number, const VyreFormatInfo& format, OxDbDatabase* drawing,
                                           bool whole) const {
    VyreAttribute shown(VyreAttribute::kDOUBLE);
    this->storeNumber(shown, number);
    if (convertUnits(shown, format, drawing) != VyreUnitConversion::Done) return {};
    return quantityOf(kind_).notation.text(shown.getNumber(), format, whole);
}

template <class Base>
CString VyreMeasuredTypeInfo<Base>::formatValueForObject(const VyreAttribute& value, OxDbObjectId object) const {
    if (!object.isValid()) return {};
    // The format comes from the object and the units come from its drawing. The text is requested
    // in whole, whatever the row says in `bare`.
    return textOf(value.getNumber(), this->getShownFormat(object), object.database(), true);
}

template <class Base>
CString VyreMeasuredTypeInfo<Base>::formatValue(const VyreAttribute& value, const VyreFormatInfo& format,
                                                OxDbDatabase* drawing) const {
    // The drawing that owns the settings node supplies the units, not the argument itself. Without
    // a valid node the text is empty.
    const OxDbObjectId settings = getAmbientSettingsNodeId(drawing);
    if (!settings.isValid()) return {};
    // For a distance `bare` asks for the number alone, while for a velocity it asks for the whole
    // text.
    return textOf(value.getNumber(), format, settings.database(), quantityOf(kind_).bare);
}

// Reads the text in the object's own format and stores the number in the unit that the quantity
// uses in the object's drawing. If the reader reports 5 and centimetres for a distance in a
// drawing in metres, 0.05 is stored. The attribute changes only after both reading and conversion
// have succeeded.
template <class Base>
bool VyreMeasuredTypeInfo<Base>::parseValue(const CString& text, VyreAttribute& value, OxDbObjectId object,
                                            CString* message) const {
    if (!object.isValid()) return false;
    const Quantity& quantity = quantityOf(kind_);
    const VyreDrawingUnits units = unitsOf(object.database());
    const VyreFormatInfo format = this->getObjectFormat(object);
    double number = 0;
    // If the reader leaves this unchanged, the number counts as given in the format's unit.
    std::uint32_t unit = format.getUnit();
    CString reason;
    // Velocities and pressures bring a fixed scheme in their rows. The others have 0 there and
    // take the length of a foot from the drawing.
    if (quantity.notation.read(text, format, quantity.scheme ? quantity.scheme : units.scheme, number, unit, reason))
        return refuse(message, reason);
    if (const int status = toStoredUnit(quantity, number, unit, units))
        return refuse(message, VyreUnitConverter::getUnitKindName(status));
    this->storeNumber(value, number);
    return true;
}

template <class Base>
const VyreEnumMapStatic* VyreMeasuredTypeInfo<Base>::getFormatComponentEnumMap() const {
    return this->cachedMap(Base::kComponentList, quantityOf(kind_).components);
}
template <class Base>
const VyreEnumMap* VyreMeasuredTypeInfo<Base>::getUnitEnumMap() const {
    return this->cachedMap(Base::kUnitList, quantityOf(kind_).units);
}

// The member functions are defined here and not in the header, so a further base class needs its
// own instantiation here, or the program won't link.
template class VyreMeasuredTypeInfo<VyreAttributeTypeInfoDouble>;
template class VyreMeasuredTypeInfo<VyreAttributeTypeInfoNonNegativeDouble>;
