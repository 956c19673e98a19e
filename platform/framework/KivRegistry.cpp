#include "framework/KivRegistry.h"

#include "machine/Machine.h"

CString KivRegistryInfo::path(TextView subKey) const {
    CString path = key_;
    path += u'\\';
    path += subKey;
    return path;
}

RegistryKey KivRegistryInfo::open(RegistryAccess access, TextView subKey) const {
    return Machine::current().registry.openKey(root(), path(subKey), access);
}

bool KivRegistryInfo::writeDefault(TextView valueName, TextView text, TextView subKey) const {
    RegistryKey key = Machine::current().registry.createKey(root(), path(subKey));
    return key && key.setText(valueName, text);
}
