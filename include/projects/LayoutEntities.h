#pragma once

#include "geometry/OxArray.h"
#include "runtime/OxDbObjectId.h"

// Functions for counting references and for finding the entities of a drawing.

// Returns the name under which references to objects of this class are counted. If there is none, returns the name of
// the class.
std::u16string getDataReferenceCounterName(const std::u16string& className);

// Appends the entities of model space and of all layouts. If `entityClass` isn't null, other classes are left out;
// `derived` includes derived classes. `skipFiled` leaves out entities that are in a folder of the settings tree.
// Returns false if the drawing's blocks can't be read.
bool collectLayoutEntityIds(OxDbDatabase* drawing, const OxRxClass* entityClass, OxArray<OxDbObjectId>& ids,
                            bool derived, bool skipFiled);
