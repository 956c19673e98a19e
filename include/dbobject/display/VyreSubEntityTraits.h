#pragma once

#include "frame/base/ClassRegistration.h"
#include "graphics/OxGiSubEntityTraits.h"

class KivStreamQuarn;

// Traits that keep what is set, apart from any drawing: they are taken where something was drawn first, and applied
// where it is drawn again.
//
// Mapper, fill and selection geometry belong to the host's own drawing and are never kept.
class VyreSubEntityTraits : public OxGiSubEntityTraits {
    VYRE_DECLARE_CLASS(VyreSubEntityTraits);

#define VYRE_KEEP_TRAIT(Type, getter, setter, start) \
    Type getter() const final {                      \
        return getter##_;                            \
    }                                                \
    void setter(Type value) final {                  \
        getter##_ = value;                           \
    }
    VYRE_KEEP_TRAIT(OxCmEntityColor, trueColor, setTrueColor, )
    OXGI_LOOK_TRAITS(VYRE_KEEP_TRAIT)
    VYRE_KEEP_TRAIT(std::int64_t, selectionMarker, setSelectionMarker, )
#undef VYRE_KEEP_TRAIT

    std::uint16_t color() const override {
        return trueColor_.colorIndex();
    }
    void setColor(std::uint16_t index) override {
        trueColor_.setColorIndex(index);
    }
    const OxGiMapper* mapper() const override {
        return nullptr;
    }
    void setMapper(const OxGiMapper*) override {}
    const OxGiFill* fill() const override {
        return nullptr;
    }
    void setFill(const OxGiFill*) override {}
    bool selectionGeom() const override {
        return false;
    }
    void setSelectionGeom(bool) override {}
    std::int32_t getPlotStyleNameId(OxDbObjectId& id) const override {
        id = plotStyleNameId_;
        return plotStyleNameType_;
    }
    void setPlotStyleName(std::int32_t type, OxDbObjectId id) override {
        plotStyleNameType_ = type;
        plotStyleNameId_ = id;
    }
    std::uint32_t drawFlags() const override {
        return drawFlags_;
    }
    std::uint32_t shadowFlags() const override {
        return shadowFlags_;
    }
    // Both answer 0, not what was set before.
    std::uint32_t setDrawFlags(std::uint32_t flags) override {
        drawFlags_ = flags;
        return 0;
    }
    std::uint32_t setShadowFlags(std::uint32_t flags) override {
        shadowFlags_ = flags;
        return 0;
    }

    // All but the selection marker goes from one to the other. A stream's own properties count before those of the host
    // draw behind it.
    virtual void setFromStream(KivStreamQuarn& stream);
    virtual void copyTraitsFrom(const OxGiSubEntityTraits& traits);
    virtual void applyToStream(KivStreamQuarn& stream) const;
    // A colour that was set by index arrives as an index.
    virtual void applyTraitsTo(OxGiSubEntityTraits& traits) const;

private:
    OxCmEntityColor trueColor_{OxCmEntityColor::kByColor};
    std::int64_t selectionMarker_ = OxGi::kNoMarker;
#define VYRE_TRAIT_MEMBER(Type, getter, setter, start) Type getter##_ = start;
    OXGI_LOOK_TRAITS(VYRE_TRAIT_MEMBER)
#undef VYRE_TRAIT_MEMBER
    std::int32_t plotStyleNameType_ = 0;
    OxDbObjectId plotStyleNameId_;
    std::uint32_t drawFlags_ = 0, shadowFlags_ = 0;
};

// The draw flags, and whether sections cut through what is drawn.
inline std::pair<std::uint32_t, std::uint32_t> getTraitsFlags(const VyreSubEntityTraits& traits) {
    return {traits.drawFlags(), traits.sectionable()};
}
