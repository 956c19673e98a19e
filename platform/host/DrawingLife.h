#pragma once

#include <functional>

#include "runtime/ErrorStatus.h"

class CString;
class OxDbDatabase;

// The life of a drawing, with all notifications of the host in their exact order. DrawingLife.cpp also defines
// `OxDbDatabase::readDwgFile` and `OxDbDatabase::saveAs`. For the notifications during copies, see DrawingCopies.cpp.

// Called by the drawing's constructor before the default contents are created, so that applications can see every
// transaction. The drawing already has its transaction manager, but is still empty.
void drawingMade(OxDbDatabase& drawing);
// Reads a file. After the notification `dwgFileOpened`, applications treat this drawing as the one that is being
// processed, and collect its atoms and class versions while its objects are read. `isRead` is called after reading,
// before applications upgrade the drawing. The last notification is either `initialDwgFileOpenComplete` or
// `dwgFileOpenFailed`, even if an exception is thrown.
[[nodiscard]] Quarn::ErrorStatus readDrawing(OxDbDatabase& drawing, const CString& path, bool recover,
                                             const std::function<void()>& isRead = {});
// Called at the start of the drawing's destructor: aborts open transactions, notifies all listeners, and deletes the
// data of applications. The objects and the transaction manager are destroyed afterwards.
void drawingClosing(OxDbDatabase& drawing);

// Returns the number of all drawings in the process, including those that aren't documents.
int openDrawings();
