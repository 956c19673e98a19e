// The trees that the parser builds.
#include "expressions/ExpressionParser.h"

#include "expressions/Formulas.h"

namespace {

using Node = VyreAttrExpressionNodeTypesBase;

// Returns a tree in the form `ADD(a, 2)`, with the positions of its nodes if `withPlaces` is set.
std::string textOf(const VyreBinaryTreeNode* node, bool withPlaces = false) {
    // An absent child gives an empty text, so the recursion below needs no checks of its own.
    if (!node) return "";
    std::string text, places;
    if (const auto* const name = dynamic_cast<const VyreAttrExpressionATTRID*>(node))
        text = utf8Of(VyreAtom(name->atom).name(true));
    else if (const auto* const number = dynamic_cast<const VyreAttrExpressionCONST*>(node)) {
        char digits[32];
        // `snprintf` returns the length that `assign` needs. `%g` keeps six significant digits,
        // which is why pi appears as 3.14159 in the expected trees.
        text.assign(digits, std::snprintf(digits, sizeof digits, "%g", number->value));
    } else
        text = utf8Of(node->className()).substr(std::strlen("VyreAttrExpression"));
    const auto& typed = static_cast<const Node&>(*node);
    // A node whose `end` is 0 has no place in the text and is shown without one.
    if (withPlaces && typed.end) text += "@" + std::to_string(typed.start) + "-" + std::to_string(typed.end);
    if (!node->left() && !node->right()) return text;
    // The comma appears only between two children, so a single child looks the same on either
    // side.
    return text + "(" + textOf(node->left(), withPlaces) + (node->left() && node->right() ? ", " : "") +
           textOf(node->right(), withPlaces) + ")";
}
std::string parsed(const char16_t* text, bool withPlaces = false) {
    // The context is a temporary that lives until the end of this statement, so the tree exists as
    // long as `textOf` reads it. A `ParseException` passes through to the caller.
    return textOf(VyreAttrExpressionParseContext(text).root().get(), withPlaces);
}

class ParserTest : public testing::Test {
protected:
    ParserTest() {
        // The parser accepts only names that are registered, so every attribute in the texts below
        // has to be listed here. Unlike function names, they are case-sensitive: `UPPER` is known,
        // but `upper` is reported as an error.
        for (const char16_t* name : {u"a", u"b", u"c", u"bc", u"Road width", u"a.b", u"2x", u"UPPER", u"Depth {m}"})
            idOf(name);
    }
};

}  // namespace

// The order of binding, from tight to loose, is sign, ^, * before + and -, <, &, and then = or |.
// ^ groups to the right, the others to the left. A unary plus leaves no node, whereas parentheses
// do. The arguments of a function form a chain of SEQ nodes, each with one argument on its left.
TEST_F(ParserTest, GroupsOperators) {
    for (const auto& [text, tree] : std::initializer_list<std::pair<const char16_t*, const char*>>{
             {u"a + b * c", "ADD(a, MUL(b, c))"},
             {u"a - b - c", "SUB(SUB(a, b), c)"},
             {u"a ^ b ^ c", "PWR(a, PWR(b, c))"},
             {u"-a ^ 2", "PWR(NEG(a), 2)"},
             {u"a ^ -b ^ c", "PWR(a, PWR(NEG(b), c))"},
             {u"!a & b", "AND(NOT(a), b)"},
             {u"a = b & c = bc", "EQ(EQ(a, AND(b, c)), bc)"},
             {u"a & b < c | bc", "OR(AND(a, LT(b, c)), bc)"},
             {u"+a", "a"},
             {u"--a", "NEG(NEG(a))"},
             {u"((a))", "PARENS(PARENS(a))"},
             {u"IF(a, b, 3)", "FCN(IF, SEQ(a, SEQ(b, SEQ(3))))"},
             {u"sin(pi)", "FCN(SIN, SEQ(3.14159))"},
             {u"fcn_MIN(a,const_pi)", "FCN(MIN, SEQ(a, SEQ(3.14159)))"}})
        EXPECT_EQ(parsed(text), tree) << utf8Of(text);
}

