// Converts numbers to text and computes with points. Each measurement uses 100,000 values.

#include <charconv>
#include <cmath>
#include <random>
#include <vector>

#include "Pair.h"
#include "geometry/OxArray.h"
#include "geometry/OxGePoint3d.h"
#include "units/AngleSplit.h"
#include "units/DecimalNumber.h"

namespace {

// The program hands bench::pair two routines at a time: one that uses the project's own type and
// one that does comparable work with the standard library. Two inputs are prepared before any
// timing starts: random doubles and the same doubles rounded to three decimals. They feed the
// formatting, angle and point measurements. Results go to bench::keep, so that the work has a use.
constexpr int count = 100'000;

// The fixed seed gives the same values in each run of a build, so the timings of two runs can be
// compared.
std::vector<double> measuredValues() {
    std::mt19937_64 random(1);
    std::uniform_real_distribution<double> spread(0, 100'000);
    std::vector<double> values(count);
    for (double& value : values) value = spread(random);
    return values;
}

// The reference: the standard library's fixed notation. It rounds the exact binary value, while DecimalNumber rounds
// the shortest decimal number that stands for it.
CString standardText(double value, int decimals) {
    // The largest double has 309 digits before the point. With a sign, the point and two decimals
    // that makes 313 characters, which fit.
    char narrow[400];
    const char* const end = std::to_chars(narrow, std::end(narrow), value, std::chars_format::fixed, decimals).ptr;
    char16_t wide[400];
    // Digits, sign and point are ASCII, so copying each char into a char16_t keeps its meaning.
    // std::copy returns the end of the written text, which closes the view.
    return std::u16string_view(wide, std::copy<const char*>(narrow, end, wide));
}

}  // namespace

int main() {
    const std::vector<double> measured = measuredValues();
    std::vector<double> typed = measured;
    // For example, 12.34567 becomes 12346 / 1000 = 12.346. That is one decimal more than the two
    // that are formatted, so the last digit still has to be rounded.
    for (double& value : typed) value = std::round(value * 1000) / 1000;

    for (const auto& [name, values] : {std::pair{"format 100,000 measured values / std::to_chars", &measured},
                                       {"format 100,000 typed values / std::to_chars", &typed}})
        bench::pair(
            name, 20,
            [&, list = values] {
                for (double value : *list) {
                    const DecimalNumber number(value, 2, kRoundNearest);
                    bench::keep(number.text(2));
                    bench::keep(number.value());
                }
            },
            [&, list = values] {
                for (double value : *list) bench::keep(standardText(value, 2));
            });
    bench::pair(
        "degrees, minutes, seconds with two decimals", 20,
        [&] {
            for (double value : measured) bench::keep(splitAngle(value / 1000, 6));
        },
        [&] {
            for (double value : measured) {
                double rest = value / 1000;
                const double degrees = std::floor(rest);
                // For example, 12.5125 leaves 0.5125 * 60 = 30.75, which is 30 minutes, and 0.75 *
                // 60 = 45 seconds.
                rest = (rest - degrees) * 60;
                const double minutes = std::floor(rest);
                bench::keep(standardText(degrees, 0));
                bench::keep(standardText(minutes, 0));
                bench::keep(standardText((rest - minutes) * 60, 2));
            }
        });
    bench::pair(
        "append points / std::vector", 50,
        [&] {
            // Neither container reserves memory, so both timings include growing.
            OxArray<OxGePoint3d> points;
            for (double value : measured) points.append({value, value, 0});
            bench::keep(points);
        },
        [&] {
            std::vector<OxGePoint3d> points;
            for (double value : measured) points.push_back({value, value, 0});
            bench::keep(points);
        });
}
