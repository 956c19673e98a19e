// Tests of the evaluator: where a program fails, which attributes it reads, and what it must leave unchanged.
#include "expressions/ExpressionEvaluator.h"

#include <cfenv>
#include <limits>

#include "expressions/ExpressionSteps.h"
#include "expressions/Formulas.h"
#include "runtime/HostAbort.h"
#include "support/Allocations.h"

namespace {

constexpr double infinity = std::numeric_limits<double>::infinity(),
                 noNumber = std::numeric_limits<double>::quiet_NaN();

using Code = std::vector<std::uint32_t>;

// `result` starts at 77, which no program here yields, so a test can see whether a failed run has
// written to the caller's variable. The members without an initial value hold nothing meaningful
// until `run` has filled them.
struct Ran {
    bool done;
    double result = 77;
    std::uint32_t opcode, error, position;
};
// Queries the error position after successful runs too, so a caller should look at `opcode`,
// `error` and `position` only if `done` is false.
Ran run(const IVyreAttributeBin* bin, const Code& code, std::uint64_t depth) {
    const auto evaluator = IVyreAttrExpressionEvaluator::create(bin, vyreDefaultAttributeKey);
    Ran ran;
    ran.done = evaluator->evaluate(code, depth, ran.result);
    evaluator->getErrorPosition(ran.opcode, ran.error, ran.position);
    return ran;
}
Ran run(const IVyreAttributeBin* bin, const char16_t* program) {
    Code code;
    VyreAttrExpressionCompiler::assemble(program, code);
    // The depth is chosen here rather than calculated: 3 values are enough for the short programs
    // of these tests. The limit by code size is needed because the evaluator refuses a depth that
    // a program of that length can't reach. `SEQ` with `END` has two words, for example, and gets
    // a depth of 2.
    return run(bin, code, std::min<std::size_t>(code.size(), 3));
}

// Returns a value for every attribute, calculated by the function `compute`.
class ComputingBin : public VyreAttributeBin {
public:
    explicit ComputingBin(std::function<double(double)> compute) : compute(std::move(compute)) {}
    // The value that the attribute holds on entry is the argument of `compute`, and the result
    // replaces it. So a test sees what the evaluator passed in, and an exception from `compute`
    // goes straight to the evaluator.
    bool getAttribute(VyreAttribute& attribute, const Key&) const override {
        attribute.setValue<double>(compute(attribute.value<double>()));
        return true;
    }
    bool setAttribute(const VyreAttribute&, const Key&) override { return false; }
    std::function<double(double)> compute;
};

}  // namespace

// Positions count the 32-bit words of the code. A constant takes three, its opcode and two words
// of value, so in the first program the constants fill words 0 to 5 and DIV is at 6. For a missing
// attribute the position is that of the id, one word after the opcode.
TEST(Evaluator, ReportsWhereAProgramFails) {
    // Registers the name so that the assembler can find its id. The bucket below stays empty, so
    // the programs fail when they read the attribute, not when they are assembled.
    idOf(u"missing");
    const struct {
        const char16_t* program;
        std::uint32_t error, opcode, position;
    } cases[] = {
        {u"CONSTANT 0\nCONSTANT 1\nDIV\nEND", 2, 10, 6},
        {u"CONSTANT 1\nCONSTANT 2\nADD\nHLT\nEND", 3, 68, 7},
        {u"ATTRID {missing}\nEND", 5, 14, 1},
        {u"INT_ATTRID {missing}\nEND", 5, 15, 1},
        {u"CONSTANT 1\nDRVSTN\nEND", 5, 59, 3},
        {u"SEQ\nEND", 0, 13, 0},
        {u"NOP\nSEQ", 0, 13, 1},
    };
    const VyreAttributeBucket bucket;
    for (const auto& [program, error, opcode, position] : cases) {
        const Ran failed = run(&bucket, program);
        EXPECT_FALSE(failed.done) << utf8Of(program);
        // A caller may keep using its old value after a failure, so the evaluator must write the
        // result only when the whole program has succeeded.
        EXPECT_EQ(failed.result, 77) << utf8Of(program);
        EXPECT_TRUE(failed.error == error && failed.opcode == opcode && failed.position == position)
            << utf8Of(program) << ": error " << failed.error << " of " << failed.opcode << " at " << failed.position;
    }
    // Without a bin, all attributes are 0.
    EXPECT_EQ(run(nullptr, u"ATTRID {missing}\nEND").result, 0);
}

