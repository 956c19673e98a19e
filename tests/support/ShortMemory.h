#pragma once

#include <gtest/gtest.h>

#include "support/Allocations.h"

// Work that runs out of memory, at each allocation in turn:
//
//     failEach([&](auto&& fail) {
//         const bool hasFailed = fail([&] { isDone = change(); });
//         EXPECT_TRUE(isDone || hasFailed);
//     });
//
// Calls `round` until it meets no failure, first of the common heap, then of objects. Work that it hands to its
// argument is what runs out of memory; that answers whether it did. Answers the number of rounds.
//
// Like Allocations.h, to be included in one source file of a program.
template <class Round>
int failEach(Round&& round) {
    int rounds = 0;
    for (const bool ofObjects : {false, true}) {
        bool hasFailed = true;
        for (int call = 1; hasFailed && !testing::Test::HasFailure(); ++call, ++rounds) {
            SCOPED_TRACE((ofObjects ? "object " : "allocation ") + std::to_string(call));
            hasFailed = false;
            round([&](auto&& work) { return hasFailed = runShortOfMemory({call, ofObjects}, work).hasFailed; });
        }
    }
    return rounds;
}
