#pragma once

#include "typeinfo/VyreAttributeTypeInfoDouble.h"

// The base class for type infos of angles. Angles are stored in radians. An object's settings say whether its angles
// are shown in degrees, grads or radians, and in which notation. Users can type an angle in any unit and notation.
//
// Each derived class passes a `Kind` to the constructor. The `Kind` contains the allowed range, the settings and the
// choices for the format (see AngleTypeInfos.cpp). `showAngle` and `readAngle` write and read the text of an angle.
class VyreAngularTypeInfo : public VyreAttributeTypeInfoDouble {
public:
    bool parseValue(const CString& text, VyreAttribute& value, OxDbObjectId object, CString* message) const override;
    CString formatValue(const VyreAttribute& value, const VyreFormatInfo& format, OxDbDatabase* drawing) const override;
    // Returns the angle with its unit, such as "30.0(d)".
    CString formatValueForObject(const VyreAttribute& value, OxDbObjectId object) const override;
    // In multiline text, the degree symbol is written as "\U+00B0".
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

    // Converts an angle from radians to the unit of the format. This calls `convertUnits`, because classes in other
    // modules may override that function.
    double toShownAngle(double radians, const VyreFormatInfo& format, OxDbDatabase* drawing) const;
    virtual CString showAngle(double radians, const VyreFormatInfo& format, OxDbDatabase* drawing) const = 0;
    // Reads an angle. Returns the number in the text, and sets `unit` to the unit of this number. If the text can't be
    // read, sets `reason` to an error message.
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
    // If set, a typed angle is converted to an angle between 0 and a full turn: -90° becomes 270°.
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

// The rotation of an object. Users see and type it clockwise or counterclockwise, as the drawing's settings say.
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

// A direction, shown as a bearing ("N45E") or as an azimuth ("45").
class VyreAttributeTypeInfoDirection : public VyreAngularTypeInfo {
    VYRE_DECLARE_CLASS(VyreAttributeTypeInfoDirection);
    VYRE_TYPE_INFO(VyreAttributeTypeInfoDirection);
    VyreAttributeTypeInfoDirection() : VyreAngularTypeInfo(directions, kAnyNumber) {}

protected:
    CString showAngle(double radians, const VyreFormatInfo& format, OxDbDatabase* drawing) const override;
    double readAngle(const CString& text, const VyreFormatInfo& format, int& unit, CString& reason) const override;
};

// A direction from 0 to a full turn that is always shown as an azimuth, never as a bearing.
class VyreAttributeTypeInfoAzimuth : public VyreAngularTypeInfo {
    VYRE_DECLARE_CLASS(VyreAttributeTypeInfoAzimuth);
    VYRE_TYPE_INFO(VyreAttributeTypeInfoAzimuth);
    VyreAttributeTypeInfoAzimuth() : VyreAngularTypeInfo(azimuths, kWithinBounds) {}

    bool validateValue(const VyreAttribute& value, OxDbObjectId object, CString* message,
                       char16_t typed) const override;
    CString formatValue(const VyreAttribute& value, const VyreFormatInfo& format, OxDbDatabase* drawing) const override;
    virtual void setNormalizeToCircle(const bool& normalize) { normalizes_ = normalize; }
    virtual const bool& getNormalizeToCircle() const { return normalizes_; }

protected:
    VyreFormatInfo getObjectFormat(OxDbObjectId object) const override;
    // Returns the text of the value and of the allowed bounds, with eight decimals. The bounds are rounded towards the
    // inside of the range, so that users can type the numbers that they see.
    RangeTexts formatForRange(const VyreAttribute& value, OxDbObjectId object) const override;
    CString showAngle(double radians, const VyreFormatInfo& format, OxDbDatabase* drawing) const override;
    double readAngle(const CString& text, const VyreFormatInfo& format, int& unit, CString& reason) const override;

private:
    bool normalizes_ = true;
};

// A latitude or a longitude. `kind` is `VyreLatLong::Latitude` or `VyreLatLong::Longitude`. Latitudes range from -90°
// to 90°, longitudes from -180° to 180°.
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

// Gets the unit and the notation for an angle. Other modules identify them by a code, `angleKind`: 1 degrees as
// DD.MMSS, 2 grads, 3 radians, any other number decimal degrees.
void getAngleUnitAndFormat(std::uint32_t angleKind, std::uint32_t& unit, std::uint32_t& numberForm);
// If `clockwise` is set, reverses the direction of rotation: 90° becomes 270°. If `normalize` is set and the result
// isn't between 0 and a full turn, adds or subtracts one full turn. Always returns true.
bool applyAngleDirection(bool clockwise, std::uintptr_t unused, bool normalize, double& radians);
