#pragma once

#include <cstdlib>
#include <new>

#include "support/OnAllocation.h"

// Lets a test observe all heap allocations of the program, or make them fail. Include this header in only one source
// file of a program.
//
//     onAllocation = [](std::size_t) { ++count; };
[[gnu::noinline]] void* operator new(std::size_t size) {
    if (onAllocation) onAllocation(size);
    if (void* const block = std::malloc(size)) return block;
    throw std::bad_alloc();
}
[[gnu::noinline]] void* operator new(std::size_t size, const std::nothrow_t&) noexcept {
    try {
        return operator new(size);
    } catch (...) {
        return nullptr;
    }
}
[[gnu::noinline]] void operator delete(void* block) noexcept {
    std::free(block);
}
[[gnu::noinline]] void operator delete(void* block, std::size_t) noexcept {
    std::free(block);
}
