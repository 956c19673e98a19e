#pragma once

#include "geometry/OxGePoint3d.h"
#include "units/UnitArithmetic.h"

// Base class of all angles, in radians, degrees or grads. An angle is shown as a decimal number or in degrees, minutes
// and seconds, and both can be read.
//
//     45.504166…° in the forms of VyreNumberForm:   45.50417   45°30'15"   45° 30' 15"   45.3015   45 30 15   45-30-15
//
// A decimal number may have a unit after it: "45deg", "50g", "1rad".
//
// "45.3015" is DD.MMSS: after the point come two digits of minutes and two of seconds. If an angle is shown in degrees,
// minutes and seconds, a plain number that the user types is read as DD.MMSS too.
class VyreStringAngular : public VyreString {
public:
    explicit VyreStringAngular(int precision) : VyreString(precision) {}
    VyreStringAngular(const CString& prefix, double value, const CString& suffix, int precision,
                      const CString& decimalSymbol)
        : VyreString(prefix, value, suffix, precision, decimalSymbol) {}
    VyreStringAngular(const CString& prefix, const CString& suffix) : VyreString(prefix, suffix) {}
    VyreStringAngular(double value, int precision) : VyreString(value, precision) {}

    // Sets degrees, minutes and seconds for imperial units, and decimal grads for metric ones.
    void setDefaultFormat(int unitSystem) override;
    CString formatValue() const override;

    virtual int getAngleFormat() const { return angleFormat_; }
    virtual void setAngleFormat(const VyreFormatInfo& format);
    virtual void setAngleFormat(int code) { angleFormat_ = code; }
    // Angles use this instead of `getOutputPart`.
    virtual int getAngleOutputPart() const { return angleOutputPart_; }
    virtual void setAngleOutputPart(const VyreFormatInfo& format);
    virtual void setAngleOutputPart(int code) { angleOutputPart_ = code; }
    virtual bool getSuppressZeroFraction() const { return suppressesZeroFraction_; }
    virtual void setSuppressZeroFraction(const VyreFormatInfo& format);
    virtual void setSuppressZeroFraction(bool suppress) { suppressesZeroFraction_ = suppress; }
    virtual bool getSuppressLeadingZeros() const { return suppressesLeadingZeros_; }
    virtual void setSuppressLeadingZeros(const VyreFormatInfo& format);
    virtual void setSuppressLeadingZeros(bool suppress) { suppressesLeadingZeros_ = suppress; }
    // 1 for bearings, whose degrees are padded to two digits. The degrees of other angles are padded to three.
    virtual int getDirectionKind() const { return directionKind_; }
    virtual void setDirectionKind(int kind) { directionKind_ = kind; }
    virtual int getAngleUnit() const { return angleUnit_; }
    // Doesn't convert the number: use `setValueInUnit` for that.
    virtual void setAngleUnit(int unit) { angleUnit_ = unit; }
    // Returns a mark for unit and form, such as "(g)" for grads or "(dm)" for DD.MMSS.
    virtual CString getUnitSuffix() const;

    // Returns the value unchanged if one of the units isn't an angle unit. The last argument is ignored.
    virtual double convertAngle(double value, int fromUnit, int toUnit, void* = nullptr) const;
    virtual void setValueInUnit(int newUnit);
    // Treats any other unit as radians.
    virtual double convertAngleUnits(double value, int fromUnit, int toUnit) const;

    // Reads a number and its unit. Returns 0, or 3 with a message if the text can't be read.
    virtual int parseText(const CString& text, double* value, int* unit, CString* message) const;
    // Returns the value within one turn: at least 0 and below the full circle.
    virtual double getNormalizedValue() const;
    // Finds out the unit of typed text, and whether its number is decimal or DD.MMSS. Text in degrees, minutes and
    // seconds is rewritten as DD.MMSS. If the text can't be read, it is left unchanged and `unit` is set to -1.
    virtual void detectUnitAndFormat(CString& text, int* unit, int* format) const;
    // Reads a decimal number or a fraction.
    virtual int parseNumber(const CString& text, double* value, CString* message) const;
    // Reads DD.MMSS as degrees.
    virtual int parseDms(const CString& text, double* value, CString* message) const;

    virtual double getFullCircle() const;
    // Adds leading zeros to the degrees, unless leading zeros are suppressed.
    virtual void padDegrees(CString& text) const;

    static double normalizeAngle(double value, int unit);
    // Returns the name of a cardinal direction: 1 is south, 2 east, 3 west, any other number north. The direction
    // format chooses between "North" and "N", the case code between "North", "NORTH" and "north".
    static const CString& getCardinalText(int cardinal, int directionFormat, int caseCode);
    // Returns one of the 24 names of cardinal directions. There are 6 each for north, south, east and west: first 3
    // short ones, then 3 long ones, each as it is, in upper case and in lower case.
    static const CString& cardinalTextAt(int index);

protected:
    // Sets all options of an angle except the precision.
    void applyAngleFormat(const VyreFormatInfo& format);
    // Returns whether an angle is shown as a full circle or more. Rounding can do this to a slightly smaller angle.
    bool showsFullCircle(double angle) const;

private:
    CString formatDecimalAngle() const;

    int angleFormat_ = kDecimalForm;
    int angleOutputPart_ = kWholeText;
    int angleUnit_ = kDegree;
    bool suppressesZeroFraction_ = false;
    bool suppressesLeadingZeros_ = true;
    int directionKind_ = 0;
};
