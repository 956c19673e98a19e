#pragma once

#include <cstdint>
#include <map>
#include <vector>

#include "text/CString.h"

class OxRxClass;
class VyreAttributeTypeInfo;

// Functions with which other modules find classes of type infos.

// The names of the type info classes for user-defined attributes. When users define an attribute, they choose the kind
// of its value (`VyreAttribute::Kind`). `getTypeInfoClassName` returns the class for this kind, or an empty string if
// users can't choose the kind. If a second class is registered for a kind, it is ignored.
CString getTypeInfoClassName(std::uint32_t kind);
const std::map<std::uint32_t, CString>& getTypeInfoClassNames();
void registerTypeInfoClassName(std::uint32_t kind, const CString& className);

// Returns the code of the type info's class. Other programs get this code when they read the attributes of an entity
// (`vyreInterop_getMetaData`). Returns 0 if `info` is null or its class has no code.
std::uint32_t getTypeInfoCategory(const VyreAttributeTypeInfo* info);
// Other modules call this function when they no longer need the codes of `getTypeInfoCategory`. It does nothing,
// because these codes are in a constant table.
inline void clearTypeInfoClassMap() {}

// Appends `base` and all classes derived from it to `classes`, sorted by name.
void getDerivedClasses(const OxRxClass* base, std::vector<OxRxClass*>& classes);
// Sets `name` to the name that users see for the class or, if there is none, to the name of the class in the code.
// Returns false if `oxClass` is null or has no class record (framework/KivClassRecord.h).
bool getClassDisplayName(const OxRxClass* oxClass, CString& name);
