#include "palette/ClassTable.h"

#include <map>

#include "runtime/UnloadingModule.h"

namespace {

struct Class {
    CString programId;
    std::function<IUnknown*()> factory;
};

std::map<GUID, Class>& classes() {
    static std::map<GUID, Class> table;
    return table;
}

}  // namespace

void registerClass(const GUID& classId, const CString& programId, std::function<IUnknown*()> factory) {
    classes()[classId] = {programId, std::move(factory)};
}

static const OnModuleUnload forget([&table = classes()](const UnloadingModule& module) {
    std::erase_if(table, [&](const auto& entry) { return module.has(entry.second.factory); });
});

void unregisterComClass(const GUID& classId) {
    classes().erase(classId);
}

HRESULT CoCreateInstance(const GUID& classId, const GUID& interfaceId, void** object) {
    *object = nullptr;
    const auto found = classes().find(classId);
    if (found == classes().end()) return REGDB_E_CLASSNOTREG;
    IUnknown* const made = found->second.factory();
    if (!made) return E_OUTOFMEMORY;
    made->AddRef();
    const HRESULT result = made->QueryInterface(interfaceId, object);
    made->Release();
    return result;
}

HRESULT ProgIDFromCLSID(const GUID& classId, CString& programId) {
    const auto found = classes().find(classId);
    if (found == classes().end()) return REGDB_E_CLASSNOTREG;
    programId = found->second.programId;
    return S_OK;
}

std::optional<GUID> classIdOfText(TextView text) {
    if (text.starts_with(u'{')) {
        const GUID classId = guidOfText(text);
        return classId == GUID() ? std::nullopt : std::optional(classId);
    }
    for (const auto& [classId, entry] : classes())
        if (entry.programId.CompareNoCase(text) == 0) return classId;
    return {};
}
