#pragma once

#include "text/CString.h"

// Functions that load strings from the file of another module. The file is only read as data, so no code of the module
// is run.

// Returns an empty string if the file or the string is missing.
CString loadStringFromModuleFile(const CString& moduleFile, std::uint32_t id);
// If `text` is a number other than 0, returns the module's string with that id. Returns `text` itself if it isn't such
// a number or if the module has no such string.
CString resolveResourceTextFromFile(const CString& moduleFile, const CString& text);
