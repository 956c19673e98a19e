#pragma once

#include <cstdint>

// Stands for two classes whose objects modules only make and pass on: it keeps what it is made with.
struct KivStandIn {
    std::int64_t argument;
    int number;
    bool first, second;
};
struct KivStandInA : KivStandIn {};
struct KivStandInB : KivStandIn {};
