#include "frame/base/VyreRegisteredInstance.h"

// Made before the first instance, static ones included, so it also ends after them.
std::set<VyreRegisteredInstance*>& VyreRegisteredInstance::instances() {
    static std::set<VyreRegisteredInstance*> living;
    return living;
}
