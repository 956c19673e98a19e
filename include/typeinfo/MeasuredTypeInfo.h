#pragma once

#include "typeinfo/VyreAttributeTypeInfoDouble.h"

// Quantities with a unit. The table in MeasuredTypeInfo.cpp has a row for each quantity. The row contains the settings
// for the quantity, the unit in which it is stored, and the units that users can choose.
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

// The base class for type infos of quantities with a unit. The unit in which a value is stored depends on the drawing.
// Users see and type the value in the unit from the object's settings. They can also type another unit directly after
// the number, as in "1.5m".
template <class Base = VyreAttributeTypeInfoDouble>
class VyreMeasuredTypeInfo : public Base {
public:
    bool parseValue(const CString& text, VyreAttribute& value, OxDbObjectId object, CString* message) const override;
    // Returns an empty string if the drawing has no settings, or if the unit in `format` belongs to another quantity.
    CString formatValue(const VyreAttribute& value, const VyreFormatInfo& format, OxDbDatabase* drawing) const override;
    CString formatValueForObject(const VyreAttribute& value, OxDbObjectId object) const override;
    VyreUnitConversion convertUnits(VyreAttribute& value, const VyreFormatInfo& format,
                                    OxDbDatabase* drawing) const override;
    const VyreEnumMapStatic* getFormatComponentEnumMap() const override;
    const VyreEnumMap* getUnitEnumMap() const override;

protected:
    VyreMeasuredTypeInfo(VyreMeasured kind, std::uint32_t rangeMode);

private:
    // Returns the text of a number in the unit of the format. If `whole` is set, the text includes the name of the
    // unit. The number is converted by `convertUnits`, because classes in other modules may override that function.
    CString textOf(double number, const VyreFormatInfo& format, OxDbDatabase* drawing, bool whole) const;

    VyreMeasured kind_;
};

extern template class VyreMeasuredTypeInfo<VyreAttributeTypeInfoDouble>;
