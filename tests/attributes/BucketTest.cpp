/*
 * Tests the attribute bucket as a container and as a filed record. An entry can hold a value, a
 * flag or both, and values with a key are kept in tables beside the plain ones. Many tests compare
 * records as text: filed() writes a bucket as lines such as "UInt32 1", and Replay feeds such
 * lines to a reader, so a record can be checked, cut short or changed by hand. The last tests
 * cover the bucket restricted to certain ids and the memory usage.
 */
#include "attributes/VyreAttributeBucket.h"

#include <map>
#include <random>

#include "Utils/KivULongList.h"
#include "attributes/AttributeMemoryUsage.h"
#include "attributes/Samples.h"
#include "attributes/VyreRestrictedAttributeBucket.h"
#include "support/DrawingTest.h"
#include "typeinfo/TypeInfoRegistry.h"
#include "typeinfo/VyreAttributeTypeInfoUnimplemented.h"

using A = VyreAttribute;
using Key = VyreAttributeTableKey;
using Ids = std::vector<std::uint32_t>;

namespace {

constexpr std::uint32_t a = A::kINT | 1, b = A::kINT | 2, c = A::kINT | 3, user = A::kUserDefined | A::kINT | 1;

VyreAttribute number(std::uint32_t id, int value) {
    return plain<int>(id, value);
}
// Keeps the order in which the bucket lists its ids. Tests that don't depend on this order pass
// the result to sorted().
Ids idsOf(const IVyreAttributeBin& bin, const Key& key = vyreDefaultAttributeKey) {
    KivULongList ids;
    bin.getAttrIds(ids, key);
    return {ids.begin(), ids.end()};
}
Ids sorted(Ids ids) {
    std::ranges::sort(ids);
    return ids;
}

// A list that refuses one id.
struct Filtering : KivULongList {
    void add_tail(std::uint32_t id) override {
        if (id != a) push_back(id);
    }
};

class BucketTest : public DrawingTest {};

std::string filed(const VyreAttributeBucket& bucket, int version = 1214, const KivULongList* exclusions = nullptr) {
    return filedBy([&](OxDbDwgFiler* filer) { return bucket.dwgOut(filer, version, exclusions); });
}

}  // namespace

TEST_F(BucketTest, KeepsValuesAndFlagsApart) {
    VyreAttributeBucket bucket(&drawing);
    bucket.setEntryFlag(a, true);
    // A flag alone makes an entry, which is counted but neither listed nor reported as a value.
    EXPECT_EQ(bucket.numAttributes(), 1u);
    EXPECT_FALSE(bucket.hasAttribute(a));
    EXPECT_EQ(idsOf(bucket), Ids());
    bucket.setAttribute(number(a, 1));
    bucket.setAttribute(number(b, 2));
    EXPECT_TRUE(bucket.getEntryFlag(a));
    EXPECT_EQ(sorted(idsOf(bucket)), (Ids{a, b}));

    const VyreAttributeBucket copy(bucket);
    // A copy takes the values but not the flags.
    EXPECT_EQ(copy.getInt(a), 1);
    EXPECT_FALSE(copy.getEntryFlag(a));

    // The entry of b had only a value and disappears. The entry of a stays for its flag, until
    // clearing the flag removes it too.
    bucket.clearValuesKeepFlags();
    EXPECT_EQ(bucket.numAttributes(), 1u);
    EXPECT_TRUE(bucket.getEntryFlag(a));
    bucket.setEntryFlag(a, false);
    EXPECT_TRUE(bucket.isEmpty());

    bucket.setAttribute(number(a, 1));
    bucket.setEntryFlag(a, true);
    bucket.setEntryFlag(b, true);
    // The reverse case: b had only a flag and disappears, while a stays for its value.
    bucket.clearEntryFlags();
    EXPECT_EQ(bucket.numAttributes(), 1u);
    EXPECT_TRUE(bucket.removeAttribute(a));
    EXPECT_FALSE(bucket.removeAttribute(a));
}

TEST_F(BucketTest, FindsRemainingValuesAfterManyChanges) {
    VyreAttributeBucket bucket;
    std::map<std::uint32_t, int> expected;
    // The fixed seed gives the same changes in each run, so a failure can be repeated.
    std::mt19937 random(7);
    for (int step = 0; step < 5000; ++step) {
        const std::uint32_t unit = random() % 2 ? 1 : 4096;
        // Ids lie either 1 or 4096 apart, which mixes dense and scattered numbers. The largest, 99
        // * 4096 = 405504, stays far below the kind in the top byte.
        const std::uint32_t id = A::kINT | random() % 100 * unit;
        if (random() % 2)
            bucket.setInt(id, expected[id] = step);
        else
            EXPECT_EQ(bucket.removeAttribute(id), expected.erase(id) == 1);
        if (step % 500 == 0) filed(bucket);  // writing sorts the entries
    }
    EXPECT_EQ(bucket.numAttributes(), expected.size());
    for (const auto& [id, value] : expected) EXPECT_EQ(bucket.getInt(id), value);

    // The map gives its ids in ascending order, so this bucket is filled in order and without
    // removals. Both must still give the same text.
    VyreAttributeBucket fresh;
    for (const auto& [id, value] : expected) fresh.setInt(id, value);
    EXPECT_EQ(filed(bucket), filed(fresh)) << "the record must not depend on former changes";
}

