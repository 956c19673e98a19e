// The programs that the compiler writes, and the errors that it reports.
#include "expressions/ExpressionCompiler.h"

#include "Utils/KivULongList.h"
#include "expressions/ExpressionSteps.h"
#include "expressions/Formulas.h"
#include "expressions/Trees.h"

namespace {

using Compiler = VyreAttrExpressionCompiler;
using Code = Compiler::Code;
using Opcode = ExpressionOpcode;

// Returns a program with one instruction per line, in the form that `assemble` reads.
CString listingOf(const Code& code) {
    CString text;
    // The loop has no step of its own, because instructions differ in length. The end of the body
    // moves on by one word for the instruction plus its operands.
    for (std::size_t at = 0; at < code.size();) {
        const auto opcode = static_cast<Opcode>(code[at]);
        // Words after END aren't listed.
        if (opcode == Opcode::END) return text + u"END";
        const ExpressionOperation& operation = operationOf(opcode);
        text += operation.name;
        // CONSTANT has two operand words, the low one first. The format keeps six significant
        // digits, so a listing can be assembled to the same program only if its constants are as
        // short as those in the tests.
        if (opcode == Opcode::CONSTANT)
            text.AppendFormat(u" %g", std::bit_cast<double>(code[at + 1] | std::uint64_t{code[at + 2]} << 32));
        else if (opcode == Opcode::ATTRID || opcode == Opcode::INT_ATTRID)
            text.AppendFormat(u" {%s}", VyreAtom(code[at + 1]).name(true));
        else if (operation.operandWords)
            text.AppendFormat(u" %d", static_cast<std::int32_t>(code[at + 1]));
        text += u"\n";
        at += 1 + operation.operandWords;
    }
    // Reached only if the words run out before END. The added text makes a comparison with a
    // correct listing fail.
    return text + u"(no END)";
}

class CompilerTest : public testing::Test {
protected:
    // Three types of attribute are needed, because an integer is loaded by INT_ATTRID and the
    // others by ATTRID.
    const std::uint32_t a = idOf(u"a"), b = idOf(u"b"), c = idOf(u"c"), roadWidth = idOf(u"Road width"),
                        lanes = idOf(u"lanes", VyreAttribute::kINT),
                        area = idOf(u"area of road", VyreAttribute::kEXPRESSION);
    // The ids that the compiler may accept. Members are initialized in the order of their
    // declaration, so this one must follow the ids.
    const KivULongList all{a, b, c, roadWidth, lanes, area};

    Code code;
    std::uint32_t maxDepth = 0;
    Compiler::ErrorInfo error;
};

}  // namespace

TEST_F(CompilerTest, WritesPrograms) {
    // The right operand is loaded first, so the left one is on top. The operand of a jump counts
    // the words to skip after the jump itself: in IF(1, 2 + 3, 1 / 0), JZ 9 skips two constants of
    // 3 words, ADD with 1 and JMP with 2.
    const struct {
        const char16_t* text;
        // The number of values that the program may have to keep. For a + a + a it is 3, as all
        // are loaded before the first ADD. For IF, the condition and both branches are added up:
        // IF(1, 2 + 3, 1 / 0) needs 1 + 2 + 2 = 5.
        std::uint32_t depth;
        const char16_t* listing;
    } cases[] = {
        {u"1 + 2 * 3", 1, u"CONSTANT 7\nEND"},
        {u"a - b", 2, u"ATTRID {b}\nATTRID {a}\nSUB\nEND"},
        {u"a + (2 * 3)", 2, u"CONSTANT 6\nATTRID {a}\nADD\nEND"},
        {u"a + a + a", 3, u"ATTRID {a}\nATTRID {a}\nATTRID {a}\nADD\nADD\nEND"},
        {u"lanes * {area of road}", 2, u"ATTRID {area of road}\nINT_ATTRID {lanes}\nMUL\nEND"},
        {u"MIN({Road width}, 2)", 2, u"CONSTANT 2\nATTRID {Road width}\nMIN\nEND"},
        {u"!-SIN(a)", 1, u"ATTRID {a}\nSIN\nNEG\nNOT\nEND"},
        {u"POW(a, 1 + 1)", 2, u"CONSTANT 2\nATTRID {a}\nPOW\nEND"},
        {u"IF(a, b, c)", 3, u"ATTRID {a}\nJZ 4\nATTRID {b}\nJMP 2\nATTRID {c}\nEND"},
        {u"IF(a, b, IF(b, c, a))", 5,
         u"ATTRID {a}\nJZ 4\nATTRID {b}\nJMP 10\nATTRID {b}\nJZ 4\nATTRID {c}\nJMP 2\nATTRID {a}\nEND"},
        // The compiler leaves constant arguments of IF and DRVSTN unchanged.
        {u"IF(1, 2 + 3, 1 / 0)", 5,
         u"CONSTANT 1\nJZ 9\nCONSTANT 3\nCONSTANT 2\nADD\nJMP 7\nCONSTANT 0\nCONSTANT 1\nDIV\nEND"},
        {u"DRVSTN(1 + 1)", 2, u"CONSTANT 1\nCONSTANT 1\nADD\nDRVSTN\nEND"},
    };
    for (const auto& [text, depth, listing] : cases) {
        // Stops the test on failure, because the checks below need the program of this row and not
        // that of the previous one.
        ASSERT_TRUE(Compiler::compile(text, all, code, maxDepth, error)) << utf8Of(text) << ": " << error.code;
        EXPECT_EQ(listingOf(code), CString(listing)) << utf8Of(text);
        EXPECT_EQ(maxDepth, depth) << utf8Of(text);
        // The program must also be accepted for running with exactly this depth.
        EXPECT_TRUE(ExpressionSteps(code, maxDepth)) << utf8Of(text);
        Code again;
        // Assembling the listing must give the same words, which checks the jumps and operands
        // independently of the compiler.
        Compiler::assemble(listing, again);
        EXPECT_EQ(again, code) << utf8Of(text);
    }
}

