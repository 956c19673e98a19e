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
    const auto lunits = drawing.lunits(), luprec = drawing.luprec(), aunits = drawing.aunits(),
               auprec = drawing.auprec(), insunits = drawing.insunits();
    const double angbase = drawing.angbase();
    KivSetupVars* const made = KivSetupVars::get(&drawing, OxDb::kForRead);
    if (!made) return;
    made->close();
    drawing.setLunits(lunits);
    drawing.setLuprec(luprec);
    drawing.setAunits(aunits);
    drawing.setAuprec(auprec);
    drawing.setAngbase(angbase);
    drawing.setInsunits(insunits);
}

static OxDbObjectId findOrCreate(OxDbDatabase* drawing) {
    const OxDbObjectId present = KivSetupVars::idIn(drawing);
    if (!present.isNull() || !drawing || !mayCreate()) return present;
    create(*drawing);
    return KivSetupVars::idIn(drawing);
}

KivVarsScope::KivVarsScope(OxDbDatabase* drawing, OxDb::OpenMode mode)
    : SmartObject<KivSetupVars>(findOrCreate(drawing), mode) {}
