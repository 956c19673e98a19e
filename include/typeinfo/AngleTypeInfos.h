#pragma once

#include "typeinfo/VyreAttributeTypeInfoDouble.h"

// Angles of all kinds, kept in radians. An object's settings say whether they are shown in degrees, grads or radians,
// and in which notation; typed text is read in any.
//
// A subclass names its row of the table in AngleTypeInfos.cpp, and the unit value that writes and reads it.
class VyreAngularTypeInfo : public VyreAttributeTypeInfoDouble {
public:
    bool parseValue(const CString& text, VyreAttribute& value, OxDbObjectId object, CString* message) const override;
    CString formatValue(const VyreAttribute& value, const VyreFormatInfo& format, OxDbDatabase* drawing) const override;
    // With the name of the angle unit.
    CString formatValueForObject(const VyreAttribute& value, OxDbObjectId object) const override;
    // The degree symbol as the code that multiline text has for it.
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

    // From radians into the format's unit.
    virtual double toShownAngle(double radians, const VyreFormatInfo& format, OxDbDatabase* drawing) const;
    // The same by `convertUnits`, which classes of other modules may have too.
    double convertedAngle(double radians, const VyreFormatInfo& format, OxDbDatabase* drawing) const;
    virtual CString showAngle(double radians, const VyreFormatInfo& format, OxDbDatabase* drawing) const = 0;
    // The number that a text gives, and the unit in which it is. A text that can't be read leaves a reason.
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
    // Typed angles are brought within one turn.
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

// Shown and typed in the drawing's direction of angles, which may be clockwise.
class VyreAttributeTypeInfoRotation : public VyreAttributeTypeInfoAngle {
    VYRE_DECLARE_CLASS(VyreAttributeTypeInfoRotation);
    VYRE_TYPE_INFO(VyreAttributeTypeInfoRotation);
    explicit VyreAttributeTypeInfoRotation(std::uint32_t rangeMode = kWithinBounds)
        : VyreAttributeTypeInfoAngle(rangeMode) {}

    bool parseValue(const CString& text, VyreAttribute& value, OxDbObjectId object, CString* message) const override;

protected:
    double toShownAngle(double radians, const VyreFormatInfo& format, OxDbDatabase* drawing) const override;

private:
    void turn(double& radians, const OxDbDatabase* drawing) const;
};

// Between grid north and true north; it may be negative.
class VyreAttributeTypeInfoConvergenceAngle : public VyreAttributeTypeInfoAngle {
    VYRE_TYPE_INFO(VyreAttributeTypeInfoConvergenceAngle);
    VyreAttributeTypeInfoConvergenceAngle() : VyreAttributeTypeInfoAngle(convergences, kWithinBounds, false) {}

    CString formatValue(const VyreAttribute& value, const VyreFormatInfo& format, OxDbDatabase* drawing) const override;
    CString formatValueForObject(const VyreAttribute& value, OxDbObjectId object) const override;
};

// Shown as bearings or azimuths.
class VyreAttributeTypeInfoDirection : public VyreAngularTypeInfo {
    VYRE_DECLARE_CLASS(VyreAttributeTypeInfoDirection);
    VYRE_TYPE_INFO(VyreAttributeTypeInfoDirection);
    VyreAttributeTypeInfoDirection() : VyreAngularTypeInfo(directions, kAnyNumber) {}

protected:
    CString showAngle(double radians, const VyreFormatInfo& format, OxDbDatabase* drawing) const override;
    double readAngle(const CString& text, const VyreFormatInfo& format, int& unit, CString& reason) const override;
};

// From 0 to a full turn, never shown as a bearing.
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
    // With eight decimals, and the bounds rounded so that they can be typed.
    RangeTexts formatForRange(const VyreAttribute& value, OxDbObjectId object) const override;
    CString showAngle(double radians, const VyreFormatInfo& format, OxDbDatabase* drawing) const override;
    double readAngle(const CString& text, const VyreFormatInfo& format, int& unit, CString& reason) const override;

private:
    bool normalizes_ = true;
};

// `kind` is one of VyreLatLong: latitudes reach a quarter turn either way, longitudes half a turn.
class VyreAttributeTypeInfoLatLong : public VyreAngularTypeInfo {
    VYRE_TYPE_INFO(VyreAttributeTypeInfoLatLong);
    explicit VyreAttributeTypeInfoLatLong(std::uint32_t kind);

protected:
    double toShownAngle(double radians, const VyreFormatInfo& format, OxDbDatabase* drawing) const override;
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

// For other modules. The usual unit and notation of angles: 1 degrees as DD.MMSS, 2 grads, 3 radians, else degrees.
void getAngleUnitAndFormat(std::uint32_t angleKind, std::uint32_t& unit, std::uint32_t& numberForm);
// Between an angle and the same one in a drawing that counts clockwise; `normalize` brings it within one turn. Always
// true.
bool applyAngleDirection(bool clockwise, std::uintptr_t unused, bool normalize, double& radians);