TEST_F(BucketTest, ListsIdsByRegistrationAndCountsUses) {
    for (const std::uint32_t id : {b, c, a, user})
        registerAttributeTypeInfo(id, std::make_unique<VyreAttributeTypeInfoUnimplemented>(), &drawing);
    const auto uses = [&] { return A::lookupTypeInfo(user, &drawing)->getUseCount(); };
    {
        VyreAttributeBucket bucket(&drawing);
        for (const std::uint32_t id : {a, b, c}) bucket.setAttribute(number(id, 0));
        // The values were set in the order a, b, c, but the list follows the registration above.
        EXPECT_EQ(idsOf(bucket), (Ids{b, c, a}));

        // Only a stored value counts as a use. The flag adds none, and the second value replaces
        // the first, so the count is 1.
        bucket.setEntryFlag(user, true);
        bucket.setAttribute(number(user, 1));
        bucket.setAttribute(number(user, 2));
        EXPECT_EQ(uses(), 1);
        const VyreAttributeBucket copy(bucket);
        EXPECT_EQ(uses(), 2);
        // The value is gone after the first call, and removeAll finds just the flag. The use must
        // not be subtracted twice, so the one of the copy remains.
        bucket.clearValuesKeepFlags();
        bucket.removeAll();
        EXPECT_EQ(uses(), 1);
    }
    EXPECT_EQ(uses(), 0);
}

TEST_F(BucketTest, WritesAndReadsTheFormOfEachVersion) {
    VyreAttributeBucket bucket(&drawing);
    // The number of entries comes first. The Bool at the end tells whether tables follow.
    EXPECT_EQ(filed(bucket), "UInt32 0\nBool 0\n");
    bucket.setAttribute(number(a, 7));
    bucket.setEntryFlag(a, true);
    // The flag is filed as a bit of the id: 16777217 is 0x01000001, and with 0x00400000 added it
    // becomes 20971521. Version 504 ends after the entries, without the Bool for tables.
    const std::string flagged = "UInt32 1\nUInt32 20971521\nInt32 7\n";
    EXPECT_EQ(filed(bucket, 504), flagged);
    bucket.setEntryFlag(b, true);
    bucket.setAttribute(number(c, 7));
    // Leaves out an entry with only a flag, one with only a value, and an id that the bucket
    // doesn't contain. The count in the record must cover only what is written, here 1.
    const auto others = listOf<KivULongList>({b, c, 99});
    EXPECT_EQ(filed(bucket, 1214, &others), flagged + "Bool 0\n");

    Replay replay(filed(bucket));
    VyreAttributeBucket again(&drawing);
    EXPECT_EQ(again.dwgIn(&replay.filer, 1214), Quarn::eOk);
    // The flag of b is filed although b has no value, so it returns as a flag only and isn't
    // listed below.
    EXPECT_TRUE(again.getEntryFlag(a) && again.getEntryFlag(b) && !again.getEntryFlag(c));
    EXPECT_EQ(sorted(idsOf(again)), (Ids{a, c}));

    // In version 548 a leading Bool tells whether there is a bucket. In 547 a count of zero means
    // none, and then even the Bool for tables is omitted. Version 500 has no such Bool in either
    // case.
    for (const auto& [version, form, present] : {std::tuple{547, "UInt32 0\n", false},
                                                 {548, "Bool 0\n", false},
                                                 {547, "UInt32 1\nUInt32 16777217\nInt32 7\nBool 0\n", true},
                                                 {500, "UInt32 1\nUInt32 16777217\nInt32 7\n", true},
                                                 {548, "Bool 1\nUInt32 1\nUInt32 16777217\nInt32 7\nBool 0\n", true}}) {
        Replay optional(form);
        std::unique_ptr<VyreAttributeBucket> read;
        EXPECT_EQ(VyreAttributeBucket::readOptionalBucket(&optional.filer, version, &drawing, read), Quarn::eOk);
        EXPECT_EQ(optional.filer.remaining(), 0u) << form;
        EXPECT_EQ(read != nullptr, present);
        // Writing what was read must give the same text again, also for a null pointer.
        EXPECT_EQ(filedBy([&, version = version](OxDbDwgFiler* filer) {
                      return VyreAttributeBucket::writeOptionalBucket(filer, version, read.get());
                  }),
                  form);
    }
}

