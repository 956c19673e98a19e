#include "framework/KivDbDispRep.h"

#include "framework/KivDbEntity.h"
#include "framework/KivDisplayRegistry.h"
#include "runtime/HostRuntime.h"

OXRX_DEFINE_MEMBERS(KivDbDispRep)

static const HostClasses classes{{u"KivDbDispRep", u"KivDbDictRecord"}};

bool KivDbDispRep::publishes = true, KivDbDispRep::showsModel = true;

KivDict KivDbDispRep::records(OxDbDatabase* drawing) {
    return KivDict(u"KIV_DISPLAY_REPS", KivDbDispRep::desc(), 0, false, drawing);
}

bool KivDbDispRep::draw(const KivDbEntity& entity, KivStreamQuarn& stream) {
    return entity.drawTo(stream);
}

bool kivDrawEntity(const KivDbEntity& entity, KivStreamQuarn& stream) {
    const std::vector<CString> names = kivDisplayNames(entity.isA());
    if (names.empty()) return entity.drawTo(stream);

    // Calls `postDraw` in any case. Even if `preDraw` has failed, it may have changed something before.
    struct Drawing {
        ~Drawing() { representation.postDraw(&stream); }
        KivDbDispRep& representation;
        KivStreamQuarn& stream;
    };
    bool isDrawn = false, isRepresented = false;
    const KivDict records = KivDbDispRep::records(stream.database());
    for (const CString& name : names) {
        OxDbObjectId id;
        if (records.idOf(name, id)) continue;
        const SmartObject<KivDbDispRep> representation(id);
        if (!representation) continue;
        isRepresented = true;
        const Drawing drawing{*representation, stream};
        if (!representation->preDraw(&stream) && representation->drawWorld(entity, &stream)) isDrawn = true;
    }
    // The records are missing in drawings that are older than the representations, and in drawings that the entity was
    // copied into.
    return isRepresented ? isDrawn : entity.drawTo(stream);
}
