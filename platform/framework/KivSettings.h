#pragma once

#include <cstdint>

#include "text/CString.h"

// The settings that a user keeps for all applications, by section and name. A value that is missing or of another type
// gives the default.
class KivSettings {
public:
    bool readBool(TextView section, TextView name, bool defaultValue) const;
    std::int32_t readInt(TextView section, TextView name, std::int32_t defaultValue) const;
    CString readText(TextView section, TextView name, TextView defaultValue) const;

    // The section's key below the user's root.
    static CString keyOf(TextView section);
};

// The framework's place in the registry, below the user's root: "…\KIV\" + name.
CString kivRegistryKey(TextView name);
