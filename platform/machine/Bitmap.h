#pragma once

#include <cstddef>
#include <cstdint>
#include <vector>

// A picture with 16, 24 or 32 bits per pixel. Rows are stored from top to bottom, without padding between them.
struct Bitmap {
    int width = 0;
    int height = 0;
    int bitsPerPixel = 32;
    std::vector<std::uint8_t> pixels;

    std::size_t rowSize() const { return static_cast<std::size_t>(width) * bitsPerPixel / 8; }
    const std::uint8_t* row(int y) const { return pixels.data() + y * rowSize(); }
};
