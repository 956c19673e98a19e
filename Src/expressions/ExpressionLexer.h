#pragma once

#include <memory>

#include "expressions/ExpressionTree.h"
#include "text/TextView.h"

namespace VyreAttrExpression {

using Node = std::unique_ptr<VyreAttrExpressionNodeTypesBase>;

// Where the last token was; if it meant nothing, also its text.
struct Location {
    int firstColumn = 0;  // just behind the token before, in front of the white space
    int lastColumn = 0;   // the token's last character
    CString text;
};

}  // namespace VyreAttrExpression

// Cuts the text of an expression into tokens and makes the nodes of operands and operators.
//
// Names are looked up here: a word becomes an attribute, the function of a call or pi. Names of attributes that hold
// blanks or operators stand in braces. Function names may be typed in lower case, others may not.
class VyreAttrExpressionLexer {
public:
    using Node = VyreAttrExpression::Node;

    // The text must stay as long as the lexer.
    explicit VyreAttrExpressionLexer(TextView text) : text_(text) {}

    // The token's number in the grammar. `node` is null for tokens that only separate, and for what can't be used.
    int yylex(Node& node, VyreAttrExpression::Location& location);

    // Ends a word.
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
