#pragma once

#include "dbobject/base/TypedOpen.h"
#include "frame/base/ClassRegistration.h"
#include "framework/KivDbDispRep.h"

// The base class of the product's display representations. A display representation draws the entities of a class in a
// certain way, such as in plan. Derived classes override `draw`, which must work with every kind of stream.
//
// All representations of a class draw in each viewport. If a representation is meant for plan views only, it must check
// the stream's `viewDirection()` itself.
class VyreDbDispRep : public KivDbDispRep {
    VYRE_DECLARE_CLASS(VyreDbDispRep);
    using KivDbDispRep::KivDbDispRep;

    int classVersion() const override;
    // Draws nothing in viewports for which `isViewportSuppressed` returns true.
    bool drawWorld(const KivDbEntity& entity, KivStreamQuarn* stream) override;
    bool isCapable() const override { return true; }
    // Called before an entity is drawn. Allows the nodes of the settings tree to cache inherited values. If the
    // document server's add-in has a filter that accepts the entity, also sets the stream's context flag to 1, which
    // other drawing code can read. `postDraw` reverses both changes.
    Quarn::ErrorStatus preDraw(KivStreamQuarn* stream) override;
    void postDraw(KivStreamQuarn* stream) override;

    // Draws the graphics items of the stream's entity. These are marks that are shown with an entity but aren't part of
    // its shape. If `single` is set, draws only the first item whose path equals the `drawablePath` of the viewport
    // draw. If `markers` isn't null, it is the part of the entity that is selected when the user picks an item.
    virtual Quarn::ErrorStatus drawGraphics(KivStreamQuarn* stream, const OxDbFullSubentPath* markers, void* first,
                                            void* second, bool single);
    // Returns whether the user's settings allow entities to be shown. There is one setting for 3-D publishing, and one
    // for all other drawing.
    virtual bool isDwfPublishActive(const KivStreamQuarn* stream) const;
    // Returns whether to draw nothing in a viewport. `viewport` is the viewport's record or null. The function of the
    // base class returns true for viewports in which an editor is open.
    virtual bool isViewportSuppressed(OxDbObjectId viewport, const OxDbEntity* entity) const;
    // Draws the graphics items from index `begin` up to, but not including, `end`. These items are marks that are shown
    // with an entity but aren't part of its shape. Items that repeat an earlier one of this range are removed first.
    // The other arguments are those of `drawGraphics`. Fails with `eInvalidInput` if the range isn't within the list.
    virtual Quarn::ErrorStatus findDuplicateGraphics(KivStreamQuarn* stream, const OxDbFullSubentPath* markers,
                                                     void* first, void* second, int begin, int end, bool single);

    // Returns the name of a display kind, such as "Plan" or "Model". Fails with `eInvalidInput` for an unknown kind.
    static Quarn::ErrorStatus displayKindName(int kind, CString& text);

private:
    bool switchedCacheOn_ = false;
    bool contextFlagChanged_ = false;
    std::uint8_t savedContextFlag_ = 0;
};

// Open a display representation: the first function without a transaction, the second one in the running transaction.
inline Quarn::ErrorStatus openDispRep(VyreDbDispRep*& representation, OxDbObjectId id, OxDb::OpenMode mode,
                                      bool openErased = false) {
    return vyreOpenTyped(representation, id, mode, openErased, false);
}
inline Quarn::ErrorStatus getDispRepFromTransaction(VyreDbDispRep*& representation, OxDbObjectId id,
                                                    OxDb::OpenMode mode, bool openErased = false) {
    return vyreOpenTyped(representation, id, mode, openErased, true);
}

// If the stream draws for a viewport in model space, sets `record` to the id of the viewport's record, otherwise to the
// null id.
void getCurrentViewportRecordId(const KivStreamQuarn* stream, OxDbObjectId& record);
// Returns whether the visual style of the current viewport shows textures.
bool isTextureDisplayOn();
// Draws a text in place of an entity that can't be drawn. The text contains the entity's class. If the entity shows an
// object of another drawing, the text also contains the file name of that drawing.
Quarn::ErrorStatus drawPlaceholderText(KivStreamQuarn* stream);
