#pragma once

#include <cstddef>
#include <mutex>
#include <new>

namespace VyreDetails {

// Allocates small objects of the same size from a pool. A pool exists for the whole process and never returns memory to
// the heap.
//
// To use it, a class derives its own list from `FreeListT` and locks `FreeListLocker::m_section` during each call.
// Objects of any other size, such as those of larger subclasses, must be allocated on the heap.
class FreeList {
public:
    struct Block {
        Block* next;
    };
    struct Pool {
        Block* free = nullptr;  // if null, the next call of `take` refills the pool
        std::size_t blockSize = 0;
        std::size_t refillCount = 0;
        std::size_t blocks = 0;  // number of blocks allocated so far
    };
    struct FreeListLocker {
        static std::recursive_mutex m_section;
    };

    virtual ~FreeList() = default;
    virtual std::size_t blockSize() const = 0;
    virtual std::size_t refillCount() const = 0;
    virtual Pool& pool() const = 0;

    // Returns the pool for a block size. Classes whose objects have the same size share a pool, and the first call
    // determines its refill count. The pool is never destroyed, so callers may keep the reference.
    static Pool& poolOf(std::size_t blockSize, std::size_t refillCount);

    // Returns a block of at least the pool's block size, aligned to 16 bytes. Throws `std::bad_alloc` if memory runs
    // out.
    static void* take(Pool& pool);
    static void returnToCaller(void* block, Pool& pool) noexcept;

private:
    static void refill(Pool& pool);
};

template <std::size_t N, int>
class FreeListT : public FreeList {
public:
    std::size_t blockSize() const override { return N; }
};

// Address sanitizers detect the use of a released block only if each block is allocated separately on the heap.
#ifdef __SANITIZE_ADDRESS__
inline void* FreeList::take(Pool& pool) {
    return ::operator new(pool.blockSize);
}
inline void FreeList::returnToCaller(void* block, Pool&) noexcept {
    ::operator delete(block);
}
#else
inline void* FreeList::take(Pool& pool) {
    if (!pool.free) refill(pool);
    Block* const block = pool.free;
    pool.free = block->next;
    return block;
}
inline void FreeList::returnToCaller(void* block, Pool& pool) noexcept {
    pool.free = new (block) Block{pool.free};
}
#endif

}  // namespace VyreDetails
