#include "projects/VyreRefreshCallbackOriginator.h"

static int muteCount = 0;

VyreRefreshCallbackOriginator::Callbacks& VyreRefreshCallbackOriginator::agents() {
    static Callbacks all;
    return all;
}

void VyreRefreshCallbackOriginator::MuteNotifications() {
    ++muteCount;
}

int VyreRefreshCallbackOriginator::UnmuteNotifications() {
    return muteCount > 0 ? --muteCount : 0;
}

void VyreRefreshCallbackOriginator::RemoveCallback(const VyreRefreshCallback* callback) {
    std::erase_if(callbacks_, [callback](const auto& own) { return own.expired() || own.lock().get() == callback; });
}

void VyreRefreshCallbackOriginator::NotifyAgents(int change) {
    if (muteCount > 0) return;
    Callbacks told = callbacks_;  // they may come and go meanwhile
    if (tellsAgents()) told.insert(told.end(), agents().begin(), agents().end());
    for (const auto& callback : told)
        if (const auto alive = callback.lock()) alive->refresh(*this, change);
}
