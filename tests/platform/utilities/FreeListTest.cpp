/*
 * Checks a pool allocator that hands out blocks of one size from a linked list and refills the
 * list in groups. A small class sends its new and delete through the pool under a common lock, as
 * a real user of the pool would. The tests count free blocks to see when a refill happens, who
 * shares a pool, and whether all blocks come back after use by several threads. Exact counts need
 * every object to be deleted before a test ends.
 */
#include "utilities/FreeList.h"

#include <gtest/gtest.h>

#include <cstdint>
#include <mutex>
#include <set>
#include <thread>
#include <vector>

using VyreDetails::FreeList;

namespace {

// A small class that allocates its objects in the same way as the product's classes.
struct Small {
    char data[28];

    static FreeList::Pool& pool() { return FreeList::poolOf(sizeof(Small), 32); }
    static void* operator new(std::size_t size) {
        const std::lock_guard lock(FreeList::FreeListLocker::m_section);
        // Subclasses inherit this operator and pass their own size. A block from the pool would be
        // too small for them, so they use the heap.
        return size == sizeof(Small) ? FreeList::take(pool()) : ::operator new(size);
    }
    static void operator delete(void* block, std::size_t size) {
        const std::lock_guard lock(FreeList::FreeListLocker::m_section);
        // This test must match the one in operator new, or a heap block would end up in the pool's
        // list.
        size == sizeof(Small) ? FreeList::returnToCaller(block, pool()) : ::operator delete(block);
    }
};

struct Large : Small {
    char more[12];
};

// The list is walked without the lock, so no other thread may use the pool meanwhile.
[[maybe_unused]] std::size_t freeBlocks(const FreeList::Pool& pool) {
    std::size_t count = 0;
    for (const FreeList::Block* block = pool.free; block; block = block->next) ++count;
    return count;
}

}  // namespace

#ifndef __SANITIZE_ADDRESS__  // with the address sanitizer, all blocks come from the heap

TEST(FreeList, RefillsWhenTheLastBlockIsTaken) {
    const std::size_t before = Small::pool().blocks;
    std::vector<Small*> objects;
    std::set<std::uintptr_t> places;
    while (freeBlocks(Small::pool())) objects.push_back(new Small);
    // The list is empty now, so these 32 objects use up exactly one refill. The next object causes
    // another.
    for (int i = 0; i < 32; ++i) objects.push_back(new Small);
    EXPECT_EQ(Small::pool().blocks, before + 32);
    objects.push_back(new Small);
    EXPECT_EQ(Small::pool().blocks, before + 64);

    delete new Large;
    // The second refill gave 32 blocks and one is in use. Making and deleting the Large object
    // must not change that.
    EXPECT_EQ(freeBlocks(Small::pool()), 31u) << "a larger subclass is allocated on the heap";

    for (Small* object : objects) {
        places.insert(reinterpret_cast<std::uintptr_t>(object));
        EXPECT_EQ(reinterpret_cast<std::uintptr_t>(object) % 16, 0u);
        delete object;
    }
    // Equal counts prove that no two living objects had the same address.
    EXPECT_EQ(places.size(), objects.size());
    EXPECT_EQ(freeBlocks(Small::pool()), Small::pool().blocks);
}

TEST(FreeList, ClassesOfOneSizeShareAPool) {
    FreeList::Pool& pool = FreeList::poolOf(200, 8);
    EXPECT_EQ(&FreeList::poolOf(200, 64), &pool);
    // The first request sets the refill count, so the later 64 has no effect.
    EXPECT_EQ(pool.refillCount, 8u);
    EXPECT_NE(&FreeList::poolOf(201, 8), &pool);
}

#endif

TEST(FreeList, CanBeUsedByAllThreads) {
    std::vector<std::thread> threads;
    for (int t = 0; t < 8; ++t)
        threads.emplace_back([t] {
            for (int round = 0; round < 200; ++round) {
                std::vector<Small*> objects(50);
                // Each thread marks its objects with its own number. If a block were handed to two
                // threads at once, one would find the other's mark.
                for (Small*& object : objects) (object = new Small)->data[0] = static_cast<char>(t);
                for (Small* object : objects) {
                    EXPECT_EQ(object->data[0], t);
                    delete object;
                }
            }
        });
    for (std::thread& thread : threads) thread.join();
#ifndef __SANITIZE_ADDRESS__
    EXPECT_EQ(freeBlocks(Small::pool()), Small::pool().blocks);
#endif
}
