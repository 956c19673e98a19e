#pragma once

#include "machine/VyreFilename.h"

// Kept for the process. The working folder is empty until somebody asks for it, and again when a connection starts or
// ends, so that the next one who asks looks into the user's file.
struct WorkingFolderState {
    VyreFilename workingFolder;
    VyreFilename managementFolder;  // below that for roaming data, with "\" at the end
    bool isFromServer = false;
};
WorkingFolderState& workingFolderState();

// "$" in place of the folder, wherever that stands; exact case. An empty folder replaces nothing.
CString withoutWorkingFolder(CString text, const VyreFilename& folder);
// The working folder; whether it's a known one doesn't matter.
VyreFilename anyWorkingFolder();
