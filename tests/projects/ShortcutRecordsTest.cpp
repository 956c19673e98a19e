// Keys, values and pairs of shortcuts, without a collection.

#include "ShortcutTest.h"
#include "projects/base/DataReferenceScopes.h"
#include "projects/base/ObjectTypes.h"

namespace {

using ShortcutRecordsTest = ShortcutTest;
using Value = VyreDataShortcutValue;
using VyreDataSharing::VyreShortcutPair;

}  // namespace

TEST_F(ShortcutRecordsTest, KeysAreOrderedByTypeAndLocalPath) {
    // With the working folder set to C:\Work, both spellings name the same file, so the keys are
    // equal and neither sorts before the other.
    const auto document = key(u"$\\P1\\Road.xml"), local = key(u"C:\\Work\\P1\\Road.xml");
    EXPECT_TRUE(document == local);
    EXPECT_FALSE(document < local || local < document);
    // The type is compared before the path: type A sorts before type B although the path Z would
    // sort after A.
    EXPECT_LT(key(u"Z", u"A"), key(u"A", u"B"));
    EXPECT_LT(key(u"A"), key(u"B"));

    // This match is stricter than ==: it takes the spelling stored in the key and refuses the
    // local path, which == accepts.
    EXPECT_TRUE(document.matchesIdentity({u"$\\P1\\Road.xml", {}}));
    EXPECT_FALSE(document.matchesIdentity({u"C:\\Work\\P1\\Road.xml", {}}));
    // The path has 19 characters and a terminator at two bytes each, which makes 40 bytes. The
    // result must be larger still, because the object type is text as well.
    EXPECT_GT(local.getMemorySize(), sizeof local + 2 * 20);
}

TEST_F(ShortcutRecordsTest, UseDocumentPathsForFilesOnTheServer) {
    // A path is converted if the key has a file id and the file lies in the working folder. With
    // the id -1 it stays as it is. "C:\Workshop" begins with the same letters as "C:\Work" but is
    // another folder, so comparing the bare prefix would be wrong.
    for (const auto& [path, id, expected] : {std::tuple{u"C:\\Work\\P1\\a.xml", 7, u"$\\P1\\a.xml"},
                                             {u"C:\\Work\\P1\\a.xml", -1, u"C:\\Work\\P1\\a.xml"},
                                             {u"C:\\Workshop\\a.xml", 7, u"C:\\Workshop\\a.xml"}}) {
        VyreDataShortcutKey converted = key(path, u"", id);
        converted.convertToStovraPath();
        EXPECT_EQ(converted.shortcutFile, expected);
    }
}

TEST_F(ShortcutRecordsTest, SeparateTheDrawingFromTheObjectName) {
    // The separator is the colon behind the drawing, neither the one after a drive or "https" nor
    // the last one, as "Plan 1:500" shows. Without a drawing, the name is the last part of the
    // path. It loses ".xml" but keeps the ".5" of "km 4.5".
    for (const auto& [path, drawing, name] : {std::tuple{u"C:\\a.dwg:Road", u"C:\\a.dwg", u"Road"},
                                              {u"C:\\P\\Road.xml", u"", u"Road"},
                                              {u"C:\\P 1.2\\km 4.5", u"", u"km 4.5"},
                                              {u"a.dwg:Road", u"a.dwg", u"Road"},
                                              {u"C:\\a.dwg:Plan 1:500", u"C:\\a.dwg", u"Plan 1:500"},
                                              {u"https://x/a.dwg:Road", u"https://x/a.dwg", u"Road"},
                                              {u"", u"", u""}}) {
        const VyreShortcutPathParts parts = splitShortcutPath(path);
        EXPECT_EQ(parts.drawing, drawing);
        EXPECT_EQ(parts.name, name);
    }
}

TEST_F(ShortcutRecordsTest, MarkWhichPropertiesAreUsed) {
    Value value;
    EXPECT_EQ(value.useMask(), 0);
    // The layer reads as "0" even while the mask says that no property is used.
    EXPECT_EQ(value.layer(), u"0");
    value.setObjectName(u"Road");
    value.setHandle(OxDbHandle(5));
    EXPECT_EQ(value.useMask(), Value::kUseName | Value::kUseHandle);
    // An empty name and a null handle clear the bits that the same setters have set.
    value.setObjectName(u"");
    value.setHandle({});
    EXPECT_EQ(value.useMask(), 0);

    Value other;
    other.setObjectName(u"A");
    EXPECT_LT(value, other) << "by mask";
    // Both masks now hold just the name, so the texts decide.
    value.setObjectName(u"B");
    EXPECT_LT(other, value);
    value.setObjectName(u"A");
    value.color = 9;  // not used, so it isn't compared
    EXPECT_FALSE(value < other || other < value);
    // The halves contradict each other, so the result tells which one counts first: 1 < 2 decides,
    // although 2 > 1 in the other half.
    value.setHandle(OxDbHandle(1, 2));
    other.setHandle(OxDbHandle(2, 1));
    EXPECT_LT(value, other) << "the low half first";
}

