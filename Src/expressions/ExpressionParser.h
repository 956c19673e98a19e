#pragma once

#include <stdexcept>
#include <string>

#include "expressions/ExpressionLexer.h"

namespace VyreAttrExpression {

// Thrown if a text isn't a valid expression. The columns are the position of the token that isn't allowed there.
class ParseException : public std::runtime_error {
public:
    ParseException(const CString& text, const Location& location);

    const std::u16string message;
    const std::uint32_t firstColumn;
    const std::uint32_t lastColumn;
};

}  // namespace VyreAttrExpression

// Parses a text in the constructor, which throws a ParseException if the text isn't valid.
class VyreAttrExpressionParseContext {
public:
    explicit VyreAttrExpressionParseContext(TextView text);

    // Returns the root of the tree. The caller may move the tree out of the parser.
    VyreAttrExpression::Node& root() { return root_; }

private:
    VyreAttrExpression::Node root_;
};
