#pragma once

#include <functional>

#include "framework/KivObjectLists.h"

// Functions that find all objects of a class that have a name, in the order in which they were created. If `drawing` is
// null, the working drawing is used. `flag` has no effect.

// Appends the ids to the list.
Quarn::ErrorStatus collectNamedObjectIds(const OxRxClass* oxClass, std::vector<OxDbObjectId>& ids, bool flag = false,
                                         const OxDbDatabase* drawing = nullptr);
using NamedObjectVisitor = std::function<void(const CString& name, OxDbObjectId id)>;
Quarn::ErrorStatus visitNamedObjects(const OxRxClass* oxClass, const NamedObjectVisitor& visit, bool flag = false,
                                     const OxDbDatabase* drawing = nullptr);
