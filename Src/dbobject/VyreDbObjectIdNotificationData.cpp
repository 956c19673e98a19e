/*
 * Stores a reference to an object together with two flags, and keeps it consistent when it is
 * assigned, changed, audited or destroyed. The functions at the end fill such records: an entity
 * adds its own id, while the general protocol gives an empty record.
 */
#include "dbobject/VyreDbObjectIdNotificationData.h"

#include "Utils/ModuleText.h"
#include "database/OxDbAuditInfo.h"
#include "database/OxDbEntity.h"
#include "dbobject/VyreDbEntity.h"
#include "framework/KivLookups.h"
#include "settings/base/VyreBaseProtocols.h"

using Record = VyreDbObjectIdNotificationData;

VYRE_DEFINE_CLASS(VyreDbObjectIdNotificationData, KivDbObjectIdNotificationData, .creator = oxrxCreate<Record>,
                  .module = vyreResourceModule)

Record& Record::operator=(const Record& other) {
    if (this == &other) return *this;
    // The database comes from the other record's id, not from this record.
    setObjectIdInDatabase(other.objectId(), other.furtherIds(), other.objectId().database());
    setFirstFlag(other.firstFlag());
    setSecondFlag(other.secondFlag());
    return *this;
}

Record::~VyreDbObjectIdNotificationData() {
    // The context keeps the address of the id, which becomes invalid with this object.
    if (auto* const context = dynamic_cast<KivDbRefPlaceholderContext*>(KivDbRefRestoreContext::current()))
        context->objects.erase(idAddress());
}

Quarn::ErrorStatus Record::setObjectId(OxDbObjectId id) {
    // Setting the same id again needs no write access and keeps the first flag.
    if (id == objectId()) return Quarn::eOk;
    assertWriteEnabled();
    changeNotice();
    setRawId(id);
    setFirstFlag(false);
    return Quarn::eOk;
}

Quarn::ErrorStatus Record::auditObjectId(OxDbAuditInfo* audit, OxDb::OpenMode mode) {
    // Status values 0 and 1 both continue with the check of the object's class.
    if (const auto status = auditStep(audit, mode); status > 1) return status;
    OxDbObject* const wrong = kivFindWrongObject(objectId(), OxDbEntity::desc(), mode);
    if (!wrong) return Quarn::eOk;
    wrong->close();

    const CString className = dbObject() ? dbObject()->isA()->dxfName() : nullptr;
    // String 21174 is "The object refers to an object that doesn't exist."
    kivReportAuditError(*audit, dbObject(), className, vyreText(21174));
    audit->errorsFound(1);
    // Without fixing, the wrong id stays. With fixing, it becomes null, but the result still isn't
    // eOk, so callers can tell that something was found.
    if (!audit->fixErrors()) return Quarn::eInvalidInput;
    assertWriteEnabled();
    setRawId({});
    audit->errorsFixed(1);
    return Quarn::eNotApplicable;
}

// --- the ids that other objects store to refer to an entity ---

Quarn::ErrorStatus VyreDbEntity::fillObjectIdNotification(KivDbObjectIdNotificationData& record) const {
    KivDbObjectIdNotificationData own;
    own.set(objectId(), {}, database(), false);
    own.addTo(record);
    return Quarn::eOk;
}

void VyreBaseProtocols::getObjectIdNotification(OxRxObject*, KivDbObjectIdNotificationData& record) {
    record.set({}, {}, nullptr, false);
}
