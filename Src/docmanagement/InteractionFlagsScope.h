#pragma once

#include "docmanagement/VyreStovraManager.h"
#include "runtime/ScopedValue.h"

// The module asks on its own: the add-in leaves the user in peace until the scope ends.
class InteractionFlagsScope : ScopedValue<VyreStovraManager::Interaction> {
public:
    explicit InteractionFlagsScope(VyreStovraManager& manager,
                                   const VyreStovraManager::Interaction& interaction = {false, false, false})
        : ScopedValue(manager.interaction_, interaction) {}
};
