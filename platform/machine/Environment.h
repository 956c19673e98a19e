#pragma once

#include <map>
#include <optional>

#include "text/CString.h"

// Environment variables by name, ignoring case. Values that were set here override those of the process.
class Environment {
public:
    std::optional<CString> get(TextView name) const;
    // Sets a variable here; the process's own variables don't change. Without a value, the variable is hidden.
    void set(TextView name, std::optional<CString> value);

    // Replaces each %NAME% with the variable's value. Unknown names and a single "%" are left unchanged. The inserted
    // values aren't expanded again.
    CString expand(TextView text) const;

private:
    std::map<CString, std::optional<CString>> overlay_;  // by lower-case name
};
