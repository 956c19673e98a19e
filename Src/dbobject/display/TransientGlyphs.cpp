/*
 * Shows glyphs as transient graphics, either a single one or a list that owns its glyphs. The base
 * class adds itself to the transient manager when constructed and erases itself at the end; in
 * between, `update` requests a redraw. The list holds its glyphs in order and also in the set
 * `present_`, which refuses duplicates. Both must change together, since a glyph listed twice
 * would be deleted twice.
 */
#include "dbobject/display/TransientGlyphs.h"

#include <optional>

#include "editor/OxAxDocLock.h"
#include "graphics/OxGiTransientManager.h"
#include "host/OxDbHostApplicationServices.h"

// --- transient graphics ---

VyreGiDrawable::VyreGiDrawable() : database_(oxdbWorkingDatabase()) {
    OxGiTransientManager* const transients = oxgiGetTransientManager();
    if (!transients) return;
    constexpr int allButOverlay = 0x7FFFFF7F;
    const OxAxDocLock lock(database_, OxAxDocLock::MakeCurrent);
    // Remembers whether adding succeeded, so that `eraseTransient` only erases what was added.
    isShown_ = transients->addTransient(this, OxGi::kDirectShortTerm, allButOverlay, {});
}

// By now the members of derived classes are destroyed. A class that needs them for drawing must
// erase itself in its own destructor, as the glyph list does.
VyreGiDrawable::~VyreGiDrawable() {
    eraseTransient();
}

void VyreGiDrawable::update() {
    OxGiTransientManager* const transients = oxgiGetTransientManager();
    if (!transients) return;
    const OxAxDocLock lock(getDatabase(), OxAxDocLock::MakeCurrent);
    transients->updateTransient(this, {});
}

void VyreGiDrawable::eraseTransient(bool lock) {
    // Once erased, `isShown_` is false and a further call does nothing. The list depends on this,
    // because its destructor and the base destructor both erase.
    OxGiTransientManager* const transients = isShown_ ? oxgiGetTransientManager() : nullptr;
    if (!transients) return;
    std::optional<OxAxDocLock> document;
    // Locks the drawing that was current at construction, whichever is current now. With `lock`
    // false, locking is left to the caller.
    if (lock) document.emplace(database_, OxAxDocLock::MakeCurrent);
    transients->eraseTransient(this, {});
    isShown_ = false;
}

// --- a single glyph ---

void VyreTransientGlyph::subViewportDraw(OxGiViewportDraw* draw) {
    if (glyph_) glyph_->drawWithTraits(draw);
}

// The getters return a default value if there is no glyph; position and direction also do so if
// the glyph isn't at a point.
OxGePoint3d VyreTransientGlyph::position() const {
    return pointGlyph() ? pointGlyph()->position() : OxGePoint3d();
}
OxGeVector3d VyreTransientGlyph::direction() const {
    return pointGlyph() ? pointGlyph()->direction() : OxGeVector3d();
}
double VyreTransientGlyph::size() const {
    return glyph_ ? glyph_->size() : 0;
}
std::int32_t VyreTransientGlyph::lineWeight() const {
    return glyph_ ? glyph_->lineWeight() : std::int32_t{OxDb::kLineWeightDefault};
}
std::uint16_t VyreTransientGlyph::colorIndex() const {
    return glyph_ ? glyph_->baseColorIndex() : 0;
}
std::uint16_t VyreTransientGlyph::currentColorIndex() const {
    return glyph_ ? glyph_->color() : 0;
}
OxCmEntityColor VyreTransientGlyph::baseColor() const {
    return glyph_ ? glyph_->baseColor() : OxCmEntityColor(0, 0, 0);
}
OxCmEntityColor VyreTransientGlyph::entityColor() const {
    return glyph_ ? glyph_->entityColor() : OxCmEntityColor(0, 0, 0);
}
std::uint32_t VyreTransientGlyph::colorState() const {
    return glyph_ ? glyph_->colorState() : 0;
}

