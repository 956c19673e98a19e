/*
 * Replaces the global operators new and delete with versions based on malloc and free, and counts
 * the requests.
 */
#include "expressions/AllocationCount.h"

#include <cstdlib>
#include <new>

static long count = 0;

long allocationCount() {
    return count;
}

// A sanitizer has a heap of its own.
#ifndef __SANITIZE_ADDRESS__
void* operator new(std::size_t size) {
    // Counted before malloc, so a failed request counts too.
    ++count;
    if (void* const block = std::malloc(size)) return block;
    throw std::bad_alloc();
}
void operator delete(void* block) noexcept {
    std::free(block);
}
void operator delete(void* block, std::size_t) noexcept {
    std::free(block);
}
#endif
