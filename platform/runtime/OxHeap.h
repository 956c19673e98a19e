#pragma once

#include <cstddef>

// The host's two heaps: database objects, and their implementation objects. Both answer null on failure, so the
// `operator new` of classes on them is noexcept and creators test what they get.
void* oxHeapAlloc(std::size_t size) noexcept;
void oxHeapFree(void* block) noexcept;
void* oxdbAlloc(std::size_t size) noexcept;
void oxdbFree(void* block) noexcept;

// For tests: makes the n-th allocation from now fail (0 = none), and counts the blocks in use on both heaps.
void oxHeapFailAt(int n);
long oxHeapBlocksInUse();

// `operator new` and `delete` of a class on one of the heaps.
#define OX_HEAP_OPERATORS(allocate, release)                       \
public:                                                            \
    static void* operator new(std::size_t size) noexcept {         \
        return allocate(size);                                     \
    }                                                              \
    static void* operator new(std::size_t, void* place) noexcept { \
        return place;                                              \
    }                                                              \
    static void operator delete(void* block) noexcept {            \
        release(block);                                            \
    }