// The setters don't call `update`, so several changes can share one redraw, which the caller must
// request. `show` and `hide` do it themselves.
void VyreTransientGlyph::setPosition(const OxGePoint3d& position) {
    if (VyrePointGlyph* const glyph = pointGlyph()) glyph->setPosition(position);
}
void VyreTransientGlyph::setDirection(const OxGeVector3d& direction) {
    if (VyrePointGlyph* const glyph = pointGlyph()) glyph->setDirection(direction);
}
void VyreTransientGlyph::setPosition(const OxGePoint3d& position, const OxGeVector3d& direction) {
    if (VyrePointGlyph* const glyph = pointGlyph()) glyph->setPosition(position, direction);
}
void VyreTransientGlyph::setLine(const OxGePoint3d& start, const OxGePoint3d& end) {
    // A glyph of another kind is left unchanged.
    auto* const line = dynamic_cast<VyreLineGlyph*>(glyph_.get());
    if (!line) return;
    line->setPosition(start, end - start);
    line->setLength(start.distanceTo(end));
}
void VyreTransientGlyph::setSize(double size) {
    if (glyph_) glyph_->setSize(size);
}
void VyreTransientGlyph::setLineWeight(std::int32_t weight) {
    if (glyph_) glyph_->setLineWeight(weight);
}
void VyreTransientGlyph::setColorIndex(std::uint16_t index) {
    if (glyph_) glyph_->setBaseColorIndex(index);
}
void VyreTransientGlyph::setBaseColor(const OxCmEntityColor& color) {
    if (glyph_) glyph_->setBaseColor(color);
}
void VyreTransientGlyph::setColorState(std::uint32_t state) {
    if (glyph_) glyph_->setColorState(state);
}
Quarn::ErrorStatus VyreTransientGlyph::transformBy(const OxGeMatrix3d& matrix) {
    return pointGlyph() ? pointGlyph()->transformBy(matrix) : Quarn::eNotApplicable;
}

void VyreTransientGlyph::show() {
    if (!glyph_) return;
    glyph_->show();
    update();
}
void VyreTransientGlyph::hide() {
    if (!glyph_) return;
    glyph_->hide();
    update();
}

// --- lists of glyphs ---

// Calls `call` with each glyph and its index. Doesn't use the list's own cursor, because that belongs to callers that
// iterate with `first` and `next`.
template <class Call>
void VyreTransientGlyphList::walk(Call&& call) const {
    std::uint32_t position = 0;
    // The next node is read after `call` returns. So `call` may delete the glyph, as the
    // destructor does, but mustn't remove the node from the list.
    for (auto* node = static_cast<KivPointerList::Node*>(glyphs_.getHead()); node; node = node->next())
        if (!call(static_cast<VyreGlyph*>(node->value), position++)) return;
}

VyreTransientGlyphList::~VyreTransientGlyphList() {
    // Comes first, so that no redraw can reach a glyph that has been deleted.
    eraseTransient();
    walk([](VyreGlyph* glyph, std::uint32_t) {
        delete glyph;
        return true;
    });
}

void VyreTransientGlyphList::subViewportDraw(OxGiViewportDraw* draw) {
    walk([&](VyreGlyph* glyph, std::uint32_t) {
        glyph->drawWithTraits(draw);
        return true;
    });
}

VyreGlyph* VyreTransientGlyphList::glyphAt(std::uint32_t index) const {
    VyreGlyph* found = nullptr;
    walk([&](VyreGlyph* glyph, std::uint32_t position) {
        if (position == index) found = glyph;
        return !found;
    });
    return found;
}

void VyreTransientGlyphList::add(VyreGlyph* glyph) {
    // The qualified call runs this class's `insertAt` even if a derived class overrides it.
    VyreTransientGlyphList::insertAt(count(), glyph);
}

