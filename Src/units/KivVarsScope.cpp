#include "units/KivVarsScope.h"

#include "database/OxDbDatabase.h"
#include "frame/base/VyreBaseServices.h"
#include "frame/base/VyreUndoDisabler.h"

static bool mayCreate() {
    const VyreBaseServices* const services = getVyreBaseServices();
    return !services || services->getDrawingVarsFallback();
}

// Creates the set-up variables. This also changes the drawing's own unit variables, so restore those.
static void create(OxDbDatabase& drawing) {
    const VyreUndoDisabler undisturbed(&drawing);
    const DrawingHeader former = drawing.header();
    try {
        if (!KivSetupVars::get(&drawing, OxDb::kForRead)) return;
        drawing.setLunits(former.lunits);
        drawing.setLuprec(former.luprec);
        drawing.setAunits(former.aunits);
        drawing.setAuprec(former.auprec);
        drawing.setAngbase(former.angbase);
        drawing.setInsunits(former.insunits);
    } catch (...) {
        // Restore the variables without notifying listeners, because a listener may have thrown the exception.
        drawing.header().copyVariables(former);
        throw;
    }
}

static OxDbObjectId findOrCreate(OxDbDatabase* drawing) {
    const OxDbObjectId present = KivSetupVars::idIn(drawing);
    if (!present.isNull() || !drawing || !mayCreate()) return present;
    create(*drawing);
    return KivSetupVars::idIn(drawing);
}

KivVarsScope::KivVarsScope(OxDbDatabase* drawing, OxDb::OpenMode mode)
    : SmartObject<KivSetupVars>(findOrCreate(drawing), mode) {}
