// Compares strings, maps and conversions with the standard library and ICU.
#include <unicode/ucol.h>
#include <unicode/ustring.h>

#include <charconv>
#include <cstdio>
#include <cstdlib>
#include <random>
#include <string>
#include <unordered_map>
#include <vector>

#include "Pair.h"
#include "text/CMap.h"
#include "text/CString.h"
#include "text/Encodings.h"
#include "text/Numbers.h"

namespace {

// Labels below spell this number out as text, so they have to change together with it.
constexpr int count = 100000;
constexpr int rounds = 7;

// The standard way to a UTF-16 string: the C library writes bytes, which are then widened.
template <class... T>
std::u16string widened(const char* format, T... arguments) {
    char bytes[400];
    const int size = std::snprintf(bytes, sizeof bytes, format, arguments...);
    // snprintf returns the length of the whole text without the terminator, so the text must fit
    // into the array. The numbers are far below that limit: %.8f gives at most 17 characters, as
    // in -1000000.00000000.
    return std::u16string(bytes, bytes + size);
}

}  // namespace

int main() {
    // The fixed seed gives the same numbers, names and keys in every run, so that the times of two
    // runs can be compared.
    std::mt19937 random(1);
    std::vector<double> numbers(count);
    for (double& number : numbers) number = std::uniform_real_distribution(-1e6, 1e6)(random);
    std::vector<std::u16string> names(count);
    // The names share their first 13 characters, so a comparison has to get past these before it
    // finds a difference. They are 15 to 19 characters long, and some can occur twice.
    for (int i = 0; i < count; ++i) names[i] = widened("Alignment - (%d)", static_cast<int>(random() % count));
    const std::vector<CString> texts(names.begin(), names.end());

    const auto format = [&](const char* label, const char16_t* ours, const char* reference) {
        bench::pair(
            label, rounds,
            [&] {
                // One string is reused for all numbers, whereas the reference creates a new one
                // for each number.
                CString text;
                for (double number : numbers) text.Format(ours, number), bench::keep(text);
            },
            [&] {
                for (double number : numbers) bench::keep(widened(reference, number));
            });
    };
    format("100,000 x Format(%.3f)", u"%.3f", "%.3f");
    format("100,000 x Format(%.8f)", u"%.8f", "%.8f");
    format("100,000 x Format(%.17g)", u"%.17g", "%.17g");
    bench::pair(
        "100,000 x Format(%s_%d_%08lX)", rounds,
        [&] {
            CString text;
            for (int i = 0; i < count; ++i) text.Format(u"%s_%d_%08lX", u"name", i, i), bench::keep(text);
        },
        [&] {
            // The text is short but mixes three conversions: for i = 255 it is name_255_000000FF.
            for (int i = 0; i < count; ++i) bench::keep(widened("%s_%d_%08X", "name", i, i));
        });

    // The temporary vectors are destroyed inside the measured functions, so the time includes
    // releasing the copies.
    bench::pair(
        "copy 100,000 strings", rounds, [&] { bench::keep(std::vector<CString>(texts)); },
        [&] { bench::keep(std::vector<std::u16string>(names)); });
    bench::pair(
        "sort 100,000 strings", rounds,
        [&] {
            // Sorting works in place, so each round needs a fresh copy. Otherwise all rounds after
            // the first would sort a sorted vector. The time therefore includes the copying that
            // the previous pair measures by itself.
            std::vector<CString> sorted(texts);
            std::sort(sorted.begin(), sorted.end());
        },
        [&] {
            std::vector<std::u16string> sorted(names);
            std::sort(sorted.begin(), sorted.end());
        });
    // Collects results of the comparisons and, further down, of the look-ups. It is used after the
    // last measurement, so the compiler can't drop the calls as unused.
    int sum = 0;
    bench::pair(
        "100,000 x CompareNoCase", rounds,
        [&] {
            // Each text is compared with the one before it, so the loop starts at 1 and makes
            // 99,999 comparisons.
            for (int i = 1; i < count; ++i) sum += texts[i - 1].CompareNoCase(texts[i]);
        },
        [&] {
            for (int i = 1; i < count; ++i) sum += u_strcasecmp(names[i - 1].c_str(), names[i].c_str(), 0);
        });
    bench::pair(
        "100,000 x +=, one character", rounds,
        [&] {
            // The string starts empty in each round, so the time includes each reallocation while
            // it grows to 100,000 characters.
            CString text;
            for (int i = 0; i < count; ++i) text += u'x';
            bench::keep(text);
        },
        [&] {
            std::u16string text;
            for (int i = 0; i < count; ++i) text += u'x';
            bench::keep(text);
        });
    bench::pair(
        "convert 100,000 strings to UTF-8 and back", rounds,
        [&] {
            for (const CString& text : texts) bench::keep(textOfUtf8(utf8Of(text)));
        },
        [&] {
            // 100 units are enough in both directions, because the names are ASCII and have at
            // most 19 characters.
            char bytes[100];
            char16_t units[100];
            for (const std::u16string& name : names) {
                // ICU functions return at once if the code they are given already holds a failure,
                // so each name starts with a new one.
                UErrorCode error = U_ZERO_ERROR;
                int32_t size = 0, length = 0;
                u_strToUTF8(bytes, 100, &size, name.data(), name.size(), &error);
                const std::string narrow(bytes, size);
                u_strFromUTF8(units, 100, &length, narrow.data(), size, &error);
                bench::keep(std::u16string(units, length));
            }
        });

    // The texts are written before the measurement, so that only reading them is timed.
    std::vector<CString> written(count);
    for (int i = 0; i < count; ++i) written[i].Format(u"%.8f", numbers[i]);
    double total = 0;
    bench::pair(
        "100,000 x readDouble (at most 1.3)", rounds,
        [&] {
            for (const CString& text : written) total += readDouble(text);
        },
        [&] {
            for (const CString& text : written) {
                char bytes[100];
                double number = 0;
                // from_chars reads only char, so the UTF-16 text is narrowed first. Digits, sign
                // and point are ASCII and survive this unchanged. copy_n returns the end of the
                // copy, which is also the end of the range to parse.
                std::from_chars(bytes, std::copy_n(text.GetString(), text.GetLength(), bytes), number);
                total += number;
            }
        });
    bench::keep(total);

    for (const int size : {6, 40, 2000}) {
        std::vector<std::uint32_t> keys(size);
        for (std::uint32_t& key : keys) key = random();
        CMap<std::uint32_t, std::uint32_t, void*, void*> map;
        std::unordered_map<std::uint32_t, void*> reference;
        // Both maps get the same keys. The address only serves as some pointer that isn't null.
        for (const std::uint32_t key : keys) map[key] = reference[key] = &map;
        bench::pair(
            "100,000 look-ups in a map of " + std::to_string(size), rounds,
            [&] {
                void* found = nullptr;
                // The keys repeat in the order of insertion: with 6 keys, i = 7 looks up keys[1].
                // All of them are in the map, so only successful look-ups are measured.
                for (int i = 0; i < count; ++i) sum += map.Lookup(keys[i % size], found);
            },
            [&] {
                for (int i = 0; i < count; ++i) sum += reference.find(keys[i % size]) != reference.end();
            });
        bench::pair(
            "create 100 maps of " + std::to_string(size), rounds,
            [&] {
                for (int i = 0; i < 100; ++i) {
                    // Each map starts empty and is destroyed at the end of the iteration, so
                    // growing and releasing it are part of the time.
                    CMap<std::uint32_t, std::uint32_t, void*, void*> made;
                    for (const std::uint32_t key : keys) made[key] = &map;
                    bench::keep(made);
                }
            },
            [&] {
                for (int i = 0; i < 100; ++i) {
                    std::unordered_map<std::uint32_t, void*> made;
                    for (const std::uint32_t key : keys) made[key] = &map;
                    bench::keep(made);
                }
            });
    }
    bench::keep(sum);
}
