/*
 * Changes the case of strings and splits text into tokens. Case changes work on a copy, while
 * tokens are views into the caller's text.
 */
#include "text/Words.h"

#include <algorithm>

#include "text/Characters.h"

namespace {

CString capitalised(CString text) {
    text.MakeLower();
    bool inWord = false;
    char16_t* units = text.GetBuffer();
    for (int i = 0; i < text.GetLength(); ++i) {
        if (isWhiteSpace(units[i]))
            inWord = false;
        else if (!inWord && isLetterOrDigit(units[i])) {
            units[i] = toUpper(units[i]);
            // Punctuation leaves the flag as it is, so "NORTH-EAST" becomes "North-east".
            inWord = true;
        }
    }
    return text;
}

}  // namespace

CString convertCase(const CString& text, std::uint32_t code) {
    switch (code) {
        case caseUpper:
            return CString(text).MakeUpper();
        case caseLower:
            return CString(text).MakeLower();
        case caseWords:
            return text.IsEmpty() ? text : capitalised(text);
        default:
            return text;
    }
}

std::vector<std::u16string_view> tokensOf(TextView text, TextView separators) {
    std::vector<std::u16string_view> tokens;
    for (std::size_t end = 0;;) {
        const std::size_t start = text.find_first_not_of(separators, end);
        if (start == text.npos) return tokens;
        // After the last token `find_first_of` returns npos. Limiting it to the size makes the
        // next search start at the end and finish the loop. Without separators the whole text is
        // one token.
        end = std::min(text.find_first_of(separators, start), text.size());
        tokens.push_back(text.substr(start, end - start));
    }
}
