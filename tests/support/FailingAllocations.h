#pragma once

#include <gtest/gtest.h>

#include "support/Allocations.h"

// Tests that some work handles failed allocations, for each of its allocations in turn:
//
//     failEachAllocation([&](auto&& fail) {
//         const bool hasFailed = fail([&] { isDone = change(); });
//         EXPECT_TRUE(isDone || hasFailed);
//     });
//
// Calls `round` with a function, here named `fail`. That function runs the work, makes the next allocation in it fail,
// and returns whether the work has reached this allocation. This is repeated until no allocation is left: first for the
// common heap, then for drawing objects. Returns the number of rounds.
//
// Like Allocations.h, this header can only be included in one source file of a program.
template <class Round>
int failEachAllocation(Round&& round) {
    int rounds = 0;
    for (const bool ofObjects : {false, true}) {
        bool hasFailed = true;
        for (int call = 1; hasFailed && !testing::Test::HasFailure(); ++call, ++rounds) {
            SCOPED_TRACE((ofObjects ? "object " : "allocation ") + std::to_string(call));
            hasFailed = false;
            round([&](auto&& work) { return hasFailed = runWithFailingAllocation({call, ofObjects}, work).hasFailed; });
        }
    }
    return rounds;
}
