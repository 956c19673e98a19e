#pragma once

#include "frame/VyreModuleApp.h"

// Also names the texts of the module.
inline constexpr char16_t roadSignsModule[] = u"RoadSigns130";

// Puts some signs into each new drawing.
class RoadSignsApp : public VyreModuleApp {
public:
    RoadSignsApp(void* moduleHandle, void* extensionState)
        : VyreModuleApp(roadSignsModule, moduleHandle, extensionState, u"RoadSigns") {}

    Quarn::ErrorStatus initPhase2() override;
    Quarn::ErrorStatus unloadPhase2() override;
    void onDrawingOpened(OxDbDatabase* drawing, int flag) override;
};
