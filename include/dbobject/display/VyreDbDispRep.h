#pragma once

#include "dbobject/base/TypedOpen.h"
#include "frame/base/ClassRegistration.h"
#include "framework/KivDbDispRep.h"

// The base of the product's display representations. Derived classes override `draw`, and draw into whatever stream
// they are given.
//
// All representations of a class draw in each viewport. One that is meant for plans asks `viewDirection()` itself.
class VyreDbDispRep : public KivDbDispRep {
    VYRE_DECLARE_CLASS(VyreDbDispRep);
    using KivDbDispRep::KivDbDispRep;

    int classVersion() const override;
    // Nothing in viewports that have an editor of their own.
    bool drawWorld(const KivDbEntity& entity, KivStreamQuarn* stream) override;
    bool isCapable() const override { return true; }
    // While an entity is drawn, settings are read through the attribute cache, and a filter of the document server's
    // add-in may mark the stream.
    Quarn::ErrorStatus preDraw(KivStreamQuarn* stream) override;
    void postDraw(KivStreamQuarn* stream) override;

    // Draws all graphics items of the stream's entity, or only that of the way which the viewport draw reports. With
    // `markers` they can be selected as that part.
    virtual Quarn::ErrorStatus drawGraphics(KivStreamQuarn* stream, const OxDbFullSubentPath* markers, void* first,
                                            void* second, bool single);
    // Whether 3-D publishing, while it runs, or the model's display shows anything.
    virtual bool isDwfPublishActive(const KivStreamQuarn* stream) const;
    // Whether nothing is drawn in that viewport, whose record may be null. Here: true for viewports with an editor.
    virtual bool isViewportSuppressed(OxDbObjectId viewport, const OxDbEntity* entity) const;
    // The same for the items from `begin` to before `end`, after removing each that repeats an earlier one of them.
    // `eInvalidInput` for a range that isn't in the list.
    virtual Quarn::ErrorStatus findDuplicateGraphics(KivStreamQuarn* stream, const OxDbFullSubentPath* markers,
                                                     void* first, void* second, int begin, int end, bool single);

    // "Plan", "Model" and so on; `eInvalidInput` for an unknown kind.
    static Quarn::ErrorStatus displayKindName(int kind, CString& text);

private:
    bool switchedCacheOn_ = false;
    bool contextFlagChanged_ = false;
    std::uint8_t savedContextFlag_ = 0;
};

// See TypedOpen.h.
inline Quarn::ErrorStatus openDispRep(VyreDbDispRep*& representation, OxDbObjectId id, OxDb::OpenMode mode,
                                      bool openErased = false) {
    return vyreOpenTyped(representation, id, mode, openErased, false);
}
inline Quarn::ErrorStatus getDispRepFromTransaction(VyreDbDispRep*& representation, OxDbObjectId id,
                                                    OxDb::OpenMode mode, bool openErased = false) {
    return vyreOpenTyped(representation, id, mode, openErased, true);
}

// The record of the model-space viewport that the stream draws for, or null.
void getCurrentViewportRecordId(const KivStreamQuarn* stream, OxDbObjectId& record);
// Whether the current viewport shows textures.
bool isTextureDisplayOn();
// In place of an entity that can't be drawn: a text with its class, and where its data come from.
Quarn::ErrorStatus drawPlaceholderText(KivStreamQuarn* stream);
