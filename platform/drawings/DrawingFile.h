#pragma once

#include "runtime/ErrorStatus.h"

class CString;
class OxDbAuditInfo;
class OxDbDatabase;

// Drawings as files, without any event. Reading fills a drawing made without default contents. Writing goes to a new
// file that is renamed over the target, so that after any failure the old file is whole.
[[nodiscard]] Quarn::ErrorStatus readDrawingFile(OxDbDatabase& drawing, const CString& path, bool recover);
[[nodiscard]] Quarn::ErrorStatus writeDrawingFile(OxDbDatabase& drawing, const CString& path);

// Reads a damaged file as far as it is whole. Each object that isn't becomes a proxy, and counts as an error found; so
// does damage to the file itself.
[[nodiscard]] Quarn::ErrorStatus recoverDrawingFile(OxDbDatabase& drawing, const CString& path, OxDbAuditInfo& audit);
