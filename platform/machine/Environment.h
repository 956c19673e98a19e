#pragma once

#include <map>
#include <optional>

#include "text/CString.h"

// Environment variables by name, without case: the process's own, and over them what was set here.
class Environment {
public:
    std::optional<CString> get(TextView name) const;
    // No value hides a variable of the process.
    void set(TextView name, std::optional<CString> value);

    // Replaces each %NAME%. Names that aren't set and an unpaired "%" stay; inserted values are not searched again.
    CString expand(TextView text) const;

private:
    std::map<CString, std::optional<CString>> overlay_;  // by lower-case name
};
