#pragma once

#include <optional>
#include <utility>
#include <vector>

#include "geometry/OxGePoint2d.h"
#include "geometry/OxGePoint3d.h"
#include "text/CString.h"
#include "units/UnitTable.h"

class OxDbDatabase;

class VyreUnitBase {
public:
    virtual ~VyreUnitBase() = default;
};

// Converts numbers between units, and answers what units a drawing uses.
//
// A unit code and a scheme together name a unit of the framework's engine (KivUnit.h), which does all arithmetic:
// foot is 30 there, or 54 for the survey foot. "Builtin" operations take the engine's numbers, all others unit codes.
// A power says how often the unit stands in the quantity: square feet are feet with power 2.
//
// Every conversion answers the engine's status, 0 for done, and leaves a number that it can't convert as it is.
class VyreUnitConverter : public VyreUnitBase {
public:
    VyreUnitConverter(std::uint32_t fromCode, std::uint32_t scheme, std::uint32_t toCode);
    VyreUnitConverter(std::uint32_t fromCode, int fromPower, std::uint32_t scheme, std::uint32_t toCode, int toPower);
    VyreUnitConverter(std::uint32_t fromBuiltin, int fromPower, std::uint32_t toBuiltin, int toPower);
    VyreUnitConverter(std::uint32_t fromBuiltin, std::uint32_t toBuiltin);

    int convertValue(double& value) const;
    // Each coordinate for itself; the last one's status.
    int convertValue(OxGePoint3d& point) const;
    int convertValue(OxGePoint2d& point) const;
    // Stops at the first failure.
    int convertValue(std::vector<double>& values) const;

    // `quantity` is a number or a point.
    template <class Quantity>
    static int convertBuiltinUnits(std::uint32_t fromBuiltin, std::uint32_t toBuiltin, Quantity& quantity) {
        return VyreUnitConverter(fromBuiltin, toBuiltin).convertValue(quantity);
    }
    static int convertBuiltinUnits(std::uint32_t fromBuiltin, int fromPower, std::uint32_t toBuiltin, int toPower,
                                   double& value) {
        return VyreUnitConverter(fromBuiltin, fromPower, toBuiltin, toPower).convertValue(value);
    }
    template <class Quantity>
    static int convertSettingsUnits(std::uint32_t fromCode, std::uint32_t scheme, std::uint32_t toCode,
                                    Quantity& quantity) {
        return VyreUnitConverter(fromCode, scheme, toCode).convertValue(quantity);
    }
    static int convertUnitPowers(std::uint32_t fromCode, int fromPower, std::uint32_t scheme, std::uint32_t toCode,
                                 int toPower, double& value) {
        return VyreUnitConverter(fromCode, fromPower, scheme, toCode, toPower).convertValue(value);
    }
    // For a typed number: by decimal digits, so that 7.1 cm are kept as 0.071 m and not as a double beside it.
    static int convertTypedNumber(std::uint32_t fromCode, std::uint32_t scheme, std::uint32_t toCode, double& value,
                                  int toPower = 1);

    // What a number in the first unit is multiplied by to be one in the second. Written on success only.
    static int getConversionFactor(std::uint32_t fromBuiltin, std::uint32_t toBuiltin, double* factor);
    static int getConversionFactor(std::uint32_t fromBuiltin, int fromPower, std::uint32_t toBuiltin, int toPower,
                                   double* factor);
    static int getConversionFactor(std::uint32_t fromCode, std::uint32_t scheme, std::uint32_t toCode, double* factor);
    static int getConversionFactor(std::uint32_t fromCode, int fromPower, std::uint32_t scheme, std::uint32_t toCode,
                                   int toPower, double* factor);

    // The map of units is a constant table. Start-up still announces its first use here.
    static void buildUnitMap() {}
    // The code itself where the scheme has no unit for it.
    static std::uint32_t toBuiltinUnit(std::uint32_t code, std::uint32_t scheme);

    // Metre, kilometre, decimetre, centimetre and millimetre. Everything else counts as imperial, also no unit.
    static constexpr bool isMetricUnit(std::uint32_t code) {
        const VyreUnit* const unit = findUnit(code);
        return unit && unit->kind == VyreUnit::MetricLength;
    }
    static constexpr bool isImperialUnit(std::uint32_t code) { return !isMetricUnit(code); }
    // The units that a drawing can be in.
    static constexpr bool isSupportedLinearUnit(std::uint32_t code) {
        return code != kKilometre && (isMetricUnit(code) || code == kFoot || code == kInch);
    }
    // The value of INSUNITS; 0 for units that it doesn't have.
    static int toHostInsertionUnits(const std::uint32_t& code);
    // Back again, survey feet as feet; 0 for any other number.
    static std::uint32_t drawingUnitToLinearUnitCode(int insertionUnits);
    // What a conversion's status means, for the user. Empty for 0.
    static CString getUnitKindName(int status);

    // --- the units of a drawing --- (null: the working one; `create` lets missing settings be made)
    // A drawing without settings has the unit of its set-up variables, see KivVarsScope.h. Metre and the standard
    // scheme where there is no drawing.
    static std::uint32_t getDrawingLinearUnit(OxDbDatabase* drawing, bool create);
    static std::uint32_t getDrawingUnitScheme(OxDbDatabase* drawing, bool create);
    static std::pair<std::uint32_t, std::uint32_t> getDrawingUnits(OxDbDatabase* drawing, bool create);
    // One drawing unit in millimetres for a metric drawing, in inches for any other.
    static double getDrawingUnitFactor(OxDbDatabase* drawing, bool create);
    // From the drawing's unit into millimetres or inches.
    static int convertFromDrawingUnits(double& value, OxDbDatabase* drawing, bool create);
    // A size given in millimetres for metric drawings and in inches for others, in the drawing's unit.
    static double getDrawingUnitValue(double metricValue, double imperialValue, OxDbDatabase* drawing, bool create);

private:
    std::uint32_t from_;
    std::uint32_t to_;
    int fromPower_ = 1;
    int toPower_ = 1;
};

// The unit itself where a drawing can be in it, else metre.
constexpr std::int32_t normalizeDrawingUnit(std::int32_t unit) {
    return VyreUnitConverter::isSupportedLinearUnit(unit) ? unit : std::int32_t{kMetre};
}

// What a drawing's settings say of its units; 0 stands for a setting that they don't hold.
struct VyreDrawingUnits {
    std::uint32_t linearUnit = kMetre;
    std::uint32_t scheme = kStandardUnits;
};
// No value when the drawing has no settings.
std::optional<VyreDrawingUnits> readDrawingUnits(OxDbDatabase* drawing, bool create);
// The drawing's settings are in another node from now on.
void forgetDrawingUnits(OxDbDatabase* drawing);