// The places of operands end behind their last character, those of operators on it: in `a-b`, `a`
// has 0-1 and the minus 1-1. Braces don't belong to the place of a name. The minus in `1e-2` is
// part of the number, but the one in `0x10-1` is an operator.
TEST_F(ParserTest, SplitsTheTextIntoTokens) {
    for (const auto& [text, tree] : std::initializer_list<std::pair<const char16_t*, const char*>>{
             {u" 1.5e3", "1500@1-6"},
             {u".5", "0.5@0-2"},
             {u"5.", "5@0-2"},
             {u"1e-2", "0.01@0-4"},
             {u"0x10-1", "SUB@4-4(16@0-4, 1@5-6)"},
             {u"2x", "2x@0-2"},
             {u"a-b", "SUB@1-1(a@0-1, b@2-3)"},
             {u"a.b", "a.b@0-3"},
             {u"a & bc", "AND@2-2(a@0-1, bc@4-6)"},
             {u"{Road width}", "Road width@1-11"},
             {u"{Depth {m}}-{a}", "SUB@11-11(Depth {m}@1-10, a@13-14)"},
             {u"a<=b", "LTE@1-2(a@0-1, b@3-4)"},
             {u"a>=b", "GTE@1-2(a@0-1, b@3-4)"},
             {u"a<~b", "FLTE@1-2(a@0-1, b@3-4)"},
             {u"a>~b", "FGTE@1-2(a@0-1, b@3-4)"},
             {u"a!=b", "NEQ@1-2(a@0-1, b@3-4)"},
             {u"a\n~\tb", "FEQ@2-2(a@0-1, b@4-5)"}})
        EXPECT_EQ(parsed(text, true), tree) << utf8Of(text);
}

TEST_F(ParserTest, ReportsTheWrongTokenAndTheExpectedOnes) {
    const CString operand = u" isn't expected here; use name, function name, number, (, +, - or !.";
    const CString end = u"end of text";
    const struct {
        const char16_t* text;
        CString message;
        // The range starts right behind the previous token, so it includes the space before the
        // wrong one: in `a < = b` it is 3 to 4, though the equals sign is at 4. `lastColumn` is
        // inclusive. At the end of the text it can therefore be less than `firstColumn`, as in
        // `(a` with 2 and 1.
        std::uint32_t firstColumn, lastColumn;
    } cases[] = {
        {u"", end + operand, 0, 0},
        {u"a + ", end + operand, 3, 3},
        {u"MIN()", u")" + operand, 4, 4},
        {u"a < = b", u"=" + operand, 3, 4},
        {u"& a", u"tagAND" + operand, 0, 0},
        {u"a b", u"name isn't expected here; use end of text, +, -, *, /, ^, <, > or <=.", 1, 2},
        {u"(a", end + u" isn't expected here; use ), +, -, *, /, ^, <, > or <=.", 2, 1},
        {u"MIN(a b)", u"name isn't expected here; use ).", 5, 6},
        {u"MIN a", u"name isn't expected here; use (.", 3, 4},
        {u"a + bogus", u"'bogus' isn't known.", 3, 8},
        {u"upper", u"'upper' isn't known.", 0, 4},
        {u"parcels", u"'parcels' isn't known.", 0, 6},
        {u"a + {bogus} b", u"'{bogus}' isn't known.", 3, 10},
        {u"{a", u"'{a' isn't known.", 0, 1},
        {u".", u"'.' isn't known.", 0, 0},
        {u"a[1]", u"'a[1]' isn't known.", 0, 3},
    };
    for (const auto& [text, message, firstColumn, lastColumn] : cases) try {
            parsed(text);
            // Reached only if the parser accepted the text, which is a failure here.
            ADD_FAILURE() << utf8Of(text);
        } catch (const VyreAttrExpression::ParseException& error) {
            EXPECT_EQ(CString(error.message), message) << utf8Of(text);
            EXPECT_EQ(error.firstColumn, firstColumn) << utf8Of(text);
            EXPECT_EQ(error.lastColumn, lastColumn) << utf8Of(text);
        }
}
