#pragma once

#include "machine/VyreFilename.h"

// Drawings and settings store paths to files in the host's installation folder or in the product's content folder. Such
// a path is stored with "%INSTALL_DIR%" or "%VYRECONTENT_DIR%" instead of the folder, so that it is also valid on other
// machines.

// Determines which content folder replaces "%VYRECONTENT_DIR%".
enum class ContentFolder : std::uint8_t {
    OfUser = 0,     // the folder that the user has set, or else that of the machine
    OfMachine = 1,  // the environment variable VYRECONTENT_DIR, or else "C:"
};

// Replaces a placeholder in the path by its folder if `expand` is set, or else a folder by its placeholder. Only one is
// replaced, at its first occurrence. Returns whether there was one. `result` is the path in any case, with "\" instead
// of "/".
bool substituteContentFolders(TextView path, bool expand, ContentFolder content, CString& result);
// Does the same, but returns false and leaves `result` unchanged if the path is null or a URL.
bool expandContentPath(const char16_t* path, bool expand, ContentFolder content, CString& result);

// Returns the content folder of the machine, which is never empty. It is determined only once.
const CString& getContentRootDirectory();
// Returns the data folder of the framework, or an empty string if the framework isn't installed.
const CString& getKivDataDirectory();
// Returns the content folder that the user has set. Usually there is none, and the result is empty.
CString getToolContentRoot();

// Returns whether the path begins with "http://" or "ftp://".
bool isUrlPath(TextView path);
