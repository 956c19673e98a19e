#pragma once

#include <cstdint>

class OxDbDatabase;
class VyreAttribute;
class VyreAttributeTypeInfo;

// The functions of type infos that attribute bins need. Headers of typeinfo can't be included here, so these functions
// are defined in typeinfo/TypeInfoRegistry.cpp, as are `VyreAttribute::getTypeInfo` and `formatValue`.
namespace AttributeTypeInfos {

// Returns a number that increases with each registration.
std::uint32_t registrationNumber(const VyreAttributeTypeInfo& info);
// Adds `change` to the number of values that a user-defined attribute has. Its type info may be registered later.
void countUse(std::uint32_t id, OxDbDatabase* drawing, int change);
// Returns the value that another drawing uses for the same choice of a user-defined attribute. The drawings may have
// different lists of choices. If the other drawing doesn't have the choice, it is added there.
std::int32_t choiceInDrawing(const VyreAttribute& choice, OxDbDatabase* from, OxDbDatabase* to);
// Returns the number of a user-defined attribute in the unit of another drawing, because each drawing stores lengths,
// areas and volumes in its own unit. Other numbers are returned unchanged.
double numberInDrawing(const VyreAttribute& attribute, OxDbDatabase* from, OxDbDatabase* to);
// Does the same for the range that the type info allows.
void convertRange(VyreAttributeTypeInfo& info, OxDbDatabase* from, OxDbDatabase* to);
// Returns a copy that the caller owns.
VyreAttributeTypeInfo* duplicate(const VyreAttributeTypeInfo& info);

}  // namespace AttributeTypeInfos
