#pragma once

#include <cstdint>
#include <vector>

// A view on the screen. Only its hover highlighting can be switched here.
class OxGsView {
public:
    class HighlightController {
    public:
        enum Code : std::uint32_t { kOff = 0x80000001, kOn = 0x80000002 };
        void send(std::uint32_t code) { codes.push_back(code); }
        std::vector<std::uint32_t> codes;  // all that were sent
    };
    HighlightController& highlightController() { return highlightController_; }

private:
    HighlightController highlightController_;
};
