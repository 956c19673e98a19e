#pragma once

#include "docmanagement/VyreStovraManager.h"
#include "runtime/ScopedValue.h"

// Prevents the add-in from asking the user questions until the scope ends. Used when the module, and not the user,
// starts an operation. `interaction` can allow certain questions.
class InteractionFlagsScope : ScopedValue<VyreStovraManager::Interaction> {
public:
    explicit InteractionFlagsScope(VyreStovraManager& manager,
                                   const VyreStovraManager::Interaction& interaction = {false, false, false})
        : ScopedValue(manager.interaction_, interaction) {}
};
