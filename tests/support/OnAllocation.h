#pragma once

#include <cstddef>
#include <new>

#include "runtime/OxHeap.h"

// Hears of whatever the program asks of the heap, where one of its source files includes Allocations.h.
inline void (*onAllocation)(std::size_t size) = nullptr;  // may throw std::bad_alloc

// Work that runs out of memory at one allocation:
//
//     runShortOfMemory({.call = 3}, [&] { isDone = undo(&drawing); });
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
