#pragma once

#include <cstdint>

// Something that is on or off. Held by value, never deleted through this base.
class VyreToggle {
public:
    VyreToggle() = default;
    virtual bool isOn() const = 0;

protected:
    ~VyreToggle() = default;
};

// Features that the product ships switched off. Each is a type of its own whose values are its stages.
class VyreFeatureToggles {
public:
    enum class AFEvaluation : std::int32_t { Tracing = 0, DragSamples = 1 };

    static bool isOn(AFEvaluation stage);
    // For tests.
    static void set(AFEvaluation stage, bool on);
};
