#include "frame/VyreModuleApp.h"

#include "dbobject/base/VyreProtocolExtensionManager.h"
#include "frame/ModuleAttributes.h"
#include "properties/VyreDynamicPropertiesManager.h"

Quarn::ErrorStatus VyreModuleApp::init() {
    if (const auto status = VyreAppMox::init()) return status;
    initAttributesForModule(name());
    return Quarn::eOk;
}

Quarn::ErrorStatus VyreModuleApp::initPhase2() {
    if (const auto status = VyreAppMox::initPhase2()) return status;
    VyreProtocolExtensionManager::addExtensions(name());
    VyreDynamicPropertiesManager::addPropertiesForApp(name());
    return Quarn::eOk;
}

Quarn::ErrorStatus VyreModuleApp::unloadPhase2() {
    VyreDynamicPropertiesManager::removePropertiesForApp(name());
    VyreProtocolExtensionManager::removeExtensions(name());
    return VyreAppMox::unloadPhase2();
}
