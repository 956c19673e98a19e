/*
 * Registers two classes with the host runtime, `KivImpObj` without a function to create it.
 * `KivImpObj` has no DXF fields of its own, so both filing methods only pass on the filer's
 * current status.
 */
#include "framework/KivDbObject.h"

#include "filers/OxDbDxfFiler.h"
#include "runtime/HostRuntime.h"

OXRX_DEFINE_MEMBERS(KivDbObject)
OXRX_DEFINE_MEMBERS(KivImpObj)

static const HostClasses classes{
    {u"KivDbObject", u"OxDbObject", oxrxCreate<KivDbObject>},
    {u"KivImpObj", u"OxRxObject"},
};

Quarn::ErrorStatus KivImpObj::dxfInFields(OxDbDxfFiler* filer) {
    return filer->filerStatus();
}

Quarn::ErrorStatus KivImpObj::dxfOutFields(OxDbDxfFiler* filer) const {
    return filer->filerStatus();
}

void KivImpObj::assertWriteEnabled(bool autoUndo, bool recordModified) {
    if (dbObject_) dbObject_->assertWriteEnabled(autoUndo, recordModified);
}
