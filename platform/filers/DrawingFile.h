#pragma once

#include "host/DrawingLife.h"

class OxDbAuditInfo;

// Reads a damaged file as far as it is whole. Each object that isn't becomes a proxy, and counts as an error found; so
// does damage to the file itself. `writeDrawingFile` and the plain `readDrawingFile` stand in host/DrawingLife.h.
[[nodiscard]] Quarn::ErrorStatus recoverDrawingFile(OxDbDatabase& drawing, const CString& path, OxDbAuditInfo& audit);
