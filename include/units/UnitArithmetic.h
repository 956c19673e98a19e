#pragma once

#include "units/VyreString.h"

// Arithmetic for the concrete unit values: distances, angles, flows and so on.
//
// A class only has to define `numberOf(other)`, which returns the number of another object of the class, converted into
// this object's unit. All operators use it. Their result has the unit and format of the left operand. A plain number on
// either side is taken to be in the value's unit. Dividing by zero gives 0, never infinity.

// `operation` is one of + - * / %, where % is the floating-point remainder.
double vyreCombine(char operation, double left, double right);

template <class Value>
Value vyreWithValue(const Value& value, double number) {
    Value result(value);
    result.setValue(number);
    return result;
}

// The macros below declare virtual functions. Don't reorder them: other modules are compiled against this order.

// Access to the unit, and to the scheme that defines the length of a foot.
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

// Assignment from typed text and from a number. Text that can't be read leaves the value unchanged.
#define VYRE_UNIT_ASSIGNMENT(Value)                 \
    virtual Value& operator=(const CString& text) { \
        setValueFromText(text);                     \
        return *this;                               \
    }                                               \
    virtual Value& operator=(double number) {       \
        setValue(number);                           \
        return *this;                               \
    }

// Compound operators, such as +=, that convert the unit of the right operand. The ones that classes inherit from
// `VyreString` don't. This isn't a part of VYRE_UNIT_OPERATORS, because classes of other modules may use that macro and
// define such operators themselves.
#define VYRE_CONVERTING_ASSIGNMENT(Value, operation)   \
    using VyreString::operator operation##=;           \
    Value& operator operation##=(const Value& other) { \
        this->operator operation##=(numberOf(other));  \
        return *this;                                  \
    }
#define VYRE_CONVERTING_ASSIGNMENTS(Value) \
    VYRE_CONVERTING_ASSIGNMENT(Value, +)   \
    VYRE_CONVERTING_ASSIGNMENT(Value, -)   \
    VYRE_CONVERTING_ASSIGNMENT(Value, *)   \
    VYRE_CONVERTING_ASSIGNMENT(Value, /)   \
    VYRE_CONVERTING_ASSIGNMENT(Value, %)

// Arithmetic with another object of the class.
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

// For each operator, these macros also declare the compound operator, such as += for +. It changes the value and
// returns a copy of it, not a reference.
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
