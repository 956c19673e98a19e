#pragma once

#include "units/UnitArithmetic.h"

// A duration. It knows its five units itself: sec, min, hr, day, and yr with 365.2425 days.
class VyreTime : public VyreString {
public:
    VyreTime(double value, const VyreFormatInfo& format);
    VyreTime(double value, int precision, std::uint32_t unit);
    // 0 when the text can't be read.
    VyreTime(const CString& text, int precision, std::uint32_t unit);

    // Hours, in both systems.
    void setDefaultFormat(int unitSystem) override;

    // Converted into the value's own unit. The value stays when the text can't be read or names an unknown unit.
    virtual int setValueFromText(const CString& text);
    virtual void setUnit(std::uint32_t unit) { unit_ = unit; }
    virtual std::uint32_t getUnit() const { return unit_; }
    // The value's own unit without a word, 0 for an unknown one.
    virtual std::uint32_t parseUnitWord(const CString& text) const;
    virtual CString getUnitText(std::uint32_t unit) const { return getUnitName(unit); }
    VYRE_UNIT_ASSIGNMENT(VyreTime)
    // With another time: both are counted in hours, and so is the result. It only keeps the precision.
    virtual VyreTime operator+(const VyreTime& other) const { return inHours('+', other); }
    virtual VyreTime operator-(const VyreTime& other) const { return inHours('-', other); }
    virtual VyreTime operator*(const VyreTime& other) const { return inHours('*', other); }
    virtual VyreTime operator/(const VyreTime& other) const { return inHours('/', other); }
    virtual VyreTime operator%(const VyreTime& other) const { return inHours('%', other); }

    // 0 when done, else 3 with a message. Without a message wanted, an unknown unit is no failure and gives unit 0.
    int parseText(const CString& text, double* value, std::uint32_t* unit, CString* message) const;

    static CString getUnitName(std::uint32_t unit);
    // A number that can't be converted comes back; the message tells when its own unit is no unit of time.
    static double convertTime(double value, std::uint32_t fromUnit, std::uint32_t toUnit, CString* message);

    double numberOf(const VyreTime& other) const {
        return convertTime(other.getValue(), other.getUnit(), getUnit(), nullptr);
    }

private:
    VyreTime inHours(char operation, const VyreTime& other) const;

    std::uint32_t unit_;
};
