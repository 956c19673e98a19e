// Formats and parses lengths. The reference uses the standard number conversions, and for parsing also a table of
// units.
#include <cctype>
#include <charconv>
#include <random>
#include <string>
#include <unordered_map>
#include <vector>

#include "Pair.h"
#include "Utils/KivULongList.h"
#include "units/VyreFormatInfo.h"
#include "units/VyreStringLinear.h"

namespace {

constexpr int count = 100000;
constexpr int rounds = 15;

// Digit grouping has its own setter, so the format is completed here before it is passed to the
// constructor of the distance.
VyreFormatInfo groupedFeet() {
    VyreFormatInfo format(kFoot, 2, u".");
    format.setDigitGroupingCode(2818);
    return format;
}

}  // namespace

int main() {
    std::mt19937 random(1);
    std::vector<double> numbers(count);
    for (double& number : numbers) number = std::uniform_real_distribution(-1e6, 1e6)(random);

    // The 0 is only a start value: setValue replaces it before each conversion. The same object
    // parses the text further down.
    VyreDistance length(0, groupedFeet(), kStandardUnits);
    bench::pair(
        "format 100,000 distances with digit grouping / std::to_chars", rounds,
        [&] {
            for (const double number : numbers) {
                length.setValue(number);
                bench::keep(length.toString());
            }
        },
        [&] {
            for (const double number : numbers) {
                // The longest result has 11 characters, -1000000.00, so to_chars can't run out of
                // space.
                char digits[64];
                const char* const end =
                    std::to_chars(digits, std::end(digits), number, std::chars_format::fixed, 2).ptr;
                // to_chars writes no terminator, so its end pointer limits the text. The cast
                // gives both iterators the same type, which the string's constructor requires.
                bench::keep(std::u16string(static_cast<const char*>(digits), end));
            }
        });

    const std::unordered_map<std::string_view, int> units = {
        {"in", 31}, {"ft", 30}, {"yd", 33}, {"mile", 44}, {"mm", 25}, {"cm", 24}, {"dm", 23}, {"m", 2}, {"km", 20}};
    const CString typed = u"1,234.56ft";
    // Has no comma, because from_chars would stop there and return 1 for "1,234.56ft".
    const std::string_view plain = "1234.56ft";
    bench::pair(
        "parse \"1,234.56ft\" 100,000 times / std::from_chars", rounds,
        [&] {
            for (int i = 0; i < count; ++i) {
                double number = 0;
                std::uint32_t unit = 0;
                CString message;
                length.parseText(typed, &number, &unit, &message);
                bench::keep(number);
                bench::keep(unit);
            }
        },
        [&] {
            for (int i = 0; i < count; ++i) {
                double number = 0;
                // from_chars stops at the first character that can't belong to the number. Here
                // that is the f, so the rest, "ft", is the unit.
                const char* const end = std::from_chars(plain.begin(), plain.end(), number).ptr;
                std::string word(end, plain.end());  // case doesn't matter
                for (char& c : word) c = static_cast<char>(std::tolower(static_cast<unsigned char>(c)));
                // The result is used without comparing it with end(), so the unit in the plain
                // text must be one of the table's keys.
                bench::keep(units.find(word)->second);
                bench::keep(number);
            }
        });
}
