#include "frame/base/VyreRegisteredInstance.h"

// The set is created before the first instance, even if that is a static object. So it is destroyed after all
// instances.
std::set<VyreRegisteredInstance*>& VyreRegisteredInstance::instances() {
    static std::set<VyreRegisteredInstance*> living;
    return living;
}
