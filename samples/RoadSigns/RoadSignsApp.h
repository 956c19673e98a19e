#pragma once

#include "frame/VyreModuleApp.h"

// The module's name. The file with its strings has the same name.
inline constexpr char16_t roadSignsModule[] = u"RoadSigns130";

// The application object of the sample module. It adds some signs to each new drawing.
class RoadSignsApp : public VyreModuleApp {
public:
    RoadSignsApp(void* moduleHandle, void* extensionState)
        : VyreModuleApp(roadSignsModule, moduleHandle, extensionState, u"RoadSigns") {}

    Quarn::ErrorStatus initPhase2() override;
    Quarn::ErrorStatus unloadPhase2() override;
    void onDrawingOpened(OxDbDatabase* drawing, int flag) override;
};
