#pragma once

#include <cstdlib>
#include <ranges>

// The seeds of a test that takes random steps: so many, or the one that `WALK_SEED` names.
inline auto walkSeeds(int count) {
    const char* const chosen = std::getenv("WALK_SEED");
    const int first = chosen ? std::atoi(chosen) : 0;
    return std::views::iota(first, first + (chosen ? 1 : count));
}
