#pragma once

#include <gtest/gtest.h>

#include <iostream>
#include <random>
#include <sstream>

#include "support/RandomWalks.h"
#include "text/Encodings.h"

// Base class of tests that perform random steps, each run of which is called a walk. If a walk fails, its steps are
// printed, and you can repeat it. Each step has random numbers of its own, so you can also repeat only the steps that
// are necessary for the failure: `WALK_SEED=7 WALK_STEPS=3,17,58`. For other options, see RandomWalks.h.
class RandomWalkTest : public testing::Test {
protected:
    int below(int limit) { return static_cast<int>(random_() % static_cast<unsigned>(limit)); }
    template <class List>
    auto& any(List& list) {
        return *std::next(std::begin(list), below(static_cast<int>(std::size(list))));
    }

    template <class Walk>
    void runWalks(int count, int length, Walk&& walk) {
        ::runWalks(count, length, [&](unsigned seed, int steps) {
            seed_ = seed;
            stepsSoFar_.clear();
            random_.seed(seed);
            walk(steps);
            if (HasFailure()) std::cerr << "walk " << seed << '\n' << stepsSoFar_;
        });
    }
    template <class Step>
    void runSteps(int length, Step&& step) {
        const char* const chosen = std::getenv("WALK_STEPS");
        const std::string steps = chosen ? ',' + std::string(chosen) + ',' : "";
        for (int number = 0; number < length && !HasFailure(); ++number) {
            if (chosen && steps.find(',' + std::to_string(number) + ',') == std::string::npos) continue;
            random_.seed(seed_ * 100'003 + number);
            stepDescription_.str({});
            step();
            if (stepDescription_.str().empty()) continue;
            const std::string line = "  " + std::to_string(number) + stepDescription_.str() + '\n';
            if (std::getenv("WALK_TELL")) std::cerr << seed_ << line << std::flush;
            stepsSoFar_ += line;
        }
    }
    // Describes what the current step does. The parts are separated by blanks.
    template <class... Parts>
    void tell(const Parts&... parts) {
        const auto write = [this](const auto& part) {
            if constexpr (WideText<decltype(part)>)
                stepDescription_ << ' ' << utf8Of(part);
            else
                stepDescription_ << ' ' << part;
        };
        (write(parts), ...);
    }

private:
    std::mt19937 random_;
    unsigned seed_ = 0;
    std::ostringstream stepDescription_;
    std::string stepsSoFar_;
};
