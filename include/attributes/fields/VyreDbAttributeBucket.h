#pragma once

#include "attributes/VyreAttributeBucket.h"
#include "dbobject/base/VersionedFiling.h"
#include "frame/base/ClassRegistration.h"

// An attribute bucket that is an object of a drawing, so that it is saved and undone with the drawing.
//
// The functions of the bin open the object by the id that was set by `setBinObjectId`. Without this id, the bin has no
// attributes. The id isn't filed, so it must be set again after reading.
class VyreDbAttributeBucket : public VyreVersionedFiling<VyreDbAttributeBucket, OxDbObject>, public VyreAttributeBin {
    VYRE_DECLARE_CLASS(VyreDbAttributeBucket);

    // Returns the working drawing if the object isn't in a drawing.
    OxDbDatabase* database() const override {
        OxDbDatabase* const own = OxDbObject::database();
        return own ? own : VyreAttributeBin::database();
    }
    void setBinObjectId(OxDbObjectId id) { binObjectId_ = id; }
    const VyreAttributeBucket& bucket() const { return bucket_; }
    VyreAttributeBucket& bucket() { return bucket_; }

    // Reading replaces the existing attributes, because undo reads into an object that already has some.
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
