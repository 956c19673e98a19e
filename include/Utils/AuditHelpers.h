#pragma once

#include "runtime/OxDbObjectId.h"

class OxDbAuditInfo;

// Checks of ids that an object keeps. Null is fine. An id of something else is reported as an error of the owner and,
// where the audit repairs, replaced: by null, or by the drawing's text style. `eFixedAllErrors` after a repair, else
// what is wrong.
Quarn::ErrorStatus auditPlotSettingsId(OxDbAuditInfo* audit, OxDbObject* owner, OxDbObjectId& id);
Quarn::ErrorStatus auditTextStyleId(OxDbAuditInfo* audit, OxDbObject* owner, OxDbObjectId& id);
