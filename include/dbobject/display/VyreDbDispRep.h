#pragma once

#include "dbobject/base/TypedOpen.h"
#include "frame/base/ClassRegistration.h"
#include "framework/KivDbDispRep.h"

// The base class of the product's display representations. Derived classes override `draw`, which draws into the stream
// that it is given, whatever its kind.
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
    // Called before an entity is drawn. Switches on the cache of inherited settings. If the document server's add-in
    // has a filter that accepts the entity, also sets the stream's context flag to 1. `postDraw` reverses both.
    Quarn::ErrorStatus preDraw(KivStreamQuarn* stream) override;
    void postDraw(KivStreamQuarn* stream) override;

    // Draws the graphics items of the stream's entity. If `single` is set, draws only the first item whose path is the
    // viewport draw's `drawablePath`. If `markers` isn't null, it is the part of the entity that is selected when the
    // user picks one of the items.
    virtual Quarn::ErrorStatus drawGraphics(KivStreamQuarn* stream, const OxDbFullSubentPath* markers, void* first,
                                            void* second, bool single);
    // Whether the user's settings let entities be shown. There is one setting for 3-D publishing, and one for all other
    // drawing.
    virtual bool isDwfPublishActive(const KivStreamQuarn* stream) const;
    // Whether to draw nothing in a viewport. `viewport` is its record and may be null. This class suppresses viewports
    // that have an editor of their own.
    virtual bool isViewportSuppressed(OxDbObjectId viewport, const OxDbEntity* entity) const;
    // Does the same as `drawGraphics`, but only for the items from index `begin` to before `end`. First removes each
    // item of that range that repeats an earlier one. Fails with `eInvalidInput` if the range isn't within the list.
    virtual Quarn::ErrorStatus findDuplicateGraphics(KivStreamQuarn* stream, const OxDbFullSubentPath* markers,
                                                     void* first, void* second, int begin, int end, bool single);

    // Returns the name of a display kind, such as "Plan" or "Model". Fails with `eInvalidInput` for an unknown kind.
    static Quarn::ErrorStatus displayKindName(int kind, CString& text);

private:
    bool switchedCacheOn_ = false;
    bool contextFlagChanged_ = false;
    std::uint8_t savedContextFlag_ = 0;
};

// These functions do what `openObject` and `openObjectInTransaction` do for other classes (TypedOpen.h).
inline Quarn::ErrorStatus openDispRep(VyreDbDispRep*& representation, OxDbObjectId id, OxDb::OpenMode mode,
                                      bool openErased = false) {
    return vyreOpenTyped(representation, id, mode, openErased, false);
}
inline Quarn::ErrorStatus getDispRepFromTransaction(VyreDbDispRep*& representation, OxDbObjectId id,
                                                    OxDb::OpenMode mode, bool openErased = false) {
    return vyreOpenTyped(representation, id, mode, openErased, true);
}

// Returns the record of the model-space viewport that the stream draws for, or null.
void getCurrentViewportRecordId(const KivStreamQuarn* stream, OxDbObjectId& record);
// Whether the visual style of the current viewport shows textures.
bool isTextureDisplayOn();
// Draws text instead of an entity that can't be drawn: the entity's class and the source of its data.
Quarn::ErrorStatus drawPlaceholderText(KivStreamQuarn* stream);
