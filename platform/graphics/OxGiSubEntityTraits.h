#pragma once

#include "graphics/OxCmEntityColor.h"
#include "runtime/OxDbObjectId.h"

class OxGiFill;
class OxGiMapper;

namespace OxGi {

enum FillType : std::int32_t { kFillAlways = 1, kFillNever = 2 };
constexpr std::int64_t kNoMarker = -1;

}  // namespace OxGi

// The traits that are plain values: type, getter, setter, value at the start of a drawable. A null layer is layer "0",
// a null linetype that of the layer. The look of a primitive is its colour and these:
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

// How the next primitives look: colour, linetype and so on, and which part of the drawable they select.
class OxGiSubEntityTraits : public OxRxObject {
public:
    OXRX_DECLARE_MEMBERS(OxGiSubEntityTraits);

#define OXGI_DECLARE_TRAIT(Type, getter, setter, start) \
    virtual Type getter() const = 0;                    \
    virtual void setter(Type value) = 0;
    OXGI_TRAITS(OXGI_DECLARE_TRAIT)
#undef OXGI_DECLARE_TRAIT

    // The same colour as the true one: either setter replaces what the other has set.
    virtual std::uint16_t color() const = 0;
    virtual void setColor(std::uint16_t index) = 0;
    virtual void setLineWeightKind(OxDb::LineWeight kind) {
        setLineWeight(kind);
    }
    // By layer, by block, the drawing's default, or the entry that `id` names.
    virtual std::int32_t getPlotStyleNameId(OxDbObjectId& id) const = 0;
    virtual void setPlotStyleName(std::int32_t type, OxDbObjectId id) = 0;
    // Both answer what was set before.
    virtual std::uint32_t drawFlags() const = 0;
    virtual std::uint32_t setDrawFlags(std::uint32_t flags) = 0;
    virtual std::uint32_t shadowFlags() const = 0;
    virtual std::uint32_t setShadowFlags(std::uint32_t flags) = 0;
    // Markers of an outer drawable in place of those that are set; nobody uses them yet.
    virtual void pushMarkerOverride(std::int64_t /*marker*/) {}
    virtual void popMarkerOverride() {}
    virtual void clearMarkerOverrides() {}
};

// Traits that keep what is set. Reading them takes no virtual call.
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
