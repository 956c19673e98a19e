#include "text/Encodings.h"

#include <unicode/ustring.h>

#include <algorithm>

namespace {

constexpr UChar32 replacement = 0xFFFD;

}  // namespace

CString textOfUtf8(std::string_view bytes) {
    const int size = static_cast<int>(bytes.size());
    if (!size) return {};

    // A text never has more units than bytes.
    CString text;
    char16_t* units = text.GetBuffer(size);
    int length = 0;
    while (length < size && static_cast<signed char>(bytes[length]) >= 0) units[length] = bytes[length], ++length;
    if (length < size) {
        int32_t rest = 0;
        UErrorCode error = U_ZERO_ERROR;
        u_strFromUTF8WithSub(units + length, size - length, &rest, bytes.data() + length, size - length, replacement,
                             nullptr, &error);
        length += rest;
    }
    text.ReleaseBuffer(length);
    return text;
}

std::string utf8Of(std::u16string_view text) {
    std::string bytes(text.size() * 3, '\0');
    int32_t size = 0;
    UErrorCode error = U_ZERO_ERROR;
    u_strToUTF8WithSub(bytes.data(), static_cast<int32_t>(bytes.size()), &size, text.data(),
                       static_cast<int32_t>(text.size()), replacement, nullptr, &error);
    bytes.resize(size);
    return bytes;
}
