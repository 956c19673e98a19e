#pragma once

#include <cstdint>

class OxDbDatabase;
class VyreAttributeTypeInfo;

// What bins ask of type infos, which this room knows only by name. Defined where type infos are registered, like
// `VyreAttribute::getTypeInfo` and `formatValue`.
namespace AttributeTypeInfos {

// Rises with each registration.
std::uint32_t registrationNumber(const VyreAttributeTypeInfo& info);
// One value more or fewer of a user's attribute, which may have no type info yet.
void countUse(std::uint32_t id, OxDbDatabase* drawing, int change);
// The caller owns it.
VyreAttributeTypeInfo* duplicate(const VyreAttributeTypeInfo& info);

}  // namespace AttributeTypeInfos
