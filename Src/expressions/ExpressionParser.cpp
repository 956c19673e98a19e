/*
 * Parses entirely within the context's constructor: the parser takes its tokens from a lexer over
 * the text and leaves the tree in `root_`.
 */
#include "expressions/ExpressionParser.h"

#include "ExpressionGrammar.h"
#include "text/Encodings.h"

// `what()` returns the message as UTF-8.
VyreAttrExpression::ParseException::ParseException(const CString& text, const Location& location)
    : std::runtime_error(utf8Of(text)),
      message(text),
      firstColumn(location.firstColumn),
      lastColumn(location.lastColumn) {}

VyreAttrExpressionParseContext::VyreAttrExpressionParseContext(TextView text) {
    VyreAttrExpressionLexer lexer(text);
    VyreAttrExpression::Location location;
    VyreAttrExpression::Parser(lexer, location, root_).parse();
}
