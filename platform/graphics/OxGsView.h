#pragma once

#include <cstdint>
#include <vector>

#include "geometry/OxGePoint2d.h"

// A view on the screen: the part of the world that it shows, and the switch for highlighting what is under the cursor.
class OxGsView {
public:
    class HighlightController {
    public:
        enum Code : std::uint32_t { kOff = 0x80000001, kOn = 0x80000002 };
        void send(std::uint32_t code) { codes.push_back(code); }
        std::vector<std::uint32_t> codes;  // all codes that were sent
    };
    HighlightController& highlightController() { return highlightController_; }

    // The corners are in drawing units.
    void viewportCorners(OxGePoint2d& low, OxGePoint2d& high) const {
        low = lowerLeft;
        high = upperRight;
    }
    OxGePoint2d lowerLeft, upperRight;

private:
    HighlightController highlightController_;
};
