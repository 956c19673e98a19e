#pragma once

#include <cstdint>

class OxDbDatabase;

// Says how a size is scaled: by the scale of a drawing, by a factor, or from one unit to another. Units are numbers of
// the unit engine (KivUnit.h).
class KivScaleInfo {
public:
    KivScaleInfo(OxDbDatabase* drawing, int option) : drawing(drawing), options{option, 0} {}
    KivScaleInfo(double scale, int option) : scale(scale), options{option, 0} {}
    KivScaleInfo(std::int32_t from, std::int32_t to, OxDbDatabase* drawing, int first, int second)
        : drawing(drawing), fromUnit(from), toUnit(to), options{first, second} {}
    virtual ~KivScaleInfo() = default;

    OxDbDatabase* const drawing = nullptr;
    const double scale = 1;
    const std::int32_t fromUnit = 0, toUnit = 0;  // 0: none
    const int options[2];
};