TEST(Evaluator, RunsOnlySoundPrograms) {
    // The word after `jz` or `jmp` is a signed distance, counted from the word behind it. With
    // `jmp` at word 3 and its distance at word 4, a distance of 2 leads to word 5 + 2 = 7, and
    // 0xFFFFFFFE, which is -2, leads back to word 3. Every path must stay on the starts of
    // instructions and reach `end` with a result.
    constexpr std::uint32_t end = 0x1FFFFFFF, constant = 16, add = 7, jz = 55, jmp = 56;
    const struct {
        Code code;
        std::uint64_t depth;
        bool isSound;
    } cases[] = {
        {{constant, 0, 0, end}, 1, true},
        {{constant, 0, 0, end}, 0, false},  // needs more values than `depth` permits
        {{constant, 0, 0, end}, 5, false},  // a program of this length can't need so many values
        {{constant, 0, 0}, 1, false},       // no end
        {{constant, 0}, 1, false},
        {{}, 0, false},
        {{end}, 1, false},                       // no result
        {{constant, 0, 0, add, end}, 1, false},  // one operand is missing
        {{69, end}, 1, false},
        {{0xFFFFFFFF, end}, 1, false},
        {{60, 0, end}, 1, false},  // VARIABLE isn't allowed
        {{constant, 0, 0, constant, 0, 0, constant, 0, 0, 52, end}, 3, false},
        {{constant, 0, 0, jmp, 2, 69, 69, end}, 1, true},    // the jump skips the invalid words
        {{constant, 0, 0, jmp, 0xFFFFFFFE, end}, 1, false},  // jumps back to itself
        {{constant, 0, 0, jmp, 1, end}, 1, false},           // jumps out of the program
        {{constant, 0, 0, jmp, 0x7FFFFFFF, end}, 1, false},
        {{constant, 0, 0, jz, 1, constant, 0, 0, end}, 1, false},                  // jumps into a constant
        {{constant, 0, 0, jz, 3, constant, 0, 0, end}, 1, false},                  // no result if the jump is taken
        {{constant, 0, 0, constant, 0, 0, jz, 3, constant, 0, 0, end}, 2, false},  // fewer values if the jump is taken
        {{constant, 0, 0, constant, 0, 0, jz, 1, 11, end}, 2, true},
    };
    for (const auto& [code, depth, isSound] : cases) {
        const auto number = &code - &cases[0].code;
        EXPECT_EQ(static_cast<bool>(ExpressionSteps(code, depth)), isSound) << number * sizeof(Code) / sizeof cases[0];
        // The evaluator must come to the same verdict as `ExpressionSteps`. The sound programs
        // read no attributes, so they run to their end without a bin.
        EXPECT_EQ(run(nullptr, code, depth).done, isSound);
    }
}

// A NaN condition counts as false and selects the last argument, as 0 does.
TEST(Evaluator, FollowsJumps) {
    for (const auto& [condition, result] : {std::pair{1.0, 5.0}, {0.0, 6.0}, {noNumber, 6.0}}) {
        VyreAttributeBucket bucket;
        bucket.setDouble(idOf(u"a"), condition);
        EXPECT_EQ(outcomeOf(u"IF(a, 5, 6)", bucket), result);
    }
    // A distance of 0 leads to the next instruction, so it makes no difference whether the jump is
    // taken. JZ still removes the condition from the stack, which leaves 3 as the only value.
    EXPECT_EQ(run(nullptr, u"CONSTANT 3\nCONSTANT 1\nJZ 0\nEND").result, 3);
}

// Infinity from an attribute is an ordinary operand as long as the operation has a defined result.
// Infinity minus infinity and infinity times 0 have none and give error 3. `Outcome` compares
// bits, so 1 divided by infinity must be 0 and not -0.
TEST(Evaluator, AcceptsInfinityAndNaNFromAttributes) {
    const struct {
        const char16_t* text;
        double a, b;
        // A failure without an error code appears as the value -1e20 with code 0, because
        // `outcomeOf` then takes what `getValue` supplies.
        Outcome outcome;
    } cases[] = {
        {u"a + b", infinity, 1, infinity},
        {u"1 / a", infinity, 0, 0},
        {u"SQRT(a) * 2", infinity, 0, infinity},
        {u"ATAN(a)", infinity, 0, std::atan(infinity)},
        {u"a - b", infinity, infinity, Error{3}},
        {u"a * b", infinity, 0, Error{3}},
        // NaN is treated as equal to any number, but can't be ordered.
        {u"a = b", noNumber, 5, 1},
        {u"a != b", noNumber, 5, 0},
        {u"a & 1", noNumber, 5, 0},
        {u"!a", noNumber, 5, 1},
        {u"a < b", noNumber, 5, Error{3}},
        {u"MIN(a, b)", noNumber, 5, Error{3}},
        {u"FLR(a)", noNumber, 5, Error{3}},
        // If the result is NaN, the program fails without an error code.
        {u"a + 1", noNumber, 0, -1e20},
    };
    for (const auto& [text, a, b, outcome] : cases) {
        VyreAttributeBucket bucket;
        bucket.setDouble(idOf(u"a"), a);
        bucket.setDouble(idOf(u"b"), b);
        EXPECT_EQ(outcomeOf(text, bucket), outcome) << utf8Of(text) << " with " << a << " and " << b;
    }
}