TEST_F(ShortcutRecordsTest, KeepEachSourceItemOnlyOnce) {
    Value value;
    value.addSourceItem({u"first", 1});
    // The number 1 is already taken, so this item is dropped and "first" stays.
    value.addSourceItem({u"again", 1});
    value.addSourceItem({u"second", 2});
    const Value copy = value;
    // Items are removed by their number; the text needn't match. The copy made before must keep
    // its item.
    value.removeSourceItem({u"", 1});
    Value::SourceItem item;
    ASSERT_TRUE(copy.getSourceItem(0, item) && value.getSourceItem(0, item));
    EXPECT_EQ(item.text, u"second");
    EXPECT_FALSE(value.getSourceItem(1, item));
    ASSERT_TRUE(copy.getSourceItem(0, item));
    EXPECT_EQ(item.text, u"first");
}

TEST_F(ShortcutRecordsTest, ReturnTheKindAndFolderOfAType) {
    EXPECT_EQ(getObjectTypeKind(u"VyreDbAlignmentRail"), 3);
    EXPECT_EQ(getObjectTypeKind(u"VyreDbSampleLineGroup"), 10);
    // The lookup depends on upper and lower case. Kind 0 is also what an empty pair returns.
    EXPECT_EQ(getObjectTypeKind(u"vyredbcorridor"), 0);
    EXPECT_EQ(CString(getObjectTypeFolderName(u"VyreDbVAlignment")), u"Profiles");
    // A type can have a kind, here 3, and still no folder.
    EXPECT_EQ(CString(getObjectTypeFolderName(u"VyreDbAlignmentRail")), u"");
}

TEST_F(ShortcutRecordsTest, ShareKeysAndValuesInPairs) {
    VyreShortcutPair pair(key(u"$\\a.xml"), value(u"Road"));
    // The first shares the key and value objects of the pair, the second holds copies of them.
    const VyreShortcutPair same = pair, alike(*pair.key, *pair.value);
    EXPECT_TRUE(pair == same);
    // Equality asks for the same objects, while the order compares contents. Two pairs can
    // therefore be unequal although neither is less.
    EXPECT_FALSE(pair == alike || pair < alike || alike < pair);
    EXPECT_EQ(pair.getShortcutIdentity().shortcutFile, u"C:\\Work\\a.xml");

    // This replaces the key of one pair only; the pair that shared it keeps its own pointer. A
    // pair without a key has an empty path and sorts before one with a key.
    pair.setKey({});
    EXPECT_FALSE(pair.isValid() || pair.isSynchronized());
    EXPECT_EQ(pair.getShortcutFilePath(), u"");
    EXPECT_TRUE(pair < same && !(same < pair));
    EXPECT_EQ(same.getName(), u"Road");
    EXPECT_EQ(VyreShortcutPair().getObjectKind(), 0);
}

TEST_F(ShortcutRecordsTest, RestoreFormerSettingsAfterAScope) {
    {
        const VyreDataReferencesUseXRefDb outer(true);
        {
            const VyreDataReferencesUseXRefDb inner(false);
            EXPECT_FALSE(VyreDataReferences::isUseXRefDb());
        }
        // The inner scope has put back the value of the outer one, not the default.
        EXPECT_TRUE(VyreDataReferences::isUseXRefDb());
        const VyreDataReferences processing, again;
        EXPECT_TRUE(VyreDataReferences::isProcessing());
    }
    EXPECT_FALSE(VyreDataReferences::isUseXRefDb() || VyreDataReferences::isProcessing());

    VyreShortcutPairContext context;
    const VyreShortcutPair pair(key(u"a"), value(u"a"));
    {
        const VyreShortcutPairScope scope(context, &pair, true);
        context.set(context.state, &context.pair, context.flag);  // must not destroy the pair while copying it
        EXPECT_TRUE(context.pair == pair && context.state == 1 && context.flag);
    }
    EXPECT_TRUE(context.pair == VyreShortcutPair() && context.state == 0);
    // The context has given up its share, so the pair is the sole owner of its key again.
    EXPECT_EQ(pair.key.use_count(), 1);
}
