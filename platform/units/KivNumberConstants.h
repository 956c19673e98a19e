#pragma once

#include <numbers>

// Constants that the framework publishes. They can be used in static initializers.
struct KivNumberConstants {
    // Added to the numerator of a fraction before it is truncated to a whole number.
    static constexpr double fractionRounding = 0.5;
    // Angles, rotations and directions lie between minus and plus this limit. Convergence angles have their own limit.
    static constexpr double angleLimit = 2 * std::numbers::pi;
    static constexpr double convergenceLimit = std::numbers::pi;
};