TEST_F(BucketTest, KeepsCompleteEntriesOfADamagedRecord) {
    // The count claims 4294967295 entries but only one is complete, so it can't be used to reserve
    // memory. The record then ends, or breaks off after the next id, or has a Double where an
    // Int32 is expected. The first entry must be kept each time.
    const std::string start = "UInt32 4294967295\nUInt32 16777217\nInt32 7\n";
    for (const char* rest : {"", "UInt32 16777218\n", "UInt32 16777218\nDouble 1\n"}) {
        Replay replay(start + rest);
        VyreAttributeBucket bucket(&drawing);
        EXPECT_NE(bucket.dwgIn(&replay.filer, 1214), Quarn::eOk) << rest;
        EXPECT_EQ(idsOf(bucket), Ids{a});
    }
    // The same excessive count, now for tables. Either nothing follows, or an id with a text that
    // doesn't lead to a table, so the bucket stays empty.
    const std::string table = "UInt32 0\nBool 1\nUInt32 4294967295\n";
    for (const char* rest : {"", "UInt32 16777217\nText \"Missing\"\n", "UInt32 16777217\nText \"VyreDbObject\"\n"}) {
        Replay replay(table + rest);
        VyreAttributeBucket bucket(&drawing);
        EXPECT_NE(bucket.dwgIn(&replay.filer, 1214), Quarn::eOk) << rest;
        EXPECT_TRUE(bucket.isEmpty());
    }
}

TEST_F(BucketTest, StoresValuesWithKeysInTables) {
    const Key five(5), text(u"five");
    VyreAttributeBucket bucket(&drawing);
    bucket.setAttribute(number(a, 1));
    // Neither a 64-bit key nor one made from a null text can start a table, although the first has
    // the same number as the accepted key.
    for (const Key& refused : {Key(std::int64_t{5}), Key(static_cast<const char16_t*>(nullptr))})
        EXPECT_EQ(bucket.setInt(b, 50, refused), Quarn::eNotApplicable);
    EXPECT_EQ(bucket.getInt(a, nullptr, five), 1);  // the key is ignored, because there is no table yet
    // The first key settles the type of key for this table, so the text key is refused afterwards.
    EXPECT_EQ(bucket.setInt(b, 50, five), Quarn::eOk);
    EXPECT_EQ(bucket.setInt(b, 50, text), Quarn::eNotApplicable);
    EXPECT_FALSE(bucket.setAttribute(number(c, 1), Key(static_cast<const char16_t*>(nullptr))));
    EXPECT_EQ(sorted(idsOf(bucket)), (Ids{a, b}));

    Replay replay(filed(bucket));
    VyreAttributeBucket again(&drawing);
    EXPECT_EQ(again.dwgIn(&replay.filer, 1214), Quarn::eOk);
    EXPECT_EQ(again.getInt(b, nullptr, five), 50);
    // Without a key the value isn't visible, but the id is still listed because it has a table.
    EXPECT_FALSE(again.hasAttribute(b));
    EXPECT_EQ(idsOf(again), (Ids{a, b}));
    // Removes the plain value of a but keeps the tables, so the bucket isn't empty and b can still
    // be read with its key.
    again.removeAll();
    EXPECT_FALSE(again.isEmpty());

    KivULongList wanted = listOf<KivULongList>({a, b, c});
    std::vector<VyreAttribute> found;
    // Ids that are found are taken out of the wanted list. Only b has a value for this key; a and
    // c remain as not found.
    EXPECT_EQ(again.getAttributes(wanted, found, five), 1u);
    EXPECT_TRUE(wanted == listOf<KivULongList>({a, c}));
    EXPECT_TRUE(found[0] == number(b, 50));
}

TEST_F(BucketTest, AlwaysFilesTablesInTheSameOrder) {
    VyreAttributeBucket bucket(&drawing), again(&drawing);
    // Spreads the values over seven tables with integer keys and five with decimal ones. Integer
    // keys arrive in falling order and decimal keys in rising order.
    for (int i = 40; i-- > 0;) {
        bucket.setAttribute(number(A::kINT | (i % 7 + 1), i), Key(i * 1001));
        bucket.setAttribute(plain<double>(A::kDOUBLE | (i % 5 + 1), i), Key(-i * 0.5));
    }
    const std::string record = filed(bucket);
    Replay replay(record);
    // Reading fills the second bucket in the order of the record, not in the order used above.
    // Equal texts show that the order of insertion has no influence.
    EXPECT_EQ(again.dwgIn(&replay.filer, 1214), Quarn::eOk);
    EXPECT_TRUE(filed(again) == record);
}

