/*
 * Maps case through tables filled once from ICU, and classifies characters by ranges or by direct
 * ICU queries.
 */
#include "text/Characters.h"

#include <unicode/uchar.h>

#include <algorithm>
#include <array>

namespace {

// One entry for each code unit, so that a look-up doesn't have to search Unicode's properties.
using CaseTable = std::array<char16_t, 0x10000>;

CaseTable makeTable(UChar32 (*mapping)(UChar32)) {
    CaseTable table;
    for (UChar32 c = 0; c < 0x10000; ++c) {
        const UChar32 mapped = U_IS_SURROGATE(c) ? c : mapping(c);
        table[c] = static_cast<char16_t>(mapped < 0x10000 ? mapped : c);
    }
    return table;
}

}  // namespace

char16_t upperOfNonAscii(char16_t character) noexcept {
    // Filled on the first call; C++ makes concurrent first callers wait until the table is
    // complete.
    static const CaseTable table = makeTable(u_toupper);
    return table[character];
}

char16_t lowerOfNonAscii(char16_t character) noexcept {
    static const CaseTable table = makeTable(u_tolower);
    return table[character];
}

bool isLetter(char16_t c) noexcept {
    // Setting bit 32 folds upper case onto lower case: "A" 0x41 becomes 0x61.
    if (c < 0x80) return (c | 32) >= u'a' && (c | 32) <= u'z';
    return u_isalpha(c);
}

bool isAllDigits(std::u16string_view text) noexcept {
    return std::all_of(text.begin(), text.end(), isDigit);
}

bool containsNumerals(std::u16string_view text) noexcept {
    // U16_NEXT moves `at` by two units for a surrogate pair, so digits beyond U+FFFF are found
    // too.
    for (std::size_t at = 0; at < text.size();) {
        UChar32 character = 0;
        U16_NEXT(text, at, text.size(), character);
        if (U_GET_GC_MASK(character) & U_GC_N_MASK) return true;
    }
    return false;
}
