#pragma once

#include <string_view>

#include "machine/VyreFilename.h"

// The host process: its program, its modules and its user.

// Empty when the machine can't say.
VyreFilename getHostExecutablePath();
// The host's own key in the machine's registry, kept once it is known: of several installed hosts the one that this
// program belongs to.
const CString& getHostRegistryRoot();
// As the machine is now.
CString findHostRegistryRoot();
// Whether this is the host's edition for landscape work. Asked once.
bool isProductHostInstallation();
// A program that runs other products' add-ins in the host's place.
bool isAddInProcess();

// Of a loaded module; empty for any other. The folder is the path without as many characters as the name has, so with
// its closing "\" when the name is the file's name.
CString getModuleFilePath(const CString& module);
CString getModuleFolder(const CString& module);
// A function of the host's core library; null where that isn't loaded from the host's install folder.
void* findCoreSymbol(std::string_view name);

// Empty when the machine can't say.
CString getWindowsUserName();
