#pragma once

#include "machine/Guid.h"
#include "runtime/ErrorStatus.h"
#include "text/CString.h"

// The product's user-interface module provides COM classes with which users edit values. Until that module reports that
// it is loaded, the functions below return the ids of fixed default classes.

// Called by the user-interface module when it is loaded and unloaded.
void setUiModuleLoaded(std::uint8_t loaded);
bool isUiModuleNotLoaded();

// The functions below expect a program id without a version, and append the version of the user-interface module.

// Finds the editor with that program id. If there is none, returns the default editor. The status is always 0.
Quarn::ErrorStatus getEditorClassId(const CString& programId, GUID& classId);
// Look up the program id in one of the framework's two tables: `versionedClassId` or `versionedNameClassId` of
// `KivSystemTools`.
Quarn::ErrorStatus getVersionedClassId(const CString& programId, GUID& classId);
Quarn::ErrorStatus resolveVersionedName(const CString& programId, GUID& classId);
