#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "runtime/LeavingModule.h"

class VyreRefreshCallbackOriginator;

// Whoever shows projects, and what belongs to them, hears of changes through this.
class VyreRefreshCallback {
public:
    virtual ~VyreRefreshCallback() = default;
    virtual void refresh(VyreRefreshCallbackOriginator& originator, int change) = 0;
};

// Something whose changes others follow. Callbacks are the callers' own: one that has ended is passed over.
class VyreRefreshCallbackOriginator {
public:
    using Callbacks = std::vector<std::weak_ptr<VyreRefreshCallback>>;
    enum Change : int { kProjectListChanged = 3 };

    virtual ~VyreRefreshCallbackOriginator() = default;
    virtual void Notify(int change) { NotifyAgents(change); }
    virtual void AddCallback(const std::shared_ptr<VyreRefreshCallback>& callback);
    virtual void RemoveCallback(const VyreRefreshCallback* callback);
    virtual void NotifyAgents(int change);
    // Other than 0: the module's agents are told, too.
    virtual int tellsAgents() const { return 0; }

    // Follow all originators that tell them.
    static Callbacks& agents();

    // While the counter is above 0 nobody is told. The second answers the new value.
    static void MuteNotifications();
    static int UnmuteNotifications();

private:
    Callbacks callbacks_;
    std::optional<WhenModuleLeaves> forget_;  // made with the first callback
};
