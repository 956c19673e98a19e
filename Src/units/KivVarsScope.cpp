#include "units/KivVarsScope.h"

#include "database/OxDbDatabase.h"
#include "frame/base/VyreBaseServices.h"
#include "framework/KivSetupVars.h"

static bool mayCreate() {
    const VyreBaseServices* const services = getVyreBaseServices();
    return !services || services->getDrawingVarsFallback();
}

KivVarsScope::KivVarsScope(OxDbDatabase* drawing, OxDb::OpenMode mode) {
    if (!drawing) return;
    if (KivSetupVars* const existing = KivSetupVars::find(drawing))
        existing->close();
    else if (mayCreate())
        former_ = {drawing->lunits(), drawing->luprec(),  drawing->aunits(),
                   drawing->auprec(), drawing->angbase(), drawing->insunits()};
    else
        return;
    vars_ = KivSetupVars::get(drawing, mode);
}

KivVarsScope::~KivVarsScope() {
    if (!vars_) return;
    OxDbDatabase* const drawing = vars_->database();
    try {
        if (vars_->close() || !former_ || !drawing) return;
        drawing->setLunits(former_->lunits);
        drawing->setLuprec(former_->luprec);
        drawing->setAunits(former_->aunits);
        drawing->setAuprec(former_->auprec);
        drawing->setAngbase(former_->angbase);
        drawing->setInsunits(former_->insunits);
    } catch (...) {
        // A scope's end can't fail. Undo knows the variables from when they were changed.
        if (!former_ || !drawing) return;
        DrawingHeader& header = drawing->header();
        header.lunits = former_->lunits;
        header.luprec = former_->luprec;
        header.aunits = former_->aunits;
        header.auprec = former_->auprec;
        header.angbase = former_->angbase;
        header.insunits = former_->insunits;
    }
}
