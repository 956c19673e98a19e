#pragma once

#include "geometry/OxGePoint3d.h"
#include "units/UnitArithmetic.h"

// Common base of flows, velocities, accelerations and pressures: a value with a unit whose localized name is shown
// after the number and recognized in typed text. The classes differ in their units and in the text that they accept.
class VyreQuantity : public VyreString {
public:
    void setDefaultFormat(int unitSystem) override;
    int getTextKind(const CString& text) const override;

    // Sets the value to the distance between two points, divided by a time. Makes sense only for velocities.
    virtual void setFromPoints(const OxGePoint3d& from, const OxGePoint3d& to, const double& time);
    // Converts the number into the value's own unit. Keeps the old value if the text or its unit can't be read.
    virtual int setValueFromText(const CString& text);
    VYRE_UNIT_ACCESS
    // Returns 0, or 3 with a message if the text can't be read. An unknown unit is a failure only if the caller passes
    // a message; otherwise `unit` is set to 0.
    virtual int parseText(const CString& text, double* value, std::uint32_t* unit, CString* message) const;
    // Returns the unit after a number: the value's own unit if there is none, or 0 if the word is unknown.
    virtual std::uint32_t parseUnitWord(const CString& text) const;
    virtual CString getUnitText(std::uint32_t unit) const;

protected:
    struct Kind;
    static const Kind flows;
    static const Kind velocities;
    static const Kind accelerations;
    static const Kind pressures;

    VyreQuantity(const Kind& kind, double value, const VyreFormatInfo& format, std::uint32_t unitScheme);
    VyreQuantity(const Kind& kind, double value, int precision, std::uint32_t unit, std::uint32_t unitScheme)
        : VyreString(value, precision), unit_(unit), unitScheme_(unitScheme), kind_(&kind) {}

    static CString nameOf(const Kind& kind, std::uint32_t unit);
    double convertedNumberOf(const VyreQuantity& other) const;

private:
    // Returns the unit to calculate with. The default format sets only metre or foot; a velocity is then in metres per
    // second, a flow in cubic metres per second.
    std::uint32_t countedUnit() const;

    std::uint32_t unit_;
    std::uint32_t unitScheme_;
    const Kind* kind_;
};

// A value made from text that can't be read is 0.
#define VYRE_QUANTITY(Value, kind)                                                          \
public:                                                                                     \
    Value(double value, const VyreFormatInfo& format, std::uint32_t unitScheme)             \
        : VyreQuantity(kind, value, format, unitScheme) {}                                  \
    Value(double value, int precision, std::uint32_t unit, std::uint32_t unitScheme)        \
        : VyreQuantity(kind, value, precision, unit, unitScheme) {}                         \
    Value(const CString& text, int precision, std::uint32_t unit, std::uint32_t unitScheme) \
        : VyreQuantity(kind, 0, precision, unit, unitScheme) {                              \
        Value::setValueFromText(text);                                                      \
    }                                                                                       \
    VYRE_UNIT_ASSIGNMENT(Value)                                                             \
    VYRE_UNIT_OPERATORS(Value)                                                              \
    VYRE_CONVERTING_ASSIGNMENTS(Value)                                                      \
    static CString getUnitName(std::uint32_t unit) {                                        \
        return nameOf(kind, unit);                                                          \
    }                                                                                       \
    double numberOf(const Value& other) const {                                             \
        return convertedNumberOf(other);                                                    \
    }

class VyreFlow : public VyreQuantity {
    VYRE_QUANTITY(VyreFlow, flows)
};
class VyreVelocity : public VyreQuantity {
    VYRE_QUANTITY(VyreVelocity, velocities)
};
class VyreAcceleration : public VyreQuantity {
    VYRE_QUANTITY(VyreAcceleration, accelerations)
};
class VyrePressure : public VyreQuantity {
    VYRE_QUANTITY(VyrePressure, pressures)
};
#undef VYRE_QUANTITY
