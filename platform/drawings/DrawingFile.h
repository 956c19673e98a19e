#pragma once

#include "runtime/ErrorStatus.h"

class CString;
class OxDbAuditInfo;
class OxDbDatabase;

// Read and write drawing files, without any notifications. Reading needs an empty drawing that was created without
// default contents. Writing creates a new file and renames it over the target, so that the old file remains intact
// after any failure.
[[nodiscard]] Quarn::ErrorStatus readDrawingFile(OxDbDatabase& drawing, const CString& path, bool recover);
[[nodiscard]] Quarn::ErrorStatus writeDrawingFile(OxDbDatabase& drawing, const CString& path);

// Reads as much as possible of a damaged file. Each damaged object becomes a proxy. `audit` counts these objects, and
// any damage to the file itself, as errors. Fails if no object is intact.
[[nodiscard]] Quarn::ErrorStatus recoverDrawingFile(OxDbDatabase& drawing, const CString& path, OxDbAuditInfo& audit);
