#include "framework/KivSettings.h"

#include "host/OxDbHostApplicationServices.h"
#include "machine/Machine.h"
#include "machine/Registry.h"

CString kivRegistryKey(TextView name) {
    const auto* services = oxdbHostApplicationServices();
    CString key = services ? services->userRegistryProductRootKey : CString();
    key += u"\\KIV\\";
    key += name;
    return key;
}

CString KivSettings::keyOf(TextView section) {
    CString key = kivRegistryKey(u"Settings\\");
    key += section;
    return key;
}

bool KivSettings::readBool(TextView section, TextView name, bool defaultValue) const {
    return readInt(section, name, defaultValue) != 0;
}

std::int32_t KivSettings::readInt(TextView section, TextView name, std::int32_t defaultValue) const {
    const auto value = Machine::current().registry.number(HKEY_CURRENT_USER, keyOf(section), name);
    return static_cast<std::int32_t>(value.value_or(static_cast<std::uint32_t>(defaultValue)));
}

CString KivSettings::readText(TextView section, TextView name, TextView defaultValue) const {
    return Machine::current().registry.text(HKEY_CURRENT_USER, keyOf(section), name).value_or(CString(defaultValue));
}
