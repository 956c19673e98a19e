#pragma once

#include "framework/KivScaleInfo.h"

class VyreScaleInfo : public KivScaleInfo {
public:
    explicit VyreScaleInfo(OxDbDatabase* drawing) : KivScaleInfo(drawing, 0) {}
    explicit VyreScaleInfo(double scale) : KivScaleInfo(scale, 0) {}
    // `from` and `to` are units as drawing settings store them, in the drawing's unit scheme.
    VyreScaleInfo(std::uint32_t from, std::uint32_t to, OxDbDatabase* drawing);
};
