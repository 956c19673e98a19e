#pragma once

#include <mutex>

#include "utilities/FreeList.h"

// Gives a class's objects their memory from the pool of their size. The class declares its operators new and delete,
// and its source file says by how many blocks the pool grows:
//
//     VYRE_POOLED_CLASS(TreeId, 8)
//
// Objects of larger subclasses come from the heap.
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
        VyreDetails::FreeList::giveBack(block, pool());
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
