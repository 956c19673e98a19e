#pragma once

#include <vector>

#include "runtime/OxRxClass.h"

// Which display representations the entities of a class have, by name and in order. The names are copied.
void kivRegisterDisplay(const OxRxClass* oxClass, const std::vector<CString>& names);
void kivWithdrawDisplay(const OxRxClass* oxClass);
// Those of the class or of its nearest registered parent.
std::vector<CString> kivDisplayNames(const OxRxClass* oxClass);
