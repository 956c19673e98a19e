/*
 * Combines values, numbers and texts into one 64-bit hash.
 */
#include "dbobject/VyreFingerprintBuilder.h"

#include <bit>
#include <cmath>

#include "dbobject/VyreFingerprintPE.h"
#include "text/CString.h"

VYRE_DEFINE_CLASS(VyreFingerprintPE, OxRxObject)

void VyreFingerprintBuilder::add(std::uint64_t value) {
    // The count is raised first, so the first value is rotated by 1 bit and the 64th by 0. The
    // rotation makes the hash depend on the order of the values.
    hash_ ^= std::rotl(value, static_cast<int>(++count_ % 64));
}

std::uint64_t VyreFingerprintBuilder::term(double number) const {
    // With a precision of 1000, 1.23456 becomes 1.235, so smaller differences don't show in the
    // hash.
    if (precision_ > OxGeContext::gTol.equalPoint()) number = std::round(number * precision_) / precision_;
    return std::bit_cast<std::uint64_t>(number) ^ mask;
}

// Adds the FNV-1a hash of the text's bytes. Each character has two bytes, the low one first.
void VyreFingerprintBuilder::add(const CString& text) {
    std::uint64_t sum = 0xCBF29CE484222325;
    const auto addByte = [&](unsigned byte) { sum = (sum ^ byte) * 0x100000001B3; };
    for (const char16_t character : std::u16string_view(text)) {
        addByte(character & 0xFF);
        addByte(character >> 8);
    }
    add(sum);
}
