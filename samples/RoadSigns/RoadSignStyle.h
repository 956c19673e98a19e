#pragma once

#include "settings/styles/VyreDbStyle.h"

// How road signs look. Each new drawing has one, "Standard"; users make others beside it.
class RoadSignStyle : public VyreDbStyle {
    VYRE_DECLARE_CLASS(RoadSignStyle);
    using VyreDbStyle::VyreDbStyle;

    // Its components. A board without a colour of its own shows the kind of sign.
    enum Component : std::int32_t { kBoard = 1 };
    CString componentNameA(std::int32_t key, std::uint32_t set) const override;
    void createDefaultComponentsA() override { addComponentA(kBoard, kPlanView); }

    // Made when it is missing. Null where the drawing can't have styles.
    static OxDbObjectId standardOf(OxDbDatabase* drawing);
};
