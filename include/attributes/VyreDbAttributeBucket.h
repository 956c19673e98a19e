#pragma once

#include "attributes/VyreAttributeBucket.h"
#include "database/OxDbObject.h"
#include "frame/base/ClassRegistration.h"

// A bucket as an object of a drawing, filed and undone with it.
//
// As a bin it first opens itself by its own id. New objects, also those just read, don't have that yet: until somebody
// sets it, the bin has nothing.
class VyreDbAttributeBucket : public OxDbObject, public VyreAttributeBin {
    VYRE_DECLARE_CLASS(VyreDbAttributeBucket);

    using OxDbObject::database;
    void setBinObjectId(OxDbObjectId id) { binObjectId_ = id; }
    const VyreAttributeBucket& bucket() const { return bucket_; }
    VyreAttributeBucket& bucket() { return bucket_; }

    Quarn::ErrorStatus dwgInFields(OxDbDwgFiler* filer) override;
    Quarn::ErrorStatus dwgOutFields(OxDbDwgFiler* filer) const override;
    Quarn::ErrorStatus dxfInFields(OxDbDxfFiler* filer) override;
    Quarn::ErrorStatus dxfOutFields(OxDbDxfFiler* filer) const override;

    virtual Quarn::ErrorStatus dwgInAttributes(OxDbDwgFiler* filer, int version);
    virtual Quarn::ErrorStatus dwgOutAttributes(OxDbDwgFiler* filer, int version) const;
    // Attributes have no DXF form.
    virtual Quarn::ErrorStatus dxfInAttributes(OxDbDxfFiler*, int) { return Quarn::eNotImplementedYet; }
    virtual Quarn::ErrorStatus dxfOutAttributes(OxDbDxfFiler*, int) const { return Quarn::eNotImplementedYet; }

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
