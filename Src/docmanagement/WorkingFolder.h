#pragma once

#include "machine/VyreFilename.h"

// The working folder and related data, stored once for the process. `workingFolder` is read from the user's file when
// it is first needed. It is cleared when a connection starts or ends, so that the file is then read again.
struct WorkingFolderState {
    VyreFilename workingFolder;
    VyreFilename managementFolder;  // relative to the folder for roaming data; ends with "\"
    bool isFromServer = false;
};
WorkingFolderState& workingFolderState();

// Replaces the folder by "$" wherever it occurs in the text. Upper and lower case must match. If `folder` is empty,
// nothing is replaced.
CString replaceWorkingFolderByDollar(CString text, const VyreFilename& folder);
// Returns the working folder, even if it is only the default.
VyreFilename workingFolderOrDefault();
