#pragma once

#include "framework/KivScaleInfo.h"

class VyreScaleInfo : public KivScaleInfo {
public:
    explicit VyreScaleInfo(OxDbDatabase* drawing) : KivScaleInfo(drawing, 0) {}
    explicit VyreScaleInfo(double scale) : KivScaleInfo(scale, 0) {}
    // Units as settings have them, in the drawing's scheme.
    VyreScaleInfo(std::uint32_t from, std::uint32_t to, OxDbDatabase* drawing);
};