TEST(Evaluator, ReadsNumbersOfAllKinds) {
    VyreAttributeBucket bucket;
    // `T` must be the type in which an attribute of this kind stores its value.
    const auto outcome = [&]<class T>(VyreAttribute::Kind kind, const T& value) {
        CString name;
        // The kind is part of the name, so each call has its own attribute although they all share
        // one bucket. The name contains spaces and therefore needs the braces in the formula.
        name.Format(u"value of kind %x", static_cast<std::uint32_t>(kind));
        VyreAttribute attribute(idOf(name, kind));
        attribute.setValue<T>(value);
        bucket.setAttribute(attribute);
        return outcomeOf(u"{" + name + u"} + 0", bucket);
    };
    EXPECT_EQ(outcome(VyreAttribute::kINT, std::int32_t{-5}), -5);
    EXPECT_EQ(outcome(VyreAttribute::kENUM, std::int32_t{5}), 5);
    EXPECT_EQ(outcome(VyreAttribute::kBOOL, VyreAttribute::kTrue), 1);
    EXPECT_EQ(outcome(VyreAttribute::kATOM, VyreAtom(31)), 31);
    // 2 to the power of 40 doesn't fit in 32 bits. If only the low half were read, the result
    // would be 0.
    EXPECT_EQ(outcome(VyreAttribute::kINT64, std::int64_t{1} << 40), 0x1p40);
    EXPECT_EQ(outcome(VyreAttribute::kEXPRESSION, static_cast<VyreAttribute::Expr*>(nullptr)), Error{5});
    EXPECT_EQ(outcome(VyreAttribute::kTRANSIENTID, OxDbObjectId()), Error{5});

    // The evaluator must not read the address of the string as a number.
    VyreAttribute text(idOf(u"remark", VyreAttribute::kSTRING));
    // The text looks like a number on purpose: it must not be converted either.
    text.setString(u"5");
    bucket.setAttribute(text);
    EXPECT_EQ(outcomeOf(u"remark + 0", bucket), Error{5});
}

TEST(Evaluator, PassesOnTheErrorsOfOtherExpressions) {
    VyreAttributeBucket bucket;
    VyreAttribute inner(idOf(u"ratio", VyreAttribute::kEXPRESSION));
    auto* const expression = new VyreAttributeExpr(u"1 / a");
    inner.setValue<VyreAttribute::Expr*>(expression);
    ASSERT_TRUE(expression->isValidSource());
    bucket.setAttribute(inner);
    EXPECT_EQ(outcomeOf(u"1 - ratio", bucket), Error{5}) << "it wasn't evaluated yet";
    // If a is 4, the inner formula gives 0.25 and the outer one 1 - 0.25 = 0.75. If a is 0, the
    // inner division fails with error 2, and the outer formula must report that code instead of
    // the general 5.
    for (const auto& [a, outcome] : {std::pair<double, Outcome>{4, 0.75}, {0, Error{2}}}) {
        bucket.setDouble(idOf(u"a"), a);
        // The order matters: `a` has to be set before the inner formula is evaluated, and the
        // attribute is put into the bucket again before the outer formula reads it.
        expression->evaluate(&bucket, vyreDefaultAttributeKey);
        bucket.setAttribute(inner);
        EXPECT_EQ(outcomeOf(u"1 - ratio", bucket), outcome);
    }
}

TEST(Evaluator, AsksTheBinForDerivedStations) {
    // The evaluator calculates the argument first and hands it over in the attribute, so the bin
    // receives 25 and returns 125.
    ComputingBin bin([](double station) { return station + 100; });
    EXPECT_EQ(outcomeOf(u"DRVSTN(20 + 5)", bin), 125);
}

