#pragma once

#include "frame/VyreAppMox.h"

// What the application objects of most modules derive from. They need no more than this:
//
//     class FencesApp : public VyreModuleApp {
//     public:
//         FencesApp(void* moduleHandle, void* extensionState)
//             : VyreModuleApp(u"Fences130", moduleHandle, extensionState, u"Fences") {}
//     };
//     VYRE_DEFINE_MODULE(FencesApp)  // frame/ModuleEntry.h
//
// It starts, and takes out at its end, what the module files under the application's name: attributes
// (VyreAttributeInitializer), palette properties (VyreDynamicPropertiesManager) and protocol extensions
// (VyreProtocolExtensionManager). One that derives from VyreAppMox itself does so where it wants to.
class VyreModuleApp : public VyreAppMox {
public:
    using VyreAppMox::VyreAppMox;

    Quarn::ErrorStatus init() override;
    Quarn::ErrorStatus initPhase2() override;
    Quarn::ErrorStatus unloadPhase2() override;
};
