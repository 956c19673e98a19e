/*
 * Checks a block allocator, an array that refuses duplicate records and a table of category ranks.
 * Pooled routes its operators new and delete to one shared pool, so creating and clearing objects
 * held by unique_ptr drives the allocator. The block counts expected by the first test rely on
 * that pool starting empty.
 */
#include <gtest/gtest.h>

#include <memory>

#include "Utils/CategoryOrder.h"
#include "Utils/VyreDataString.h"
#include "Utils/VyreFreeList.h"

#ifndef __SANITIZE_ADDRESS__  // for address sanitizers, each block is allocated on the heap
namespace {

struct Pooled {
    static void* operator new(std::size_t size);
    static void operator delete(void* block, std::size_t size) noexcept;
    // Being virtual, it makes a delete through a Pooled pointer pass the size of the real object,
    // which release needs to tell a Larger from a Pooled.
    virtual ~Pooled() = default;
    char content[200] = {};
};
struct Larger : Pooled {
    char more = 0;
};
constinit VyreFreeList<Pooled> pool(3);
void* Pooled::operator new(std::size_t size) {
    return pool.allocate(size);
}
void Pooled::operator delete(void* block, std::size_t size) noexcept {
    pool.release(block, size);
}

}  // namespace

TEST(VyreFreeList, AllocatesObjectsOfItsSizeAndGrows) {
    std::vector<std::unique_ptr<Pooled>> objects;
    // The first object makes the pool create three blocks, the next two use them up, and the
    // fourth raises the count to 6.
    for (const std::size_t blocks : {3, 3, 3, 6}) {
        objects.push_back(std::make_unique<Pooled>());
        EXPECT_EQ(pool.pool().blocks, blocks);
    }
    const auto* free = pool.pool().free;
    // A Larger exceeds the block size, so it must be served without taking a block from the free
    // list.
    objects.push_back(std::make_unique<Larger>());
    EXPECT_EQ(pool.pool().free, free);
    objects.clear();
    EXPECT_EQ(pool.pool().blocks, 6u);
}
#endif

TEST(VyreDataStringArray, AddsOnlyMissingRecords) {
    VyreDataStringArray array;
    VyreDataString found;
    EXPECT_EQ(array.find(u"m", found), -1);
    // A record is refused if either of its texts is already present: 2 repeats "metre" and 3
    // repeats "m". Case matters, so 4 is added at index 1. Empty texts never count as equal, so
    // both 5 and 6 stay.
    const VyreDataString records[] = {{1, u"metre", u"m"}, {2, u"metre", u""}, {3, u"mile", u"m"},
                                      {4, u"mile", u"M"},  {5, u"", u""},      {6, u"", u""}};
    for (const auto& record : records) array.addIfAbsent(record);
    EXPECT_EQ(array.GetSize(), 4);
    EXPECT_EQ(array.find(u"M", found), 1);
    EXPECT_EQ(found.code, 4u);
    EXPECT_EQ(array.find(6u, found), 3);
    EXPECT_EQ(array.find(3u, found), -1);
    // The valid indexes are 0 to 3, so 4 is the first one out of range.
    EXPECT_THROW(array.SetAt(4, found), CInvalidArgException);
}

TEST(CategoryOrder, DefinesRanksAndGroups) {
    const struct {
        std::uint32_t id, rank, group;
    } cases[] = {{3103, 1, 0}, {3116, 207, 3}, {4213, 0, 1}, {81, 168, 3}, {3080, 182, 1}, {3394, 205, 0}, {5, 0, 3}};
    for (const auto& c : cases) {
        EXPECT_EQ(getCategoryRank(c.id), c.rank) << c.id;
        EXPECT_EQ(getCategoryGroup(c.id), c.group) << c.id;
    }
    EXPECT_EQ(getCategoryOrderTable().get_count(), 207u);
}
