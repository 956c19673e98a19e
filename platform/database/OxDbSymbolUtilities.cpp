/*
 * Checks symbol names from left to right, taking either one plain character or a whole escape
 * sequence at each step. `validateSymbolName` relies on `escapeLength` to tell them apart.
 */
#include "database/OxDbSymbolUtilities.h"

#include <algorithm>

#include "text/CString.h"
#include "text/Characters.h"

std::size_t OxDbSymbolUtilities::escapeLength(std::u16string_view text) {
    constexpr std::size_t length = 8;
    if (text.size() < length || (!text.starts_with(u"\\M+") && !text.starts_with(u"\\m+"))) return 0;
    // Skips the three characters of the prefix and tests the next five, so "\M+1A2B3" gives 8 and
    // "\M+1A2BG" gives 0.
    return std::ranges::all_of(text.substr(3, 5), [](char16_t c) { return hexDigitValue(c) >= 0; }) ? length : 0;
}

const OxDbSymbolUtilities::Services* OxDbSymbolUtilities::servicesPtr106() {
    static const Services services;
    return &services;
}

Quarn::ErrorStatus OxDbSymbolUtilities::Services::validateSymbolName(const char16_t* name,
                                                                     bool allowVerticalBar) const {
    constexpr std::u16string_view refused = u"<>/\\\":;=|,*?`";
    std::u16string_view rest = viewOf(name);
    // An escape sequence counts as eight characters towards the limit of 255.
    if (rest.empty() || rest.size() > 255) return Quarn::eInvalidInput;
    while (!rest.empty()) {
        // The escape is tested first, because its backslash would be refused as a plain character.
        // "A\M+1A2B3" passes in two steps, while "A\B" fails at the backslash.
        std::size_t taken = escapeLength(rest);
        if (!taken) {
            if (refused.find(rest.front()) != refused.npos && !(allowVerticalBar && rest.front() == u'|'))
                return Quarn::eInvalidInput;
            taken = 1;
        }
        rest.remove_prefix(taken);
    }
    return Quarn::eOk;
}
