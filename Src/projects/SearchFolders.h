#pragma once

#include <optional>
#include <vector>

#include "machine/VyreFilename.h"

// The user's search folders for source drawings. They are read from the user's profile once for the process.
struct SearchFolders {
    CString profileKey;
    // In the order in which they are searched. Has no value until they have been read.
    std::optional<std::vector<VyreFilename>> folders;
};
SearchFolders& searchFolders();
