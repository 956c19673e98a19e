#pragma once

#include <memory>

#include "frame/VyreAppMox.h"
#include "framework/KivEntryPoint.h"
#include "machine/ExtensionModule.h"

// The functions that the host finds by name in a module's library. Each module defines them in one of its source files:
//
//     class RoadSignsApp : public VyreModuleApp {
//         RoadSignsApp(void* moduleHandle, void* extensionState);
//     …
//     VYRE_DEFINE_MODULE(RoadSignsApp)
//
// The application object exists as long as the library is attached.
template <class Application>
class VyreModuleEntry {
public:
    // `reason` is 1 after the library was attached, and 0 before it is detached. Other values concern threads and are
    // ignored. Returns 0 if the library can't be used.
    int libraryEntry(void* handle, std::uint32_t reason) {
        if (reason == 1) {
            if (!startExtensionModule(extension_, handle)) return 0;
            moduleInstanceHandle = handle;
            application = std::make_unique<Application>(handle, &extension_);
        } else if (reason == 0) {
            application.reset();
            endExtensionModule(extension_);
            moduleInstanceHandle = nullptr;
        }
        return 1;
    }

    std::unique_ptr<Application> application;

private:
    ExtensionModule extension_;
};

#define VYRE_DEFINE_MODULE(Application)                                                       \
    void* moduleInstanceHandle = nullptr;                                                     \
    static VyreModuleEntry<Application> moduleEntry;                                          \
    extern "C" int oxrxLibraryEntry(void* handle, std::uint32_t reason, void* /*reserved*/) { \
        return moduleEntry.libraryEntry(handle, reason);                                      \
    }                                                                                         \
    extern "C" int oxrxEntryPoint(std::uint32_t message, void* packet) {                      \
        return kivEntryPoint(*moduleEntry.application, message, packet);                      \
    }                                                                                         \
    /* The host's version that the module is built for, the major one in the high half. */    \
    extern "C" std::uint32_t oxrxGetApiVersion() {                                            \
        return 0x180000;                                                                      \
    }
