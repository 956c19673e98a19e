#pragma once

#include <vector>

#include "runtime/OxRxClass.h"

// Registers the names of the display representations that show the entities of a class, in drawing order.
void kivRegisterDisplay(const OxRxClass* oxClass, const std::vector<CString>& names);
void kivUnregisterDisplay(const OxRxClass* oxClass);
// Returns the names that are registered for the class, or else for its nearest registered base class.
std::vector<CString> kivDisplayNames(const OxRxClass* oxClass);
