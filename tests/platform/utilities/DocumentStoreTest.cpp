/*
 * Checks an in-memory store of folders and versioned files whose paths begin with $, and its
 * mapping to a local working folder. Folders and files are made first and then referred to by id,
 * while lookups accept a path in several spellings. Checking in adds a version to a file, and
 * fetching writes the newest content below the working folder. Failures are reported as null,
 * false or an empty path.
 */
#include "utilities/DocumentStore.h"

#include <gtest/gtest.h>

#include "machine/Files.h"
#include "machine/TestMachine.h"

namespace {

// Members are built in this order and destroyed in reverse, so the machine exists for the whole
// life of the store.
struct DocumentStoreTest : testing::Test {
    TestMachine machine;
    DocumentStore store{u"C:\\Work"};
};

template <class Items>
std::vector<CString> pathsOf(const Items& items) {
    std::vector<CString> paths;
    for (const auto* item : items) paths.push_back(item->path);
    return paths;
}

}  // namespace

TEST_F(DocumentStoreTest, FindsFoldersByAnySpellingOfTheirPath) {
    const auto* data = store.makeFolderTree(u"$/P/Data");
    ASSERT_NE(data, nullptr);
    for (const char16_t* path : {u"$\\p\\data", u"$/P/DATA/", u"$//P/./Data"}) EXPECT_EQ(store.folder(path), data);
    // The path keeps the spelling with which the folder was made.
    EXPECT_EQ(data->path, u"$/P/Data");
    EXPECT_EQ(store.folder(u"$"), &store.root());
    EXPECT_EQ(store.folder(u"$/Q"), nullptr);
    // A path without the leading $ isn't taken as relative to the root.
    EXPECT_EQ(store.folder(u"P/Data"), nullptr);

    EXPECT_EQ(store.makeFolder(data->parent, u"data"), nullptr) << "the name is already used";
    EXPECT_EQ(store.makeFolder(999, u"a"), nullptr);
    for (const char16_t* name : {u"", u"..", u"a/b", u"a\\b", u"C:"})
        EXPECT_EQ(store.makeFolder(data->id, name), nullptr) << CString(name).GetLength();

    store.makeFolderTree(u"$/Q");
    store.makeFolderTree(u"$/P/A");
    EXPECT_EQ(pathsOf(store.folders(store.root().id, false)), (std::vector<CString>{u"$/P", u"$/Q"}));
    // The recursive list follows the order of creation and not the tree: $/P/A was made last, so
    // it comes after $/Q.
    EXPECT_EQ(pathsOf(store.folders(store.root().id, true)),
              (std::vector<CString>{u"$/P", u"$/P/Data", u"$/Q", u"$/P/A"}));
}

TEST_F(DocumentStoreTest, KeepsAllVersionsOfAFile) {
    const auto folder = store.makeFolderTree(u"$/P")->id;
    const auto* used = store.addFile(folder, u"base.dwg", {.comment = {}, .content = "b", .uses = {}});
    auto* file = store.addFile(folder, u"a.dwg", {.comment = u"first", .content = "1", .uses = {}});
    ASSERT_NE(file, nullptr);
    EXPECT_EQ(store.addFile(folder, u"A.DWG", {}), nullptr);
    EXPECT_EQ(store.filesUsing(used->id).size(), 0u);

    ASSERT_NE(store.checkIn(file->id, {.comment = u"second", .content = "2", .uses = {used->id}}), nullptr);
    // The pointer from addFile is still valid after the check-in and shows the new version.
    ASSERT_EQ(file->versions.size(), 2u);
    EXPECT_EQ(store.file(file->versions[0].id), file);
    EXPECT_EQ(store.file(file->id), file);
    EXPECT_EQ(store.checkIn(file->versions[0].id, {}), nullptr) << "the id of a version isn't accepted";
    // The first version used nothing, so this result comes from the second.
    EXPECT_EQ(pathsOf(store.filesUsing(used->id)), std::vector<CString>{u"$/P/a.dwg"});
    EXPECT_EQ(pathsOf(store.filesNamed(u"A.dwg")), std::vector<CString>{u"$/P/a.dwg"});
    // Without recursion only files directly in the root count, and both files are in $/P.
    EXPECT_EQ(store.files(store.root().id, false).size(), 0u);
    EXPECT_EQ(store.files(store.root().id, true).size(), 2u);

    ASSERT_TRUE(store.fetch(*file));
    EXPECT_EQ(readWholeFile(u"C:\\Work\\P\\a.dwg"), "2");
}

TEST_F(DocumentStoreTest, LocalPathsCorrespondToDocuments) {
    EXPECT_EQ(store.localPath(u"$/P/a.dwg"), u"C:\\Work\\P\\a.dwg");
    EXPECT_EQ(store.localPath(u"$"), u"C:\\Work");
    // The root has no parent, so each .. there is dropped and the path can't leave the working
    // folder.
    EXPECT_EQ(store.localPath(u"$/../../x"), u"C:\\Work\\x");
    EXPECT_EQ(store.documentPath(u"c:\\work\\P\\a.dwg"), u"$/P/a.dwg");
    // The folder must match as a whole name. Comparing only the first letters would accept
    // C:\Worker.
    EXPECT_TRUE(store.documentPath(u"C:\\Worker\\a.dwg").IsEmpty());
    EXPECT_EQ(store.documentPath(u"C:\\Work"), u"$");
    // The working folder may be spelt differently, so its length can't be used to cut off the beginning of a path.
    store.workingFolder = u"C:/Work//Q/..";
    EXPECT_EQ(store.documentPath(u"C:\\Work\\P\\a.dwg"), u"$/P/a.dwg");
    store.workingFolder = u"C:\\Work";

    // The folder $/P/Points doesn't exist yet, so setting its properties also makes it.
    ASSERT_TRUE(store.setProperties(store.documentPath(u"C:\\Work\\P\\Points"), {{u"TypeTag", u"VyreFolderPoints"}}));
    // Property names ignore case too.
    EXPECT_EQ(store.folder(u"$/P/Points")->properties.at(u"typetag"), u"VyreFolderPoints");
    // documentPath gives an empty path for anything outside the working folder, and this must be
    // refused.
    EXPECT_FALSE(store.setProperties(u"", {}));
}
