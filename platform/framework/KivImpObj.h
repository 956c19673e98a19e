#pragma once

#include "database/OxDbObject.h"

// The half of a persisted object that owns its data. Its database half, which the host knows, owns it; either may exist
// alone.
class KivImpObj : public OxRxObject {
    OX_HEAP_OPERATORS(oxdbAlloc, oxdbFree)
    OXRX_DECLARE_MEMBERS(KivImpObj);

    // Takes over the other implementation's data.
    Quarn::ErrorStatus copyFrom(const OxRxObject*) override { return Quarn::eOk; }

    virtual Quarn::ErrorStatus dwgInFields(OxDbDwgFiler* filer) { return filer->filerStatus(); }
    virtual Quarn::ErrorStatus dwgOutFields(OxDbDwgFiler* filer) const { return filer->filerStatus(); }
    virtual Quarn::ErrorStatus dxfInFields(OxDbDxfFiler* filer);
    virtual Quarn::ErrorStatus dxfOutFields(OxDbDxfFiler* filer) const;
    virtual Quarn::ErrorStatus audit(OxDbAuditInfo*) { return Quarn::eOk; }

    virtual void setDbObject(OxDbObject* object) { dbObject_ = object; }
    OxDbObject* dbObject() const { return dbObject_; }
    virtual OxDbDatabase* database() const { return dbObject_ ? dbObject_->database() : nullptr; }
    // That of the database half; without one nothing happens.
    virtual void assertWriteEnabled(bool autoUndo = true, bool recordModified = true);

private:
    OxDbObject* dbObject_ = nullptr;
};
