/*
 * Passes change notices to weakly held callbacks: those added to one originator and, if it
 * notifies agents, those in a list shared by the whole process. One mute counter, also shared,
 * stops delivery for every originator, and notices raised meanwhile are dropped.
 */
#include "projects/VyreRefreshCallbackOriginator.h"

using Callbacks = VyreRefreshCallbackOriginator::Callbacks;

static int muteCount = 0;

// Removes the module's callbacks. Also removes expired callbacks, because code of the module may be needed to free
// their memory.
static void forgetCallbacks(Callbacks& callbacks, const UnloadingModule& module) {
    std::erase_if(callbacks, [&](const auto& callback) {
        const auto alive = callback.lock();
        return !alive || module.has(alive.get());
    });
}

Callbacks& VyreRefreshCallbackOriginator::agents() {
    static Callbacks all;
    return all;
}
// Calling agents() here builds the list before this object is complete, so the list is destroyed
// after it.
static const OnModuleUnload forgetAgents([&agents = VyreRefreshCallbackOriginator::agents()](
                                             const UnloadingModule& module) { forgetCallbacks(agents, module); });

void VyreRefreshCallbackOriginator::MuteNotifications() {
    ++muteCount;
}

int VyreRefreshCallbackOriginator::UnmuteNotifications() {
    // Stops at zero, so a surplus unmute can't cancel a later mute. After two mutes, the first
    // call returns 1 and delivery stays off.
    return muteCount > 0 ? --muteCount : 0;
}

void VyreRefreshCallbackOriginator::AddCallback(const std::shared_ptr<VyreRefreshCallback>& callback) {
    if (!forget_) forget_.emplace([this](const UnloadingModule& module) { forgetCallbacks(callbacks_, module); });
    callbacks_.push_back(callback);
}

void VyreRefreshCallbackOriginator::RemoveCallback(const VyreRefreshCallback* callback) {
    std::erase_if(callbacks_, [callback](const auto& own) { return own.expired() || own.lock().get() == callback; });
}

void VyreRefreshCallbackOriginator::NotifyAgents(int change) {
    if (muteCount > 0) return;
    Callbacks told = callbacks_;  // a copy, because callbacks may add or remove others
    if (notifiesAgents()) told.insert(told.end(), agents().begin(), agents().end());
    // A callback destroyed earlier in the round is skipped, but one that was merely removed is
    // still told.
    for (const auto& callback : told)
        if (const auto alive = callback.lock()) alive->refresh(*this, change);
}
