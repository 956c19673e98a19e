#pragma once

#include <cstdint>

#include "text/CString.h"

// A user's settings for all applications, by section and name. If a value is missing or has another type, the default
// is returned.
class KivSettings {
public:
    bool readBool(TextView section, TextView name, bool defaultValue) const;
    std::int32_t readInt(TextView section, TextView name, std::int32_t defaultValue) const;
    CString readText(TextView section, TextView name, TextView defaultValue) const;

    // Returns the registry key of the section, below the user's root.
    static CString keyOf(TextView section);
};

// Returns the registry key "…\KIV\" + name, below the user's root. The framework and its applications store their
// values there.
CString kivRegistryKey(TextView name);
