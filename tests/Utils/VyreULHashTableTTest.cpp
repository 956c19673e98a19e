/*
 * Exercises a hash table that maps integers to pointers, and a variant that links nodes owned by
 * the caller. Both keep a current entry: lookups and walks set it, and calls such as get_next, rem
 * without a key and get_next_node continue from it, so the order of the calls matters. The first
 * two constructor arguments bound the average number of entries per bucket, and the third gives
 * the initial size.
 */
#include "Utils/VyreULHashTableT.h"

#include <gtest/gtest.h>

#include <random>

#include "Utils/ll_VyreIndividualHashTable.h"

using Table = VyreULHashTableT<std::uint32_t>;

// Only the addresses of these elements serve as data; their values aren't read.
static int data[10];

TEST(VyreULHashTableT, RoundsItsSizeDownToAPowerOfTwo) {
    // Sizes below 8 are raised to 8, the smallest table.
    for (auto [size, buckets] : {std::pair{0u, 8u}, {8, 8}, {9, 8}, {16, 16}, {2236, 2048}})
        EXPECT_EQ(Table(4, 2, size).bucketCount(), buckets) << size;
}

TEST(VyreULHashTableT, GrowsAndShrinksOneBucketAtATime) {
    Table table(6, 2, 8);
    for (std::uint32_t key = 0; key < 49; ++key) table.add(key, data);
    // Eight buckets hold up to 8 * 6 = 48 entries, so the 49th adds a single bucket.
    EXPECT_EQ(table.bucketCount(), 9u);
    for (std::uint32_t key = 49; key < 5000; ++key) table.add(key * 7, data);
    std::uint32_t walked = 0, key = 0;
    int atEnd = 0;
    for (table.get_first(&key, &atEnd); !atEnd; table.get_next(false, &key, &atEnd)) ++walked;
    EXPECT_EQ(walked, table.get_count());
    while (table.get_count()) table.rem_first();
    EXPECT_EQ(table.bucketCount(), 8u);
    key = 77;
    // Removing from an empty table returns null and leaves the caller's key unchanged.
    EXPECT_EQ(table.rem_first(&key), nullptr);
    EXPECT_EQ(key, 77u);

    // However often the table grows and shrinks, `rem_first` removes the entry that `get_first` returns.
    std::mt19937 random(1);
    for (int i = 0; i < 20'000; ++i) {
        // In even runs of 4000 steps, half the steps remove one entry and half add up to three, so
        // the table grows. In odd runs, three of four steps remove one, which roughly balances the
        // additions.
        if (random() % (i / 4000 % 2 ? 4 : 2)) {
            std::uint32_t first = 0, removed = 0;
            table.get_first(&first);
            table.rem_first(&removed);
            ASSERT_EQ(first, removed) << i;
        } else
            for (int more = 0; more < 3; ++more) table.add(random() % 100'000, data);
    }
    walked = 0;
    for (table.get_first(&key, &atEnd); !atEnd; table.get_next(false, &key, &atEnd)) ++walked;
    EXPECT_EQ(walked, table.get_count());

    Table large(4, 2, 2236);
    for (key = 0; key < 1001; ++key) large.add(key, data);
    large.rem(0u);
    // 1000 entries remain, and at least 2 per bucket allow 500 buckets. The initial 2048 isn't a
    // lower limit.
    EXPECT_EQ(large.bucketCount(), 500u);
}

TEST(VyreULHashTableT, ReturnsTheLatestEntryOfEqualKeysFirst) {
    Table table(1, 1, 8);
    EXPECT_EQ(table.add(5, &data[0]), &data[0]);
    // 13 equals 5 modulo 8, the number of buckets, yet a search for 5 must not return this entry.
    EXPECT_EQ(table.add(13, &data[1]), &data[1]);
    // The last argument permits a second entry with the same key. Without it, the next call adds
    // nothing and returns null.
    EXPECT_EQ(table.add(5, &data[2], true), &data[2]);
    EXPECT_EQ(table.add(5, &data[3]), nullptr);
    EXPECT_EQ(table.get(5), &data[2]);
    // Continues from the entry that get has just found, to an older one with the same key.
    EXPECT_EQ(table.get_next(true), &data[0]);
    EXPECT_EQ(table.get_next(true), nullptr);

    int existed = 0;
    EXPECT_EQ(table.add_or_get(5, &data[4], &existed), &data[2]);
    EXPECT_EQ(existed, 1);
    const auto edits = table.get_edit_count();
    // Replaces the data of the latest entry in place, which doesn't count as an edit.
    table.remap(5, &data[5]);
    EXPECT_EQ(table.get(5), &data[5]);
    EXPECT_EQ(table.get_edit_count(), edits);
    // Without a key, this removes the current entry, set by the get above, and so uncovers the
    // older one.
    EXPECT_EQ(table.rem(), &data[5]);
    EXPECT_EQ(table.get(5), &data[0]);
}

TEST(VyreULHashTableT, OverlapsIfAKeyHasTheSameData) {
    Table a(6, 2, 8), b(6, 2, 8);
    // Equal keys with null data don't count as an overlap, nor do equal keys with different data.
    a.add(1, nullptr), b.add(1, nullptr);
    a.add(2, &data[0]), b.add(2, &data[1]);
    EXPECT_FALSE(a.overlaps(b));
    a.add(3, &data[2]), b.add(3, &data[2]);
    EXPECT_TRUE(a.overlaps(b));
}

TEST(ll_VyreIndividualHashTable, StoresNodesOfTheCaller) {
    ll_VyreIndividualHashTable table(1, 1, 8);
    VyreIndividualHashNode nodes[20], equal{.key = 3}, other{.key = 3};
    for (std::uint32_t i = 0; i < 20; ++i) {
        nodes[i].key = i;
        EXPECT_EQ(table.add(&nodes[i]), 1);
    }
    EXPECT_EQ(table.add(&equal), 0);
    EXPECT_EQ(table.add(&equal, true), 1);
    EXPECT_EQ(table.get(3), &equal);
    EXPECT_EQ(table.get_next_node(true), &nodes[3]);
    // The new node takes the place of the latest one with its key, so the table still holds 20 + 1
    // nodes.
    EXPECT_EQ(table.replace(&other), &equal);
    int walked = 0;
    for (auto at = table.iterator(); at.current; at.advance()) ++walked;
    EXPECT_EQ(walked, 21);
    EXPECT_EQ(table.rem(3), &other);
    EXPECT_EQ(table.rem(3), &nodes[3]);
    // Unlinks the nodes while they still exist: they are declared after the table and therefore
    // destroyed before it.
    table.reset(true);
    EXPECT_EQ(table.get_first_node(), nullptr);
    EXPECT_EQ(table.bucketCount(), 8u);
}
