#pragma once

#include <cstdlib>
#include <ranges>

// Tests that do one thing after the other at random can take other walks than usually:
//
//     WALK_SEED=7       that one alone
//     WALK_COUNT=1000   so many, from there or from the first one on
//     WALK_LENGTH=200   of so many steps
//     WALK_TELL=1       telling of each step
inline int walkChoice(const char* name, int usual) {
    const char* const chosen = std::getenv(name);
    return chosen ? std::atoi(chosen) : usual;
}

inline auto walkSeeds(int usualCount) {
    const int first = walkChoice("WALK_SEED", 1);
    return std::views::iota(first, first + walkChoice("WALK_COUNT", std::getenv("WALK_SEED") ? 1 : usualCount));
}
