#pragma once

#include "geometry/OxGePoint3d.h"
#include "units/UnitArithmetic.h"

// What flows, velocities, accelerations and pressures share: a unit with a localized name, which stands behind the
// number and is recognised there in typed text. The classes differ in their units and in what their readers accept.
class VyreQuantity : public VyreString {
public:
    void setDefaultFormat(int unitSystem) override;
    int getTextKind(const CString& text) const override;

    // The distance between two points in a time. Of no use for pressures.
    virtual void setFromPoints(const OxGePoint3d& from, const OxGePoint3d& to, const double& time);
    // Converted into the value's own unit. The value stays when the text can't be read or names an unknown unit.
    virtual int setValueFromText(const CString& text);
    VYRE_UNIT_ACCESS
    // 0 when done, else 3 with a message. Without a message wanted, an unknown unit is no failure and gives unit 0.
    virtual int parseText(const CString& text, double* value, std::uint32_t* unit, CString* message) const;
    // The value's own unit without a word, 0 for an unknown one.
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
    // Per second, where the unit is a length.
    std::uint32_t countedUnit() const;

    std::uint32_t unit_;
    std::uint32_t unitScheme_;
    const Kind* kind_;
};

// Text that can't be read makes a value 0.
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
