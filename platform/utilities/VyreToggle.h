#pragma once

#include <cstdint>

// Something that can be on or off. Such objects are held by value, so they are never deleted through this base class.
class VyreToggle {
public:
    VyreToggle() = default;
    virtual bool isOn() const = 0;

protected:
    ~VyreToggle() = default;
};

// Features that are switched off in the shipped product. Each feature has its own enum, whose values are the stages of
// the feature.
class VyreFeatureToggles {
public:
    enum class AFEvaluation : std::int32_t { Tracing = 0, DragSamples = 1 };

    static bool isOn(AFEvaluation stage);
    // For tests: switches a stage on or off.
    static void set(AFEvaluation stage, bool on);
};
