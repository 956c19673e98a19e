#pragma once

#include "attributes/VyreAttributeBucket.h"
#include "dbobject/base/VersionedFiling.h"
#include "frame/base/ClassRegistration.h"

// A bucket as an object of a drawing, filed and undone with it.
//
// As a bin it first opens itself by its own id. New objects, also those just read, don't have that yet: until somebody
// sets it, the bin has nothing.
class VyreDbAttributeBucket : public VyreVersionedFiling<VyreDbAttributeBucket, OxDbObject>, public VyreAttributeBin {
    VYRE_DECLARE_CLASS(VyreDbAttributeBucket);

    OxDbDatabase* database() const override { return OxDbObject::database(); }
    void setBinObjectId(OxDbObjectId id) { binObjectId_ = id; }
    const VyreAttributeBucket& bucket() const { return bucket_; }
    VyreAttributeBucket& bucket() { return bucket_; }

    // What is read replaces what was there: undo reads into an object that is in use.
    Quarn::ErrorStatus dwgInFieldsVersioned(OxDbDwgFiler* filer, int version) override;
    Quarn::ErrorStatus dwgOutFieldsVersioned(OxDbDwgFiler* filer, int version) const override;
    // Attributes have no DXF form.
    Quarn::ErrorStatus dxfInFieldsVersioned(OxDbDxfFiler*, int) override { return Quarn::eNotImplementedYet; }
    Quarn::ErrorStatus dxfOutFieldsVersioned(OxDbDxfFiler*, int) const override { return Quarn::eNotImplementedYet; }

    bool getAttribute(VyreAttribute& attribute, const Key& key = vyreDefaultAttributeKey) const override;
    bool setAttribute(const VyreAttribute& attribute, const Key& key = vyreDefaultAttributeKey) override;
    using VyreAttributeBin::getAttrIds;
    void getAttrIds(KivULongList& ids, const Key& key = vyreDefaultAttributeKey) const override;
    Quarn::ErrorStatus prepareForWrite(const KivULongList& changedIds) override;
    const OxDbObject* asDbObject() const override { return this; }
    OxDbObject* asDbObject() override { return this; }
    Quarn::ErrorStatus audit(OxDbAuditInfo* info) override { return OxDbObject::audit(info); }

private:
    OxDbObjectId binObjectId_;
    VyreAttributeBucket bucket_;
};
