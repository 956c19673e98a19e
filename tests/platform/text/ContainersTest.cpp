/*
 * Checks the containers, the runtime class information and the critical section that stand beside
 * CString. The containers are tested where callers could easily break them: bad indexes, arguments
 * that refer to the container itself, and removal during iteration. CMap is also run against
 * std::unordered_map with a long series of random steps, and both must agree after every step.
 */
#include <gtest/gtest.h>

#include <memory>
#include <mutex>
#include <random>
#include <unordered_map>

#include "support/PrintText.h"
#include "text/CArray.h"
#include "text/CCriticalSection.h"
#include "text/CMap.h"
#include "text/CObject.h"
#include "text/CPtrList.h"
#include "text/CString.h"

TEST(CArray, OwnsCopiesAndChecksIndexes) {
    CArray<CString, CString> names;
    EXPECT_EQ(names.Add(u"a"), 0);
    // Growing fills the gap with empty strings, so the array is now a, "", "", d. Inserting two
    // copies of "a" at 1 and removing the two empty strings at 3 leaves a, a, a, d.
    names.SetAtGrow(3, u"d");
    names.InsertAt(1, names[0], 2);
    names.RemoveAt(3, 2);
    // Appending the array to itself must copy just the four items it had before. The result is the
    // index of the first new item.
    EXPECT_EQ(names.Append(names), 4);
    EXPECT_EQ(std::vector<CString>(names.begin(), names.end()),
              (std::vector<CString>{u"a", u"a", u"a", u"d", u"a", u"a", u"a", u"d"}));

    EXPECT_THROW(names[8], CInvalidArgException);
    EXPECT_THROW(names.GetAt(-1), CInvalidArgException);
    EXPECT_THROW(names.SetAt(8, u""), CInvalidArgException);
    // Index 7 is valid, but two items from there would reach past the 8 items.
    EXPECT_THROW(names.RemoveAt(7, 2), CInvalidArgException);
    EXPECT_THROW(names.SetAtGrow(-1, u""), CInvalidArgException);
    EXPECT_THROW(names.SetSize(-1), CInvalidArgException);
    EXPECT_EQ(names.GetSize(), 8);
}

TEST(CPtrList, ReturnsPointersInTheOrderTheyWereAdded) {
    int items[3];
    CPtrList list;
    EXPECT_FALSE(list.GetHeadPosition());
    for (int& item : items) list.AddTail(&item);
    int* expected = items;
    // GetNext returns the item and moves `at` on. It becomes null after the last item, which ends
    // the loop.
    for (POSITION at = list.GetHeadPosition(); at;) EXPECT_EQ(list.GetNext(at), expected++);
    EXPECT_EQ(expected, items + 3);
}

TEST(CMap, BehavesLikeTheStandardMap) {
    CMap<std::uint32_t, std::uint32_t, CString, const CString&> map;
    std::unordered_map<std::uint32_t, CString> expected;
    // The seed is fixed, so every run does the same steps and a failure can be repeated.
    std::mt19937 random(7);
    for (int step = 0; step < 20000; ++step) {
        // The remainder is taken before the shift, so the low 12 bits of each key are zero. A hash
        // that used only these bits would put all keys in one place. The first half spreads over
        // 700 keys to make the map grow, and the second half changes only 20 keys again and again.
        const std::uint32_t key = random() % (step < 10000 ? 700 : 20) << 12;
        // Two of three steps set a value and one removes a key, which may be missing.
        if (random() % 3) {
            const CString value(static_cast<char16_t>(random()), 1);
            map.SetAt(key, value);
            expected[key] = value;
        } else {
            EXPECT_EQ(map.RemoveKey(key), expected.erase(key) == 1);
        }
        CString value;
        ASSERT_EQ(map.Lookup(key, value), expected.count(key) == 1);
        ASSERT_EQ(map.GetCount(), static_cast<int>(expected.size()));
    }
    for (const auto& [key, value] : expected) EXPECT_EQ(map[key], value);
    EXPECT_EQ(map.GetCount(), static_cast<int>(expected.size()));
}

TEST(CMap, AcceptsAReferenceToItsOwnKey) {
    CMap<CString, const CString&, CString, const CString&> next;
    next[u"0"] = u"1";
    for (int i = 1; i < 100; ++i) {
        CString before, after;
        before.Format(u"%d", i - 1);
        after.Format(u"%d", i + 1);
        // The inner lookup returns a reference into the map, which is then the key of a new pair.
        // Adding the pair may move the stored ones, so the map must not lose the key meanwhile.
        // For i = 1, the value "1" found under "0" becomes the key of "2".
        next[next[before]] = after;
    }
    EXPECT_EQ(next.GetCount(), 100);
    EXPECT_EQ(next[next[u"98"]], u"100");
}

TEST(CMap, AllowsRemovingPairsWhileIterating) {
    CMap<int, int, int, int> map;
    for (int i = 0; i < 100; ++i) map[i] = i * i;
    int met = 0;
    for (POSITION at = map.GetStartPosition(); at; ++met) {
        int key, value;
        map.GetNextAssoc(at, key, value);
        EXPECT_EQ(value, key * key);
        // GetNextAssoc has already moved `at` to the next pair, so removing the current one
        // doesn't disturb the walk. All 100 pairs are met and the 50 even keys remain.
        if (key % 2) map.RemoveKey(key);
    }
    EXPECT_EQ(met, 100);
    EXPECT_EQ(map.GetCount(), 50);
}

namespace {

class Store : public CObject {
    MFC_DECLARE_MEMBERS(Store, CObject)
};
class PointStore : public Store {
    MFC_DECLARE_CREATABLE_MEMBERS(PointStore, Store)
};

}  // namespace

TEST(CRuntimeClass, CreatesObjectsAndChecksTheirClass) {
    EXPECT_EQ(CString(PointStore::runtimeClass.name), u"PointStore");
    const std::unique_ptr<CObject> made(PointStore::runtimeClass.CreateObject());
    EXPECT_TRUE(made->IsKindOf(&Store::runtimeClass) && made->IsKindOf(&CObject::runtimeClass));
    EXPECT_FALSE(Store().IsKindOf(&PointStore::runtimeClass));
    // A copy has another address, as the description of the same class in another module would.
    // IsKindOf therefore can't rely on the address alone.
    const CRuntimeClass ofAnotherModule = Store::runtimeClass;
    EXPECT_TRUE(made->IsKindOf(&ofAnotherModule));
    // Store is declared without the means to create objects, so the result is null.
    EXPECT_EQ(Store::runtimeClass.CreateObject(), nullptr);
    // CPtrArray declares no runtime class of its own and reports the one it inherits.
    EXPECT_EQ(CPtrArray().GetRuntimeClass(), &CObject::runtimeClass);
}

TEST(CCriticalSection, IsRecursiveAndCanFail) {
    CCriticalSection section;
    // The same thread locks twice. This would block forever if the section were not recursive.
    const std::lock_guard outer(section), inner(section);
    CCriticalSection::failNext(static_cast<std::int32_t>(0x8007000E));
    try {
        CCriticalSection failing;
        FAIL();
    } catch (const COleException& exception) {
        EXPECT_EQ(static_cast<std::uint32_t>(exception.code), 0x8007000E);
    }
    // Only the one section after failNext fails, so the next one can be created again.
    EXPECT_NO_THROW(CCriticalSection());
}