TEST_F(CompilerTest, ReportsTheErrorAndItsPosition) {
    const struct {
        const char16_t* text;
        // Positions count from 0. For a name or number, `end` is one past the last character:
        // "other" in "a + other" is 4 to 9. For an operator, both are its own position. A text
        // that ends too early gives a start after its end, as in the last row.
        std::uint32_t code, start, end;
    } cases[] = {
        {u"a + other", Compiler::kAttributeNotPermitted, 4, 9}, {u"a + {SIN}", Compiler::kAttributeNotPermitted, 5, 8},
        {u"ATAN2(1)", Compiler::kWrongArgumentCount, 0, 0},     {u"IF(1, 2)", Compiler::kWrongArgumentCount, 0, 0},
        {u"SIN(1, 2)", Compiler::kWrongArgumentCount, 0, 0},    {u"a + 1 / (2 - 2)", Compiler::kDivisionByZero, 6, 6},
        {u"a + 1e308 * 10", Compiler::kInfiniteResult, 10, 10}, {u"IF(a, 1e999, 2)", Compiler::kInfiniteResult, 6, 11},
        {u"0 ^ -1", Compiler::kZeroToNegativePower, 2, 2},      {u"a +", Compiler::kSyntaxError, 3, 2},
    };
    // Registers the name without adding it to `all`, so the first row has an attribute that exists
    // but isn't permitted.
    idOf(u"other");
    for (const auto& [text, number, start, end] : cases) {
        // Fills the output with recognizable words, because a failed compilation must leave the
        // previous program untouched.
        const Code before = code = {1, 2, 3};
        EXPECT_FALSE(Compiler::compile(text, all, code, maxDepth, error)) << utf8Of(text);
        EXPECT_EQ(error.code, number) << utf8Of(text);
        EXPECT_EQ(error.start, start) << utf8Of(text);
        EXPECT_EQ(error.end, end) << utf8Of(text);
        // Only a syntax error comes with a message. The other errors are described by code and
        // position alone.
        EXPECT_EQ(error.message.empty(), number != Compiler::kSyntaxError);
        EXPECT_EQ(code, before);
    }

    // The name of a function isn't a value, even if all attributes are permitted.
    EXPECT_FALSE(VyreAttributeExpr(u"{SIN} + 1").isValidSource());
    EXPECT_TRUE(Compiler::compile(u"SIN(1) * pi", {}, code, maxDepth, error));
    // `error` still held the syntax error of the last row, so this shows that a success resets the
    // code.
    EXPECT_EQ(error.code, 0u);
}

TEST_F(CompilerTest, CollectsTheAttributesThatAreUsed) {
    Compiler::Ids ids;
    EXPECT_TRUE(Compiler::compile(u"SIN(a) + a * lanes", all, code, maxDepth, error, &ids));
    // `a` is used twice in the text but collected once.
    EXPECT_EQ(ids, (Compiler::Ids{a, lanes}));
    EXPECT_FALSE(Compiler::compile(u"b + 1 / 0", all, code, maxDepth, error, &ids));
    // The ids of the first call are kept and `b` is added, although the second compilation fails
    // at 1 / 0.
    EXPECT_EQ(ids, (Compiler::Ids{a, b, lanes}));
}

TEST_F(CompilerTest, CompilesTheExpressionOfAnAttribute) {
    Compiler compiler;
    const VyreAttribute formula = VyreAttributeExpr::makeAttribute(area, u"a + 1");
    // Without a list of permitted ids, the attribute `a` in the formula is refused by an
    // exception.
    EXPECT_THROW(compiler.compile(formula), Compiler::Exception<1>);
    compiler.setAttributeIds(all);
    EXPECT_TRUE(compiler.compile(formula));
    // An attribute without an expression to compile gives false and no exception, whether its type
    // is that of an expression or not.
    EXPECT_FALSE(compiler.compile(VyreAttribute(area)));
    EXPECT_FALSE(compiler.compile(VyreAttribute(a)));
}

