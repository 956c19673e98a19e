#pragma once

#include "geometry/OxArray.h"
#include "runtime/OxDbObjectId.h"

// For those who count references, and who walk through drawings.

// The name under which references to objects of a class are counted; the class's own when it has none.
std::u16string getDataReferenceCounterName(const std::u16string& className);

// Appends the entities of model space and of all layouts. A class leaves out others, `derived` not those derived from
// it; `skipFiled` leaves out what lies in a folder of the product's tree. False when the drawing can't be walked.
bool collectLayoutEntityIds(OxDbDatabase* drawing, const OxRxClass* entityClass, OxArray<OxDbObjectId>& ids,
                            bool derived, bool skipFiled);
