#pragma once

#include <mutex>

#include "utilities/FreeList.h"

// Allocates the objects of a class from a memory pool, which is faster than the heap. To use it:
//
//     1. declare `operator new(std::size_t)` and `operator delete(void*, std::size_t) noexcept` in the class
//     2. add `VYRE_POOLED_CLASS(TreeId, 8)` to its source file, with the number of objects by which the pool grows
//
// Objects of subclasses that are larger are allocated on the heap.
template <class T, int N = 1>
class VyreFreeList : public VyreDetails::FreeListT<sizeof(T), N> {
public:
    constexpr explicit VyreFreeList(std::size_t refillCount) : refillCount_(refillCount) {}

    std::size_t refillCount() const override { return refillCount_; }
    VyreDetails::FreeList::Pool& pool() const override {
        static VyreDetails::FreeList::Pool& pool = VyreDetails::FreeList::poolOf(sizeof(T), refillCount_);
        return pool;
    }

    void* allocate(std::size_t size) const {
        if (size != sizeof(T)) return ::operator new(size);
        const std::lock_guard lock(VyreDetails::FreeList::FreeListLocker::m_section);
        return VyreDetails::FreeList::take(pool());
    }
    void release(void* block, std::size_t size) const noexcept {
        if (!block) return;
        if (size != sizeof(T)) return ::operator delete(block);
        const std::lock_guard lock(VyreDetails::FreeList::FreeListLocker::m_section);
        VyreDetails::FreeList::returnToCaller(block, pool());
    }

private:
    const std::size_t refillCount_;
};

#define VYRE_POOLED_CLASS(Class, refillCount)                             \
    static constinit VyreFreeList<Class> poolOf##Class(refillCount);      \
    void* Class::operator new(std::size_t size) {                         \
        return poolOf##Class.allocate(size);                              \
    }                                                                     \
    void Class::operator delete(void* block, std::size_t size) noexcept { \
        poolOf##Class.release(block, size);                               \
    }
