#pragma once

#include <cstdint>
#include <map>
#include <vector>

#include "text/CString.h"

class OxRxClass;
class VyreAttributeTypeInfo;

// Functions that find classes of type infos for other modules: by the kind of value, by a code, or by a base class.

// Type info classes for attributes that users define, by name. There is one class for each kind of value that users can
// choose; for other kinds, the name is empty. `kind` is a value of `VyreAttribute::Kind`. If more than one class is
// registered for a kind, the first one is used.
CString getTypeInfoClassName(std::uint32_t kind);
const std::map<std::uint32_t, CString>& getTypeInfoClassNames();
void registerTypeInfoClassName(std::uint32_t kind, const CString& className);

// Returns the code by which programs that read drawings without the product identify the class. Returns 0 if `info` is
// null or its class has no code.
std::uint32_t getTypeInfoCategory(const VyreAttributeTypeInfo* info);
// Does nothing, because the codes are a constant table. Other modules call it when they no longer need the codes.
inline void clearTypeInfoClassMap() {}

// Appends all of the host's classes that are derived from `base`, and `base` itself. They are sorted by name.
void getDerivedClasses(const OxRxClass* base, std::vector<OxRxClass*>& classes);
// Gets the name that users see or, if there is none, the name of the class. Returns false if `oxClass` is null or no
// module has registered a display name record for it.
bool getClassDisplayName(const OxRxClass* oxClass, CString& name);
