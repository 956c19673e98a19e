#pragma once

#include "frame/base/ClassRegistration.h"
#include "graphics/OxGiSubEntityTraits.h"

class KivStreamQuarn;

// Stores traits, such as the colour, the layer and the linetype, so that graphics can be drawn again later with the
// same traits.
//
// The mapper, the fill and the selection geometry are only valid while the host is drawing, so they are never stored.
class VyreSubEntityTraits : public OxGiTraits {
    VYRE_DECLARE_CLASS(VyreSubEntityTraits);

    VyreSubEntityTraits() { setTrueColor(OxCmEntityColor(OxCmEntityColor::kByColor)); }

    void setMapper(const OxGiMapper*) override {}
    void setFill(const OxGiFill*) override {}
    void setSelectionGeom(bool) override {}
    // `setDrawFlags` and `setShadowFlags` return 0 instead of the old flags.
    std::uint32_t setDrawFlags(std::uint32_t flags) override {
        OxGiTraits::setDrawFlags(flags);
        return 0;
    }
    std::uint32_t setShadowFlags(std::uint32_t flags) override {
        OxGiTraits::setShadowFlags(flags);
        return 0;
    }

    // Copy all traits except the selection marker. For some traits, such as the colour, a stream has a property of its
    // own. These properties are used instead of the traits of the host's draw object.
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
