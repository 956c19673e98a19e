#pragma once

#include <string_view>

#include "machine/VyreFilename.h"

// Functions about the process that runs this module: its program, its loaded modules and its user.

// Returns an empty path if the system can't determine it.
VyreFilename getHostExecutablePath();
// Returns the registry key of the running host, below HKEY_LOCAL_MACHINE. If several hosts are installed, it is the one
// whose installation folder contains this program. The key is kept after it was found once.
const CString& getHostRegistryRoot();
// Does the same, but always reads the registry again.
CString findHostRegistryRoot();
// Returns whether the host is its edition for landscape design. This is determined only once.
bool isProductHostInstallation();
// Returns whether the process isn't the host itself, but the program "AddInProcess", which runs add-ins of other
// products.
bool isAddInProcess();

// Return the path and the folder of a loaded module, or an empty string if it isn't loaded. To get the folder, as many
// characters as `module` has are removed from the end of the path. So the folder ends with "\" if `module` is the plain
// file name.
CString getModuleFilePath(const CString& module);
CString getModuleFolder(const CString& module);
// Returns the address of a function in the host's core library, or null if that library isn't loaded from the host's
// installation folder.
void* findCoreSymbol(std::string_view name);

// Returns an empty string if the system can't determine the name.
CString getWindowsUserName();
