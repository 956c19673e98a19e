#pragma once

#include <cstdint>

// Placeholder for two classes of the framework whose objects modules only create and pass on. It stores the arguments
// with which it was created.
struct KivStandIn {
    std::int64_t argument;
    int number;
    bool first, second;
};
struct KivStandInA : KivStandIn {};
struct KivStandInB : KivStandIn {};
