#pragma once

#include "runtime/ErrorStatus.h"

class CString;
class OxDbDatabase;

// Where the database meets the exact order of the host's events. That order is written down once, in HostSession.cpp,
// which also defines `OxDbDatabase::readDwgFile` and `OxDbDatabase::saveAs`.

// The drawing has its transaction manager, and nothing in it yet: its constructor calls this before the default
// contents are built, so that applications see every transaction.
void drawingMade(OxDbDatabase& drawing);
// First thing in the drawing's destructor: aborts open transactions, tells everybody, ends the applications' data. The
// objects and the transaction manager are destroyed afterwards.
void drawingClosing(OxDbDatabase& drawing);

// The file itself, without any event; defined by the filers. Reading fills a drawing made without default contents.
// Writing goes to a new file that is renamed over the target, so that after any failure the old file is whole.
[[nodiscard]] Quarn::ErrorStatus readDrawingFile(OxDbDatabase& drawing, const CString& path, bool recover);
[[nodiscard]] Quarn::ErrorStatus writeDrawingFile(OxDbDatabase& drawing, const CString& path);
