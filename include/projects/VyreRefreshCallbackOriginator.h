#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "runtime/UnloadingModule.h"

class VyreRefreshCallbackOriginator;

// Is notified when projects, or data that belong to them, have changed. Code that shows projects implements this class.
class VyreRefreshCallback {
public:
    virtual ~VyreRefreshCallback() = default;
    virtual void refresh(VyreRefreshCallbackOriginator& originator, int change) = 0;
};

// Base class of objects that notify callbacks of their changes. The callers own the callbacks. A callback that no
// longer exists is skipped.
class VyreRefreshCallbackOriginator {
public:
    using Callbacks = std::vector<std::weak_ptr<VyreRefreshCallback>>;
    enum Change : int { kProjectListChanged = 3 };

    virtual ~VyreRefreshCallbackOriginator() = default;
    virtual void Notify(int change) { NotifyAgents(change); }
    virtual void AddCallback(const std::shared_ptr<VyreRefreshCallback>& callback);
    virtual void RemoveCallback(const VyreRefreshCallback* callback);
    virtual void NotifyAgents(int change);
    // If this returns a value other than 0, `NotifyAgents` also notifies the callbacks in `agents()`.
    virtual int notifiesAgents() const { return 0; }

    // Callbacks for the changes of all originators whose `notifiesAgents` doesn't return 0.
    static Callbacks& agents();

    // No callbacks are notified while the counter is above 0. `UnmuteNotifications` returns the new counter.
    static void MuteNotifications();
    static int UnmuteNotifications();

private:
    Callbacks callbacks_;
    std::optional<OnModuleUnload> forget_;  // created together with the first callback
};
