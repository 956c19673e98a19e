#pragma once

#include "units/VyreStringAngular.h"

// A geographic latitude or longitude. The value is always in radians, positive to the north or east. The angle unit
// applies only to text: the value is shown in it, and a typed number without a unit is read in it.
//
//     -0.785…, latitude, in degrees:   "S45.00"   "45.00 SOUTH"   "-45.00"
class VyreLatLong : public VyreStringAngular {
public:
    enum Kind { Latitude = 0, Longitude = 1 };
    // Where the name of the hemisphere is shown. Any other code shows neither name nor sign.
    enum Layout {
        LongBefore = 0,
        ShortBefore = 1,
        LongAfter = 2,
        ShortAfter = 3,
        Signed = 4,
        LongBeforeSpaced = 5,
        ShortBeforeSpaced = 6,
        LongAfterSpaced = 7,
        ShortAfterSpaced = 8
    };

    VyreLatLong(double value, int kind, const VyreFormatInfo& format);
    // The value is 0 if the text can't be read.
    VyreLatLong(const CString& text, int kind, int precision, int angleUnit, int angleFormat);
    VyreLatLong(double value, int kind, int latLongFormat, int precision, int angleUnit, int angleFormat);

    CString toString() const override;
    // Sets `value` to the number and `unit` to its unit. The name of the hemisphere can be anywhere in the text.
    int parseText(const CString& text, double* value, int* unit, CString* message) const override;

    // Keeps the old value if the text can't be read.
    virtual int setValueFromText(const CString& text);
    // Sets the azimuth of `to` as seen from `from`.
    virtual void setFromTwoPoints(const OxGePoint3d& from, const OxGePoint3d& to);
    virtual int getLatLongFormat() const { return layout_; }
    virtual void setLatLongFormat(const VyreFormatInfo& format);
    virtual void setLatLongFormat(int layout) { layout_ = layout; }
    VYRE_UNIT_ASSIGNMENT(VyreLatLong)
    VYRE_UNIT_OPERATORS(VyreLatLong)

    double numberOf(const VyreLatLong& other) const { return other.getValue(); }

private:
    int kind_;
    int layout_ = Signed;
};
