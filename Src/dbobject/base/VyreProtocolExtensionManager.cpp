#include "dbobject/base/VyreProtocolExtensionManager.h"

#include "frame/base/ApplicationManagers.h"

using Managers = ApplicationManagers<VyreProtocolExtensionManager>;

static Managers& managers() {
    static Managers all;
    return all;
}

VyreProtocolExtensionManager::VyreProtocolExtensionManager(const CString& application) : application_(application) {
    managers().add(application_, this);
}

VyreProtocolExtensionManager::~VyreProtocolExtensionManager() {
    managers().remove(application_, this);
}

void VyreProtocolExtensionManager::addExtensions(const CString& application) {
    managers().callEach(application, [](VyreProtocolExtensionManager& manager) { manager.attach(); });
}

void VyreProtocolExtensionManager::removeExtensions(const CString& application) {
    managers().release(application, [](VyreProtocolExtensionManager& manager) { manager.detach(); });
}
