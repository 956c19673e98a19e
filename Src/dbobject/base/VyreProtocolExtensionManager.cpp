#include "dbobject/base/VyreProtocolExtensionManager.h"

#include "frame/base/ApplicationManagers.h"
#include "runtime/UnloadingModule.h"

using Manager = VyreProtocolExtensionManager;

namespace {

struct Managers {
    ApplicationManagers<Manager> registeredManagers;
    std::vector<Manager*> attached;
};

}  // namespace

// Returns the lists of all managers. They are created by the constructor of the first manager, so they are destroyed
// after all managers.
static Managers& managers() {
    static Managers all;
    return all;
}

Manager::VyreProtocolExtensionManager(const CString& application) : application_(application) {
    managers().registeredManagers.add(application_, this);
}

Manager::~VyreProtocolExtensionManager() {
    if (attached_) detachFrom(host_, extension_);  // destroyed without having been detached
    managers().registeredManagers.remove(application_, this);
    std::erase(managers().attached, this);
}

void Manager::attachTo(OxRxClass* host, const OxRxClass* extension, std::unique_ptr<OxRxObject> answer) {
    if (!host || !extension) return;
    managers().attached.push_back(this);
    host_ = host;
    extension_ = extension;
    extensionObject_ = answer.get();
    former_.reset(host->addX(extension, answer.release()));
    attached_ = true;
}

void Manager::detachFrom(OxRxClass* host, const OxRxClass* extension) {
    if (!host || !extension) return;
    attached_ = false;
    std::erase(managers().attached, this);
    const auto newer =
        std::ranges::find(managers().attached, extensionObject_, [](const Manager* m) { return m->former_.get(); });
    if (newer != managers().attached.end())
        (*newer)->former_ = std::move(former_);
    else if (host->queryX(extension) == extensionObject_)
        delete host->addX(extension, former_.release());
}

void Manager::addExtensions(const CString& application) {
    managers().registeredManagers.callEach(application, [](Manager& manager) { manager.attach(); });
}

void Manager::removeExtensions(const CString& application) {
    managers().registeredManagers.release(application, [](Manager& manager) { manager.detach(); });
}

// If a module is unloaded without detaching its protocol extensions, detach them here. This restores the extensions
// that they had replaced.
static const OnModuleUnload forget([&all = managers()](const UnloadingModule& module) {
    for (Manager* const manager : std::vector(all.attached))
        if (module.has(manager)) manager->detach();
});
