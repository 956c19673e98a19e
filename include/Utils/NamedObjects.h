#pragma once

#include <functional>

#include "framework/KivObjectLists.h"

// The objects of a class that have a name, in the order of their making. No drawing means the working one.

// Appends.
Quarn::ErrorStatus collectNamedObjectIds(const OxRxClass* oxClass, std::vector<OxDbObjectId>& ids, bool flag = false,
                                         const OxDbDatabase* drawing = nullptr);
using NamedObjectVisitor = std::function<void(const CString& name, OxDbObjectId id)>;
Quarn::ErrorStatus visitNamedObjects(const OxRxClass* oxClass, const NamedObjectVisitor& visit, bool flag = false,
                                     const OxDbDatabase* drawing = nullptr);
