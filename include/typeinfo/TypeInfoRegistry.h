#pragma once

#include <cstdint>
#include <memory>

#include "frame/base/ClassRegistration.h"

class OxDbDatabase;
class VyreAttributeTypeInfo;

// Which type info an attribute id has. `VyreAttribute::getTypeInfo` and `lookupTypeInfo` find it,
// `unregisterTypeInfo` takes it out.
//
// Built-in ids have theirs in the process. User-defined ones have theirs in the drawing that defines them; without a
// drawing, or in one without the module's data, they go to the process too.
//
// The registry keeps what it gets and destroys it when no id has it any more. The newest registration of an id counts.
// Each gives the type info the next registration number, which is the order in which users see attributes.
//
// `module` is the one that registers: what it left in the process goes when it is unloaded, and what that had replaced
// of other modules comes back.

// False for null.
bool registerAttributeTypeInfo(std::uint32_t id, std::unique_ptr<VyreAttributeTypeInfo> info,
                               OxDbDatabase* drawing = nullptr, const void* module = moduleInstanceHandle);
// One more id for a type info that is registered already, or the same id again.
bool registerAttributeTypeInfo(std::uint32_t id, VyreAttributeTypeInfo& info, OxDbDatabase* drawing = nullptr,
                               const void* module = moduleInstanceHandle);
// Takes out all that the module registered in the process. It's done when the module leaves.
void releaseTypeInfosOf(const void* module);
// An estimate in bytes, for the sums of Utils/MemoryUsage.h; without the drawings' own. Also counts the list of
// attributes whose texts may hold property-field codes.
std::uint64_t typeInfoMemoryUsage();

// The type infos that ids without their own fall back to, and the names of the data kinds. Once, when the module
// starts.
void registerDataTypeInfos();
