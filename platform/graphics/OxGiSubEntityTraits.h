#pragma once

#include "graphics/OxCmEntityColor.h"
#include "runtime/OxDbObjectId.h"

class OxGiFill;
class OxGiMapper;

namespace OxGi {

enum FillType : std::int32_t { kFillAlways = 1, kFillNever = 2 };
constexpr std::int64_t kNoMarker = -1;

}  // namespace OxGi

// The traits that are plain values, each with its type, getter, setter and default value. A null layer is layer "0",
// and a null linetype is that of the layer. The look of a primitive consists of its colour and of the traits in the
// first list.
// clang-format off
#define OXGI_LOOK_TRAITS(entry)                                                            \
    entry(OxDbObjectId, layerId, setLayer, OxDbObjectId())                                 \
    entry(OxDbObjectId, lineTypeId, setLineType, OxDbObjectId())                           \
    entry(OxGi::FillType, fillType, setFillType, OxGi::kFillNever)                         \
    entry(std::int32_t, lineWeight, setLineWeight, OxDb::kLineWeightByLayer)               \
    entry(double, lineTypeScale, setLineTypeScale, 1.0)                                    \
    entry(double, thickness, setThickness, 0.0)                                            \
    entry(OxDbObjectId, visualStyle, setVisualStyle, OxDbObjectId())                       \
    entry(OxDbObjectId, materialId, setMaterial, OxDbObjectId())                           \
    entry(bool, sectionable, setSectionable, false)                                        \
    entry(OxCmTransparency, transparency, setTransparency, OxCmTransparency())
#define OXGI_TRAITS(entry)                                                                 \
    entry(OxCmEntityColor, trueColor, setTrueColor, OxCmEntityColor(OxCmEntityColor::kByLayer)) \
    OXGI_LOOK_TRAITS(entry)                                                                \
    entry(std::int64_t, selectionMarker, setSelectionMarker, OxGi::kNoMarker)              \
    entry(const OxGiMapper*, mapper, setMapper, nullptr)                                   \
    entry(const OxGiFill*, fill, setFill, nullptr)                                         \
    entry(bool, selectionGeom, setSelectionGeom, false)
// clang-format on

// The traits of the primitives that are drawn next: colour, linetype and so on, and the part of the drawable that is
// selected when the user picks them.
class OxGiSubEntityTraits : public OxRxObject {
public:
    OXRX_DECLARE_MEMBERS(OxGiSubEntityTraits);

#define OXGI_DECLARE_TRAIT(Type, getter, setter, start) \
    virtual Type getter() const = 0;                    \
    virtual void setter(Type value) = 0;
    OXGI_TRAITS(OXGI_DECLARE_TRAIT)
#undef OXGI_DECLARE_TRAIT

    // The index of the true colour. Setting one of the two replaces the other.
    virtual std::uint16_t color() const = 0;
    virtual void setColor(std::uint16_t index) = 0;
    virtual void setLineWeightKind(OxDb::LineWeight kind) {
        setLineWeight(kind);
    }
    // The type is one of: by layer, by block, the drawing's default, or the plot style with the id.
    virtual std::int32_t getPlotStyleNameId(OxDbObjectId& id) const = 0;
    virtual void setPlotStyleName(std::int32_t type, OxDbObjectId id) = 0;
    // The setters return the former flags.
    virtual std::uint32_t drawFlags() const = 0;
    virtual std::uint32_t setDrawFlags(std::uint32_t flags) = 0;
    virtual std::uint32_t shadowFlags() const = 0;
    virtual std::uint32_t setShadowFlags(std::uint32_t flags) = 0;
    // Replace the selection markers of nested drawables by the marker of an outer one. Not used yet.
    virtual void pushMarkerOverride(std::int64_t /*marker*/) {}
    virtual void popMarkerOverride() {}
    virtual void clearMarkerOverrides() {}
};

// Traits that store what is set. The getters are final, so that they can be called without a virtual call.
class OxGiTraits : public OxGiSubEntityTraits {
public:
#define OXGI_KEEP_TRAIT(Type, getter, setter, start) \
    Type getter() const final {                      \
        return getter##_;                            \
    }                                                \
    void setter(Type value) override {               \
        getter##_ = value;                           \
    }
    OXGI_TRAITS(OXGI_KEEP_TRAIT)
#undef OXGI_KEEP_TRAIT

    std::uint16_t color() const final {
        return trueColor_.colorIndex();
    }
    void setColor(std::uint16_t index) override {
        trueColor_.setColorIndex(index);
    }
    std::int32_t getPlotStyleNameId(OxDbObjectId& id) const final {
        id = plotStyleNameId_;
        return plotStyleNameType_;
    }
    void setPlotStyleName(std::int32_t type, OxDbObjectId id) override {
        plotStyleNameType_ = type;
        plotStyleNameId_ = id;
    }
    std::uint32_t drawFlags() const final {
        return drawFlags_;
    }
    std::uint32_t setDrawFlags(std::uint32_t flags) override {
        return std::exchange(drawFlags_, flags);
    }
    std::uint32_t shadowFlags() const final {
        return shadowFlags_;
    }
    std::uint32_t setShadowFlags(std::uint32_t flags) override {
        return std::exchange(shadowFlags_, flags);
    }

private:
#define OXGI_TRAIT_MEMBER(Type, getter, setter, start) Type getter##_ = start;
    OXGI_TRAITS(OXGI_TRAIT_MEMBER)
#undef OXGI_TRAIT_MEMBER
    std::int32_t plotStyleNameType_ = 0;
    OxDbObjectId plotStyleNameId_;
    std::uint32_t drawFlags_ = 0, shadowFlags_ = 0;
};
