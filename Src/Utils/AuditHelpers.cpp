#include "Utils/AuditHelpers.h"

#include "database/OxDbAuditInfo.h"
#include "database/OxDbDatabase.h"
#include "database/OxDbLayout.h"
#include "database/OxDbSymbolTable.h"
#include "framework/KivClassRecord.h"
#include "framework/KivLookups.h"
#include "host/OxDbHostApplicationServices.h"

using Quarn::ErrorStatus;

// Reports the id to the audit if it isn't valid. Returns 0 for a valid id.
static ErrorStatus report(OxDbAuditInfo* audit, const OxDbObject* owner, OxDbObjectId id, const OxRxClass* expected) {
    const ErrorStatus status = id.isNull() ? Quarn::eOk : kivValidateId(id, expected);
    if (!status) return status;
    kivReportAuditError(*audit, owner, kivClassText(OxDbSymbolTableRecord::desc()), quarnErrorStatusText(status));
    audit->errorsFound(1);
    return status;
}

static ErrorStatus repair(OxDbAuditInfo* audit, OxDbObjectId& id, OxDbObjectId replacement) {
    id = replacement;
    audit->errorsFixed(1);
    return Quarn::eFixedAllErrors;
}

ErrorStatus auditPlotSettingsId(OxDbAuditInfo* audit, OxDbObject* owner, OxDbObjectId& id) {
    const ErrorStatus status = report(audit, owner, id, OxDbPlotSettings::desc());
    return status && audit->fixErrors() ? repair(audit, id, {}) : status;
}

ErrorStatus auditTextStyleId(OxDbAuditInfo* audit, OxDbObject* owner, OxDbObjectId& id) {
    const ErrorStatus status = report(audit, owner, id, OxDbSymbolTableRecord::desc());
    if (!status || !audit->fixErrors()) return status;
    const OxDbDatabase* const drawing = owner->database() ? owner->database() : oxdbWorkingDatabase();
    const OxDbObjectId style = drawing ? drawing->textstyle() : OxDbObjectId();
    return style.isNull() ? status : repair(audit, id, style);
}
