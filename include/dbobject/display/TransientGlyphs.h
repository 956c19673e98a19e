#pragma once

#include <memory>
#include <unordered_set>

#include "Utils/PointerLists.h"
#include "dbobject/display/Glyphs.h"
#include "graphics/OxGiDrawable.h"

class OxDbDatabase;

// Something that is drawn over a drawing while it lives, in all viewports. It belongs to the drawing that was the
// working one when it was made. Where the host shows no transients, nothing is drawn.
class VyreGiDrawable : public OxGiDrawable {
public:
    ~VyreGiDrawable() override;
    VyreGiDrawable(const VyreGiDrawable&) = delete;
    VyreGiDrawable& operator=(const VyreGiDrawable&) = delete;

    virtual OxDbDatabase* getDatabase() const { return database_; }
    virtual void setDatabase(OxDbDatabase* drawing) { database_ = drawing; }
    // Draws it anew.
    virtual void update();

protected:
    VyreGiDrawable();
    bool subWorldDraw(OxGiWorldDraw*) override { return false; }
    // Each derived class calls it first thing in its destructor: what is shown must still be whole. `lock`: with the
    // drawing's document.
    void eraseTransient(bool lock = true);

private:
    OxDbDatabase* database_;  // may be gone; only its address is used
    bool isShown_ = false;
};

// One glyph on the screen. Without one, setters do nothing and getters answer what stands behind them here; so do those
// of a position for a glyph that has none.
class VyreTransientGlyph : public VyreGiDrawable {
public:
    explicit VyreTransientGlyph(VyreGlyph* glyph = nullptr) : glyph_(glyph) {}  // takes it over
    ~VyreTransientGlyph() override { eraseTransient(!skipsDocumentLock); }

    VyreGlyph* glyph() const { return glyph_.get(); }
    // For one that is destroyed while documents can't be locked.
    bool skipsDocumentLock = false;

    OxGePoint3d position() const;             // the origin
    OxGeVector3d direction() const;           // without length
    double size() const;                      // 0
    std::int32_t lineWeight() const;          // the default one
    std::uint16_t colorIndex() const;         // 0; that of state 0
    std::uint16_t currentColorIndex() const;  // 0
    OxCmEntityColor baseColor() const;        // black
    OxCmEntityColor entityColor() const;
    std::uint32_t colorState() const;  // 0

    void setPosition(const OxGePoint3d& position);
    void setDirection(const OxGeVector3d& direction);
    void setPosition(const OxGePoint3d& position, const OxGeVector3d& direction);
    // Only for a line glyph.
    void setLine(const OxGePoint3d& start, const OxGePoint3d& end);
    void setSize(double size);
    void setLineWeight(std::int32_t weight);
    void setColorIndex(std::uint16_t index);
    void setBaseColor(const OxCmEntityColor& color);
    void setColorState(std::uint32_t state);
    // `eNotApplicable` where nothing can be moved.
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

// Glyphs on the screen, in the order in which they are drawn. The list owns them; each is in it once, and null never.
//
// Positions count from 0. Those beyond the end change nothing. Only what says so draws the list anew.
class VyreTransientGlyphList : public VyreGiDrawable {
public:
    VyreTransientGlyphList() = default;
    ~VyreTransientGlyphList() override;

    virtual void add(VyreGlyph* glyph);
    virtual void insertAt(std::uint32_t index, VyreGlyph* glyph);
    // 1 when done, 0 when the old glyph isn't here. It becomes the caller's; the new one takes its place, unless that
    // is null or in the list already.
    virtual std::uint32_t replaceGlyph(VyreGlyph* old, VyreGlyph* glyph);
    // Deletes the old glyph, and draws.
    virtual std::uint32_t replaceGlyphAt(std::uint32_t index, VyreGlyph* glyph);

    // These delete what they take out, and draw.
    virtual void remove(VyreGlyph* glyph);
    virtual void removeAt(std::uint32_t index);
    virtual void removeAll();

    // These draw. The flag: all others do the opposite.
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
    // Null beyond the end.
    VyreGlyph* glyphAt(std::uint32_t index) const;
    // A walk through the list. Nothing else here moves its place, but for what takes glyphs out.
    VyreGlyph* first() const { return static_cast<VyreGlyph*>(glyphs_.get_first()); }
    VyreGlyph* next() const { return static_cast<VyreGlyph*>(glyphs_.get_next()); }

protected:
    void subViewportDraw(OxGiViewportDraw* draw) override;

private:
    // Calls with each glyph and its position until that answers false.
    template <class Call>
    void walk(Call&& call) const;
    void setVisible(std::uint32_t first, std::uint32_t last, bool visible, bool changesOthers);
    bool has(const VyreGlyph* glyph) const { return present_.contains(glyph); }

    KivPointerList glyphs_;
    std::unordered_set<const VyreGlyph*> present_;  // the same glyphs
};
