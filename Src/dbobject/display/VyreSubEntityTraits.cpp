#include "dbobject/display/VyreSubEntityTraits.h"

#include "framework/KivStreams.h"

VYRE_DEFINE_CLASS(VyreSubEntityTraits, OxGiSubEntityTraits)

static OxGiCommonDraw* hostDrawOf(const KivStreamQuarn& stream) {
    return stream.hostDraw() ? stream.hostDraw() : stream.outerHostDraw();
}

// Copies only the traits for which a stream has properties of its own.
static void copyProperties(const OxGiSubEntityTraits& from, OxGiSubEntityTraits& to) {
    to.setThickness(from.thickness());
    to.setTrueColor(from.trueColor());
    to.setLayer(from.layerId());
    to.setLineType(from.lineTypeId());
    to.setFillType(from.fillType());
    to.setLineWeight(from.lineWeight());
    to.setLineTypeScale(from.lineTypeScale());
    to.setVisualStyle(from.visualStyle());
    to.setMaterial(from.materialId());
    OxDbObjectId plotStyle;
    const std::int32_t type = from.getPlotStyleNameId(plotStyle);
    to.setPlotStyleName(type, plotStyle);
}

// Copies all traits except the colour. This function runs for each piece of a large object whenever the object is
// drawn, so it must be fast. It is a template to avoid virtual calls for the argument whose class is known at compile
// time.
template <class From, class To>
static void copyLook(const From& from, To& to) {
#define VYRE_COPY_TRAIT(Type, getter, setter, start) to.setter(from.getter());
    OXGI_LOOK_TRAITS(VYRE_COPY_TRAIT)
#undef VYRE_COPY_TRAIT
    to.setDrawFlags(from.drawFlags());
    to.setShadowFlags(from.shadowFlags());
    OxDbObjectId plotStyle;
    const std::int32_t type = from.getPlotStyleNameId(plotStyle);
    to.setPlotStyleName(type, plotStyle);
}

void VyreSubEntityTraits::setFromStream(KivStreamQuarn& stream) {
    if (const OxGiCommonDraw* const draw = hostDrawOf(stream)) copyTraitsFrom(draw->subEntityTraits());
    copyProperties(stream.properties(), *this);
}

void VyreSubEntityTraits::copyTraitsFrom(const OxGiSubEntityTraits& traits) {
    setTrueColor(traits.trueColor());
    copyLook(traits, *this);
}

void VyreSubEntityTraits::applyToStream(KivStreamQuarn& stream) const {
    if (const OxGiCommonDraw* const draw = hostDrawOf(stream)) applyTraitsTo(draw->subEntityTraits());
    copyProperties(*this, stream.properties());
}

void VyreSubEntityTraits::applyTraitsTo(OxGiSubEntityTraits& traits) const {
    copyLook(*this, traits);
    if (trueColor().colorMethod() == OxCmEntityColor::kByIndex)
        traits.setColor(color());
    else
        traits.setTrueColor(trueColor());
}
