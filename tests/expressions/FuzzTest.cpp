// Compiles and runs random texts and programs, because a damaged drawing can contain anything. Each run of the tests
// uses the same texts and programs.
//
// None of them may crash, run forever or read invalid memory. Only a build with sanitizers reliably detects invalid
// reads. If a text can be compiled, the program must be sound.
#include <random>

#include "expressions/ExpressionSteps.h"
#include "expressions/Formulas.h"
#include "filers/DwgPlayer.h"

namespace {

// The framework creates a new fixture for each test, so each one starts with the same seed and the
// same two attributes, whichever tests ran before.
class Fuzz : public testing::Test {
protected:
    Fuzz() {
        bucket.setDouble(idOf(u"a"), 2.5);
        bucket.setInt(idOf(u"count", VyreAttribute::kINT), 3);
    }

    // `limit` must not be 0, because the remainder would be undefined. The result is at most
    // `limit` - 1.
    std::size_t below(std::size_t limit) { return random_() % limit; }
    template <class T, std::size_t size>
    const T& oneOf(const T (&list)[size]) {
        return list[below(size)];
    }
    template <class Try>
    void repeat(Try&& once) {
        // A failed ASSERT inside `once` returns only from that call, so the remaining rounds still
        // run.
        for (int i = 0; i < 20000; ++i) once();
    }

    VyreAttributeBucket bucket;

private:
    std::mt19937 random_{1};
};

}  // namespace

TEST_F(Fuzz, SurvivesRandomTexts) {
    // Mixes valid tokens with fragments such as a lone brace. Single parentheses are listed twice
    // and are therefore drawn twice as often as other tokens.
    static constexpr const char16_t* tokens[] = {
        u"a",        u"count",   u"{a}",   u"{",     u"}",  u"(",     u"(",  u")",    u")",   u",",
        u"1",        u"0",       u"1e308", u"+",     u"-",  u"*",     u"/",  u"^",    u"=",   u"!=",
        u"<~",       u"&",       u"|",     u"!",     u" ",  u"pi",    u"~",  u"SIN(", u"IF(", u"MIN(",
        u"ROUNDUP(", u"DRVSTN(", u"LOG(",  u"{SIN}", u"{}", u"bogus", u".5", u"[1]"};
    int compiled = 0;
    repeat([&] {
        CString text;
        for (std::size_t i = 1 + below(12); i; --i) text += oneOf(tokens);
        VyreAttributeExpr formula(text);
        if (!formula.isValidSource()) return;
        ++compiled;
        ASSERT_TRUE(ExpressionSteps(formula.code(), formula.maxDepth())) << utf8Of(text);
        // The result is ignored, since even a sound program can fail, for example when it divides
        // by 0.
        formula.evaluate(&bucket, vyreDefaultAttributeKey);
    });
    // Without this check, the test would also pass if the compiler refused every text.
    EXPECT_GT(compiled, 100);
}

TEST_F(Fuzz, SurvivesRandomPrograms) {
    const std::uint32_t a = idOf(u"a"), count = idOf(u"count", VyreAttribute::kINT);
    int sound = 0;
    repeat([&] {
        std::vector<std::uint32_t> code;
        for (std::size_t i = 1 + below(10); i; --i) {
            // One draw in four is forced to be 14, which reads an attribute. The others range from
            // 0 to 70 and so include opcodes that aren't valid.
            const auto opcode = static_cast<std::uint32_t>(below(4) ? below(71) : 14);
            code.push_back(opcode);
            if (opcode == 14 || opcode == 15) code.push_back(below(2) ? a : count);
            // Gives distances from -2 to 9. The subtraction wraps around for small draws: 0
            // becomes 0xFFFFFFFE, a jump back to itself.
            if (opcode == 55 || opcode == 56) code.push_back(static_cast<std::uint32_t>(below(12)) - 2);
            if (opcode == 16) code.insert(code.end(), {static_cast<std::uint32_t>(below(9)), 0x3FF00000});
        }
        if (below(8)) code.push_back(0x1FFFFFFF);
        // Ranges from 0 to one more than the number of words, so depths that are too small or too
        // large occur as well.
        const auto depth = static_cast<std::uint32_t>(below(code.size() + 2));
        sound += static_cast<bool>(ExpressionSteps(code, depth));

        // Read the program from a record, as if it came from a drawing.
        const DwgRecord record{std::uint32_t{0},
                               u"",
                               static_cast<std::uint32_t>(code.size()),
                               DwgValue(DwgKind::Bytes, code.data(), code.size() * sizeof code[0]),
                               0.0,
                               depth};
        DwgPlayer filer(record);
        VyreAttributeExpr formula;
        // Reading has to succeed for unsound programs too; they are to be refused only when they
        // are evaluated.
        ASSERT_EQ(formula.dwgIn(&filer, 1214), Quarn::eOk);
        formula.evaluate(&bucket, vyreDefaultAttributeKey);
    });
    EXPECT_GT(sound, 100);
}

TEST_F(Fuzz, SurvivesLongAndDeeplyNestedTexts) {
    const auto repeated = [](const char16_t* text, int count) {
        CString result;
        while (count--) result += text;
        return result;
    };
    constexpr int many = 50000;
    // In the chain of powers, the last a ^ 0 gives 1, the next step 2.5, then about 9.9, and soon
    // the value overflows, hence error 1. The chain of minus signs keeps the sign of `a` only
    // because `many` is even.
    const std::pair<CString, Outcome> cases[] = {
        {repeated(u"a+", many) + u"a", 2.5 * (many + 1)},
        {repeated(u"a^", many) + u"0", Error{1}},
        {repeated(u"1e0-", many) + u"1", 1.0 - many},
        {repeated(u"(", many) + u"a" + repeated(u")", many), 2.5},
        {repeated(u"-", many) + u"a", 2.5},
        {repeated(u"IF(a,", many) + u"a" + repeated(u",1)", many), 2.5},
    };
    for (const auto& [text, value] : cases) EXPECT_EQ(outcomeOf(text, bucket), value) << utf8Of(text.Left(20));
    // These texts all break off while something is still open. The parser has to refuse them
    // without exhausting the stack.
    for (const char16_t* open : {u"(", u"SIN(", u"a+", u"{", u"MIN(1,"})
        EXPECT_FALSE(VyreAttributeExpr(repeated(open, many)).isValidSource()) << utf8Of(open);
}
