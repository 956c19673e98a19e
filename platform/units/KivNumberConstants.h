#pragma once

#include <numbers>

// Numbers that the framework publishes. They have their values before any static initialiser runs.
struct KivNumberConstants {
    // Added before the numerator of a fraction is truncated.
    static constexpr double fractionRounding = 0.5;
    // Angles, rotations and directions lie between plus and minus this; convergence angles have a limit of their own.
    static constexpr double angleLimit = 2 * std::numbers::pi;
    static constexpr double convergenceLimit = std::numbers::pi;
};
