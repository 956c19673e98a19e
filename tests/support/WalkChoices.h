#pragma once

#include <gtest/gtest.h>

#include <cstdlib>

// Tests that do one thing after the other at random: `walk` gets a seed and a number of steps. The first walk that
// fails is the last one. Others than usually are taken with
//
//     WALK_SEED=7       that one alone
//     WALK_COUNT=1000   so many, from there or from the first one on
//     WALK_LENGTH=200   of so many steps
//     WALK_TELL=1       telling of each step
template <class Walk>
void takeWalks(int usualCount, int usualLength, Walk&& walk) {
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
