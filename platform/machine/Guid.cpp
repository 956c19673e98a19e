/*
 * Creates random GUIDs and reads GUIDs from text, with a queue of prepared values that takes
 * precedence over random ones.
 */
#include "machine/Guid.h"

#include <sys/random.h>

#include "machine/Machine.h"
#include "text/Characters.h"

std::optional<GUID> newGuid() {
    GuidSource& source = Machine::current().guids;
    // `fails` is checked first, so it applies even if `row` still has entries.
    if (source.fails) return {};
    GUID guid;
    if (!source.row.empty()) {
        guid = source.row.front();
        source.row.pop_front();
        return guid;
    }
    if (getrandom(&guid, sizeof guid, 0) != sizeof guid) return {};
    // Mark the GUID as version 4 with the standard variant: 0xABCD becomes 0x4BCD, and a byte 0xFF
    // becomes 0xBF.
    guid.Data3 = (guid.Data3 & 0x0FFF) | 0x4000;
    guid.Data4[0] = (guid.Data4[0] & 0x3F) | 0x80;
    return guid;
}

GUID guidOfText(TextView text) {
    std::u16string_view digits = text;
    if (digits.size() == 38 && digits.front() == u'{' && digits.back() == u'}') digits = digits.substr(1, 36);
    if (digits.size() != 36) return {};

    // The 32 digits fill two numbers of 16 digits each. `count` skips the hyphens.
    std::uint64_t halves[2] = {};
    int count = 0;
    for (std::size_t at = 0; at < digits.size(); ++at) {
        const char16_t c = digits[at];
        if (at == 8 || at == 13 || at == 18 || at == 23) {
            if (c != u'-') return {};
            continue;
        }
        const int value = hexDigitValue(c);
        if (value < 0) return {};
        std::uint64_t& half = halves[count++ / 16];
        half = half << 4 | static_cast<unsigned>(value);
    }

    GUID guid;
    guid.Data1 = static_cast<std::uint32_t>(halves[0] >> 32);
    guid.Data2 = static_cast<std::uint16_t>(halves[0] >> 16);
    guid.Data3 = static_cast<std::uint16_t>(halves[0]);
    // Shifting from the highest byte down keeps the order of the text, whatever the byte order of
    // the machine.
    for (int byte = 0; byte < 8; ++byte) guid.Data4[byte] = static_cast<std::uint8_t>(halves[1] >> (56 - 8 * byte));
    return guid;
}