TEST(Evaluator, RestoresTheFloatingPointState) {
    idOf(u"a");
    // Reading an attribute from this bin divides by zero. That isn't an error of the expression.
    ComputingBin infinite([](double) {
        // `volatile` keeps the compiler from calculating the quotient in advance. The division has
        // to happen at run time to raise the flag, or a trap if one is enabled at that moment.
        volatile double zero = 0;
        return 1 / zero;
    });
    // The first three formulas get infinity from the bin. In the last one IF selects 10, and 1e308
    // * 10 exceeds the range of a double, so this overflow belongs to the expression and gives
    // error 1.
    const std::pair<const char16_t*, Outcome> cases[] = {
        {u"a + 1 / 3", infinity}, {u"a - a", Error{3}}, {u"EXP(a)", infinity}, {u"1e308 * IF(1, 10, a)", Error{1}}};
    for (const auto& [text, expected] : cases)
        for (const int flags : {0, FE_DIVBYZERO, FE_INEXACT | FE_UNDERFLOW})
            for (const int traps : {0, FE_DIVBYZERO | FE_INVALID | FE_OVERFLOW})
                for (const int rounding : {FE_TONEAREST, FE_TOWARDZERO}) {
                    std::fenv_t before;
                    // Saves the flags, the rounding mode and the enabled traps together, so that
                    // one call can undo all the changes below.
                    std::fegetenv(&before);
                    std::feclearexcept(FE_ALL_EXCEPT);
                    // The flags must be raised before the traps are enabled. In the reverse order,
                    // raising FE_DIVBYZERO would itself end the test with a signal.
                    std::feraiseexcept(flags);
                    const int flagsBefore = std::fetestexcept(FE_ALL_EXCEPT);
                    feenableexcept(traps);
                    std::fesetround(rounding);
                    const Outcome outcome = outcomeOf(text, infinite);
                    const int flagsAfter = std::fetestexcept(FE_ALL_EXCEPT), trapsAfter = fegetexcept(),
                              roundingAfter = std::fegetround();
                    // The state is read into variables above and restored before the first check,
                    // so that the test framework doesn't run with traps enabled or with another
                    // rounding mode.
                    std::fesetenv(&before);
                    EXPECT_EQ(outcome, expected) << utf8Of(text);
                    const int faults = FE_DIVBYZERO | FE_INVALID | FE_OVERFLOW;
                    // Only faults that weren't set before count. FE_INEXACT may be added, because
                    // a result such as 1 / 3 has to be rounded.
                    EXPECT_EQ(flagsAfter & faults & ~flagsBefore, 0) << utf8Of(text);
                    EXPECT_EQ(trapsAfter, traps) << utf8Of(text);
                    EXPECT_EQ(roundingAfter, rounding) << utf8Of(text);
                }
}

TEST(Evaluator, CatchesExceptionsOfBins) {
    idOf(u"a");
    // Throws an int, which a handler for `std::exception` alone would let through.
    ComputingBin failing([](double) -> double { throw 5; });
    EXPECT_EQ(outcomeOf(u"a + 1", failing), -1e20);
    // This exception means that the host ends the process, so the evaluator must not catch it.
    ComputingBin aborting([](double) -> double { throw HostAborted(u"Class mismatch"); });
    EXPECT_THROW(outcomeOf(u"a + 1", aborting), HostAborted);
}

TEST(Evaluator, AllocatesNoMemory) {
    VyreAttributeBucket bucket;
    bucket.setDouble(idOf(u"a"), 9);
    // Compiled before the counting starts, so only the evaluation has to do without allocations.
    // With a = 9 the condition of IF is true, so the call of SIN is covered too.
    VyreAttributeExpr formula(u"a * 2 + SQRT(a) / (a - 1) + IF(a > 1, SIN(a), 0)");
    ASSERT_TRUE(formula.isValidSource());
    // Static, so that the hook can count without capturing anything.
    static int allocations = 0;
    onAllocation = [](std::size_t) { ++allocations; };
    const bool isDone = formula.evaluate(&bucket, vyreDefaultAttributeKey);
    // The hook is removed before the checks, since the test framework may allocate memory itself
    // and would be counted. For the same reason the result is kept in `isDone` first.
    onAllocation = nullptr;
    EXPECT_TRUE(isDone);
    EXPECT_EQ(allocations, 0);
}
