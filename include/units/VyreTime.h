#pragma once

#include "units/UnitArithmetic.h"

// A duration in seconds, minutes, hours, days or years of 365.2425 days. Converts between these units without the unit
// engine.
class VyreTime : public VyreString {
public:
    VyreTime(double value, const VyreFormatInfo& format);
    VyreTime(double value, int precision, std::uint32_t unit);
    // The value is 0 if the text can't be read.
    VyreTime(const CString& text, int precision, std::uint32_t unit);

    // Sets hours, for imperial and metric units alike.
    void setDefaultFormat(int unitSystem) override;

    // Converts the number into the value's own unit. Keeps the old value if the text or its unit can't be read.
    virtual int setValueFromText(const CString& text);
    virtual void setUnit(std::uint32_t unit) { unit_ = unit; }
    virtual std::uint32_t getUnit() const { return unit_; }
    // Returns the unit after a number: the value's own unit if there is none, or 0 if the word is unknown.
    virtual std::uint32_t parseUnitWord(const CString& text) const;
    virtual CString getUnitText(std::uint32_t unit) const { return getUnitName(unit); }
    VYRE_UNIT_ASSIGNMENT(VyreTime)
    // Arithmetic with another time converts both to hours, and the result is in hours. It keeps the precision of the
    // left value, but not the rest of its format.
    virtual VyreTime operator+(const VyreTime& other) const { return inHours('+', other); }
    virtual VyreTime operator-(const VyreTime& other) const { return inHours('-', other); }
    virtual VyreTime operator*(const VyreTime& other) const { return inHours('*', other); }
    virtual VyreTime operator/(const VyreTime& other) const { return inHours('/', other); }
    virtual VyreTime operator%(const VyreTime& other) const { return inHours('%', other); }
    VYRE_CONVERTING_ASSIGNMENTS(VyreTime)

    // Returns 0, or 3 with a message if the text can't be read. An unknown unit is a failure only if the caller passes
    // a message; otherwise `unit` is set to 0.
    int parseText(const CString& text, double* value, std::uint32_t* unit, CString* message) const;

    static CString getUnitName(std::uint32_t unit);
    // Returns the value unchanged if one of the units isn't a unit of time. `message` reports this only for `fromUnit`.
    static double convertTime(double value, std::uint32_t fromUnit, std::uint32_t toUnit, CString* message);

    double numberOf(const VyreTime& other) const {
        return convertTime(other.getValue(), other.getUnit(), getUnit(), nullptr);
    }

private:
    VyreTime inHours(char operation, const VyreTime& other) const;

    std::uint32_t unit_;
};
