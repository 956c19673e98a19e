#include "grips/CustomGlyphSet.h"

#include "geometry/OxGeCircArc2d.h"
#include "geometry/OxGeEllipArc2d.h"
#include "machine/Machine.h"
#include "machine/ModuleTable.h"

// --- shapes ---

static OxEdGripGlyph glyphOf(const OxArray<OxGePoint2d>& points, std::uint8_t red, std::uint8_t green,
                             bool isStrokes = false) {
    OxEdGripGlyph glyph{points, {}, isStrokes};
    glyph.color.setRGB(red, green, 0);
    return glyph;
}

static OxArray<OxGePoint2d> listOf(std::initializer_list<OxGePoint2d> points) {
    OxArray<OxGePoint2d> list;
    for (const OxGePoint2d& point : points) list.append(point);
    return list;
}

const OxEdGripGlyph& VyreGripSet::crossGlyph() {
    static const OxEdGripGlyph glyph = glyphOf(listOf({{-1, -1}, {1, 1}, {-1, 1}, {1, -1}}), 0, 255, true);
    return glyph;
}

const OxEdGripGlyph& VyreGripSet::triangleGlyph() {
    static const OxEdGripGlyph glyph = glyphOf(listOf({{-1, -1}, {0, 1}, {1, -1}}), 255, 0);
    return glyph;
}

const OxEdGripGlyph& VyreGripSet::circleGlyph() {
    static const OxEdGripGlyph glyph = glyphOf(OxGeCircArc2d({0, 0}, 1).getSamplePoints(16), 0, 255);
    return glyph;
}

const OxEdGripGlyph& VyreGripSet::ellipseGlyph() {
    static const OxEdGripGlyph glyph = glyphOf(
        OxGeEllipArc2d({0, 0}, OxGeVector2d::kXAxis, OxGeVector2d::kYAxis, 1.5, 0.75).getSamplePoints(16), 0, 255);
    return glyph;
}

// Modules aren't linked to the host program, so its function is looked up by name. Does nothing if the host program
// isn't running.
void VyreGripSet::setCustomGrips(OxEdGripGlyphs& glyphs) {
    static decltype(&::setCustomGrips) setter = nullptr;
    if (!setter) {
        const ModuleTable& modules = Machine::current().modules;
        if (const ModuleHandle host = modules.find(u"quarn.exe"))
            setter = reinterpret_cast<decltype(setter)>(modules.symbol(host, setCustomGripsSymbol));
    }
    if (setter) setter(glyphs);
}

// --- grips ---

std::size_t VyreGripSet::addGrip(const OxGePoint3d& point, std::uint32_t firstTag, std::uint32_t secondTag,
                                 std::uint32_t glyph) {
    std::vector<Grip>& grips = glyph == kNone ? plain_ : withGlyph_;
    grips.push_back({point, {firstTag, secondTag}, glyph});
    return grips.size() - 1;
}

// The host draws the first shape at the first grip point, the second shape at the second one, and so on. If a grip has
// an unknown shape number, no shape is passed for it. The shapes of all later grips are then drawn one grip too early.
Quarn::ErrorStatus VyreGripSet::buildGripPoints(OxArray<OxGePoint3d>& points) {
    constexpr const OxEdGripGlyph& (*shapes[])() = {crossGlyph, triangleGlyph, circleGlyph, ellipseGlyph};
    OxEdGripGlyphs glyphs;
    for (const auto* const grips : {&withGlyph_, &plain_}) {
        for (const Grip& grip : *grips) {
            tags_[points.append(grip.point)] = grip.tags;
            if (grip.glyph >= kCross && grip.glyph <= kEllipse) glyphs.append(shapes[grip.glyph - kCross]());
        }
    }
    if (!withGlyph_.empty()) setCustomGrips(glyphs);
    return Quarn::eOk;
}

void VyreGripSet::getGripTags(std::uint32_t index, std::uint32_t& firstTag, std::uint32_t& secondTag) const {
    const auto found = tags_.find(index);
    if (found == tags_.end()) return;
    firstTag = found->second.first;
    secondTag = found->second.second;
}

void VyreGripSet::clear() {
    withGlyph_.clear();
    plain_.clear();
    tags_.clear();
}
