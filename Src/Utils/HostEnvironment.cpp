#include "Utils/HostEnvironment.h"

#include "host/OxDbHostApplicationServices.h"
#include "machine/Machine.h"
#include "machine/ModuleTable.h"
#include "machine/Registry.h"

static CString machineProductKey() {
    const auto* host = oxdbHostApplicationServices();
    return host ? host->machineRegistryProductRootKey : CString();
}

VyreFilename getHostExecutablePath() {
    return VyreFilename(Machine::current().modules.host().path);
}

const CString& getHostRegistryRoot() {
    static CString root;
    if (root.IsEmpty()) root = findHostRegistryRoot();
    return root;
}

CString findHostRegistryRoot() {
    const CString hosts = u"SOFTWARE\\Vantoro\\Quarnix\\R24.3";
    const RegistryKey key = Machine::current().registry.openKey(HKEY_LOCAL_MACHINE, hosts);
    if (!key) return {};
    const VyreFilename folder = getHostExecutablePath().folder();
    for (int i = 0; const auto name = key.subKey(i); ++i) {
        const CString candidate = hosts + u"\\" + *name;
        const auto location = Machine::current().registry.text(HKEY_LOCAL_MACHINE, candidate, u"Location");
        if (location && folder.isSamePath(VyreFilename(*location))) return candidate;
    }
    return machineProductKey();
}

bool isProductHostInstallation() {
    static const bool isProductHost =
        Machine::current().registry.number(HKEY_LOCAL_MACHINE, machineProductKey(), u"NOVULandvista").value_or(0) != 0;
    return isProductHost;
}

bool isAddInProcess() {
    return getHostExecutablePath().stem().CompareNoCase(u"AddInProcess") == 0;
}

CString getModuleFilePath(const CString& module) {
    const ModuleTable& modules = Machine::current().modules;
    const ModuleHandle handle = modules.find(module);
    return handle ? modules.module(handle)->path : CString();
}

CString getModuleFolder(const CString& module) {
    const CString path = getModuleFilePath(module);
    return path.Left(path.GetLength() - module.GetLength());
}

void* findCoreSymbol(std::string_view name) {
    const auto folder =
        Machine::current().registry.text(HKEY_LOCAL_MACHINE, machineProductKey() + u"\\Directories", u"INSTALLDIR");
    if (!folder || folder->IsEmpty()) return nullptr;
    const ModuleTable& modules = Machine::current().modules;
    const ModuleHandle core = modules.find(VyreFilename(*folder).append(u"oxcore.dll"));
    return core ? modules.symbol(core, name) : nullptr;
}

CString getWindowsUserName() {
    return Machine::current().userName.value_or(CString());
}
