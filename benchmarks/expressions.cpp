// Compares attribute expressions with the same formulas in a common formula library, and one of them with C++ code. All
// of them read their attributes from the same bucket, and read each attribute in a formula once.
#include <muParser.h>

#include <array>
#include <cmath>
#include <vector>

#include "Pair.h"
#include "atoms/VyreAtom.h"
#include "attributes/VyreAttributeBucket.h"
#include "expressions/ExpressionAttribute.h"
#include "text/Encodings.h"

namespace {

constexpr int count = 1000;

struct Group {
    const char* name;
    std::vector<const char*> formulas;  // valid in both formula languages, except that function names differ in case
};
// Formulas may only use the variables a, b, c, d and x, since no others are defined for either
// side. Function names are in upper case here and are converted for muParser. A formula that
// stands in two groups, such as "a * 2 + 1", counts twice in the median.
const Group groups[] = {
    {"up to four operations",
     {"a + 1", "a * 2", "a * 2 + 1", "a / b", "a * b + c", "(a + b) / 2", "x * 180 / 3.14159", "-a", "a < b",
      "a * 2 - b / 3", "(1 + 2) * (3 + 4) * x / 180", "x^2 + 1"}},
    {"chains",
     {"a + b - c + d - a + b", "a * b * c * d / a", "((((a + b) * c) - d) * a) + b", "a - b - c - d - 1",
      "(a + b) * (c - d) / (a + 2)"}},
    {"whole powers",
     {"x^2 + x^3", "a*x^2 + b*x + c", "a*x^3 + b*x^2 + c*x + d", "(a^2 + b^2) / (c^2 + 1)", "x^4 - 2*x^2 + 1"}},
    {"many terms",
     {"a*b + b*c + c*d + d*x + x*a + a*c", "a/2 + b/3 + c/4 + d/5 + x/6 + 1", "a + 2*b + 3*c + 4*d + 5*x + 6*a + 7*b",
      "a*a + b*b + c*c + d*d + x*x - 2*(a*b + c*d)"}},
    {"functions",
     {"SQRT(a*a + b*b)", "SIN(x) * COS(a) + 1", "EXP(-x/10) * SIN(x)", "MIN(a, b) + MAX(c, d)",
      "SQRT(b) / (c - 1) + a * 2", "ABS(a - b) + ABS(c - d)"}},
    {"comparisons",
     {"(a < b) * c + (b < a) * d", "(a > 1) + (b > 2) + (c > 3)", "(a + b < c * d) * x", "(a <= x) * (x <= b) * d"}},
    {"constants", {"2 * 3.14159 + 1", "a * 2 + 1", "1 / 3 + a", "(1 + 2) * (3 + 4) * x / 180", "a"}},
};

struct Comparison {
    // Prepares one formula for both libraries and checks that they agree. The shared ids have to
    // be filled before, because the check already evaluates the formula on both sides.
    Comparison(VyreAttributeBucket& bucket, const char* formula) : bucket(bucket), expression(textOfUtf8(formula)) {
        std::string lower(formula);
        for (char& c : lower) c = static_cast<char>(std::tolower(c));
        for (std::size_t i = 0; i < names.size(); ++i) {
            // The parser keeps the address of the value, not the value itself. So a Comparison has
            // to stay where it was constructed: in a copy, the parser would still read the values
            // of the first object.
            parser.DefineVar(std::string(1, names[i]), &values[i]);
            if (isNamed(lower, i)) named.push_back(i);
        }
        parser.SetExpr(lower);
        // The source is checked before the first evaluation. The results have to be equal to the
        // last bit, and a NaN on both sides would count as a difference.
        isSame = expression.isValidSource() && ours() == theirs();
    }

    // Returns whether a formula contains the variable: its letter, not as part of a function's name.
    static bool isNamed(const std::string& text, std::size_t name) {
        // In "exp(-x/10)", the first x stands between e and p and is skipped, and the second
        // stands between signs and counts. At the end of the text, reading one character further
        // gives the terminating zero, which isn't a letter.
        for (std::size_t at = text.find(names[name]); at != text.npos; at = text.find(names[name], at + 1)) {
            const bool before = at > 0 && std::isalpha(text[at - 1]), behind = std::isalpha(text[at + 1]);
            if (!before && !behind) return true;
        }
        return false;
    }
    static std::uint32_t idOf(std::size_t name) {
        return VyreAtom::findOrCreate(CString(static_cast<char16_t>(names[name])), VyreAttribute::kDOUBLE).id();
    }

    double ours() {
        double value = 0;
        expression.evaluate(&bucket, vyreDefaultAttributeKey);
        expression.getValue(value);
        return value;
    }
    double theirs() {
        // Copies the attributes into the variables before each evaluation, so that muParser also
        // pays for reading the bucket. Only variables in the formula are read, and "a*a + b*b"
        // reads a once.
        for (const std::size_t i : named) values[i] = bucket.getDouble(ids[i]);
        return parser.Eval();
    }

