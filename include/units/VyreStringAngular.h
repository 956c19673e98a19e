#pragma once

#include "geometry/OxGePoint3d.h"
#include "units/UnitArithmetic.h"

// Every value that is an angle, in radians, degrees or grads. It is shown as a decimal number or in degrees, minutes
// and seconds, and read back from both.
//
//     45.504166…° in the forms of VyreNumberForm:   45.50417   45°30'15"   45° 30' 15"   45.3015   45 30 15   45-30-15
//
// A unit may stand behind a decimal number: "45deg", "50g", "1rad".
//
// "45.3015" is DD.MMSS: two digits of minutes and two of seconds behind the point. A plain number typed into a value
// that is shown in degrees, minutes and seconds is read like that too.
class VyreStringAngular : public VyreString {
public:
    explicit VyreStringAngular(int precision) : VyreString(precision) {}
    VyreStringAngular(const CString& prefix, double value, const CString& suffix, int precision,
                      const CString& decimalSymbol)
        : VyreString(prefix, value, suffix, precision, decimalSymbol) {}
    VyreStringAngular(const CString& prefix, const CString& suffix) : VyreString(prefix, suffix) {}
    VyreStringAngular(double value, int precision) : VyreString(value, precision) {}

    // Degrees, minutes and seconds for imperial units, decimal grads for metric ones.
    void setDefaultFormat(int unitSystem) override;
    CString formatValue() const override;

    virtual int getAngleFormat() const { return angleFormat_; }
    virtual void setAngleFormat(const VyreFormatInfo& format);
    virtual void setAngleFormat(int code) { angleFormat_ = code; }
    // Takes the place of the output part that other values have.
    virtual int getAngleOutputPart() const { return angleOutputPart_; }
    virtual void setAngleOutputPart(const VyreFormatInfo& format);
    virtual void setAngleOutputPart(int code) { angleOutputPart_ = code; }
    virtual bool getSuppressZeroFraction() const { return suppressesZeroFraction_; }
    virtual void setSuppressZeroFraction(const VyreFormatInfo& format);
    virtual void setSuppressZeroFraction(bool suppress) { suppressesZeroFraction_ = suppress; }
    virtual bool getSuppressLeadingZeros() const { return suppressesLeadingZeros_; }
    virtual void setSuppressLeadingZeros(const VyreFormatInfo& format);
    virtual void setSuppressLeadingZeros(bool suppress) { suppressesLeadingZeros_ = suppress; }
    // 1 for bearings, whose degrees have two digits; others have three.
    virtual int getDirectionKind() const { return directionKind_; }
    virtual void setDirectionKind(int kind) { directionKind_ = kind; }
    virtual int getAngleUnit() const { return angleUnit_; }
    // Leaves the number as it is; setValueInUnit converts it.
    virtual void setAngleUnit(int unit) { angleUnit_ = unit; }
    // The name of unit and form.
    virtual CString getUnitSuffix() const;

    // The value itself for any unit but the three. The last argument isn't read.
    virtual double convertAngle(double value, int fromUnit, int toUnit, void* = nullptr) const;
    virtual void setValueInUnit(int newUnit);
    // Takes any other unit for radians.
    virtual double convertAngleUnits(double value, int fromUnit, int toUnit) const;

    // The number and the unit that it is in. 0 when done, else 3 with a message.
    virtual int parseText(const CString& text, double* value, int* unit, CString* message) const;
    // Within one turn: at least 0 and below the full circle.
    virtual double getNormalizedValue() const;
    // Finds the unit of a typed text, and whether it is decimal or DD.MMSS. Degrees, minutes and seconds are rewritten
    // as DD.MMSS. An unreadable text gives unit -1 and stays.
    virtual void detectUnitAndFormat(CString& text, int* unit, int* format) const;
    // A decimal number or a fraction.
    virtual int parseNumber(const CString& text, double* value, CString* message) const;
    // DD.MMSS text into degrees.
    virtual int parseDms(const CString& text, double* value, CString* message) const;

    virtual double getFullCircle() const;
    // Fills the degrees with zeros unless those are suppressed.
    virtual void padDegrees(CString& text) const;

    static double normalizeAngle(double value, int unit);
    // The names of the cardinal directions: north (or any other number), 1 south, 2 east, 3 west. The direction format
    // chooses between "North" and "N", the case code between "North", "NORTH" and "north".
    static const CString& getCardinalText(int cardinal, int directionFormat, int caseCode);
    // All 24 in a row: 6 for each of north, south, east and west; 3 short, 3 long; as it is, upper case, lower case.
    static const CString& cardinalTextAt(int index);

protected:
    // All options of an angle but the precision.
    void applyAngleFormat(const VyreFormatInfo& format);
    // Whether an angle is shown as a full circle or more; a little less may be rounded up to it.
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