// --- trees that weren't created by the parser ---

namespace {

// Builds the node directly, so a name can be put in places where the parser wouldn't create one.
Tree name(const char16_t* text) {
    auto made = std::make_unique<VyreAttrExpressionNAME>();
    made->name = text;
    return made;
}
Tree atom(std::uint32_t id) {
    auto made = std::make_unique<VyreAttrExpressionATTRID>();
    made->atom = id;
    return made;
}

}  // namespace

TEST_F(CompilerTest, CompilesTreesThatWereNotParsed) {
    Compiler compiler;
    // No permitted ids are set here. With the check on, a tree that uses `a` could be refused for
    // that and not for its shape.
    compiler.disableAttributeIdCheck();
    EXPECT_FALSE(compiler.compileTree(nullptr, code, maxDepth));
    // A unary operator has its operand on the right and nothing on the left. The named constant is
    // resolved and negated by the compiler, so one CONSTANT remains.
    EXPECT_TRUE(compiler.compileTree(node<VyreAttrExpressionNEG>(nullptr, name(u"const_pi")), code, maxDepth));
    EXPECT_EQ(listingOf(code), u"CONSTANT -3.14159\nEND");

    // Makes a new list with one argument at each call, because a tree has a single owner and can't
    // be shared by two rows.
    const auto argument = [] { return node<VyreAttrExpressionSEQ>(node<VyreAttrExpressionCONST>()); };
    // Not const, because each tree is moved into the compiler and can be used once.
    std::pair<Tree, int> cases[] = {
        {node<VyreAttrExpressionADD>(nullptr, atom(a)), 1},
        {node<VyreAttrExpressionSEQ>(), 1},
        {name(u"a"), 2},
        {node<VyreAttrExpressionFCN>(atom(a), argument()), 4},
        {node<VyreAttrExpressionFCN>(name(u"SIN"), argument()), 5},
        {node<VyreAttrExpressionFCN>(atom(1943), node<VyreAttrExpressionCONST>()), 5},
        {node<VyreAttrExpressionADD>(name(u"SIN"), node<VyreAttrExpressionCONST>()), 14},
        {node<VyreAttrExpressionFCN>(
             atom(1949), node<VyreAttrExpressionSEQ>(atom(a), node<VyreAttrExpressionSEQ>(atom(a), name(u"const_pi")))),
         15},
        {node<VyreAttrExpressionARRREF>(name(u"const_pi"), node<VyreAttrExpressionCONST>()), 15},
    };
    // The try block is the body of the loop, so an exception ends just its own row and the next
    // one still runs.
    for (auto& [tree, number] : cases) try {
            compiler.compileTree(std::move(tree), code, maxDepth);
            ADD_FAILURE() << number;
        } catch (const Compiler::ExceptionBase& error) {
            EXPECT_EQ(error.info.code, static_cast<std::uint32_t>(number));
            // The code tells which pass has found the error: 5 belongs to pass 1, 14 to pass 2 and
            // 15 to pass 3.
            EXPECT_EQ(error.getPass(), number < 8 ? 1 : number < 15 ? 2 : 3);
        }
}

// --- programs as text ---

TEST_F(CompilerTest, AssemblesLinesInUnusualForms) {
    Compiler::assemble(u"\n  JZ -3 \r\nmul\nATTRID a\nIF\nSEQ", code);
    // Operands are unsigned words, so the jump by -3 is stored as 2^32 - 3, which is 0xFFFFFFFD.
    EXPECT_EQ(code, (Code{55, 0xFFFFFFFD, 14, a, 13}));
    for (const char16_t* line : {u"VARIABLE 1", u"ARRREF", u"ATTRID {no such name}"})
        EXPECT_THROW(Compiler::assemble(line, code), Compiler::Exception<0>) << utf8Of(line);
}

TEST_F(CompilerTest, FindsFunctionsByAtom) {
    std::uint32_t opcode = 99;
    for (const auto& [function, number] : {std::pair{1921u, 17u}, {1949u, 52u}, {1950u, 49u}, {1961u, 67u}}) {
        EXPECT_TRUE(Compiler::isFunction(function) && Compiler::getOpcode(function, opcode));
        EXPECT_EQ(opcode, number);
    }
    for (const std::uint32_t other : {0u, 1920u, 1983u, 2016u}) EXPECT_FALSE(Compiler::getOpcode(other, opcode));
    // A failed look-up leaves the output alone, so it still has the 67 of the last function that
    // was found.
    EXPECT_EQ(opcode, 67u);
}
