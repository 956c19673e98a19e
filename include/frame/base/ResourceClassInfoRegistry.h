#pragma once

#include <map>
#include <vector>

#include "framework/KivClassRecord.h"
#include "text/CString.h"

// The class records of this module, grouped by resource module, in the order of their registration. The product's other
// modules read this.
struct ResourceClassInfoRegistry {
    using Records = std::vector<const KivClassRecord*>;

    std::map<CString, Records> records;
    bool builtInAtomsRegistered = false;
};

ResourceClassInfoRegistry& getResourceClassInfoRegistry();
// Empties the registry.
void releaseResourceClassInfoRegistry();

// Registers a record and returns the list to which it was added.
ResourceClassInfoRegistry::Records& fileResourceClassInfo(const CString& resourceModule, const KivClassRecord* record);