// An id made at run time is identified by its name when it is read, and that name may belong to another kind of
// attribute.
TEST_F(BucketTest, IgnoresFiledTablesOfAnotherKind) {
    const VyreAtom asInt = VyreAtom::findOrCreate(u"Kept in a table", A::kINT, true);
    VyreAttributeBucket bucket(&drawing), again(&drawing);
    EXPECT_TRUE(bucket.setAttribute(number(asInt.id(), 7), Key(5)));
    // This name must exist before the record is read. Otherwise reading would make a new integer
    // atom for it, and the kinds wouldn't differ.
    ASSERT_FALSE(VyreAtom::findOrCreate(u"Kept as a text", A::kSTRING, true).isNull());
    std::string record = filed(bucket);
    const std::string_view name = "Kept in a table";
    ASSERT_NE(record.find(name), record.npos);
    // The filed number still says integer, but the name now leads to a text atom. The table is
    // skipped, and the rest must still be read without an error.
    record.replace(record.find(name), name.size(), "Kept as a text");
    Replay replay(record);
    EXPECT_EQ(again.dwgIn(&replay.filer, 1214), Quarn::eOk);
    EXPECT_TRUE(idsOf(again).empty());
}

TEST_F(BucketTest, CanBeRestrictedToCertainIds) {
    VyreRestrictedAttributeBucket bucket(std::list<std::uint32_t>{a, b});
    EXPECT_TRUE(bucket.setAttribute(number(a, 1)));
    EXPECT_FALSE(bucket.setAttribute(number(c, 1)));
    // The list shows the allowed ids, not the stored values: b is in it without having one.
    EXPECT_EQ(sorted(idsOf(bucket)), (Ids{a, b}));
    EXPECT_EQ(idsOf(bucket, Key(1)), Ids());
    Filtering list;
    // This call doesn't fill the list through add_tail, so both ids arrive although the list
    // refuses a. The plain bucket below does use add_tail, and only c gets through.
    bucket.getAttrIds(list);
    EXPECT_EQ(list.get_count(), 2u);

    VyreAttributeBucket source;
    source.setAttribute(number(a, 5));
    source.setAttribute(number(c, 6));
    source.setEntryFlag(c, true);
    Filtering filtered;
    source.getAttrIds(filtered);
    EXPECT_TRUE(filtered == listOf<KivULongList>({c}));
    // Values whose ids aren't allowed are left out without an error.
    bucket.copyAttributesFrom(source);
    EXPECT_EQ(bucket.getInt(a), 5);
    EXPECT_FALSE(bucket.hasAttribute(c));

    // Made from a plain bucket, it allows exactly the ids found there and takes their values
    // without the flags.
    const VyreRestrictedAttributeBucket other(source);
    EXPECT_EQ(sorted(idsOf(other)), (Ids{a, c}));
    EXPECT_FALSE(other.getEntryFlag(c));
    // Assignment also replaces the allowed ids, so c is now accepted although it was refused
    // before.
    bucket = other;
    EXPECT_EQ(bucket.getInt(c), 6);
    // New allowed ids change what is listed but don't remove stored values, so a is still there.
    bucket.setAllowedIds({b});
    EXPECT_EQ(idsOf(bucket), Ids{b});
    EXPECT_TRUE(bucket.hasAttribute(a));
}

TEST_F(BucketTest, ReportsItsMemoryUsage) {
    VyreAttributeBucket bucket;
    bucket.setAttribute(plain<double>(A::kDOUBLE, 1));
    bucket.setEntryFlag(A::kDOUBLE, true);
    bucket.setEntryFlag(a, true);
    // The 28 is the one stored value, as for a single attribute below; the flags add no value.
    // Passing a pointer and true adds 8 for the pointer and 80 for the bucket itself. A null
    // pointer still counts 8.
    EXPECT_EQ(memoryUsage(bucket, false), 24u + 24 + 28);
    EXPECT_EQ(memoryUsage(&bucket, true), 8 + 80u + 24 + 24 + 28);
    EXPECT_EQ(memoryUsage(static_cast<VyreAttribute*>(nullptr), true), 8u);
    EXPECT_EQ(memoryUsage(number(a, 1), true), 28u);
    CString road = u"Road";
    // Makes the string allocate more than its four characters need, because the usage counts
    // allocated characters and not used ones.
    road.GetBuffer(10);
    VyreAttribute named(A::kSTRING);
    named.setString(road);
    EXPECT_EQ(memoryUsage(named, true), 28u + 2 * road.GetAllocLength());
    std::vector<VyreAttribute> attributes;
    // The vector is empty but has room for four attributes, and this room is counted: 4 * 28 + 24
    // = 136.
    attributes.reserve(4);
    EXPECT_EQ(memoryUsage(attributes, true), 4u * 28 + 24);
}
