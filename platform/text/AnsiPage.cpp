#include <unicode/ucnv.h>
#include <unicode/utf16.h>

#include <array>
#include <atomic>
#include <bitset>
#include <cstdio>
#include <limits>
#include <map>
#include <memory>
#include <mutex>
#include <new>

#include "text/Encodings.h"

namespace {

constexpr char16_t replacement = 0xFFFD;

// A code page as two tables. They are created only once, because most strings are too short to make opening a converter
// worthwhile.
//
// The code of a character is its byte, or the first byte times 256 plus the second. Bytes below 128 are ASCII in all
// pages.
struct AnsiPage {
    int number = 0;
    std::bitset<256> leads;
    std::array<char16_t, 0x10000> characters{};  // by code; U+FFFD if the code has no character
    std::array<std::uint16_t, 0x10000> codes{};  // by character; 0 if the page lacks the character
};

struct CloseConverter {
    void operator()(UConverter* converter) const { ucnv_close(converter); }
};

std::unique_ptr<const AnsiPage> readPage(int number) {
    char name[32];
    std::snprintf(name, sizeof name, "windows-%d", number);
    UErrorCode error = U_ZERO_ERROR;
    const std::unique_ptr<UConverter, CloseConverter> converter(ucnv_open(name, &error));
    if (!converter) return nullptr;
    ucnv_setFromUCallBack(converter.get(), UCNV_FROM_U_CALLBACK_STOP, nullptr, nullptr, nullptr, &error);
    ucnv_setToUCallBack(converter.get(), UCNV_TO_U_CALLBACK_STOP, nullptr, nullptr, nullptr, &error);

    auto page = std::make_unique<AnsiPage>();
    page->number = number;
    UBool leads[256] = {};
    if (ucnv_getMaxCharSize(converter.get()) > 1) ucnv_getStarters(converter.get(), leads, &error);

    const auto readCode = [&](int code, const char* bytes, int size) {
        char16_t units[4];
        UErrorCode failed = U_ZERO_ERROR;
        const int length = ucnv_toUChars(converter.get(), units, 4, bytes, size, &failed);
        page->characters[code] = U_SUCCESS(failed) && length == 1 ? units[0] : replacement;
    };
    page->characters.fill(replacement);
    for (int byte = 0; byte < 256; ++byte) {
        page->leads[byte] = leads[byte];
        for (int next = 0x40; leads[byte] && next < 256; ++next) {
            const char both[] = {static_cast<char>(byte), static_cast<char>(next)};
            readCode(byte << 8 | next, both, 2);
        }
        const char one = static_cast<char>(byte);
        if (byte < 128)
            page->characters[byte] = static_cast<char16_t>(byte);
        else if (!leads[byte])
            readCode(byte, &one, 1);
    }

    for (int unit = 0; unit < 0x10000; ++unit) {
        const auto character = static_cast<char16_t>(unit);
        unsigned char bytes[8];
        UErrorCode failed = U_ZERO_ERROR;
        const int size =
            ucnv_fromUChars(converter.get(), reinterpret_cast<char*>(bytes), sizeof bytes, &character, 1, &failed);
        const int code = size == 2 ? bytes[0] << 8 | bytes[1] : bytes[0];
        // Use a code only if it converts back to the same character, because converters also accept similar characters.
        if (unit < 128)
            page->codes[unit] = static_cast<std::uint16_t>(unit);
        else if (U_SUCCESS(failed) && (size == 1 || size == 2) && page->characters[code] == character)
            page->codes[unit] = static_cast<std::uint16_t>(code);
    }
    return page;
}

// Pages are never destroyed, because other threads, or code that runs while the process ends, may still use them.
const AnsiPage* findPage(int number) {
    static std::mutex mutex;
    static auto& pages = *new std::map<int, std::unique_ptr<const AnsiPage>>;
    const std::lock_guard lock(mutex);
    auto& page = pages[number];
    if (!page) page = readPage(number);
    return page.get();
}

std::atomic<const AnsiPage*>& currentPage() {
    static std::atomic<const AnsiPage*> page = findPage(1252);
    return page;
}

const AnsiPage& page() {
    return *currentPage().load(std::memory_order_acquire);
}

}  // namespace

int ansiPage() {
    return page().number;
}

bool setAnsiPage(int number) {
    const AnsiPage* found = findPage(number);
    if (found) currentPage() = found;
    return found;
}

bool isAnsiLeadByte(unsigned char byte) {
    return page().leads[byte];
}

bool isInAnsiPage(char16_t character) {
    return !character || page().codes[character];
}

CString textOfAnsi(std::string_view bytes) {
    if (bytes.size() > static_cast<std::size_t>(std::numeric_limits<int>::max())) throw std::bad_alloc();
    const AnsiPage& page = ::page();
    CString text;
    char16_t* units = text.GetBuffer(static_cast<int>(bytes.size()));
    int length = 0;
    for (std::size_t i = 0; i < bytes.size(); ++i) {
        const auto byte = static_cast<unsigned char>(bytes[i]);
        const auto next = static_cast<unsigned char>(i + 1 < bytes.size() ? bytes[i + 1] : 0);
        const char16_t character = page.characters[page.leads[byte] ? byte << 8 | next : byte];
        // If the byte after a lead byte is an ASCII character that can't belong to it, that character is kept.
        if (page.leads[byte] && (character != replacement || next >= 128)) ++i;
        units[length++] = character;
    }
    text.ReleaseBuffer(length);
    return text;
}

std::string ansiOf(std::u16string_view text) {
    const AnsiPage& page = ::page();
    std::string bytes;
    bytes.reserve(text.size());
    for (std::size_t i = 0; i < text.size(); ++i) {
        const std::uint16_t code = page.codes[text[i]];
        if (code > 0xFF) bytes += static_cast<char>(code >> 8);
        bytes += code || !text[i] ? static_cast<char>(code) : '?';
        if (U16_IS_LEAD(text[i]) && i + 1 < text.size() && U16_IS_TRAIL(text[i + 1])) ++i;
    }
    return bytes;
}
