// What the host calls in the module's library by name.

#include <memory>

#include "frame/KivCvBaseApp.h"
#include "framework/KivEntryPoint.h"
#include "machine/ExtensionModule.h"

void* moduleInstanceHandle = nullptr;

namespace {

ExtensionModule extension;
std::unique_ptr<KivCvBaseApp> application;

}  // namespace

KivCvBaseApp* getKivCvBaseApp() {
    return application.get();
}

// `reason`: 1 the library is attached, 0 it is about to go, others are threads that start and end. 0 fails the load.
extern "C" int oxrxLibraryEntry(void* handle, std::uint32_t reason, void*) {
    if (reason == 1) {
        if (!startExtensionModule(extension, handle)) return 0;
        moduleInstanceHandle = handle;
        application = std::make_unique<KivCvBaseApp>(handle, &extension);
    } else if (reason == 0) {
        application.reset();
        endExtensionModule(extension);
        moduleInstanceHandle = nullptr;
    }
    return 1;
}

extern "C" int oxrxEntryPoint(std::uint32_t message, void* packet) {
    return kivEntryPoint(*application, message, packet);
}

// Major version in the high half.
extern "C" std::uint32_t oxrxGetApiVersion() {
    return 0x180000;
}