    // The position of a letter links the three lists: names[i] has its attribute in ids[i] and its
    // muParser variable in values[i]. A new letter here makes the other two longer.
    static constexpr std::string_view names = "abcdx";
    static inline std::array<std::uint32_t, names.size()> ids;

    VyreAttributeBucket& bucket;
    VyreAttributeExpr expression;
    mu::Parser parser;
    std::array<double, names.size()> values{};
    std::vector<std::size_t> named;
    bool isSame = false;
};

// `noipa` keeps the compiler from using the bin's concrete class, which an expression doesn't know either.
[[gnu::noipa]] double written(const VyreAttributeBin& bin, std::uint32_t a, std::uint32_t b, std::uint32_t c) {
    // The same formula as the expression at the end of main(). Each attribute is read once,
    // through the base class.
    return bin.getDouble(a) * 2 + std::sqrt(bin.getDouble(b)) / (bin.getDouble(c) - 1);
}

template <class Work>
double best(Work&& work) {
    // The time covers the whole batch of evaluations, since a single one is too short to measure.
    // Callers divide by the count where they need the time of one.
    return bench::seconds([&] {
        for (int i = 0; i < count; ++i) bench::keep(work());
    });
}

}  // namespace

int main() {
    VyreAttributeBucket bucket;
    // These attributes occur in no formula. They fill the bucket, so that the lookups have more to
    // search than the five variables.
    for (std::uint32_t i = 0; i < 20; ++i) bucket.setDouble(VyreAttribute::kDOUBLE | (0x5000 + i), i);
    for (std::size_t i = 0; i < Comparison::names.size(); ++i) {
        Comparison::ids[i] = Comparison::idOf(i);
        // Gives a = 1.5, b = 3.75, c = 6, d = 8.25 and x = 10.5. All are exact in binary, and none
        // makes a divisor in the formulas zero: c - 1 is 5, for example.
        bucket.setDouble(Comparison::ids[i], 1.5 + 2.25 * static_cast<double>(i));
    }
    // Functions get their names from the module's string file, which isn't loaded without the host. Register them here.
    for (const auto& [atom, name] : std::initializer_list<std::pair<std::uint32_t, const char16_t*>>{{1922, u"ABS"},
                                                                                                     {1927, u"COS"},
                                                                                                     {1931, u"EXP"},
                                                                                                     {1943, u"SIN"},
                                                                                                     {1946, u"SQRT"},
                                                                                                     {1957, u"MIN"},
                                                                                                     {1958, u"MAX"}})
        VyreAtom(atom).registerName(u"fcn_" + CString(name), name, true);

    std::vector<double> ratios;
    for (const Group& group : groups) {
        double ours = 0, theirs = 0;
        for (const char* const formula : group.formulas) {
            Comparison comparison(bucket, formula);
            // Times are only comparable if both sides compute the same, so the first difference
            // ends the program with exit code 1.
            if (!comparison.isSame) return std::printf("The results of %s differ.\n", formula), 1;
            double bestOurs = 1e300, bestTheirs = 1e300;
            // The two sides take turns, so that a slower phase of the machine affects both. The
            // minimum of the rounds drops such disturbances.
            for (int round = 0; round < 1000; ++round) {
                bestOurs = std::min(bestOurs, best([&] { return comparison.ours(); }));
                bestTheirs = std::min(bestTheirs, best([&] { return comparison.theirs(); }));
            }
            ours += bestOurs, theirs += bestTheirs;
            // Below 1, the expression is faster than muParser.
            ratios.push_back(bestOurs / bestTheirs);
            // With the environment variable EACH set to any value, the times of each formula are
            // printed too, in seconds per evaluation.
            if (std::getenv("EACH")) bench::print(formula, bestOurs / count, bestTheirs / count);
        }
        // The sums hold one best batch per formula. For the 12 formulas of the first group, they
        // are divided by 12,000, which gives the mean time of one evaluation.
        const double evaluations = static_cast<double>(count * group.formulas.size());
        bench::print(std::string("evaluate a formula / muParser: ") + group.name, ours / evaluations,
                     theirs / evaluations);
    }
    // Both the median and the slowest are picked by position, so the ratios have to be in order.
    // Of the 41 ratios, index 20 has 20 on each side.
    std::ranges::sort(ratios);
    std::printf("%-92s %7.2f\n%-92s %7.2f\n", "the median formula", ratios[ratios.size() / 2], "the slowest formula",
                ratios.back());

    VyreAttributeExpr expression(u"a * 2 + SQRT(b) / (c - 1)");
    // Checked once before the timing, in the same order as in Comparison, so that the runs below
    // only evaluate.
    expression.isValidSource();
    bench::pair(
        "evaluate a formula 1,000 times / C++", 2000,
        [&] { best([&] { return expression.evaluate(&bucket, vyreDefaultAttributeKey); }); },
        [&] { best([&] { return written(bucket, Comparison::ids[0], Comparison::ids[1], Comparison::ids[2]); }); });
}
