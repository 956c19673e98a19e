#pragma once

#include "machine/Guid.h"
#include "runtime/ErrorStatus.h"
#include "text/CString.h"

// The product's user-interface module brings editors for values. While it hasn't announced itself, objects are only
// shown, and fixed classes stand in for its own.

// For the user-interface module.
void setUiModuleLoaded(std::uint8_t loaded);
bool isUiModuleNotLoaded();

// Program ids are given without the version that the module's classes have.

// The default editor for a class that isn't there. Always 0.
Quarn::ErrorStatus getEditorClassId(const CString& programId, GUID& classId);
// By the framework's two tables.
Quarn::ErrorStatus getVersionedClassId(const CString& programId, GUID& classId);
Quarn::ErrorStatus resolveVersionedName(const CString& programId, GUID& classId);
