#pragma once

#include <functional>

#include "runtime/ErrorStatus.h"

class CString;
class OxDbDatabase;

// A drawing's life, and what the host tells about it, in the exact order. DrawingLife.cpp also defines
// `OxDbDatabase::readDwgFile` and `OxDbDatabase::saveAs`; what is told while objects are copied stands in
// DrawingCopies.cpp.

// The drawing has its transaction manager, and nothing in it yet: its constructor calls this before the default
// contents are built, so that applications see every transaction.
void drawingMade(OxDbDatabase& drawing);
// From `dwgFileOpened` on, applications take this drawing for the one being processed; they note atoms and class
// versions while its objects are read. `isRead` runs between reading and the applications' upgrades. Exactly one of
// `initialDwgFileOpenComplete` and `dwgFileOpenFailed` follows, whatever is thrown.
[[nodiscard]] Quarn::ErrorStatus readDrawing(OxDbDatabase& drawing, const CString& path, bool recover,
                                             const std::function<void()>& isRead = {});
// First thing in the drawing's destructor: aborts open transactions, tells everybody, ends the applications' data. The
// objects and the transaction manager are destroyed afterwards.
void drawingClosing(OxDbDatabase& drawing);

// Every drawing of the process, side drawings too.
int openDrawings();
