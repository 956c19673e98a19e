/*
 * Prepares plain text for use inside formatted multi-line text by putting backslashes before
 * characters that would otherwise act as codes there. One function goes through the text once and
 * keeps paragraph breaks and character codes that are already written as codes. The other one, for
 * paths, escapes each backslash and brace without exception.
 */
#include "typeinfo/MTextEscape.h"

#include "text/Characters.h"

// `text` is the text after a backslash. Returns whether the backslash begins a character code, such as "\U+00B0" or
// "\M+182A0".
static bool startsCharacterCode(std::u16string_view text) {
    return text.size() > 2 && std::u16string_view(u"UuMm").find(text[0]) != text.npos && text[1] == u'+' &&
           hexDigitValue(text[2]) >= 0;
}

CString escapeMText(const CString& text) {
    const std::u16string_view all = text;
    std::u16string escaped;
    escaped.reserve(all.size() + 8);
    for (std::size_t i = 0; i < all.size(); ++i) {
        const std::u16string_view rest = all.substr(i + 1);
        switch (all[i]) {
            case u'^':
                // The caret is dropped and the character after it is copied without a backslash,
                // so "^{" gives "{".
                if (!rest.empty() && (rest[0] == u'\\' || rest[0] == u'{' || rest[0] == u'}'))
                    escaped += all[++i];
                else
                    escaped += u'^';
                break;
            case u'\\':
                if (rest.starts_with(u'P') || startsCharacterCode(rest))
                    escaped += u'\\';
                else
                    escaped += u"\\\\";
                break;
            case u'{':
            case u'}':
                escaped += u'\\';
                escaped += all[i];
                break;
            case u'\n':
                escaped += u"\\P";
                break;
            default:
                escaped += all[i];
        }
    }
    return CString(escaped);
}

CString escapeMTextPath(const CString& path) {
    CString escaped = path;
    // The backslash must come first. Otherwise the backslashes added before braces would be
    // doubled in turn, and "{" would end up as "\\{" instead of "\{".
    for (const char16_t* const special : {u"\\", u"{", u"}"}) escaped.Replace(special, u"\\" + CString(special));
    return escaped;
}
