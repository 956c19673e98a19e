#pragma once

#include <stdexcept>
#include <string>

#include "expressions/ExpressionLexer.h"

namespace VyreAttrExpression {

// The text is no expression. The columns are those of the token that doesn't fit.
class ParseException : public std::runtime_error {
public:
    ParseException(const CString& text, const Location& location);

    const std::u16string message;
    const std::uint32_t firstColumn;
    const std::uint32_t lastColumn;
};

}  // namespace VyreAttrExpression

// Parses a text when it is made, or throws a ParseException.
class VyreAttrExpressionParseContext {
public:
    explicit VyreAttrExpressionParseContext(TextView text);

    // For the caller to take.
    VyreAttrExpression::Node& root() { return root_; }

private:
    VyreAttrExpression::Node root_;
};
