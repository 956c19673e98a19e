#pragma once

#include "framework/KivDict.h"
#include "framework/KivStreams.h"

class KivDbEntity;

// One way to show entities, such as "Plan" or "Model": a record of the drawing that draws them into any stream.
//
// Which representations an entity has follows from its class (KivDisplayRegistry.h). They draw one after the other,
// each between `preDraw` and `postDraw`.
class KivDbDispRep : public KivDbDictRecord {
public:
    OXRX_DECLARE_MEMBERS(KivDbDispRep);
    using KivDbDictRecord::KivDbDictRecord;

    // The representations of a drawing, by name.
    static KivDict records(OxDbDatabase* drawing);

    virtual int baseVersion() const { return 100; }
    virtual int classVersion() const { return 100; }
    virtual bool isCapable() const { return true; }

    // Other than 0: this representation draws nothing now. `postDraw` follows in any case.
    virtual Quarn::ErrorStatus preDraw(KivStreamQuarn* /*context*/) { return Quarn::eOk; }
    virtual void postDraw(KivStreamQuarn* /*context*/) {}
    // Whether something was drawn.
    virtual bool drawWorld(const KivDbEntity& entity, KivStreamQuarn* context) {
        return context && draw(entity, *context);
    }

    // Selection markers of parts, which the host is told of around their drawing. A refusal: they aren't drawn.
    virtual bool announceMarkers(KivStreamQuarn* /*context*/, const OxDbFullSubentPath& /*path*/) { return true; }
    virtual void endMarkers(KivStreamQuarn* /*context*/) {}
    // The user's settings for publishing and for the model.
    virtual bool publishDisplay(int) const { return publishes; }
    virtual bool modelDisplay(int) const { return showsModel; }

    // For tests.
    static bool publishes, showsModel;

protected:
    // The picture itself. Here the entity draws itself.
    virtual bool draw(const KivDbEntity& entity, KivStreamQuarn& stream);
};

// Draws an entity of the framework: by its representations, or by itself where its class or its drawing has none.
// Whether something was drawn.
bool kivDrawEntity(const KivDbEntity& entity, KivStreamQuarn& stream);
