/*
 * Converts between CString text and UTF-8 or UTF-16 bytes. The decoders reserve a CString buffer
 * for the largest possible result, fill it and then release it with the real length. UTF-8 goes
 * through ICU, apart from leading ASCII when decoding, while UTF-16 is copied as it is, with bytes
 * swapped if the order isn't the machine's.
 */
#include "text/Encodings.h"

#include <unicode/ustring.h>

#include <cstring>
#include <limits>
#include <new>

namespace {

constexpr UChar32 replacement = 0xFFFD;

// Throws if the text would be longer than a CString can be.
int sizeFor(std::size_t size) {
    if (size > static_cast<std::size_t>(std::numeric_limits<int>::max())) throw std::bad_alloc();
    return static_cast<int>(size);
}

}  // namespace

CString textOfUtf8(std::string_view bytes) {
    const int size = sizeFor(bytes.size());
    if (!size) return {};

    // UTF-16 text never has more code units than its UTF-8 form has bytes.
    CString text;
    char16_t* units = text.GetBuffer(size);
    // Bytes from 0x80 are negative as signed char and end this loop; ICU converts just what
    // follows the ASCII part.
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
    // ICU uses 32-bit sizes, so convert very long text in parts.
    constexpr std::size_t most = 1 << 29;
    if (text.size() > most) {
        // A lead surrogate at the cut moves to the second part; otherwise both halves of its pair
        // would become U+FFFD.
        const std::size_t cut = most - U16_IS_LEAD(text[most - 1]);
        std::string bytes = utf8Of(text.substr(0, cut));
        return bytes += utf8Of(text.substr(cut));
    }
    // A single unit needs up to three bytes and a surrogate pair four, so this is always enough.
    std::string bytes(text.size() * 3, '\0');
    int32_t size = 0;
    UErrorCode error = U_ZERO_ERROR;
    u_strToUTF8WithSub(bytes.data(), static_cast<int32_t>(bytes.size()), &size, text.data(),
                       static_cast<int32_t>(text.size()), replacement, nullptr, &error);
    bytes.resize(size);
    return bytes;
}

CString textOfUtf16(std::string_view bytes, std::endian order) {
    const int length = sizeFor(bytes.size() / 2);
    const bool hasHalf = bytes.size() % 2;
    CString text;
    char16_t* units = text.GetBuffer(length + hasHalf);
    if (length) std::memcpy(units, bytes.data(), length * sizeof(char16_t));
    if (order != std::endian::native)
        for (int i = 0; i < length; ++i) units[i] = __builtin_bswap16(units[i]);
    // An odd last byte becomes U+FFFD: five bytes give two units and this one.
    if (hasHalf) units[length] = replacement;
    text.ReleaseBuffer(length + hasHalf);
    return text;
}

std::string utf16Of(std::u16string_view text, std::endian order) {
    std::string bytes(reinterpret_cast<const char*>(text.data()), text.size() * sizeof(char16_t));
    if (order != std::endian::native)
        for (std::size_t i = 0; i < bytes.size(); i += 2) std::swap(bytes[i], bytes[i + 1]);
    return bytes;
}