void VyreTransientGlyphList::insertAt(std::uint32_t index, VyreGlyph* glyph) {
    // A null glyph, an index past the end or a glyph already listed changes nothing. The set is
    // tried last, so a refused index leaves no entry behind. An accepted glyph belongs to the
    // list.
    if (!glyph || index > count() || !present_.insert(glyph).second) return;
    try {
        if (index == count())
            glyphs_.add_tail(glyph);
        else
            glyphs_.add_before_index(index, glyph);
    } catch (...) {
        // Without this, a glyph that never got into the list would count as present and be refused
        // from then on.
        present_.erase(glyph);
        throw;
    }
}

// Returns 1 if `old` was in the list. It isn't deleted here: ownership passes back to the caller.
// A `glyph` that is already listed isn't entered a second time.
std::uint32_t VyreTransientGlyphList::replaceGlyph(VyreGlyph* old, VyreGlyph* glyph) {
    if (!has(old)) return 0;
    if (old == glyph) return 1;
    const bool isNew = glyph && present_.insert(glyph).second;
    glyphs_.replace(old, isNew ? glyph : nullptr, 0);
    present_.erase(old);
    return 1;
}

std::uint32_t VyreTransientGlyphList::replaceGlyphAt(std::uint32_t index, VyreGlyph* glyph) {
    VyreGlyph* const old = glyphAt(index);
    if (!old) return 0;
    // Must return before the deletion below, which would otherwise destroy a glyph that is still
    // listed.
    if (old == glyph) return 1;
    const std::uint32_t isReplaced = replaceGlyph(old, glyph);
    delete old;
    update();
    return isReplaced;
}

void VyreTransientGlyphList::remove(VyreGlyph* glyph) {
    // The set never holds null, so this also covers null, and with it an index past the end in
    // `removeAt`. Glyphs that aren't in the list are not deleted.
    if (!present_.erase(glyph)) return;
    // Deleted when the method ends, after `update` has run without the glyph.
    const std::unique_ptr<VyreGlyph> removed(static_cast<VyreGlyph*>(glyphs_.rem_by_value(glyph)));
    update();
}

void VyreTransientGlyphList::removeAt(std::uint32_t index) {
    remove(glyphAt(index));
}

void VyreTransientGlyphList::removeAll() {
    present_.clear();
    while (glyphs_.get_count()) delete static_cast<VyreGlyph*>(glyphs_.rem_head());
    // One redraw for the whole list, where calling `remove` for each glyph would cause one every
    // time.
    update();
}

void VyreTransientGlyphList::setVisible(std::uint32_t first, std::uint32_t last, bool visible, bool changesOthers) {
    walk([&](VyreGlyph* glyph, std::uint32_t position) {
        const bool isInRange = position >= first && position <= last;
        // With the range 2 to 4 and `visible` true, glyphs 2 to 4 are shown and, if
        // `changesOthers` is set, the rest hidden; with `visible` false it is the reverse. If the
        // others aren't changed, the walk can stop at `last`.
        if (isInRange || changesOthers) isInRange == visible ? glyph->show() : glyph->hide();
        return changesOthers || position < last;
    });
    update();
}

void VyreTransientGlyphList::showRange(std::uint32_t first, std::uint32_t last, bool hideOthers) {
    setVisible(first, last, true, hideOthers);
}

void VyreTransientGlyphList::hideRange(std::uint32_t first, std::uint32_t last, bool showOthers) {
    setVisible(first, last, false, showOthers);
}

// `last` is included. Glyphs that aren't at a point are skipped, and a glyph that refuses the
// matrix stays where it is. The caller must request the redraw.
void VyreTransientGlyphList::transformRange(std::uint32_t first, std::uint32_t last, const OxGeMatrix3d& matrix) {
    walk([&](VyreGlyph* glyph, std::uint32_t position) {
        auto* const point = dynamic_cast<VyrePointGlyph*>(glyph);
        if (point && position >= first) point->transformBy(matrix);
        return position < last;
    });
}

// Includes `last` and leaves the redraw to the caller, like `transformRange`.
void VyreTransientGlyphList::setSizeRange(std::uint32_t first, std::uint32_t last, double size) {
    walk([&](VyreGlyph* glyph, std::uint32_t position) {
        if (position >= first) glyph->setSize(size);
        return position < last;
    });
}
