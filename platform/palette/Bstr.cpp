#include "palette/Bstr.h"

#include <algorithm>
#include <cstdlib>
#include <cstring>
#include <utility>

static int living = 0, callsToFailure = 0;

// The header before the characters. Its alignment of 8 bytes also applies to the characters.
struct alignas(8) BstrHeader {
    std::uint32_t unused;
    std::uint32_t size;
};

BSTR SysAllocStringByteLen(const char* bytes, std::uint32_t size) {
    if (callsToFailure && --callsToFailure == 0) return nullptr;
    // Rounds the size up to an even number, so that the null character at the end is aligned.
    const std::size_t room = (std::size_t{size} + 1) / 2 * 2 + sizeof(char16_t);
    auto* const header = static_cast<BstrHeader*>(std::malloc(sizeof(BstrHeader) + room));
    if (!header) return nullptr;
    header->size = size;
    auto* const characters = reinterpret_cast<char*>(header + 1);
    if (bytes) std::memcpy(characters, bytes, size);
    std::memset(characters + size, 0, room - size);
    ++living;
    return reinterpret_cast<BSTR>(characters);
}

BSTR SysAllocStringLen(const char16_t* text, std::uint32_t length) {
    if (length > UINT32_MAX / sizeof(char16_t)) return nullptr;
    return SysAllocStringByteLen(reinterpret_cast<const char*>(text), length * sizeof(char16_t));
}

BSTR SysAllocString(const char16_t* text) {
    return text ? SysAllocStringLen(text, static_cast<std::uint32_t>(viewOf(text).size())) : nullptr;
}

std::uint32_t SysStringByteLen(const char16_t* text) {
    return text ? (reinterpret_cast<const BstrHeader*>(text) - 1)->size : 0;
}

std::uint32_t SysStringLen(const char16_t* text) {
    return SysStringByteLen(text) / sizeof(char16_t);
}

void SysFreeString(BSTR text) {
    if (!text) return;
    std::free(reinterpret_cast<BstrHeader*>(text) - 1);
    --living;
}

int livingBstrs() {
    return living;
}
bool failBstrAt(int n) {
    return std::exchange(callsToFailure, n);
}
