#pragma once

#include <cstddef>
#include <mutex>
#include <new>

namespace VyreDetails {

// Small objects of one size come from one pool for the whole process, which never gives memory back to the heap.
//
// A class that allocates so derives a list of its own from `FreeListT`, and takes `FreeListLocker::m_section` around
// every call. Requests of any other size, those of larger subclasses, belong to the heap.
class FreeList {
public:
    struct Block {
        Block* next;
    };
    struct Pool {
        Block* free = nullptr;  // null: the next turn refills
        std::size_t blockSize = 0;
        std::size_t refillCount = 0;
        std::size_t blocks = 0;  // made so far
    };
    struct FreeListLocker {
        static std::recursive_mutex m_section;
    };

    virtual ~FreeList() = default;
    virtual std::size_t blockSize() const = 0;
    virtual std::size_t refillCount() const = 0;
    virtual Pool& pool() const = 0;

    // The pool of that block size. Classes of one size share it, and the first decides on the refill count. It outlives
    // every module, so it may be kept.
    static Pool& poolOf(std::size_t blockSize, std::size_t refillCount);

    // A block of at least the pool's size, 16-byte aligned. Throws std::bad_alloc.
    static void* take(Pool& pool);
    static void giveBack(void* block, Pool& pool) noexcept;

private:
    static void refill(Pool& pool);
};

template <std::size_t N, int>
class FreeListT : public FreeList {
public:
    std::size_t blockSize() const override { return N; }
};

// Address checkers see a use after release only when each block is the heap's own.
#ifdef __SANITIZE_ADDRESS__
inline void* FreeList::take(Pool& pool) {
    return ::operator new(pool.blockSize);
}
inline void FreeList::giveBack(void* block, Pool&) noexcept {
    ::operator delete(block);
}
#else
inline void* FreeList::take(Pool& pool) {
    if (!pool.free) refill(pool);
    Block* const block = pool.free;
    pool.free = block->next;
    return block;
}
inline void FreeList::giveBack(void* block, Pool& pool) noexcept {
    pool.free = new (block) Block{pool.free};
}
#endif

}  // namespace VyreDetails
