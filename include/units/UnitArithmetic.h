#pragma once

#include "units/VyreString.h"

// The arithmetic of concrete values: distances, angles, flows and so on.
//
// A class with arithmetic says with `numberOf(other)` what another value of its class counts in its own unit; all
// operators follow from that. The result keeps the left value's unit and format. With a plain number on one side, the
// number is taken as it is. Dividing by zero gives 0, never an infinity.

// `operation` is one of + - * / %, where % is the floating remainder.
double vyreCombine(char operation, double left, double right);

template <class Value>
Value vyreWithValue(const Value& value, double number) {
    Value result(value);
    result.setValue(number);
    return result;
}

// A class's virtual operations follow each other in this order, which other modules rely on.

// The unit, and the scheme that says how long a foot is.
#define VYRE_UNIT_ACCESS                               \
    virtual std::uint32_t getUnit() const {            \
        return unit_;                                  \
    }                                                  \
    virtual void setUnit(std::uint32_t unit) {         \
        unit_ = unit;                                  \
    }                                                  \
    virtual std::uint32_t getUnitScheme() const {      \
        return unitScheme_;                            \
    }                                                  \
    virtual void setUnitScheme(std::uint32_t scheme) { \
        unitScheme_ = scheme;                          \
    }

// From typed text, which changes nothing when it can't be read, and from a number.
#define VYRE_UNIT_ASSIGNMENT(Value)                 \
    virtual Value& operator=(const CString& text) { \
        setValueFromText(text);                     \
        return *this;                               \
    }                                               \
    virtual Value& operator=(double number) {       \
        setValue(number);                           \
        return *this;                               \
    }

// With another value of the class.
#define VYRE_UNIT_OPERATOR(Value, operation)                                                  \
    virtual Value operator operation(const Value& other) const {                              \
        return vyreWithValue(*this, vyreCombine(#operation[0], getValue(), numberOf(other))); \
    }
#define VYRE_UNIT_OPERATORS(Value) \
    VYRE_UNIT_OPERATOR(Value, +)   \
    VYRE_UNIT_OPERATOR(Value, -)   \
    VYRE_UNIT_OPERATOR(Value, *)   \
    VYRE_UNIT_OPERATOR(Value, /)   \
    VYRE_UNIT_OPERATOR(Value, %)

// The same with a compound form before each; that answers a copy of the changed value.
#define VYRE_COMPOUND_UNIT_OPERATOR(Value, operation)                      \
    using VyreString::operator operation##=;                               \
    virtual Value operator operation##=(const Value& other) {              \
        setValue(vyreCombine(#operation[0], getValue(), numberOf(other))); \
        return *this;                                                      \
    }                                                                      \
    VYRE_UNIT_OPERATOR(Value, operation)
#define VYRE_COMPOUND_UNIT_OPERATORS(Value) \
    VYRE_COMPOUND_UNIT_OPERATOR(Value, +)   \
    VYRE_COMPOUND_UNIT_OPERATOR(Value, -)   \
    VYRE_COMPOUND_UNIT_OPERATOR(Value, *)   \
    VYRE_COMPOUND_UNIT_OPERATOR(Value, /)   \
    VYRE_COMPOUND_UNIT_OPERATOR(Value, %)

template <class T>
concept UnitValue = std::derived_from<T, VyreString> && requires(const T& value) {
    value.numberOf(value);
};

#define VYRE_NUMBER_OPERATOR(operation)                                                    \
    template <UnitValue Value, PlainNumber N>                                              \
    Value operator operation(const Value& value, N number) {                               \
        return vyreWithValue(value, vyreCombine(#operation[0], value.getValue(), number)); \
    }                                                                                      \
    template <UnitValue Value, PlainNumber N>                                              \
    Value operator operation(N number, const Value& value) {                               \
        return vyreWithValue(value, vyreCombine(#operation[0], number, value.getValue())); \
    }
VYRE_NUMBER_OPERATOR(+)
VYRE_NUMBER_OPERATOR(-)
VYRE_NUMBER_OPERATOR(*)
VYRE_NUMBER_OPERATOR(/)
VYRE_NUMBER_OPERATOR(%)
#undef VYRE_NUMBER_OPERATOR
