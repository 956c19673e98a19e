#pragma once

#include <cstdint>
#include <memory>

#include "frame/base/ClassRegistration.h"

class OxDbDatabase;
class VyreAttributeTypeInfo;

// The registry contains the type infos of attribute ids. `VyreAttribute::getTypeInfo` and `lookupTypeInfo` find the
// type info of an id. `VyreAttribute::unregisterTypeInfo` removes the type info of a user-defined attribute.
//
// The type infos of built-in attributes are the same for all drawings. A user-defined attribute belongs to a drawing,
// so its type info is stored with this drawing. If `drawing` is null or has no data of this module, the type info is
// stored for all drawings.
//
// The registry owns the type infos, and destroys a type info when no id uses it any more. If an id is registered again,
// the new type info replaces the old one. Each registration gives the type info the next registration number. Users see
// attributes in the order of these numbers.
//
// `module` is the module that registers the type info. When this module is unloaded, its type infos are removed. If
// they had replaced type infos of other modules, the replaced ones are restored.

// Returns false if `info` is null.
bool registerAttributeTypeInfo(std::uint32_t id, std::unique_ptr<VyreAttributeTypeInfo> info,
                               OxDbDatabase* drawing = nullptr, const void* module = moduleInstanceHandle);
// Registers a type info that is already in the registry, for another id or again for the same id.
bool registerAttributeTypeInfo(std::uint32_t id, VyreAttributeTypeInfo& info, OxDbDatabase* drawing = nullptr,
                               const void* module = moduleInstanceHandle);
// Removes all type infos that the module has registered, except those stored with drawings. This happens automatically
// when the module is unloaded.
void releaseTypeInfosOf(const void* module);
// Returns how much memory the registry uses: an estimate in bytes, as described in Utils/MemoryUsage.h. This includes
// `VyreAttribute::s_PropertyTextAttrList`, but not the type infos stored with drawings.
std::uint64_t typeInfoMemoryUsage();

// Registers a name and a type info for each kind of value, such as integers and strings. An attribute that has no type
// info uses the type info of its kind. Called once, when the module starts.
void registerDataTypeInfos();
