#pragma once

#include <cstdint>
#include <functional>
#include <typeindex>
#include <vector>

#include "runtime/OxRxClass.h"

class KivAppMox;

// Describes a class of a module, so that the framework can create its runtime class when the host loads the module.
// Each class has a record as a static member:
//
//     KivClassRecord RoadNode::record(typeid(RoadNode), typeid(KivDbObject), RoadNode::rxInit, RoadNode::desc,
//                                     &moduleHandle);
//
// The constructor only adds the record to a list, because static initializers run in any order, before the module has a
// handle and before any runtime class exists. The destructor doesn't touch the runtime class, which may have been
// deleted already.
class KivClassRecord {
public:
    // `create` creates the runtime class, and `find` returns it. `moduleHandle` points to the module's variable, which
    // is read when the host loads the module. `displayNameId` is the id of a string of the module, or -1.
    KivClassRecord(std::type_index type, std::type_index parent, std::function<void()> create, OxRxClass* (*find)(),
                   void* const* moduleHandle, std::int32_t displayNameId = -1, std::int32_t = -1);
    ~KivClassRecord();
    KivClassRecord(const KivClassRecord&) = delete;
    KivClassRecord& operator=(const KivClassRecord&) = delete;

    const std::type_index type, parent;
    const std::function<void()> create;
    OxRxClass* (*const find)();
    void* const* const moduleHandle;
    const std::int32_t displayNameId;

    // Null while the module isn't loaded.
    OxRxClass* runtimeClass = nullptr;
    const KivAppMox* application = nullptr;
};

// Returns the records of the module with that handle, in the order in which they were constructed.
std::vector<KivClassRecord*> kivClassRecords(const void* moduleHandle);

// Sets `name` to the display name of the class, or to an empty string if its record has none. Returns false if the
// class has no record.
bool kivClassDisplayName(const OxRxClass* oxClass, CString& name);
// Returns the display name, or the class's own name if it has none. Also works for the host's classes.
CString kivClassText(const OxRxClass* oxClass);
// Returns whether the class is `KivDbEntity` or derives from it.
bool kivIsFrameworkEntity(const OxRxClass* oxClass);

// Short numeric codes for classes. Registering a code that is in use fails with `eDuplicateKey`.
Quarn::ErrorStatus kivRegisterClassCode(OxRxClass* oxClass, std::uint16_t code);
void kivUnregisterClassCode(const OxRxClass* oxClass);
OxRxClass* kivClassOfCode(std::uint16_t code);
