#pragma once

#include "runtime/OxDbObjectId.h"

class OxDbAuditInfo;

// Check an id that `owner` stores. Null is valid. An id that can't be opened or has the wrong class is reported to the
// audit. If the audit repairs errors, the id is replaced by null (plot settings) or by the drawing's current text
// style. Return 0 for a valid id, `eFixedAllErrors` after a repair, or else the status that describes the error.
Quarn::ErrorStatus auditPlotSettingsId(OxDbAuditInfo* audit, OxDbObject* owner, OxDbObjectId& id);
Quarn::ErrorStatus auditTextStyleId(OxDbAuditInfo* audit, OxDbObject* owner, OxDbObjectId& id);
