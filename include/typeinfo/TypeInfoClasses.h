#pragma once

#include <cstdint>
#include <map>
#include <vector>

#include "text/CString.h"

class OxRxClass;
class VyreAttributeTypeInfo;

// Type-info classes as other modules meet them: by the kind of value, by code, by name.

// The class that a user's new attribute of that kind gets; empty for kinds that users can't choose. A kind is an
// attribute id that says nothing else. The first class that is registered for a kind stays.
CString getTypeInfoClassName(std::uint32_t kind);
const std::map<std::uint32_t, CString>& getTypeInfoClassNames();
void registerTypeInfoClassName(std::uint32_t kind, const CString& className);

// What programs that read drawings without the product know the class by; 0 for null and for classes without a code.
std::uint32_t getTypeInfoCategory(const VyreAttributeTypeInfo* info);
// The codes are a constant table. Callers still announce that they are done with it.
inline void clearTypeInfoClassMap() {}

// Appends the classes that the host has below `base`, which counts too, sorted by name.
void getDerivedClasses(const OxRxClass* base, std::vector<OxRxClass*>& classes);
// As users see it, else the class's own name. False for null and for classes that no module has filed a record of.
bool getClassDisplayName(const OxRxClass* oxClass, CString& name);
