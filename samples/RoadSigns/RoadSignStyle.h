#pragma once

#include "settings/styles/VyreDbStyle.h"

// The style of road signs. Each new drawing has the style "Standard", and users can add others.
class RoadSignStyle : public VyreDbStyle {
    VYRE_DECLARE_CLASS(RoadSignStyle);
    using VyreDbStyle::VyreDbStyle;

    // The components that a style has display settings for. If the board's colour is "ByLayer", the kind of sign
    // determines it.
    enum Component : std::int32_t { kBoard = 1 };
    CString componentNameA(std::int32_t key, std::uint32_t set) const override;
    void createDefaultComponentsA() override { addComponentA(kBoard, kPlanView); }

    // Returns the style "Standard", and creates it if necessary. Returns null if the drawing can't have styles.
    static OxDbObjectId standardOf(OxDbDatabase* drawing);
};
