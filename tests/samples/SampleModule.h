#pragma once

#include "machine/Paths.h"
#include "support/BuiltFile.h"
#include "support/DrawingTest.h"

// Loads the sample module once for all tests.
inline void loadRoadSigns() {
    static const auto status = host().loadModule(fromMachinePath(builtFile("RoadSigns.mox")));
    ASSERT_EQ(status, Quarn::eOk);
}

// Loads the module without which the property palette can't change anything.
inline void loadObjectProperties() {
    static const auto status = host().loadModule(fromMachinePath(builtFile("ObjectProperties.mox")));
    ASSERT_EQ(status, Quarn::eOk);
}
