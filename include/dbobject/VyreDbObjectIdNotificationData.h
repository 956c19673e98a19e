#pragma once

#include "dbobject/base/VersionedFiling.h"
#include "frame/base/ClassRegistration.h"
#include "framework/KivDbObjectIdNotificationData.h"

// Keeps one object id for its owner: files it, audits it, and follows it where ids are replaced. Copies may go into
// sorted containers; they are ordered by their ids.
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
    // The id must be that of an entity. `eNotApplicable` for one that was repaired, `eInvalidInput` for one that
    // wasn't.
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
