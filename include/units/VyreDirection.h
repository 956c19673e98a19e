#pragma once

#include "units/VyreStringAngular.h"

// A direction in the plan, stored as its azimuth: the angle clockwise from north (the y axis).
//
// It is shown in one of three styles (VyreDirectionStyle): as a bearing such as "N45°30'00"E", whose letters name the
// quadrant and whose angle is at most a quarter turn; as the azimuth; or as an azimuth from south. Typed text may have
// any of these forms, whatever the style, or be the name of a cardinal direction.
class VyreDirection : public VyreStringAngular {
public:
    // Whether a bearing has letters or names, and whether there is a space between them and the angle.
    enum BearingText { LongNames = 0, ShortNames = 1, SpacedLongNames = 2, SpacedShortNames = 3 };

    // If the text isn't valid, the value is whatever could be read of it.
    VyreDirection(const CString& text, int precision, int unit, int angleFormat, int bearingTextStyle,
                  int directionStyle, bool normalize);
    VyreDirection(double value, const VyreFormatInfo& format, bool normalize);
    VyreDirection(double value, int precision, int unit, int angleFormat, int bearingTextStyle, int directionStyle,
                  bool normalize);

    void setDefaultFormat(int unitSystem) override;
    CString toString() const override;
    // If the normalize flag is set, brings the value into the range of one turn.
    void setValue(double value) override;
    int parseText(const CString& text, double* value, int* unit, CString* message) const override;

    // Converts the number into the direction's own unit. Keeps the old value if the text can't be read.
    virtual int setValueFromText(const CString& text);
    virtual void setFromTwoPoints(const OxGePoint3d& from, const OxGePoint3d& to);
    virtual void setDirectionStyle(int style);
    virtual int getDirectionStyle() const { return directionStyle_; }
    // If this is off, a bearing exactly to the east is shown as "E" instead of "N90°00'00"E".
    virtual bool getShowCardinalAngle() const { return showsCardinalAngle_; }
    virtual void setShowCardinalAngle(bool show) { showsCardinalAngle_ = show; }
    VYRE_UNIT_ASSIGNMENT(VyreDirection)
    VYRE_COMPOUND_UNIT_OPERATORS(VyreDirection)

    // Returns the angles of north, east, south, west and, after a full turn, north again.
    static const double (&getQuadrantBounds(int unit))[5];

    double numberOf(const VyreDirection& other) const;

private:
    struct Bearing {
        CString before;
        CString angle;
        CString after;
    };
    Bearing bearing() const;
    // Returns an azimuth as it is shown. If the normalize flag is set, the result is within one turn, and 0 if the
    // azimuth would be rounded up to a full turn.
    double shownAngle(double angle) const;
    // Returns whether a small angle is shown as 0. A bearing that is only this far west of north is shown as north.
    bool isRoundedToZero(double angle) const;
    // Removes the rounding error that a subtraction of angles leaves. Only the decimal form needs this.
    double withoutRoundingError(double angle, int decimals) const;
    CString angleText(double angle) const;

    bool showsCardinalAngle_ = false;
    int bearingTextStyle_ = ShortNames;
    int directionStyle_ = 0;
    bool normalizes_ = false;
};
