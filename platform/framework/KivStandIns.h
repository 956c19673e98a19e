#pragma once

#include <cstdint>

// Placeholder for two classes of the framework. Modules create objects of these classes and pass them on, but don't use
// them otherwise. The placeholder stores the arguments with which it was created.
struct KivStandIn {
    std::int64_t argument;
    int number;
    bool first, second;
};
struct KivStandInA : KivStandIn {};
struct KivStandInB : KivStandIn {};
