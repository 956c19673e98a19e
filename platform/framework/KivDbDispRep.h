#pragma once

#include "framework/KivDict.h"
#include "framework/KivStreams.h"

class KivDbEntity;

// A display representation: one way to show entities, such as "Plan" or "Model". It is a record in the drawing and
// draws entities into any stream (KivStreams.h).
//
// The class of an entity determines its representations (KivDisplayRegistry.h). They draw the entity one after the
// other, each between `preDraw` and `postDraw`.
class KivDbDispRep : public KivDbDictRecord {
public:
    OXRX_DECLARE_MEMBERS(KivDbDispRep);
    using KivDbDictRecord::KivDbDictRecord;

    // Returns the representations of a drawing, by name.
    static KivDict records(OxDbDatabase* drawing);

    virtual int baseVersion() const { return 100; }
    virtual int classVersion() const { return 100; }
    virtual bool isCapable() const { return true; }

    // If this returns an error, the representation draws nothing. `postDraw` is called in any case.
    virtual Quarn::ErrorStatus preDraw(KivStreamQuarn* /*context*/) { return Quarn::eOk; }
    virtual void postDraw(KivStreamQuarn* /*context*/) {}
    // Returns whether anything was drawn.
    virtual bool drawWorld(const KivDbEntity& entity, KivStreamQuarn* context) {
        return context && draw(entity, *context);
    }

    // Called before and after parts with selection markers are drawn, so that the host can be notified. If
    // `announceMarkers` returns false, the parts aren't drawn.
    virtual bool announceMarkers(KivStreamQuarn* /*context*/, const OxDbFullSubentPath& /*path*/) { return true; }
    virtual void endMarkers(KivStreamQuarn* /*context*/) {}
    // Settings of the user: whether to draw while the drawing is being published, and at all other times.
    virtual bool publishDisplay(int) const { return publishes; }
    virtual bool modelDisplay(int) const { return showsModel; }

    // For tests.
    static bool publishes, showsModel;

protected:
    // Draws the entity and returns whether anything was drawn. This base class lets the entity draw itself.
    virtual bool draw(const KivDbEntity& entity, KivStreamQuarn& stream);
};

// Draws an entity of the framework through its display representations. If there are none for its class or in its
// drawing, the entity draws itself. Returns whether anything was drawn.
bool kivDrawEntity(const KivDbEntity& entity, KivStreamQuarn& stream);
