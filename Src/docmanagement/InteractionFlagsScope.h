#pragma once

#include "docmanagement/VyreStovraManager.h"

// The module asks on its own: the add-in leaves the user in peace until the scope ends.
class InteractionFlagsScope {
public:
    explicit InteractionFlagsScope(VyreStovraManager& manager,
                                   const VyreStovraManager::Interaction& interaction = {false, false, false})
        : flags_(manager.interaction_), before_(std::exchange(flags_, interaction)) {}
    ~InteractionFlagsScope() { flags_ = before_; }
    InteractionFlagsScope(const InteractionFlagsScope&) = delete;
    InteractionFlagsScope& operator=(const InteractionFlagsScope&) = delete;

private:
    VyreStovraManager::Interaction& flags_;
    const VyreStovraManager::Interaction before_;
};
