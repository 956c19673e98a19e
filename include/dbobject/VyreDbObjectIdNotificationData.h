#pragma once

#include "dbobject/base/VersionedFiling.h"
#include "frame/base/ClassRegistration.h"
#include "framework/KivDbObjectIdNotificationData.h"

// Stores the id of an object that another object, the owner, refers to. This class files and audits the id. When the
// owner is copied, the host can replace the id by that of the copied object. Containers can sort objects of this class
// by their ids.
class VyreDbObjectIdNotificationData
    : public VyreVersionedFrame<VyreDbObjectIdNotificationData, KivDbObjectIdNotificationData> {
    VYRE_DECLARE_CLASS(VyreDbObjectIdNotificationData);

    VyreDbObjectIdNotificationData() = default;
    VyreDbObjectIdNotificationData(const VyreDbObjectIdNotificationData& other) { *this = other; }
    VyreDbObjectIdNotificationData& operator=(const VyreDbObjectIdNotificationData& other);
    ~VyreDbObjectIdNotificationData() override;

    static std::int16_t baseClassVersion() { return 500; }

    virtual void setObjectIdInDatabase(OxDbObjectId id, const std::vector<OxDbObjectId>& furtherIds,
                                       OxDbDatabase* drawing) {
        set(id, furtherIds, drawing, true);
    }
    virtual Quarn::ErrorStatus setObjectId(OxDbObjectId id);
    virtual OxDbObjectId objectId() const { return id(); }
    // Checks whether the id belongs to an entity. If it doesn't, removes the id and returns `eNotApplicable`. If the
    // audit doesn't fix errors, keeps the id and returns `eInvalidInput`.
    virtual Quarn::ErrorStatus auditObjectId(OxDbAuditInfo* audit, OxDb::OpenMode mode);
    virtual KivObjectReference objectReference() const { return reference(); }

    virtual Quarn::ErrorStatus dwgInFieldsVersioned(OxDbDwgFiler* filer, int) { return filer->filerStatus(); }
    virtual Quarn::ErrorStatus dwgOutFieldsVersioned(OxDbDwgFiler* filer, int) const { return filer->filerStatus(); }
    virtual Quarn::ErrorStatus dxfInFieldsVersioned(OxDbDxfFiler* filer, int) { return filer->filerStatus(); }
    virtual Quarn::ErrorStatus dxfOutFieldsVersioned(OxDbDxfFiler* filer, int) const { return filer->filerStatus(); }

    friend bool operator<(const VyreDbObjectIdNotificationData& a, const VyreDbObjectIdNotificationData& b) {
        return a.objectId() < b.objectId();
    }
};
