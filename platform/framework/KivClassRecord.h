#pragma once

#include <cstdint>
#include <functional>
#include <typeindex>
#include <vector>

#include "runtime/OxRxClass.h"

class KivAppMox;

// Tells the framework that a class of a module wants to be a runtime class. Each class has one as a static member:
//
//     KivClassRecord RoadNode::record(typeid(RoadNode), typeid(KivDbObject), RoadNode::rxInit, RoadNode::desc,
//     &moduleHandle);
//
// Static initialisers run in any order, before the module has a handle and before any class exists. So a record only
// files itself; the class is made when the host loads the module, after the classes of its parent's record. The end of
// the record touches no class: that may be gone already.
class KivClassRecord {
public:
    // `create` makes the runtime class, whether it answers it or not; `find` answers it. `moduleHandle` is the module's
    // variable, read when the host loads the module. `displayNameId` names a text of the module, -1 for none.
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

// The records of the module with that handle, in filing order.
std::vector<KivClassRecord*> kivClassRecords(const void* moduleHandle);

// The class's display name: empty when its record names no text. False for a class without a record.
bool kivClassDisplayName(const OxRxClass* oxClass, CString& name);
// The display name, or the class's own name when there is none. Works for the host's classes too.
CString kivClassText(const OxRxClass* oxClass);
// Whether the class is an entity of the framework.
bool kivIsFrameworkEntity(const OxRxClass* oxClass);

// Short codes for classes. `eDuplicateKey` for a code in use.
Quarn::ErrorStatus kivRegisterClassCode(OxRxClass* oxClass, std::uint16_t code);
void kivWithdrawClassCode(const OxRxClass* oxClass);
OxRxClass* kivClassOfCode(std::uint16_t code);
