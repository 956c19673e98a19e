#pragma once

#include <cstdint>
#include <vector>

#include "utilities/VyreSubEntServices.h"

struct Bitmap;

// Shows a special cursor as long as this object exists. Grip constraints use this cursor to show that a dragged grip
// has reached a limit, for example the end of an arc. If the service `VyreSubEntServices` isn't available, the cursor
// doesn't change.
class ConstraintCursor {
public:
    ConstraintCursor();
    ~ConstraintCursor();
    ConstraintCursor(const ConstraintCursor&) = delete;
    ConstraintCursor& operator=(const ConstraintCursor&) = delete;

private:
    std::vector<std::uint32_t> pixels_;
    CursorImage image_;
    bool isInstalled_ = false;
};

// Converts a bitmap to 32 bits per pixel, with blue in the lowest byte. Magenta pixels become transparent.
std::vector<std::uint32_t> cursorPixels(const Bitmap& bitmap);
