#pragma once

#include "typeinfo/VyreAttributeTypeInfoDouble.h"

// Quantities with a unit: lengths, areas, velocities, pressures, … Each kind is one row of the table in
// MeasuredTypeInfo.cpp, which says all that is special about it.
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

// A number is kept in a unit that the drawing prescribes, and shown and typed in the one that the object's settings
// name. A unit word behind a typed number goes before those.
template <class Base = VyreAttributeTypeInfoDouble>
class VyreMeasuredTypeInfo : public Base {
public:
    bool parseValue(const CString& text, VyreAttribute& value, OxDbObjectId object, CString* message) const override;
    // Empty without settings in the drawing, and when the format names a unit of something else.
    CString formatValue(const VyreAttribute& value, const VyreFormatInfo& format, OxDbDatabase* drawing) const override;
    CString formatValueForObject(const VyreAttribute& value, OxDbObjectId object) const override;
    VyreUnitConversion convertUnits(VyreAttribute& value, const VyreFormatInfo& format,
                                    OxDbDatabase* drawing) const override;
    const VyreEnumMapStatic* getFormatComponentEnumMap() const override;
    const VyreEnumMap* getUnitEnumMap() const override;

protected:
    VyreMeasuredTypeInfo(VyreMeasured kind, std::uint32_t rangeMode);

private:
    // In the format's unit by `convertUnits`, which classes of other modules may have too.
    CString textOf(double number, const VyreFormatInfo& format, OxDbDatabase* drawing, bool whole) const;

    VyreMeasured kind_;
};

extern template class VyreMeasuredTypeInfo<VyreAttributeTypeInfoDouble>;
