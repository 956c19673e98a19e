#include "dbobject/base/VyreProtocolExtensionManager.h"

#include "frame/base/ApplicationManagers.h"
#include "runtime/LeavingModule.h"

using Manager = VyreProtocolExtensionManager;
using Managers = ApplicationManagers<Manager>;

static Managers& managers() {
    static Managers all;
    return all;
}

static std::vector<Manager*>& attachedManagers() {
    static std::vector<Manager*> all;
    return all;
}

Manager::VyreProtocolExtensionManager(const CString& application) : application_(application) {
    managers().add(application_, this);
}

Manager::~VyreProtocolExtensionManager() {
    managers().remove(application_, this);
    std::erase(attachedManagers(), this);
}

void Manager::attachTo(OxRxClass* host, const OxRxClass* extension, std::unique_ptr<OxRxObject> answer) {
    if (!host || !extension) return;
    attachedManagers().push_back(this);
    answer_ = answer.get();
    former_.reset(host->addX(extension, answer.release()));
    attached_ = true;
}

void Manager::detachFrom(OxRxClass* host, const OxRxClass* extension) {
    if (!host || !extension) return;
    attached_ = false;
    std::erase(attachedManagers(), this);
    const auto newer =
        std::ranges::find(attachedManagers(), answer_, [](const Manager* m) { return m->former_.get(); });
    if (newer != attachedManagers().end())
        (*newer)->former_ = std::move(former_);
    else if (host->queryX(extension) == answer_)
        delete host->addX(extension, former_.release());
}

void Manager::addExtensions(const CString& application) {
    managers().callEach(application, [](Manager& manager) { manager.attach(); });
}

void Manager::removeExtensions(const CString& application) {
    managers().release(application, [](Manager& manager) { manager.detach(); });
}

// What it had replaced comes back, as with one that is detached in time.
static const WhenModuleLeaves forget([](const LeavingModule& module) {
    for (Manager* const manager : std::vector(attachedManagers()))
        if (module.has(manager)) manager->detach();
});
