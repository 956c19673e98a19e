#pragma once

#include <cstdint>
#include <vector>

#include "utilities/VyreSubEntServices.h"

struct Bitmap;

// The cursor that tells of a constraint, shown while this lives. The service that edits parts of entities shows it;
// without that there is none.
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

// 32 bits a pixel, blue first. Magenta is where one sees through.
std::vector<std::uint32_t> cursorPixels(const Bitmap& bitmap);
