#pragma once

#include <optional>

#include "machine/ModuleTable.h"

// What the class library wants of a module at its start and end.
struct ExtensionModule {
    ModuleHandle handle = nullptr;
};

// Refuses where a test has switched `startsExtensions` of the module table off.
bool startExtensionModule(ExtensionModule& module, ModuleHandle handle);
void endExtensionModule(ExtensionModule& module);

// A module keeps one of these while it's loaded.
class ExtensionLibrary {
public:
    explicit ExtensionLibrary(ExtensionModule&) {}
};

// Whether this thread holds the loader's lock. The probe has to be started once; both steps can fail.
bool startLoaderLockProbe();
std::optional<bool> probeLoaderLock();
