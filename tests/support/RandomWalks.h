#pragma once

#include <gtest/gtest.h>

#include <cstdlib>

// Runs a test that makes random changes. `walk` gets the seed of the random numbers and the number of steps. The test
// ends after the first seed with a failure. Environment variables select other seeds than usual:
//
//     WALK_SEED=7       run only this seed
//     WALK_COUNT=1000   run so many seeds, starting with WALK_SEED or 1
//     WALK_LENGTH=200   number of steps for each seed
//     WALK_TELL=1       print each step
template <class Walk>
void runWalks(int usualCount, int usualLength, Walk&& walk) {
    const auto choice = [](const char* name, int usual) {
        const char* const chosen = std::getenv(name);
        return chosen ? std::atoi(chosen) : usual;
    };
    const int first = choice("WALK_SEED", 1), length = choice("WALK_LENGTH", usualLength);
    const int end = first + choice("WALK_COUNT", std::getenv("WALK_SEED") ? 1 : usualCount);
    for (int seed = first; seed < end && !testing::Test::HasFailure(); ++seed) {
        SCOPED_TRACE(testing::Message() << "WALK_SEED=" << seed);
        walk(static_cast<unsigned>(seed), length);
    }
}
