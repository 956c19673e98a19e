#pragma once

#include "machine/Paths.h"
#include "support/DrawingTest.h"

// The sample module, loaded once for all tests.
inline void loadRoadSigns() {
    static const auto status = host().loadModule(fromMachinePath(VYRE_BUILD_FOLDER "/RoadSigns.mox"));
    ASSERT_EQ(status, Quarn::eOk);
}
