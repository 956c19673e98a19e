#include "units/KivVarsScope.h"

#include "database/OxDbDatabase.h"
#include "frame/base/VyreBaseServices.h"
#include "frame/base/VyreUndoDisabler.h"

static bool mayCreate() {
    const VyreBaseServices* const services = getVyreBaseServices();
    return !services || services->getDrawingVarsFallback();
}

// Making them also sets the drawing's own unit variables, which stay as they were.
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
        // Without a word to listeners, who may have been what failed.
        drawing.header().takeVariables(former);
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
