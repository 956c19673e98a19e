#pragma once

#include <memory>

#include "expressions/ExpressionTree.h"
#include "text/TextView.h"

namespace VyreAttrExpression {

using Node = std::unique_ptr<VyreAttrExpressionNodeTypesBase>;

// The position of the token that was read last. `text` is only set if the token is unknown.
struct Location {
    int firstColumn = 0;  // right after the previous token, so white space is included
    int lastColumn = 0;   // last character of the token
    CString text;
};

}  // namespace VyreAttrExpression

// Splits the text of an expression into tokens, and creates the nodes of operands and operators.
//
// The lexer also looks up names: a word can be an attribute, a function or pi. Names of attributes that contain blanks
// or operators must be in braces. The names of functions can also be typed in lower case. For all other names, the case
// matters.
class VyreAttrExpressionLexer {
public:
    using Node = VyreAttrExpression::Node;

    // The text must exist as long as the lexer.
    explicit VyreAttrExpressionLexer(TextView text) : text_(text) {}

    // Reads the next token and returns its number in the grammar. `node` is set to the token's node, or to null if the
    // token has none, as for parentheses, commas and unknown tokens.
    int yylex(Node& node, VyreAttrExpression::Location& location);

    // Returns whether the character ends a word.
    static bool isDelimiter(char16_t character);

private:
    char16_t at(std::size_t index) const { return index < text_.size() ? text_[index] : u'\0'; }
    std::size_t endOfWord(std::size_t from) const;
    template <class T>
    int makeOperator(Node& node, int token, std::size_t length = 1);
    int readOperator(Node& node);
    int readNumber(Node& node);
    std::size_t matchingBrace(std::size_t from) const;
    int readBraces(Node& node);
    int readWord(Node& node);

    const std::u16string_view text_;
    std::size_t position_ = 0;
};
