#pragma once

#include <gtest/gtest.h>

#include "runtime/OxHeap.h"
#include "support/Allocations.h"

// Work that runs out of memory, at each allocation in turn:
//
//     failEach([&](auto&& fail) {
//         const bool hasFailed = fail([&] { isDone = change(); });
//         EXPECT_TRUE(isDone || hasFailed);
//     });
//
// Like Allocations.h, to be included in one source file of a program.

struct FailingAllocation {
    int call;                // counted from the beginning of the work
    bool ofObjects = false;  // which have heaps of their own
    bool staysOut = false;   // those behind it fail too; of objects only one does
};
struct ShortWork {
    bool hasFailed = false;    // the work came to that allocation
    bool isBrokenOff = false;  // and ended there
};

template <class Work>
ShortWork runShortOfMemory(const FailingAllocation& failing, Work&& work) {
    static int left;
    static bool staysOut, hasFailed;
    left = failing.ofObjects ? 0 : failing.call;
    staysOut = failing.staysOut;
    hasFailed = false;
    onAllocation = [](std::size_t) {
        if (!left || --left) return;
        hasFailed = true;
        left = staysOut;
        throw std::bad_alloc();
    };
    if (failing.ofObjects) oxHeapFailAt(failing.call);
    bool isBrokenOff = false;
    try {
        work();
    } catch (const std::bad_alloc&) {
        isBrokenOff = true;
    }
    onAllocation = nullptr;
    if (failing.ofObjects) {
        hasFailed = true;
        for (int i = 0; i < failing.call && hasFailed; ++i) {  // one that is still to fail wasn't needed
            void* const block = oxHeapAlloc(1);
            hasFailed = block;
            oxHeapFree(block);
        }
        oxHeapFailAt(0);
    }
    return {hasFailed, isBrokenOff};
}

// Calls `round` until it meets no failure, first of the common heap, then of objects. Work that it hands to its
// argument is what runs out of memory; that answers whether it did. Answers the number of rounds.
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
