#include "framework/KivClassRecord.h"

#include <algorithm>
#include <map>

#include "framework/KivAppMox.h"
#include "resources/KivResMgr.h"

namespace {

// Records add themselves to this list during static initialization, and remove themselves when their library is
// unloaded.
std::vector<KivClassRecord*>& records() {
    static auto& all = *new std::vector<KivClassRecord*>;
    return all;
}

std::map<std::uint16_t, OxRxClass*>& classCodes() {
    static auto& all = *new std::map<std::uint16_t, OxRxClass*>;
    return all;
}

}  // namespace

KivClassRecord::KivClassRecord(std::type_index type, std::type_index parent, std::function<void()> create,
                               OxRxClass* (*find)(), void* const* moduleHandle, std::int32_t displayNameId,
                               std::int32_t)
    : type(type),
      parent(parent),
      create(std::move(create)),
      find(find),
      moduleHandle(moduleHandle),
      displayNameId(displayNameId) {
    records().push_back(this);
}

KivClassRecord::~KivClassRecord() {
    std::erase(records(), this);
}

std::vector<KivClassRecord*> kivClassRecords(const void* moduleHandle) {
    std::vector<KivClassRecord*> found;
    for (KivClassRecord* record : records())
        if (*record->moduleHandle == moduleHandle) found.push_back(record);
    return found;
}

bool kivClassDisplayName(const OxRxClass* oxClass, CString& name) {
    const auto record = std::ranges::find(records(), oxClass, &KivClassRecord::runtimeClass);
    if (!oxClass || record == records().end()) return false;
    const std::int32_t id = (*record)->displayNameId;
    name = id > 0 ? KivResMgr::load((*record)->application->name(), id) : CString();
    return true;
}

CString kivClassText(const OxRxClass* oxClass) {
    CString name;
    if (oxClass && (!kivClassDisplayName(oxClass, name) || name.IsEmpty())) name = oxClass->name();
    return name;
}

Quarn::ErrorStatus kivRegisterClassCode(OxRxClass* oxClass, std::uint16_t code) {
    if (!oxClass) return Quarn::eInvalidInput;
    return classCodes().try_emplace(code, oxClass).second ? Quarn::eOk : Quarn::eDuplicateKey;
}

void kivUnregisterClassCode(const OxRxClass* oxClass) {
    std::erase_if(classCodes(), [&](const auto& entry) { return entry.second == oxClass; });
}

OxRxClass* kivClassOfCode(std::uint16_t code) {
    const auto known = classCodes().find(code);
    return known == classCodes().end() ? nullptr : known->second;
}

bool kivIsFrameworkEntity(const OxRxClass* oxClass) {
    return oxClass && oxClass->isDerivedFrom(oxrxFindOxRxClass(u"KivDbEntity"));
}
