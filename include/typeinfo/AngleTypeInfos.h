#pragma once

#include "typeinfo/VyreAttributeTypeInfoDouble.h"

// The base class for all kinds of angles. Values are stored in radians. An object's settings say whether they are shown
// in degrees, grads or radians, and in which notation. Typed text can use any unit and notation.
//
// Each derived class has a `Kind`, which is defined in AngleTypeInfos.cpp. It uses a unit value, such as `VyreAngle`,
// to write and read text.
class VyreAngularTypeInfo : public VyreAttributeTypeInfoDouble {
public:
    bool parseValue(const CString& text, VyreAttribute& value, OxDbObjectId object, CString* message) const override;
    CString formatValue(const VyreAttribute& value, const VyreFormatInfo& format, OxDbDatabase* drawing) const override;
    // Adds the name of the angle unit to the text.
    CString formatValueForObject(const VyreAttribute& value, OxDbObjectId object) const override;
    // Replaces the degree symbol by the code that multiline text uses for it.
    CString formatValueText(const VyreAttribute& value, const VyreFormatInfo& format,
                            OxDbDatabase* drawing) const override;
    VyreUnitConversion convertUnits(VyreAttribute& value, const VyreFormatInfo& format,
                                    OxDbDatabase* drawing) const override;
    const VyreEnumMapStatic* getFormatComponentEnumMap() const override;
    const VyreEnumMap* getUnitEnumMap() const override;
    const VyreEnumMap* getUnitFormatEnumMap() const override;
    const VyreEnumMap* getAngleFormatEnumMap() const override;
    const VyreEnumMap* getFormatEnumMap2609() const override;

protected:
    struct Kind;
    static const Kind angles, convergences, directions, azimuths, latitudes, longitudes;

    VyreAngularTypeInfo(const Kind& kind, std::uint32_t rangeMode);

    // Converts radians to the unit of the format by `convertUnits`, which classes in other modules may override.
    double toShownAngle(double radians, const VyreFormatInfo& format, OxDbDatabase* drawing) const;
    virtual CString showAngle(double radians, const VyreFormatInfo& format, OxDbDatabase* drawing) const = 0;
    // Returns the number in the text, and sets `unit` to its unit. If the text can't be read, `reason` is set.
    virtual double readAngle(const CString& text, const VyreFormatInfo& format, int& unit, CString& reason) const = 0;

private:
    const Kind* kind_;
};

class VyreAttributeTypeInfoAngle : public VyreAngularTypeInfo {
    VYRE_DECLARE_CLASS(VyreAttributeTypeInfoAngle);
    VYRE_TYPE_INFO(VyreAttributeTypeInfoAngle);
    explicit VyreAttributeTypeInfoAngle(std::uint32_t rangeMode = kWithinBounds)
        : VyreAttributeTypeInfoAngle(angles, rangeMode, true) {}

    bool parseValue(const CString& text, VyreAttribute& value, OxDbObjectId object, CString* message) const override;
    CString formatValue(const VyreAttribute& value, const VyreFormatInfo& format, OxDbDatabase* drawing) const override;
    CString formatValueForObject(const VyreAttribute& value, OxDbObjectId object) const override;
    // Whether typed angles are converted to a value from 0 to a full turn.
    virtual void setNormalizeToCircle(const bool& normalize) { normalizes_ = normalize; }
    virtual const bool& getNormalizeToCircle() const { return normalizes_; }

protected:
    VyreAttributeTypeInfoAngle(const Kind& kind, std::uint32_t rangeMode, bool normalizes)
        : VyreAngularTypeInfo(kind, rangeMode), normalizes_(normalizes) {}

    CString showAngle(double radians, const VyreFormatInfo& format, OxDbDatabase* drawing) const override;
    double readAngle(const CString& text, const VyreFormatInfo& format, int& unit, CString& reason) const override;

private:
    bool normalizes_;
};

// An angle that is shown and typed in the drawing's direction of angles, which may be clockwise.
class VyreAttributeTypeInfoRotation : public VyreAttributeTypeInfoAngle {
    VYRE_DECLARE_CLASS(VyreAttributeTypeInfoRotation);
    VYRE_TYPE_INFO(VyreAttributeTypeInfoRotation);
    explicit VyreAttributeTypeInfoRotation(std::uint32_t rangeMode = kWithinBounds)
        : VyreAttributeTypeInfoAngle(rangeMode) {}

    bool parseValue(const CString& text, VyreAttribute& value, OxDbObjectId object, CString* message) const override;
    VyreUnitConversion convertUnits(VyreAttribute& value, const VyreFormatInfo& format,
                                    OxDbDatabase* drawing) const override;

private:
    void turn(VyreAttribute& value, const OxDbDatabase* drawing) const;
};

