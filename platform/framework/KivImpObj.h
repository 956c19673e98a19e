#pragma once

#include "database/OxDbObject.h"

// Base class of implementations. A persisted object of the framework has two halves: the implementation owns the
// framework's data, and the database half (KivDatabaseHalf.h) is what the host knows. The database half owns the
// implementation. Each half can also exist without the other.
class KivImpObj : public OxRxObject {
    OX_HEAP_OPERATORS(oxdbAlloc, oxdbFree)
    OXRX_DECLARE_MEMBERS(KivImpObj);

    // Copies the data of the other implementation.
    Quarn::ErrorStatus copyFrom(const OxRxObject*) override { return Quarn::eOk; }

    virtual Quarn::ErrorStatus dwgInFields(OxDbDwgFiler* filer) { return filer->filerStatus(); }
    virtual Quarn::ErrorStatus dwgOutFields(OxDbDwgFiler* filer) const { return filer->filerStatus(); }
    virtual Quarn::ErrorStatus dxfInFields(OxDbDxfFiler* filer);
    virtual Quarn::ErrorStatus dxfOutFields(OxDbDxfFiler* filer) const;
    virtual Quarn::ErrorStatus audit(OxDbAuditInfo*) { return Quarn::eOk; }

    virtual void setDbObject(OxDbObject* object) { dbObject_ = object; }
    OxDbObject* dbObject() const { return dbObject_; }
    virtual OxDbDatabase* database() const { return dbObject_ ? dbObject_->database() : nullptr; }
    // Calls the function of the same name of `dbObject`, unless that is null.
    virtual void assertWriteEnabled(bool autoUndo = true, bool recordModified = true);

private:
    OxDbObject* dbObject_ = nullptr;
};
