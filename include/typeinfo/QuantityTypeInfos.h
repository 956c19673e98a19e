#pragma once

#include "typeinfo/MeasuredTypeInfo.h"
#include "typeinfo/SignRuleTypeInfos.h"

class VyreAttributeTypeInfoArea : public VyreMeasuredTypeInfo<> {
    VYRE_DECLARE_CLASS(VyreAttributeTypeInfoArea);
    VYRE_TYPE_INFO(VyreAttributeTypeInfoArea);
    explicit VyreAttributeTypeInfoArea(std::uint32_t rangeMode = kWithinBounds)
        : VyreMeasuredTypeInfo(VyreMeasured::Area, rangeMode) {}
};
class VyreAttributeTypeInfoVolume : public VyreMeasuredTypeInfo<> {
    VYRE_DECLARE_CLASS(VyreAttributeTypeInfoVolume);
    VYRE_TYPE_INFO(VyreAttributeTypeInfoVolume);
    explicit VyreAttributeTypeInfoVolume(std::uint32_t rangeMode = kWithinBounds)
        : VyreMeasuredTypeInfo(VyreMeasured::Volume, rangeMode) {}
};
// Velocities are stored in km/h or, in imperial drawings, in mph. Runoff velocities are stored in m/s or, in imperial
// drawings, in ft/s.
class VyreAttributeTypeInfoVelocity : public VyreMeasuredTypeInfo<> {
    VYRE_TYPE_INFO(VyreAttributeTypeInfoVelocity);
    explicit VyreAttributeTypeInfoVelocity(std::uint32_t rangeMode)
        : VyreMeasuredTypeInfo(VyreMeasured::Velocity, rangeMode) {}
};
class VyreAttributeTypeInfoRunoffVelocity : public VyreMeasuredTypeInfo<> {
    VYRE_TYPE_INFO(VyreAttributeTypeInfoRunoffVelocity);
    explicit VyreAttributeTypeInfoRunoffVelocity(std::uint32_t rangeMode)
        : VyreMeasuredTypeInfo(VyreMeasured::RunoffVelocity, rangeMode) {}
};
class VyreAttributeTypeInfoAcceleration : public VyreMeasuredTypeInfo<> {
    VYRE_TYPE_INFO(VyreAttributeTypeInfoAcceleration);
    explicit VyreAttributeTypeInfoAcceleration(std::uint32_t rangeMode)
        : VyreMeasuredTypeInfo(VyreMeasured::Acceleration, rangeMode) {}
};
class VyreAttributeTypeInfoPressure : public VyreMeasuredTypeInfo<> {
    VYRE_TYPE_INFO(VyreAttributeTypeInfoPressure);
    explicit VyreAttributeTypeInfoPressure(std::uint32_t rangeMode)
        : VyreMeasuredTypeInfo(VyreMeasured::Pressure, rangeMode) {}
};

// Flow rates, always shown in cubic metres or cubic feet per second, with the format settings for plain numbers. Users
// can type the number with or without this unit.
class VyreAttributeTypeInfoFlow : public VyreMeasuredTypeInfo<> {
    VYRE_TYPE_INFO(VyreAttributeTypeInfoFlow);
    explicit VyreAttributeTypeInfoFlow(std::uint32_t rangeMode) : VyreMeasuredTypeInfo(VyreMeasured::Flow, rangeMode) {}

    bool parseValue(const CString& text, VyreAttribute& value, OxDbObjectId object, CString* message) const override;
    // Uses the format from the drawing's settings instead of `format`.
    CString formatValue(const VyreAttribute& value, const VyreFormatInfo& format, OxDbDatabase* drawing) const override;

protected:
    VyreFormatInfo getObjectFormat(OxDbObjectId object) const override;
};

// Rainfall in one hour. Metric drawings store it in centimetres, but users see and type millimetres. Imperial drawings
// store inches, and users see and type inches too.
class VyreAttributeTypeInfoRainfallIntensity : public VyreMeasuredTypeInfo<VyreAttributeTypeInfoNonNegativeDouble> {
    VYRE_TYPE_INFO(VyreAttributeTypeInfoRainfallIntensity);
    explicit VyreAttributeTypeInfoRainfallIntensity(std::uint32_t rangeMode)
        : VyreMeasuredTypeInfo(VyreMeasured::RainfallIntensity, rangeMode) {
        setEditable(false);
    }

    std::uint32_t getFormatValue(std::uint32_t component, const IVyreAttributeBin* bin) const override;
};

// Durations, stored in hours.
class VyreAttributeTypeInfoTime : public VyreAttributeTypeInfoDouble {
    VYRE_TYPE_INFO(VyreAttributeTypeInfoTime);
    explicit VyreAttributeTypeInfoTime(std::uint32_t rangeMode);

    bool parseValue(const CString& text, VyreAttribute& value, OxDbObjectId object, CString* message) const override;
    CString formatValue(const VyreAttribute& value, const VyreFormatInfo& format, OxDbDatabase* drawing) const override;
    CString formatValueForObject(const VyreAttribute& value, OxDbObjectId object) const override;
    const VyreEnumMapStatic* getFormatComponentEnumMap() const override;
    const VyreEnumMap* getUnitEnumMap() const override;
};
