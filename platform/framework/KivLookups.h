#pragma once

#include "database/OpenMode.h"

class OxDbAuditInfo;

// Helpers for applications that audit their ids.

// Checks an id. Returns 0 if its object is of the class or is a proxy, `eNullObjectId` for the null id, `eWasErased`
// for an erased object, and `eNotThatKindOfClass` for an object of another class.
Quarn::ErrorStatus kivValidateId(OxDbObjectId id, const OxRxClass* expected);
// Writes one line to the audit's report. The caller must count the errors itself.
void kivReportAuditError(OxDbAuditInfo& audit, const OxDbObject* owner, const CString& className,
                         const CString& problem);

// Opens and returns the object of an id if it is of the wrong class. The caller must close it. Returns null if the id
// is null, if the object is of the expected class, and if it can't be opened.
OxDbObject* kivFindWrongObject(OxDbObjectId id, const OxRxClass* expected, OxDb::OpenMode mode);

// Names of the two special materials. They don't depend on the names in the drawing's dictionary of materials.
inline constexpr char16_t kivByBlockText[] = u"ByBlock", kivByLayerText[] = u"ByLayer";
