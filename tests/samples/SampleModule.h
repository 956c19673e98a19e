#pragma once

#include "machine/Paths.h"
#include "support/BuiltFile.h"
#include "support/DrawingTest.h"

// The sample module, loaded once for all tests.
inline void loadRoadSigns() {
    static const auto status = host().loadModule(fromMachinePath(builtFile("RoadSigns.mox")));
    ASSERT_EQ(status, Quarn::eOk);
}

// What the palette needs to change anything.
inline void loadObjectProperties() {
    static const auto status = host().loadModule(fromMachinePath(builtFile("ObjectProperties.mox")));
    ASSERT_EQ(status, Quarn::eOk);
}
