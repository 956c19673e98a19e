#pragma once

#include <cstdint>
#include <memory>

#include "frame/base/ClassRegistration.h"

class OxDbDatabase;
class VyreAttributeTypeInfo;

// Registers type infos for attribute ids. `VyreAttribute::getTypeInfo` and `lookupTypeInfo` find them, and
// `unregisterTypeInfo` removes them.
//
// The type infos of built-in attributes are stored for the whole process, those of user-defined attributes with the
// drawing that defines them. If there is no such drawing, or it doesn't have the module's data, they are stored for the
// process too.
//
// The registry owns the type infos, and destroys them when no id uses them any more. If an id is registered again, the
// new type info replaces the old one. Each registration gives the type info the next registration number. Users see
// attributes in the order of these numbers.
//
// `module` is the module that registers the type info. When this module is unloaded, its type infos are removed from
// the process, and any type infos of other modules that they had replaced are restored.

// Returns false if `info` is null.
bool registerAttributeTypeInfo(std::uint32_t id, std::unique_ptr<VyreAttributeTypeInfo> info,
                               OxDbDatabase* drawing = nullptr, const void* module = moduleInstanceHandle);
// Registers the same type info for another id, or for the same id again.
bool registerAttributeTypeInfo(std::uint32_t id, VyreAttributeTypeInfo& info, OxDbDatabase* drawing = nullptr,
                               const void* module = moduleInstanceHandle);
// Removes everything that the module has registered for the process. This happens automatically when the module is
// unloaded.
void releaseTypeInfosOf(const void* module);
// Returns an estimate in bytes, as described in Utils/MemoryUsage.h. It includes the list of attributes whose text may
// contain property-field codes, but not the type infos in drawings.
std::uint64_t typeInfoMemoryUsage();

// Registers the names of the kinds of values, and a type info for each kind. Attributes without a type info of their
// own use that of their kind. Called once, when the module starts.
void registerDataTypeInfos();
