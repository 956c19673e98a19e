// The grammar of attribute expressions. If a text contains an error, the message to the user lists the tokens that are
// allowed at that position. Bison derives these lists from the grammar, so changing a rule or a precedence also changes
// the messages.
%require "3.8"
%skeleton "lalr1.cc"
%define api.namespace {VyreAttrExpression}
%define api.parser.class {Parser}
%define api.value.type variant
%define api.value.automove
%define parse.error custom
%param {VyreAttrExpressionLexer& lexer} {Location& location}
%parse-param {Node& root}

%code requires {
#include "expressions/ExpressionLexer.h"
}

%code {
#include "Utils/ModuleText.h"
#include "expressions/ExpressionParser.h"

namespace VyreAttrExpression {

static int yylex(Parser::value_type* value, VyreAttrExpressionLexer& lexer, Location& location) {
    Node node;
    const int token = lexer.yylex(node, location);
    if (node) value->emplace<Node>(std::move(node));
    return token;
}

static Node join(Node node, Node left, Node right) {
    node->setChild(VyreBinaryTreeNode::Left, std::move(left));
    node->setChild(VyreBinaryTreeNode::Right, std::move(right));
    return node;
}
template <class T>
static Node make(Node left, Node right) {
    return join(std::make_unique<T>(), std::move(left), std::move(right));
}

}  // namespace VyreAttrExpression
}

// The tokens, in the order of their numbers. `<Node>` marks the tokens for which the lexer creates a node of the
// expression tree.
%token YYEOF 0
%token <Node> tagNAME 258 tagFCNNAME tagNUMBER
%token        tagLPAREN "(" tagRPAREN ")"
%token <Node> tagADD "+" tagSUB "-" tagMUL "*" tagDIV "/" tagPWR "^"
%token        tagCOMMA ","
%token <Node> tagLT "<" tagGT ">" tagLTE "<=" tagGTE ">=" tagEQ "=" tagFGTE ">~" tagFLTE "<~" tagFEQ "~" tagNEQ "!="
%token <Node> tagNOT "!"
%token        tagLBRACKET "{" tagRBRACKET "}"
%token <Node> tagAND tagOR
%token        UMINUS
%nterm <Node> expression factor array_index func sequence

%left tagEQ tagFEQ tagNEQ
%left tagAND tagOR
%left tagLT tagGT tagLTE tagGTE tagFLTE tagFGTE
%left tagADD tagSUB
%left tagMUL tagDIV
%right tagPWR
%precedence UMINUS

%%

text: expression YYEOF { root = $1; YYACCEPT; };

expression:
    expression tagADD expression  { $$ = join($2, $1, $3); }
  | expression tagSUB expression  { $$ = join($2, $1, $3); }
  | expression tagMUL expression  { $$ = join($2, $1, $3); }
  | expression tagDIV expression  { $$ = join($2, $1, $3); }
  | expression tagPWR expression  { $$ = join($2, $1, $3); }
  | expression tagLT expression   { $$ = join($2, $1, $3); }
  | expression tagGT expression   { $$ = join($2, $1, $3); }
  | expression tagLTE expression  { $$ = join($2, $1, $3); }
  | expression tagFLTE expression { $$ = join($2, $1, $3); }
  | expression tagGTE expression  { $$ = join($2, $1, $3); }
  | expression tagFGTE expression { $$ = join($2, $1, $3); }
  | expression tagEQ expression   { $$ = join($2, $1, $3); }
  | expression tagFEQ expression  { $$ = join($2, $1, $3); }
  | expression tagNEQ expression  { $$ = join($2, $1, $3); }
  | expression tagAND expression  { $$ = join($2, $1, $3); }
  | expression tagOR expression   { $$ = join($2, $1, $3); }
  | tagSUB expression %prec UMINUS { $$ = make<VyreAttrExpressionNEG>(nullptr, $2); }
  | tagADD expression %prec UMINUS { $$ = $2; }
  | tagNOT expression %prec UMINUS { $$ = join($1, nullptr, $2); }
  | factor
  ;

factor:
    tagLPAREN expression tagRPAREN { $$ = make<VyreAttrExpressionPARENS>(nullptr, $2); }
  | func
  | tagNAME
  | tagNUMBER
  | array_index
  ;

// An index after a name. This rule is never used yet, because the lexer doesn't produce tokens for brackets.
array_index: tagNAME tagLBRACKET tagNUMBER tagRBRACKET { $$ = make<VyreAttrExpressionARRREF>($1, $3); };

func: tagFCNNAME tagLPAREN sequence tagRPAREN { $$ = make<VyreAttrExpressionFCN>($1, $3); };

sequence:
    expression                    { $$ = make<VyreAttrExpressionSEQ>($1, nullptr); }
  | expression tagCOMMA sequence  { $$ = make<VyreAttrExpressionSEQ>($1, $3); }
  ;

%%

namespace VyreAttrExpression {

void Parser::error(const std::string& text) {
    throw ParseException(CString(text.c_str()), location);
}

// Returns the name of a token for messages to the user.
static CString nameOf(Parser::symbol_kind_type symbol) {
    switch (symbol) {
        case Parser::symbol_kind::S_YYEOF: return vyreText(20997);
        case Parser::symbol_kind::S_tagNAME: return vyreText(21003);
        case Parser::symbol_kind::S_tagFCNNAME: return vyreText(21002);
        case Parser::symbol_kind::S_tagNUMBER: return vyreText(21004);
        default: return Parser::symbol_name(symbol);
    }
}

// Throws an exception whose message lists the tokens that are allowed at this position. The resources contain a
// separate message for each number of listed tokens, up to nine.
void Parser::report_syntax_error(const context& context) const {
    if (context.token() == symbol_kind::S_YYUNDEF) throw ParseException(vyreFormattedText(21189, location.text), location);

    symbol_kind_type expected[YYNTOKENS];
    const int count = std::min(context.expected_tokens(expected, YYNTOKENS), 9);
    CString names[9];
    std::transform(expected, expected + count, names, nameOf);
    throw ParseException(vyreFormattedText(21179 + count, nameOf(context.token()), names[0], names[1], names[2], names[3],
                                           names[4], names[5], names[6], names[7], names[8]),
                         location);
}

}  // namespace VyreAttrExpression
