/*
 * Sorts ids into null, erased, proxy or right class, and wrong class, for audits. The search for
 * wrong objects builds on that check, so it opens an object only after its class has proved wrong.
 */
#include "framework/KivLookups.h"

#include "database/OxDbAuditInfo.h"

Quarn::ErrorStatus kivValidateId(OxDbObjectId id, const OxRxClass* expected) {
    if (id.isNull()) return Quarn::eNullObjectId;
    if (id.isErased()) return Quarn::eWasErased;
    return id.isKindOf(expected) || isProxyClass(id.objectClass()) ? Quarn::eOk : Quarn::eNotThatKindOfClass;
}

void kivReportAuditError(OxDbAuditInfo& audit, const OxDbObject* owner, const CString& className,
                         const CString& problem) {
    audit.printError(owner, className, problem, {});
}

OxDbObject* kivFindWrongObject(OxDbObjectId id, const OxRxClass* expected, OxDb::OpenMode mode) {
    if (kivValidateId(id, expected) != Quarn::eNotThatKindOfClass) return nullptr;
    OxDbObject* object = nullptr;
    // A status other than zero means that opening failed.
    return oxdbOpenObject(object, id, mode) ? nullptr : object;
}
