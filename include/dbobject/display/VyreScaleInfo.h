#pragma once

#include "framework/KivScaleInfo.h"

class VyreScaleInfo : public KivScaleInfo {
public:
    explicit VyreScaleInfo(OxDbDatabase* drawing) : KivScaleInfo(drawing, 0) {}
    explicit VyreScaleInfo(double scale) : KivScaleInfo(scale, 0) {}
    // `from` and `to` identify units by the numbers that the drawing's settings use. These numbers depend on the
    // drawing's unit scheme.
    VyreScaleInfo(std::uint32_t from, std::uint32_t to, OxDbDatabase* drawing);
};
