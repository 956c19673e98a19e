#pragma once

#include "dbobject/base/VersionedFiling.h"
#include "frame/base/ClassRegistration.h"
#include "framework/KivDbObjectIdNotificationData.h"

// Stores one object id for an owner. It files and audits the id, and replaces it when ids are translated. Copies can be
// stored in sorted containers, which sort them by id.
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
    // Checks that the id is that of an entity. If it isn't, returns `eNotApplicable` if the id was removed, and
    // `eInvalidInput` if it wasn't, because the audit doesn't fix errors.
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
