// An attribute expression against the same formula in a library that people take for this, and written in C++. All of
// them read its three attributes from the same bucket.
#include <muParser.h>

#include <cmath>

#include "Pair.h"
#include "atoms/VyreAtom.h"
#include "attributes/VyreAttributeBucket.h"
#include "expressions/ExpressionAttribute.h"

namespace {

std::uint32_t idOf(const char16_t* name) {
    return VyreAtom::findOrCreate(name, VyreAttribute::kDOUBLE).id();
}

// Like an expression, it doesn't know the bin's class.
[[gnu::noipa]] double written(const VyreAttributeBin& bin, std::uint32_t a, std::uint32_t b, std::uint32_t c) {
    return bin.getDouble(a) * 2 + std::sqrt(bin.getDouble(b)) / (bin.getDouble(c) - 1);
}

}  // namespace

int main() {
    constexpr int count = 1000, rounds = 2000;
    const std::uint32_t ids[] = {idOf(u"A"), idOf(u"B"), idOf(u"C")};
    VyreAttributeBucket bucket;
    for (std::uint32_t i = 0; i < 20; ++i) bucket.setDouble(VyreAttribute::kDOUBLE | (0x5000 + i), i);
    bucket.setDouble(ids[0], 2.5), bucket.setDouble(ids[1], 9), bucket.setDouble(ids[2], 4);

    // Without the host, functions have no names yet.
    VyreAtom(1946).registerName(u"fcn_SQRT", u"SQRT", true);
    VyreAttributeExpr expression(u"A * 2 + SQRT(B) / (C - 1)");
    if (!expression.isValidSource()) return std::puts("The expression doesn't compile."), 1;

    mu::Parser parser;
    double a = 0, b = 0, c = 0;
    parser.DefineVar("A", &a), parser.DefineVar("B", &b), parser.DefineVar("C", &c);
    parser.SetExpr("A * 2 + sqrt(B) / (C - 1)");

    double ours = 0, parsed = 0, byHand = 0;
    const auto evaluate = [&] {
        for (int i = 0; i < count; ++i) {
            expression.evaluate(&bucket, vyreDefaultAttributeKey);
            expression.getValue(ours);
            bench::keep(ours);
        }
    };
    bench::pair("1000 evaluations, against muParser", rounds, evaluate, [&] {
        for (int i = 0; i < count; ++i) {
            a = bucket.getDouble(ids[0]), b = bucket.getDouble(ids[1]), c = bucket.getDouble(ids[2]);
            parsed = parser.Eval();
            bench::keep(parsed);
        }
    });
    bench::pair("1000 evaluations, against C++", rounds, evaluate, [&] {
        for (int i = 0; i < count; ++i) {
            byHand = written(bucket, ids[0], ids[1], ids[2]);
            bench::keep(byHand);
        }
    });
    if (ours != parsed || ours != byHand) std::puts("The results differ.");
}
