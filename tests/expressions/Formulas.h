// Functions for tests of formulas: create attributes by name, and return the result or error of a formula.
#pragma once

#include <gtest/gtest.h>

#include "atoms/VyreAtom.h"
#include "attributes/VyreAttributeBucket.h"
#include "expressions/ExpressionAttribute.h"
#include "expressions/ExpressionCompiler.h"
#include "support/PrintText.h"
#include "text/Encodings.h"

inline std::uint32_t idOf(const char16_t* name, VyreAttribute::Kind kind = VyreAttribute::kDOUBLE) {
    const std::uint32_t id = VyreAtom::findOrCreate(name, kind).id();
    EXPECT_EQ(VyreAttribute::kindOf(id), kind) << utf8Of(name);
    return id;
}

// The `Outcome` of a formula is a number or an `Error`, which contains an error code.
struct Error {
    std::uint32_t code;
};
struct Outcome {
    Outcome(double value) : value(value) {}
    Outcome(Error error) : code(error.code) {}
    // Distinguishes -0 from 0. All NaNs are equal.
    bool operator==(const Outcome& other) const {
        return code == other.code &&
               (std::bit_cast<std::uint64_t>(value) == std::bit_cast<std::uint64_t>(other.value) ||
                (value != value && other.value != other.value));
    }
    double value = 0;
    std::uint32_t code = 0;
};
inline std::ostream& operator<<(std::ostream& out, const Outcome& outcome) {
    return outcome.code ? out << "error " << outcome.code : out << outcome.value;
}

inline Outcome outcomeOf(VyreAttributeExpr& formula, IVyreAttributeBin& bin) {
    formula.evaluate(&bin, vyreDefaultAttributeKey);
    VyreAttribute::Expr::Error error;
    formula.getError(error);
    Outcome outcome(Error{error.code});
    formula.getValue(outcome.value);
    return outcome;
}
inline Outcome outcomeOf(const CString& text, IVyreAttributeBin& bin) {
    VyreAttributeExpr formula(text);
    EXPECT_TRUE(formula.isValidSource()) << utf8Of(text);
    return outcomeOf(formula, bin);
}
