/*
 * Defines the module's entry object, which owns the application, and gives access to that
 * application.
 */
#include "frame/ModuleEntry.h"

#include "frame/KivCvBaseApp.h"

VYRE_DEFINE_MODULE(KivCvBaseApp)

KivCvBaseApp* getKivCvBaseApp() {
    return moduleEntry.application.get();
}
