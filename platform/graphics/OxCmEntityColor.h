#pragma once

#include <cstdint>

// A colour of an entity or of drawing traits. It is a 32-bit number with the method in the highest byte and a 24-bit
// value below it.
class OxCmEntityColor {
public:
    enum ColorMethod : std::uint8_t { kNone = 0, kByColor = 194, kByIndex = 195, kByLayer = 196, kByBlock = 197 };

    constexpr OxCmEntityColor() = default;
    explicit constexpr OxCmEntityColor(ColorMethod method, std::uint32_t value = 0)
        : bits_(std::uint32_t{method} << 24 | (value & 0xFFFFFF)) {}
    constexpr OxCmEntityColor(std::uint8_t red, std::uint8_t green, std::uint8_t blue) { setRGB(red, green, blue); }
    static constexpr OxCmEntityColor fromBits(std::uint32_t bits) {
        OxCmEntityColor color;
        color.bits_ = bits;
        return color;
    }

    constexpr std::uint32_t bits() const { return bits_; }
    constexpr ColorMethod colorMethod() const { return static_cast<ColorMethod>(bits_ >> 24); }
    constexpr std::uint8_t red() const { return static_cast<std::uint8_t>(bits_ >> 16); }
    constexpr std::uint8_t green() const { return static_cast<std::uint8_t>(bits_ >> 8); }
    constexpr std::uint8_t blue() const { return static_cast<std::uint8_t>(bits_); }
    constexpr void setRGB(std::uint8_t red, std::uint8_t green, std::uint8_t blue) {
        *this = OxCmEntityColor(kByColor, std::uint32_t{red} << 16 | std::uint32_t{green} << 8 | blue);
    }

    // 1 to 255 are colours, 0 means by block and 256 by layer. For a true colour, the index is 0.
    constexpr std::uint16_t colorIndex() const {
        if (colorMethod() == kByLayer) return 256;
        return colorMethod() == kByIndex ? static_cast<std::uint16_t>(bits_) : 0;
    }
    constexpr void setColorIndex(std::uint16_t index) {
        *this = index == 0     ? OxCmEntityColor(kByBlock)
                : index == 256 ? OxCmEntityColor(kByLayer)
                               : OxCmEntityColor(kByIndex, index);
    }

    friend constexpr bool operator==(OxCmEntityColor, OxCmEntityColor) = default;

private:
    std::uint32_t bits_ = 0;
};

// A transparency, stored in 32 bits. 0 means that none is set.
struct OxCmTransparency {
    std::uint32_t bits = 0;
    friend constexpr bool operator==(OxCmTransparency, OxCmTransparency) = default;
};

namespace OxDb {

// Special line weights. All others are in hundredths of a millimetre.
enum LineWeight : std::int32_t { kLineWeightByLayer = -1, kLineWeightByBlock = -2, kLineWeightDefault = -3 };

}  // namespace OxDb
