#pragma once

#include "frame/base/ClassRegistration.h"
#include "graphics/OxGiSubEntityTraits.h"

class KivStreamQuarn;

// Traits that keep what is set, apart from any drawing: they are taken where something was drawn first, and applied
// where it is drawn again.
//
// Mapper, fill and selection geometry belong to the host's own drawing and are never kept.
class VyreSubEntityTraits : public OxGiTraits {
    VYRE_DECLARE_CLASS(VyreSubEntityTraits);

    VyreSubEntityTraits() { setTrueColor(OxCmEntityColor(OxCmEntityColor::kByColor)); }

    void setMapper(const OxGiMapper*) override {}
    void setFill(const OxGiFill*) override {}
    void setSelectionGeom(bool) override {}
    // Both answer 0, not what was set before.
    std::uint32_t setDrawFlags(std::uint32_t flags) override {
        OxGiTraits::setDrawFlags(flags);
        return 0;
    }
    std::uint32_t setShadowFlags(std::uint32_t flags) override {
        OxGiTraits::setShadowFlags(flags);
        return 0;
    }

    // All but the selection marker goes from one to the other. A stream's own properties count before those of the host
    // draw behind it.
    virtual void setFromStream(KivStreamQuarn& stream);
    virtual void copyTraitsFrom(const OxGiSubEntityTraits& traits);
    virtual void applyToStream(KivStreamQuarn& stream) const;
    // A colour that was set by index arrives as an index.
    virtual void applyTraitsTo(OxGiSubEntityTraits& traits) const;
};

// The draw flags, and whether sections cut through what is drawn.
inline std::pair<std::uint32_t, std::uint32_t> getTraitsFlags(const VyreSubEntityTraits& traits) {
    return {traits.drawFlags(), traits.sectionable()};
}
