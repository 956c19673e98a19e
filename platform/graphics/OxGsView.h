#pragma once

#include <cstdint>
#include <vector>

#include "geometry/OxGePoint2d.h"

// A view on the screen: what part of the world it shows, and the switch of its hover highlighting.
class OxGsView {
public:
    class HighlightController {
    public:
        enum Code : std::uint32_t { kOff = 0x80000001, kOn = 0x80000002 };
        void send(std::uint32_t code) { codes.push_back(code); }
        std::vector<std::uint32_t> codes;  // all that were sent
    };
    HighlightController& highlightController() { return highlightController_; }

    // In drawing units.
    void viewportCorners(OxGePoint2d& low, OxGePoint2d& high) const {
        low = lowerLeft;
        high = upperRight;
    }
    OxGePoint2d lowerLeft, upperRight;

private:
    HighlightController highlightController_;
};
