#pragma once

#include <map>

#include "database/ObjectFields.h"
#include "database/OxDbObject.h"

// A material in the material dictionary. It has no data; entities only refer to it.
class OxDbMaterial : public OxDbObject {
public:
    OXRX_DECLARE_MEMBERS(OxDbMaterial);
};

// Represents a plot style in the drawing. The plot style itself is stored outside.
class OxDbPlotStylePlaceholder : public OxDbObject {
public:
    OXRX_DECLARE_MEMBERS(OxDbPlotStylePlaceholder);
};

// How a viewport displays its drawing: a table of numbered values, called traits.
class OxDbVisualStyle : public OxDbObject {
public:
    OXRX_DECLARE_MEMBERS(OxDbVisualStyle);

    enum Trait : std::int32_t { kDisplayStyles = 25 };
    enum DisplayStyle : std::int32_t { kTextures = 4 };  // a flag in the trait `kDisplayStyles`

    // Returns 0 if the trait hasn't been set.
    std::int32_t trait(std::int32_t number) const;
    Quarn::ErrorStatus setTrait(std::int32_t number, std::int32_t value);

    Quarn::ErrorStatus dwgInFields(OxDbDwgFiler* filer) override;
    Quarn::ErrorStatus dwgOutFields(OxDbDwgFiler* filer) const override;

private:
    std::map<std::int32_t, std::int32_t> traits_;
};
