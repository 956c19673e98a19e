#pragma once

#include "units/VyreStringAngular.h"

// A direction in the plan: the azimuth, clockwise from north (the y axis).
//
// It is shown in one of three styles (VyreDirectionStyle): as a bearing, "N45°30'00"E", whose letters name the quadrant
// and whose angle is at most a quarter turn; as the azimuth itself; or as an azimuth from south. The same forms are
// read back, in any style, and the names of the cardinal directions too.
class VyreDirection : public VyreStringAngular {
public:
    // Which letters a bearing has, and whether a blank stands between them and the angle.
    enum BearingText { LongNames = 0, ShortNames = 1, SpacedLongNames = 2, SpacedShortNames = 3 };

    // Takes whatever could be read of the text.
    VyreDirection(const CString& text, int precision, int unit, int angleFormat, int bearingTextStyle,
                  int directionStyle, bool normalize);
    VyreDirection(double value, const VyreFormatInfo& format, bool normalize);
    VyreDirection(double value, int precision, int unit, int angleFormat, int bearingTextStyle, int directionStyle,
                  bool normalize);

    void setDefaultFormat(int unitSystem) override;
    CString toString() const override;
    // Within one turn when the direction normalizes.
    void setValue(double value) override;
    int parseText(const CString& text, double* value, int* unit, CString* message) const override;

    // Converted into the direction's own unit. The value stays when the text can't be read.
    virtual int setValueFromText(const CString& text);
    virtual void setFromTwoPoints(const OxGePoint3d& from, const OxGePoint3d& to);
    virtual void setDirectionStyle(int style);
    virtual int getDirectionStyle() const { return directionStyle_; }
    // Without it, a bearing exactly to the east is shown as "E".
    virtual bool getShowCardinalAngle() const { return showsCardinalAngle_; }
    virtual void setShowCardinalAngle(bool show) { showsCardinalAngle_ = show; }
    VYRE_UNIT_ASSIGNMENT(VyreDirection)
    VYRE_COMPOUND_UNIT_OPERATORS(VyreDirection)

    // North, east, south, west and north again.
    static const double (&getQuadrantBounds(int unit))[5];

    double numberOf(const VyreDirection& other) const;

private:
    struct Bearing {
        CString before;
        CString angle;
        CString after;
    };
    Bearing bearing() const;
    // Of an azimuth: within one turn when the direction normalizes, where what is shown as a full turn is none.
    double shownAngle(double angle) const;
    // A hair to the west of north is north, where no more shows.
    bool isRoundedToZero(double angle) const;
    // A difference of angles leaves dust behind, which only decimals would show.
    double withoutDust(double angle, int decimals) const;
    // The text of an angle in the direction's own form.
    CString angleText(double angle) const;

    bool showsCardinalAngle_ = false;
    int bearingTextStyle_ = ShortNames;
    int directionStyle_ = 0;
    bool normalizes_ = false;
};