// The angle between grid north and true north. It can be negative.
class VyreAttributeTypeInfoConvergenceAngle : public VyreAttributeTypeInfoAngle {
    VYRE_TYPE_INFO(VyreAttributeTypeInfoConvergenceAngle);
    VyreAttributeTypeInfoConvergenceAngle() : VyreAttributeTypeInfoAngle(convergences, kWithinBounds, false) {}

    CString formatValue(const VyreAttribute& value, const VyreFormatInfo& format, OxDbDatabase* drawing) const override;
    CString formatValueForObject(const VyreAttribute& value, OxDbObjectId object) const override;
};

// A direction, shown as a bearing or an azimuth.
class VyreAttributeTypeInfoDirection : public VyreAngularTypeInfo {
    VYRE_DECLARE_CLASS(VyreAttributeTypeInfoDirection);
    VYRE_TYPE_INFO(VyreAttributeTypeInfoDirection);
    VyreAttributeTypeInfoDirection() : VyreAngularTypeInfo(directions, kAnyNumber) {}

protected:
    CString showAngle(double radians, const VyreFormatInfo& format, OxDbDatabase* drawing) const override;
    double readAngle(const CString& text, const VyreFormatInfo& format, int& unit, CString& reason) const override;
};

// A direction from 0 to a full turn. It is never shown as a bearing.
class VyreAttributeTypeInfoAzimuth : public VyreAngularTypeInfo {
    VYRE_DECLARE_CLASS(VyreAttributeTypeInfoAzimuth);
    VYRE_TYPE_INFO(VyreAttributeTypeInfoAzimuth);
    VyreAttributeTypeInfoAzimuth() : VyreAngularTypeInfo(azimuths, kWithinBounds) {}

    bool validateValue(const VyreAttribute& value, OxDbObjectId object, CString* message,
                       char16_t typed) const override;
    virtual void setNormalizeToCircle(const bool& normalize) { normalizes_ = normalize; }
    virtual const bool& getNormalizeToCircle() const { return normalizes_; }

protected:
    VyreFormatInfo getObjectFormat(OxDbObjectId object) const override;
    // Shows eight decimals. The bounds are rounded inwards, so that users can type them.
    RangeTexts formatForRange(const VyreAttribute& value, OxDbObjectId object) const override;
    CString showAngle(double radians, const VyreFormatInfo& format, OxDbDatabase* drawing) const override;
    double readAngle(const CString& text, const VyreFormatInfo& format, int& unit, CString& reason) const override;

private:
    bool normalizes_ = true;
};

// A latitude or a longitude. `kind` is a value of `VyreLatLong`. Latitudes range from -90° to 90°, longitudes from
// -180° to 180°.
class VyreAttributeTypeInfoLatLong : public VyreAngularTypeInfo {
    VYRE_TYPE_INFO(VyreAttributeTypeInfoLatLong);
    explicit VyreAttributeTypeInfoLatLong(std::uint32_t kind);

    VyreUnitConversion convertUnits(VyreAttribute& value, const VyreFormatInfo& format,
                                    OxDbDatabase* drawing) const override;

protected:
    CString showAngle(double radians, const VyreFormatInfo& format, OxDbDatabase* drawing) const override;
    double readAngle(const CString& text, const VyreFormatInfo& format, int& unit, CString& reason) const override;

private:
    std::uint32_t latLongKind_;
};
class VyreAttributeTypeInfoLatitude : public VyreAttributeTypeInfoLatLong {
    VYRE_DECLARE_CLASS(VyreAttributeTypeInfoLatitude);
    VYRE_TYPE_INFO(VyreAttributeTypeInfoLatitude);
    VyreAttributeTypeInfoLatitude();
};
class VyreAttributeTypeInfoLongitude : public VyreAttributeTypeInfoLatLong {
    VYRE_DECLARE_CLASS(VyreAttributeTypeInfoLongitude);
    VYRE_TYPE_INFO(VyreAttributeTypeInfoLongitude);
    VyreAttributeTypeInfoLongitude();
};

// For other modules. Gets the usual unit and notation for a kind of angle: 1 degrees as DD.MMSS, 2 grads, 3 radians,
// any other number decimal degrees.
void getAngleUnitAndFormat(std::uint32_t angleKind, std::uint32_t& unit, std::uint32_t& numberForm);
// If `clockwise` is set, converts an angle to the opposite direction of rotation. If `normalize` is set, adds or
// subtracts a full turn to get a result from 0 to a full turn. Always returns true.
bool applyAngleDirection(bool clockwise, std::uintptr_t unused, bool normalize, double& radians);
