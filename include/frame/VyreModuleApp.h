#pragma once

#include "frame/VyreAppMox.h"

// Base class of the application objects of most modules. A module needs no more than this:
//
//     class FencesApp : public VyreModuleApp {
//     public:
//         FencesApp(void* moduleHandle, void* extensionState)
//             : VyreModuleApp(u"Fences130", moduleHandle, extensionState, u"Fences") {}
//     };
//     VYRE_DEFINE_MODULE(FencesApp)  // frame/ModuleEntry.h
//
// `Fences130` is the application's name. The file with the module's strings has the same name: Fences130.strings.
//
// When the module starts, this class starts everything that the module has registered under the application's name:
// attributes (`VyreAttributeInitializer`), palette properties (`VyreDynamicPropertiesManager`) and protocol extensions
// (`VyreProtocolExtensionManager`). At the end, it removes the properties and extensions again. An application object
// that derives from `VyreAppMox` directly has to do this itself.
class VyreModuleApp : public VyreAppMox {
public:
    using VyreAppMox::VyreAppMox;

    Quarn::ErrorStatus init() override;
    Quarn::ErrorStatus initPhase2() override;
    Quarn::ErrorStatus unloadPhase2() override;
};
