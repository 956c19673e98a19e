#pragma once

#include "database/OpenMode.h"

class OxDbAuditInfo;

// What applications ask when they audit their ids.

// 0 for an object of the class, a proxy counted in; `eNullObjectId` for the null id, `eWasErased` for an erased object,
// `eNotThatKindOfClass` for another class.
Quarn::ErrorStatus kivValidateId(OxDbObjectId id, const OxRxClass* expected);
// One line of the audit's report. The caller counts the errors.
void kivReportAuditError(OxDbAuditInfo& audit, const OxDbObject* owner, const CString& className,
                         const CString& problem);

// The object that the id names wrongly, open, which the caller closes. Null for the null id, for an object of the
// class, and where nothing can be opened.
OxDbObject* kivFindWrongObject(OxDbObjectId id, const OxRxClass* expected, OxDb::OpenMode mode);

// What the two special materials are called, whatever the drawing's dictionary says.
inline constexpr char16_t kivByBlockText[] = u"ByBlock", kivByLayerText[] = u"ByLayer";
