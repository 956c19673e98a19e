#include "frame/base/ResourceClassInfoRegistry.h"

ResourceClassInfoRegistry& getResourceClassInfoRegistry() {
    static ResourceClassInfoRegistry registry;
    return registry;
}

void releaseResourceClassInfoRegistry() {
    getResourceClassInfoRegistry() = {};
}

ResourceClassInfoRegistry::Records& fileResourceClassInfo(const CString& resourceModule, const KivClassRecord* record) {
    auto& records = getResourceClassInfoRegistry().records[resourceModule];
    records.push_back(record);
    return records;
}
