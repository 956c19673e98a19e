#include "grips/ConstraintCursor.h"

#include <cstring>

#include "Utils/ModuleText.h"
#include "frame/base/SubEntServices.h"
#include "machine/Bitmap.h"
#include "resources/KivResMgr.h"

static std::uint32_t pixelOf(const std::uint8_t* bytes, int bitsPerPixel) {
    std::uint32_t pixel = 0;
    if (bitsPerPixel != 16) {
        std::memcpy(&pixel, bytes, bitsPerPixel == 32 ? 4 : 3);
        return pixel;
    }
    std::uint16_t bits = 0;  // 5 bits red, 6 green, 5 blue
    std::memcpy(&bits, bytes, sizeof bits);
    constexpr float fifthOfByte = 8.225806f, sixthOfByte = 4.047619f;
    const auto blue = static_cast<std::uint32_t>((bits & 0x1F) * fifthOfByte);
    const auto green = static_cast<std::uint32_t>((bits >> 5 & 0x3F) * sixthOfByte);
    const auto red = static_cast<std::uint32_t>((bits >> 11) * fifthOfByte);
    return red << 16 | green << 8 | blue;
}

std::vector<std::uint32_t> cursorPixels(const Bitmap& bitmap) {
    constexpr std::uint32_t colors = 0xFFFFFF, magenta = 0xFF00FF, opaque = 0xFF000000;
    std::vector<std::uint32_t> pixels;
    for (std::size_t at = 0; at < bitmap.pixels.size(); at += bitmap.bitsPerPixel / 8) {
        const std::uint32_t color = pixelOf(&bitmap.pixels[at], bitmap.bitsPerPixel) & colors;
        pixels.push_back(color == magenta ? color : color | opaque);
    }
    return pixels;
}

ConstraintCursor::ConstraintCursor() {
    constexpr std::uint32_t constraintCursor = 65535;
    const Bitmap bitmap = KivResMgr::bitmap(vyreResourceModule, constraintCursor);
    VyreSubEntServices* const services = getSubEntServices();
    if (bitmap.pixels.empty() || !services) return;
    pixels_ = cursorPixels(bitmap);
    image_ = {pixels_.data(), bitmap.width, bitmap.height};
    isInstalled_ = services->installCursor(image_);
}

ConstraintCursor::~ConstraintCursor() {
    if (!isInstalled_) return;
    if (VyreSubEntServices* const services = getSubEntServices()) services->removeCursor(image_);
}
