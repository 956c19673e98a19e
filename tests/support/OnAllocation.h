#pragma once

#include <cstddef>
#include <new>

#include "runtime/OxHeap.h"

// Called for each heap allocation of the program, if one of its source files includes Allocations.h.
inline void (*onAllocation)(std::size_t size) = nullptr;  // may throw std::bad_alloc

// Makes one allocation of `work` fail, as if memory had run out:
//
//     runWithFailingAllocation({.call = 3}, [&] { isDone = undo(&drawing); });
struct FailingAllocation {
    int call;                      // number of the allocation, starting with 1
    bool ofObjects = false;        // count allocations of drawing objects, which have a separate heap
    bool failsAfterwards = false;  // all later allocations fail too; ignored if `ofObjects` is set
};
struct FailureOutcome {
    bool hasFailed = false;       // whether the work has reached that allocation
    bool wasInterrupted = false;  // whether the exception has ended the work
};

template <class Work>
FailureOutcome runWithFailingAllocation(const FailingAllocation& failing, Work&& work) {
    static int left;
    static bool failsAfterwards, hasFailed;
    left = failing.ofObjects ? 0 : failing.call;
    failsAfterwards = failing.failsAfterwards;
    hasFailed = false;
    onAllocation = [](std::size_t) {
        if (!left || --left) return;
        hasFailed = true;
        left = failsAfterwards;
        throw std::bad_alloc();
    };
    if (failing.ofObjects) oxHeapFailAt(failing.call);
    bool wasInterrupted = false;
    try {
        work();
    } catch (const std::bad_alloc&) {
        wasInterrupted = true;
    }
    onAllocation = nullptr;
    if (failing.ofObjects) {
        hasFailed = true;
        for (int i = 0; i < failing.call && hasFailed; ++i) {  // a failure that is still pending wasn't reached
            void* const block = oxHeapAlloc(1);
            hasFailed = block;
            oxHeapFree(block);
        }
        oxHeapFailAt(0);
    }
    return {hasFailed, wasInterrupted};
}
