#include "frame/VyreAppMox.h"

#include "Utils/ModuleText.h"
#include "database/OxDbDatabase.h"
#include "database/OxTransactionManager.h"
#include "frame/base/ServiceKey.h"
#include "frame/base/VyreBaseServices.h"
#include "frame/base/VyreUndoDisabler.h"
#include "framework/KivBaseServices.h"
#include "framework/KivDisplayRegistry.h"
#include "host/OxDbHostApplicationServices.h"
#include "machine/Machine.h"
#include "machine/ModuleTable.h"
#include "settings/classes/VyreDbClassNode.h"

VYRE_DEFINE_CLASS(VyreAppMox, KivAppMox)

static CString pathOf(void* moduleHandle) {
    const Module* module = Machine::current().modules.module(moduleHandle);
    return module ? module->path : CString();
}

static std::vector<CString> subKeys(const CString& path) {
    std::vector<CString> names;
    const RegistryKey key = Machine::current().registry.openKey(HKEY_CURRENT_USER, path);
    for (int i = 0; const auto name = key ? key.subKey(i) : std::nullopt; ++i) names.push_back(*name);
    return names;
}

VyreAppMox::VyreAppMox(const CString& name, void* moduleHandle, void* extensionState, const CString& moduleName)
    : KivAppMox(name, moduleHandle, extensionState, moduleName.IsEmpty() ? pathOf(moduleHandle) : moduleName) {}

void VyreAppMox::addResourceModules(std::vector<CString>& names) {
    names.push_back(u"KivBase80");
    names.push_back(vyreResourceModule);
}

void VyreAppMox::createClassNodesAndStamp(OxDbDatabase* drawing) {
    if (!drawing) return;
    TransactionScope transaction(drawing->transactions());
    {
        const VyreUndoDisabler undoOff(drawing);
        VyreDbClassNode::createClassNodes(drawing);
        if (VyreBaseServices* const services = getVyreBaseServices()) services->stampDatabase(drawing, moduleHandle());
    }
    transaction.end();
}

Quarn::ErrorStatus VyreAppMox::stampWorkingDatabase() {
    const Quarn::ErrorStatus status = KivAppMox::stampWorkingDatabase();
    createClassNodesAndStamp(oxdbWorkingDatabase());
    return status;
}

Quarn::ErrorStatus VyreAppMox::unloadPhase2() {
    static ServiceKey framework(u"KivBaseServices");
    return framework.find<KivBaseServices>() ? KivAppMox::unloadPhase2() : Quarn::eOk;
}

void VyreAppMox::registerDisplayRepresentations() {
    ensureDisplayRepresentationsKey();
    readDisplayRepresentations(displayRepresentations_);
    for (const auto& [oxClass, names] : displayRepresentations_) kivRegisterDisplay(oxClass, names);
}

void VyreAppMox::unregisterDisplayRepresentations() {
    for (const auto& [oxClass, names] : displayRepresentations_) kivUnregisterDisplay(oxClass);
    displayRepresentations_.clear();
}

void VyreAppMox::readDisplayRepresentations(KivDisplayNames& names) {
    const CString path = registryPath() + u"\\DisplayRepresentations";
    for (const CString& className : subKeys(path))
        if (OxRxClass* oxClass = oxrxFindOxRxClass(className))
            names.try_emplace(oxClass, subKeys(path + u"\\" + className));
}
