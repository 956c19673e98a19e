#pragma once

#include <optional>
#include <vector>

#include "machine/VyreFilename.h"

// What the user's profile says about source drawings, read once for the process.
struct SearchFolders {
    CString profileKey;
    // In the order of looking.
    std::optional<std::vector<VyreFilename>> folders;
};
SearchFolders& searchFolders();
