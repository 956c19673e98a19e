#pragma once

#include "frame/base/ClassRegistration.h"
#include "graphics/OxGiSubEntityTraits.h"

class KivStreamQuarn;

// A set of traits (colour, layer, linetype and so on) that is independent of any drawing operation. The traits are
// copied when something is drawn for the first time, and applied when it is drawn again.
//
// The mapper, the fill and the selection geometry are only valid during the host's own drawing, so they are never
// stored.
class VyreSubEntityTraits : public OxGiTraits {
    VYRE_DECLARE_CLASS(VyreSubEntityTraits);

    VyreSubEntityTraits() { setTrueColor(OxCmEntityColor(OxCmEntityColor::kByColor)); }

    void setMapper(const OxGiMapper*) override {}
    void setFill(const OxGiFill*) override {}
    void setSelectionGeom(bool) override {}
    // Both functions return 0 instead of the old flags.
    std::uint32_t setDrawFlags(std::uint32_t flags) override {
        OxGiTraits::setDrawFlags(flags);
        return 0;
    }
    std::uint32_t setShadowFlags(std::uint32_t flags) override {
        OxGiTraits::setShadowFlags(flags);
        return 0;
    }

    // These functions copy all traits except the selection marker. If a stream itself has one of these properties, the
    // stream's value is used instead of that of the host's draw object.
    virtual void setFromStream(KivStreamQuarn& stream);
    virtual void copyTraitsFrom(const OxGiSubEntityTraits& traits);
    virtual void applyToStream(KivStreamQuarn& stream) const;
    // If the colour was set by its index, it is also applied by its index.
    virtual void applyTraitsTo(OxGiSubEntityTraits& traits) const;
};

// Returns the draw flags, and whether sections cut through what is drawn.
inline std::pair<std::uint32_t, std::uint32_t> getTraitsFlags(const VyreSubEntityTraits& traits) {
    return {traits.drawFlags(), traits.sectionable()};
}
