#pragma once

#include "typeinfo/VyreAttributeTypeInfoDouble.h"

// Quantities with a unit: lengths, areas, velocities, pressures and so on. The table in MeasuredTypeInfo.cpp has a row
// for each kind, with everything that distinguishes it from the others.
enum class VyreMeasured {
    Distance,
    Dimension,
    Coordinate,
    CoordinatePair,
    Elevation,
    PlotHeight,
    Area,
    Volume,
    Velocity,
    RunoffVelocity,
    Acceleration,
    Flow,
    Pressure,
    RainfallIntensity
};

// Values are stored in a unit that depends on the drawing. They are shown and typed in the unit from the object's
// settings. If a typed number is followed by the name of another unit, this unit is used.
template <class Base = VyreAttributeTypeInfoDouble>
class VyreMeasuredTypeInfo : public Base {
public:
    bool parseValue(const CString& text, VyreAttribute& value, OxDbObjectId object, CString* message) const override;
    // Returns an empty string if the drawing has no settings, or if the format's unit is for another kind of quantity.
    CString formatValue(const VyreAttribute& value, const VyreFormatInfo& format, OxDbDatabase* drawing) const override;
    CString formatValueForObject(const VyreAttribute& value, OxDbObjectId object) const override;
    VyreUnitConversion convertUnits(VyreAttribute& value, const VyreFormatInfo& format,
                                    OxDbDatabase* drawing) const override;
    const VyreEnumMapStatic* getFormatComponentEnumMap() const override;
    const VyreEnumMap* getUnitEnumMap() const override;

protected:
    VyreMeasuredTypeInfo(VyreMeasured kind, std::uint32_t rangeMode);

private:
    // Converts the number by `convertUnits`, which classes in other modules may override, and returns its text. If
    // `whole` is set, the text includes the name of the unit.
    CString textOf(double number, const VyreFormatInfo& format, OxDbDatabase* drawing, bool whole) const;

    VyreMeasured kind_;
};

extern template class VyreMeasuredTypeInfo<VyreAttributeTypeInfoDouble>;
