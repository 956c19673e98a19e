#pragma once

#include <optional>

#include "machine/ModuleTable.h"

// What the class library knows about a module between the module's start and its end.
struct ExtensionModule {
    ModuleHandle handle = nullptr;
};

// Stores the module's handle. Fails if a test has cleared `ModuleTable::canStartExtensions`.
bool startExtensionModule(ExtensionModule& module, ModuleHandle handle);
void endExtensionModule(ExtensionModule& module);

// Each module must hold one of these objects while it is loaded. The object does nothing here.
class ExtensionLibrary {
public:
    explicit ExtensionLibrary(ExtensionModule&) {}
};

// `probeLoaderLock` returns whether this thread holds the loader lock, which the system takes while it loads or unloads
// a library. `startLoaderLockProbe` must be called once before. Both can fail: they return false or no value.
bool startLoaderLockProbe();
std::optional<bool> probeLoaderLock();
