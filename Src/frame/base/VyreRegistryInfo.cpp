#include "frame/base/VyreRegistryInfo.h"

#include "host/OxDbHostApplicationServices.h"
#include "machine/Environment.h"
#include "machine/Machine.h"

const CString& VyreRegistryInfo::getUserProductRootKey() {
    static CString root;
    if (const auto* host = oxdbHostApplicationServices(); host && root.IsEmpty())
        root = host->userRegistryProductRootKey;
    return root;
}

// Returns no value if the key doesn't contain one with this name.
static std::optional<CString> expandedText(const RegistryKey& key, const CString& name) {
    std::uint32_t type = 0, size = 0;
    if (!key.queryValue(name, &type, nullptr, size)) return {};
    const CString text = key.text(name).value_or(CString());
    return type == REG_EXPAND_SZ ? Machine::current().environment.expand(text) : text;
}

CString VyreRegistryInfo::getString(const CString& subKey, const CString& name, const CString& defaultText,
                                    bool writeDefault) {
    const int ownScope = scope();
    setScope(userScope);
    const RegistryKey usersKey = open(RegistryAccess::Read, subKey);
    setScope(ownScope);

    if (const auto text = expandedText(usersKey, name)) return *text;
    if (const auto text = expandedText(open(RegistryAccess::Read, subKey), name)) return *text;
    if (writeDefault) KivRegistryInfo::writeDefault(name, defaultText, subKey);
    return defaultText;
}
