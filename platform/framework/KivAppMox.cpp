#include "framework/KivAppMox.h"

#include "editor/KivDocument.h"
#include "framework/KivSettings.h"
#include "machine/Machine.h"
#include "machine/ModuleTable.h"
#include "runtime/HostRuntime.h"

using Quarn::eOk;
using Quarn::ErrorStatus;

OXRX_DEFINE_MEMBERS(KivAppMox)

namespace {

const HostClasses classes{{u"KivAppMox", u"OxRxService"}};

bool servicesAvailable = true;

std::vector<KivAppMox*>& livingApplications() {
    static auto& all = *new std::vector<KivAppMox*>;
    return all;
}

}  // namespace

bool kivServicesAvailable() {
    return servicesAvailable;
}

void kivSetServicesAvailable(bool available) {
    servicesAvailable = available;
}

KivAppMox::KivAppMox(const CString& name, void* moduleHandle, void* extensionState, const CString& moduleName)
    : name_(name), moduleName_(moduleName), moduleHandle_(moduleHandle), extensionState_(extensionState) {
    livingApplications().push_back(this);
    Machine::current().modules.setStringTable(moduleHandle, name);
}

KivAppMox::~KivAppMox() {
    std::erase(livingApplications(), this);
}

KivAppMox* KivAppMox::find(const CString& name) {
    for (KivAppMox* application : livingApplications())
        if (application->name_ == name) return application;
    return nullptr;
}

KivAppVersion KivAppMox::version() const {
    const Module* module = Machine::current().modules.module(moduleHandle_);
    if (!module || !module->version || !module->version->number) return {};
    const auto [high, low] = *module->version->number;
    const auto part = [](std::uint32_t number) { return static_cast<std::int16_t>(number); };
    return {part(high >> 16), part(high), part(low >> 16), part(low)};
}

const KivSettings& KivAppMox::settings() const {
    static const KivSettings settings;
    return settings;
}

CString KivAppMox::registryPath() const {
    return kivRegistryKey(name_);
}

RegistryKey KivAppMox::registryKey(RegistryAccess access) const {
    Registry& registry = Machine::current().registry;
    registry.createKey(HKEY_CURRENT_USER, registryPath());
    return registry.openKey(HKEY_CURRENT_USER, registryPath(), access);
}

KivAppServices* KivAppMox::appServices() const {
    static KivAppServices services;
    return servicesAvailable && !KivDocumentManager::only().appServicesHidden ? &services : nullptr;
}

ErrorStatus KivAppMox::init() {
    return eOk;
}

ErrorStatus KivAppMox::unload() {
    return eOk;
}

ErrorStatus KivAppMox::stampWorkingDatabase() {
    return eOk;
}

ErrorStatus KivAppMox::freeUnusedLibraries() {
    return eOk;
}

void KivAppMox::addResourceModules(std::vector<CString>&) {}

void KivAppMox::frameworkHook() {}

CString KivAppMox::appName() {
    return name_;
}

void KivAppMox::onDrawingOpened(OxDbDatabase*, int) {}

ErrorStatus KivAppMox::initPhase2() {
    return eOk;
}

ErrorStatus KivAppMox::unloadPhase2() {
    return eOk;
}

void KivAppMox::registerDisplayRepresentations() {}

void KivAppMox::unregisterDisplayRepresentations() {}

bool KivAppMox::frameworkQuery1() {
    return false;
}

bool KivAppMox::frameworkQuery2() {
    return false;
}

void KivAppMox::readDisplayRepresentations(KivDisplayNames&) {}

void KivAppMox::ensureDisplayRepresentationsKey() {}
