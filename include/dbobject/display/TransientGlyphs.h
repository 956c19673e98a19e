#pragma once

#include <memory>
#include <unordered_set>

#include "Utils/PointerLists.h"
#include "dbobject/display/Glyphs.h"
#include "graphics/OxGiDrawable.h"

class OxDbDatabase;

// The base class of objects that are drawn over a drawing, in all viewports, as long as they exist. An object belongs
// to the drawing that was the working drawing when the object was created. If the host can't show transient graphics,
// nothing is drawn.
class VyreGiDrawable : public OxGiDrawable {
public:
    ~VyreGiDrawable() override;
    VyreGiDrawable(const VyreGiDrawable&) = delete;
    VyreGiDrawable& operator=(const VyreGiDrawable&) = delete;

    virtual OxDbDatabase* getDatabase() const { return database_; }
    virtual void setDatabase(OxDbDatabase* drawing) { database_ = drawing; }
    // Draws the object again.
    virtual void update();

protected:
    VyreGiDrawable();
    bool subWorldDraw(OxGiWorldDraw*) override { return false; }
    // Removes the object from the screen. Each derived class must call this first in its destructor, because the host
    // may draw the object until then. If `lock` is set, the drawing's document is locked during this call.
    void eraseTransient(bool lock = true);

private:
    OxDbDatabase* database_;  // may point to a closed drawing, so it must not be dereferenced
    bool isShown_ = false;
};

// Shows one glyph, a small mark, on the screen. If the object has no glyph, setters do nothing, and each getter returns
// the value in the comment after it. Functions for the position and the direction also behave in this way if the glyph
// has neither.
class VyreTransientGlyph : public VyreGiDrawable {
public:
    explicit VyreTransientGlyph(VyreGlyph* glyph = nullptr) : glyph_(glyph) {}  // takes ownership
    ~VyreTransientGlyph() override { eraseTransient(!skipsDocumentLock); }

    VyreGlyph* glyph() const { return glyph_.get(); }
    // Set this if the object may be destroyed while documents can't be locked.
    bool skipsDocumentLock = false;

    OxGePoint3d position() const;             // (0, 0, 0) if there is no glyph
    OxGeVector3d direction() const;           // a vector of length 0 if there is no glyph
    double size() const;                      // 0 if there is no glyph
    std::int32_t lineWeight() const;          // the host's default line weight if there is no glyph
    std::uint16_t colorIndex() const;         // index of the base colour; 0 if there is no glyph
    std::uint16_t currentColorIndex() const;  // 0 if there is no glyph
    OxCmEntityColor baseColor() const;        // black if there is no glyph
    OxCmEntityColor entityColor() const;
    std::uint32_t colorState() const;  // 0 if there is no glyph

    void setPosition(const OxGePoint3d& position);
    void setDirection(const OxGeVector3d& direction);
    void setPosition(const OxGePoint3d& position, const OxGeVector3d& direction);
    // Does nothing unless the glyph is a VyreLineGlyph.
    void setLine(const OxGePoint3d& start, const OxGePoint3d& end);
    void setSize(double size);
    void setLineWeight(std::int32_t weight);
    void setColorIndex(std::uint16_t index);
    void setBaseColor(const OxCmEntityColor& color);
    void setColorState(std::uint32_t state);
    // Fails with `eNotApplicable` if there is no glyph or it has no position.
    Quarn::ErrorStatus transformBy(const OxGeMatrix3d& matrix);

    void show();
    void hide();

    virtual OxGiDrawable* drawable() { return this; }

protected:
    void subViewportDraw(OxGiViewportDraw* draw) override;

private:
    VyrePointGlyph* pointGlyph() const { return dynamic_cast<VyrePointGlyph*>(glyph_.get()); }

    std::unique_ptr<VyreGlyph> glyph_;
};

// Shows a list of glyphs, which are small marks, on the screen. They are drawn in the order of the list. The list owns
// its glyphs. It contains no glyph twice, and no null.
//
// Indexes start at 0. Functions that get an index beyond the end change nothing. Changes only become visible with
// `update()`, which some functions call themselves, as their comments say.
class VyreTransientGlyphList : public VyreGiDrawable {
public:
    VyreTransientGlyphList() = default;
    ~VyreTransientGlyphList() override;

    virtual void add(VyreGlyph* glyph);
    virtual void insertAt(std::uint32_t index, VyreGlyph* glyph);
    // Replaces `old` by `glyph` and returns 1. The caller then owns `old`. If `glyph` is null or already in the list,
    // `old` is only removed. Returns 0 if `old` isn't in the list.
    virtual std::uint32_t replaceGlyph(VyreGlyph* old, VyreGlyph* glyph);
    // Replaces the glyph at the index, deletes the old glyph, and calls `update()`.
    virtual std::uint32_t replaceGlyphAt(std::uint32_t index, VyreGlyph* glyph);

    // Remove glyphs from the list, delete them, and call `update()`.
    virtual void remove(VyreGlyph* glyph);
    virtual void removeAt(std::uint32_t index);
    virtual void removeAll();

    // Show or hide glyphs, and call `update()`. If `hideOthers` is set, all other glyphs are hidden. If `showOthers` is
    // set, all other glyphs are shown.
    virtual void showRange(std::uint32_t first, std::uint32_t last, bool hideOthers);
    virtual void showAt(std::uint32_t index, bool hideOthers) { showRange(index, index, hideOthers); }
    virtual void showAll() { showRange(0, UINT32_MAX, false); }
    virtual void hideRange(std::uint32_t first, std::uint32_t last, bool showOthers);
    virtual void hideAt(std::uint32_t index, bool showOthers) { hideRange(index, index, showOthers); }
    virtual void hideAll() { hideRange(0, UINT32_MAX, false); }

    virtual void transformRange(std::uint32_t first, std::uint32_t last, const OxGeMatrix3d& matrix);
    virtual void transformAll(const OxGeMatrix3d& matrix) { transformRange(0, UINT32_MAX, matrix); }
    virtual void setSizeRange(std::uint32_t first, std::uint32_t last, double size);
    virtual void setSizeAt(std::uint32_t index, double size) { setSizeRange(index, index, size); }
    virtual void setSizeAll(double size) { setSizeRange(0, UINT32_MAX, size); }
    virtual OxGiDrawable* drawable() { return this; }

    std::uint32_t count() const { return glyphs_.get_count(); }
    // Returns null if the index is beyond the end.
    VyreGlyph* glyphAt(std::uint32_t index) const;
    // Iterate over the list: `first` returns the first glyph, and each call of `next` returns the following one. Don't
    // remove glyphs in between, because this changes the current position.
    VyreGlyph* first() const { return static_cast<VyreGlyph*>(glyphs_.get_first()); }
    VyreGlyph* next() const { return static_cast<VyreGlyph*>(glyphs_.get_next()); }

protected:
    void subViewportDraw(OxGiViewportDraw* draw) override;

private:
    // Calls `call` with each glyph and its index, until `call` returns false.
    template <class Call>
    void walk(Call&& call) const;
    void setVisible(std::uint32_t first, std::uint32_t last, bool visible, bool changesOthers);
    bool has(const VyreGlyph* glyph) const { return present_.contains(glyph); }

    KivPointerList glyphs_;
    std::unordered_set<const VyreGlyph*> present_;  // the same glyphs as in `glyphs_`, for quick look-up
};
