#pragma once

#include <map>

#include "database/ObjectFields.h"
#include "database/OxDbObject.h"

// A material of the material dictionary. Entities only refer to it.
class OxDbMaterial : public OxDbObject {
public:
    OXRX_DECLARE_MEMBERS(OxDbMaterial);
};

// Holds the place of a plot style, which itself lives outside the drawing.
class OxDbPlotStylePlaceholder : public OxDbObject {
public:
    OXRX_DECLARE_MEMBERS(OxDbPlotStylePlaceholder);
};

// How a viewport shows its drawing: traits by number.
class OxDbVisualStyle : public OxDbObject {
public:
    OXRX_DECLARE_MEMBERS(OxDbVisualStyle);

    enum Trait : std::int32_t { kDisplayStyles = 25 };
    enum DisplayStyle : std::int32_t { kTextures = 4 };  // a flag of the trait above

    // 0 where it isn't set.
    std::int32_t trait(std::int32_t number) const;
    Quarn::ErrorStatus setTrait(std::int32_t number, std::int32_t value);

    Quarn::ErrorStatus dwgInFields(OxDbDwgFiler* filer) override;
    Quarn::ErrorStatus dwgOutFields(OxDbDwgFiler* filer) const override;

private:
    std::map<std::int32_t, std::int32_t> traits_;
};
