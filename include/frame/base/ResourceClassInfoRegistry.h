#pragma once

#include <map>
#include <vector>

#include "framework/KivClassRecord.h"
#include "text/CString.h"

// The module's class records by the resource module that they belong to, in filing order. The product's other modules
// read it.
struct ResourceClassInfoRegistry {
    using Records = std::vector<const KivClassRecord*>;

    std::map<CString, Records> records;
    bool builtInAtomsRegistered = false;
};

ResourceClassInfoRegistry& getResourceClassInfoRegistry();
// Empties the registry.
void releaseResourceClassInfoRegistry();

// Files a record and answers the list that it now stands in.
ResourceClassInfoRegistry::Records& fileResourceClassInfo(const CString& resourceModule, const KivClassRecord* record);
