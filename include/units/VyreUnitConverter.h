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

// Converts numbers between units. Also returns the units of a drawing.
//
// The arithmetic is done by the framework's unit engine (KivUnit.h), which has its own numbers for units. A unit code
// and a scheme together give such a number: the foot is 30, or 54 in the survey scheme. Functions with "Builtin" in
// their name or parameters take the engine's numbers, all others take unit codes. A power says how often the unit is
// multiplied by itself: square feet are feet with power 2.
//
// Every conversion returns the engine's status, which is 0 on success. It leaves a number unchanged that it can't
// convert.
class VyreUnitConverter : public VyreUnitBase {
public:
    VyreUnitConverter(std::uint32_t fromCode, std::uint32_t scheme, std::uint32_t toCode);
    VyreUnitConverter(std::uint32_t fromCode, int fromPower, std::uint32_t scheme, std::uint32_t toCode, int toPower);
    VyreUnitConverter(std::uint32_t fromBuiltin, int fromPower, std::uint32_t toBuiltin, int toPower);
    VyreUnitConverter(std::uint32_t fromBuiltin, std::uint32_t toBuiltin);

    int convertValue(double& value) const;
    // Converts each coordinate separately, and returns the status of the last one.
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
    // Converts a number that a user has typed. It calculates with decimal digits, so that 7.1 cm are exactly 0.071 m
    // and not a neighbouring double.
    static int convertTypedNumber(std::uint32_t fromCode, std::uint32_t scheme, std::uint32_t toCode, double& value,
                                  int toPower = 1);

    // Get the factor that converts a number from the first unit to the second. It is written only on success.
    static int getConversionFactor(std::uint32_t fromBuiltin, std::uint32_t toBuiltin, double* factor);
    static int getConversionFactor(std::uint32_t fromBuiltin, int fromPower, std::uint32_t toBuiltin, int toPower,
                                   double* factor);
    static int getConversionFactor(std::uint32_t fromCode, std::uint32_t scheme, std::uint32_t toCode, double* factor);
    static int getConversionFactor(std::uint32_t fromCode, int fromPower, std::uint32_t scheme, std::uint32_t toCode,
                                   int toPower, double* factor);

    // Does nothing: the map of units is a constant table. Kept because it is part of the interface.
    static void buildUnitMap() {}
    // Returns the code itself if the scheme has no unit for it.
    static std::uint32_t toBuiltinUnit(std::uint32_t code, std::uint32_t scheme);

    // Kilometre, metre, decimetre, centimetre and millimetre are metric. All other codes count as imperial, even 0.
    static constexpr bool isMetricUnit(std::uint32_t code) {
        const VyreUnit* const unit = findUnit(code);
        return unit && unit->kind == VyreUnit::MetricLength;
    }
    static constexpr bool isImperialUnit(std::uint32_t code) { return !isMetricUnit(code); }
    // Returns whether a drawing can be in this unit.
    static constexpr bool isSupportedLinearUnit(std::uint32_t code) {
        return code != kKilometre && (isMetricUnit(code) || code == kFoot || code == kInch);
    }
    // Returns the value of INSUNITS for a unit, or 0 if there is none.
    static int toHostInsertionUnits(const std::uint32_t& code);
    // Returns the unit for a value of INSUNITS, or 0 if there is none. Survey feet have none.
    static std::uint32_t drawingUnitToLinearUnitCode(int insertionUnits);
    // Returns the message for the user that explains a conversion's status. It is empty for 0.
    static CString getUnitKindName(int status);

    // --- The units of a drawing ---
    //
    // In these functions, a null `drawing` is the working drawing, and `create` says whether missing settings may be
    // created. If a drawing has no settings, the unit comes from its set-up variables (KivVarsScope.h). If there is no
    // drawing, the result is metre and the standard scheme.
    static std::uint32_t getDrawingLinearUnit(OxDbDatabase* drawing, bool create);
    static std::uint32_t getDrawingUnitScheme(OxDbDatabase* drawing, bool create);
    static std::pair<std::uint32_t, std::uint32_t> getDrawingUnits(OxDbDatabase* drawing, bool create);
    // Returns the length of one drawing unit: in millimetres for a metric drawing, in inches for any other.
    static double getDrawingUnitFactor(OxDbDatabase* drawing, bool create);
    // Converts from the drawing's unit to millimetres or inches.
    static int convertFromDrawingUnits(double& value, OxDbDatabase* drawing, bool create);
    // Returns a size in the drawing's unit. Callers give it in millimetres for metric drawings, in inches for others.
    static double getDrawingUnitValue(double metricValue, double imperialValue, OxDbDatabase* drawing, bool create);

private:
    std::uint32_t from_;
    std::uint32_t to_;
    int fromPower_ = 1;
    int toPower_ = 1;
};

// Returns the unit if a drawing can be in it, or metre otherwise.
constexpr std::int32_t normalizeDrawingUnit(std::int32_t unit) {
    return VyreUnitConverter::isSupportedLinearUnit(unit) ? unit : std::int32_t{kMetre};
}

// The units in a drawing's settings. 0 means that the settings don't have this value.
struct VyreDrawingUnits {
    std::uint32_t linearUnit = kMetre;
    std::uint32_t scheme = kStandardUnits;
};
// Returns no value if the drawing has no settings.
std::optional<VyreDrawingUnits> readDrawingUnits(OxDbDatabase* drawing, bool create);
// Clears the cached units. Call this when the drawing's settings have moved to another node.
void forgetDrawingUnits(OxDbDatabase* drawing);
