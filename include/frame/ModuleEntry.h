#pragma once

#include <memory>

#include "frame/VyreAppMox.h"
#include "framework/KivEntryPoint.h"
#include "machine/ExtensionModule.h"

// What the host calls in a module's library by name. Each module has it in one source file:
//
//     class RoadSignsApp : public VyreModuleApp {
//         RoadSignsApp(void* moduleHandle, void* extensionState);
//     …
//     VYRE_DEFINE_MODULE(RoadSignsApp)
//
// The application object lives while the library is attached.
template <class Application>
class VyreModuleEntry {
public:
    // `reason`: 1 the library has come, 0 it is about to go; others are threads that start and end. 0 fails the load.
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
