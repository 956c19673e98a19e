#pragma once

#include <cstddef>
#include <new>

// The host's two heaps: `oxHeapAlloc` is for database objects, `oxdbAlloc` for their implementation objects. Both
// return null if memory runs out. `new` throws in that case, as for other classes, but the creators of classes use
// `std::nothrow`.
void* oxHeapAlloc(std::size_t size) noexcept;
void oxHeapFree(void* block) noexcept;
void* oxdbAlloc(std::size_t size) noexcept;
void oxdbFree(void* block) noexcept;

// Allocates on one of these heaps, for containers in database objects. There may be thousands of them.
template <class T>
struct OxHeapAllocator {
    using value_type = T;

    constexpr OxHeapAllocator() = default;
    template <class Other>
    constexpr OxHeapAllocator(const OxHeapAllocator<Other>&) {}

    T* allocate(std::size_t count) {
        if (void* const block = oxdbAlloc(count * sizeof(T))) return static_cast<T*>(block);
        throw std::bad_alloc();
    }
    void deallocate(T* block, std::size_t) noexcept { oxdbFree(block); }

    friend constexpr bool operator==(OxHeapAllocator, OxHeapAllocator) { return true; }
};

// For tests. `oxHeapFailAt` makes the n-th allocation from now fail; 0 switches this off. `oxHeapBlocksInUse` returns
// the number of blocks in use on both heaps.
void oxHeapFailAt(int n);
long oxHeapBlocksInUse();

// Defines `operator new` and `operator delete` for a class whose objects are on one of the heaps.
#define OX_HEAP_OPERATORS(allocate, release)                                      \
public:                                                                           \
    static void* operator new(std::size_t size) {                                 \
        if (void* const block = allocate(size)) return block;                     \
        throw std::bad_alloc();                                                   \
    }                                                                             \
    static void* operator new(std::size_t size, const std::nothrow_t&) noexcept { \
        return allocate(size);                                                    \
    }                                                                             \
    static void* operator new(std::size_t, void* place) noexcept {                \
        return place;                                                             \
    }                                                                             \
    static void operator delete(void* block) noexcept {                           \
        release(block);                                                           \
    }                                                                             \
    static void operator delete(void* block, const std::nothrow_t&) noexcept {    \
        release(block);                                                           \
    }
