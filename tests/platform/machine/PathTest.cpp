/*
 * Checks how paths with drive letters are mapped to files of a POSIX system, and how file
 * operations and path texts behave on top of that. The tests of Paths and Files each create a
 * TestMachine, whose data folder holds one folder per drive letter, so that C:\x is stored as C/x
 * in it, while Z: stands for the real root folder. Their steps build on each other: later
 * contents, file counts and write times depend on what earlier steps left behind. The tests of
 * VyreFilename and FolderOrder work on path text alone and need no TestMachine; they mainly loop
 * over tables of inputs and expected results.
 */
#include <gtest/gtest.h>
#include <sys/stat.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>
#include <map>

#include "machine/Clock.h"
#include "machine/Files.h"
#include "machine/FolderOrder.h"
#include "machine/PathParts.h"
#include "machine/Paths.h"
#include "machine/TestMachine.h"
#include "machine/VyreFilename.h"
#include "text/Encodings.h"

namespace {

// Paths are UTF-16, so the tests turn them into UTF-8 to make the messages of failed expectations
// readable.
std::string utf8(TextView text) {
    return utf8Of(text);
}

TEST(Paths, AreConvertedToDriveFolders) {
    TestMachine machine;
    // Relative paths start from this folder: "x\y" becomes D/Work/x/y. Three ".." steps from
    // D:\Work would go beyond the drive, so they stop at D and "..\..\..\x" becomes D/x.
    machine->currentFolder = u"D:\\Work";
    const std::string& data = machine->dataFolder;
    // A ".." can't leave the root. For a drive that is the letter, for a network path it is server
    // and share together, which is why two ".." after \\server\share still give
    // UNC/server/share/x. A path with a single backslash in front means the same as one on Z:, and
    // an empty path stays empty instead of becoming the current folder.
    const std::pair<const char16_t*, std::string> cases[] = {
        {u"Z:\\srv\\nothing here", "/srv/nothing here"},
        {u"\\srv\\a b", "/srv/a b"},
        {u"Z:\\", "/"},
        {u"C:\\x\\y", data + "/C/x/y"},
        {u"c:/x//./y/", data + "/C/x/y"},
        {u"C:", data + "/C"},
        {u"C:\\..\\..\\x", data + "/C/x"},
        {u"\\\\server\\share\\..\\..\\x", data + "/UNC/server/share/x"},
        {u"x\\y", data + "/D/Work/x/y"},
        {u"..\\..\\..\\x", data + "/D/x"},
        {u"", ""},
    };
    for (const auto& [path, file] : cases) EXPECT_EQ(toMachinePath(path), file) << utf8(path);
    // The length 6 is given explicitly because the text would otherwise end at the null character.
    // A path with a null character inside gives an empty result, not the file C:\a, which a C
    // function would open after cutting the text there.
    EXPECT_EQ(toMachinePath(std::u16string_view(u"C:\\a\0b", 6)), "");
}

TEST(Paths, AreConvertedBackToDriveLetters) {
    TestMachine machine;
    const std::string& data = machine->dataFolder;
    const std::pair<std::string, const char16_t*> cases[] = {
        {data + "/C/x/y", u"C:\\x\\y"},     {data + "/C", u"C:\\"}, {data + "/UNC/server/x", u"\\\\server\\x"},
        {"//srv/./a//b", u"Z:\\srv\\a\\b"}, {"/", u"Z:\\"},
    };
    for (const auto& [file, path] : cases) {
        EXPECT_EQ(utf8(fromMachinePath(file)), utf8(path));
        // Going to the machine path and back must give the same text, so the expected paths are
        // written in their normal form: no doubled separators, and a backslash after a bare drive
        // letter.
        EXPECT_EQ(utf8(fromMachinePath(toMachinePath(path))), utf8(path));
    }
    // A file directly in the data folder belongs to no drive folder, so its name must not be taken
    // for a drive. It is expressed through the path of the data folder itself.
    EXPECT_EQ(fromMachinePath(data + "/registry.json"), fromMachinePath(data) + u"\\registry.json");
}

TEST(Paths, MatchExistingNamesRegardlessOfCase) {
    TestMachine machine;
    ASSERT_TRUE(createFolderTree(u"C:\\Äpfel"));
    ASSERT_TRUE(writeWholeFile(u"C:\\Äpfel\\b.TXT", "two"));
    EXPECT_EQ(readWholeFile(u"c:/ÄPFEL/B.txt"), "two");

    // If several names differ only in case, the exact spelling is found, otherwise the first name in sorted order.
    std::ofstream(machine->dataFolder + "/C/Äpfel/B.TXT") << "one";
    // The folder now holds "b.TXT" and "B.TXT". The request "b.TXT" matches one exactly, while
    // "b.txt" matches neither, so the sorted order decides: "B" comes before "b", which selects
    // the file with "one".
    EXPECT_EQ(readWholeFile(u"C:\\äpfel\\b.TXT"), "two");
    EXPECT_EQ(readWholeFile(u"C:\\äpfel\\b.txt"), "one");

    // A new file gets its name as written, in the existing folder.
    EXPECT_EQ(toMachinePath(u"C:\\ÄPFEL\\New.txt"), machine->dataFolder + "/C/Äpfel/New.txt");
}

TEST(Files, AreReplacedInOneStep) {
    TestMachine machine;
    const CString target = u"C:\\plan.dwg";
    ASSERT_TRUE(writeWholeFile(target, "old"));
    FILETIME written = fileInfo(target)->lastWrite;
    for (const char* content : {"one", "two", "three"}) {
        ASSERT_TRUE(writeWholeFile(target, content));
        EXPECT_EQ(readWholeFile(target), content);
        // std::exchange hands back the time of the previous pass and stores the current one, so
        // each write is compared with the one before it. The times must increase strictly even if
        // the writes follow each other faster than the clock of the file system advances.
        EXPECT_GT(fileInfo(target)->lastWrite, std::exchange(written, fileInfo(target)->lastWrite));
    }
    {
        // The temporary file exists as long as its object. Leaving the block without completing
        // the replacement must delete it and leave the target alone, which the later file count of
        // 1 confirms.
        ReplacementFile abandoned(target);
        EXPECT_TRUE(exists(abandoned.path()));
    }
    EXPECT_FALSE(writeWholeFile(u"C:\\missing\\plan.dwg", "x"));

    // On POSIX systems, replacing or deleting a file needs write permission for its folder, not
    // for the file. A read-only file is therefore protected only if the functions check its mode
    // themselves. The expectations are the same for root, whom the permissions wouldn't stop.
    chmod(toMachinePath(target).c_str(), 0444);
    EXPECT_FALSE(canReadWrite(target));
    EXPECT_EQ(fileInfo(target)->attributes, FileInfo::readOnly);
    EXPECT_FALSE(writeWholeFile(target, "x"));
    EXPECT_FALSE(deleteFile(target));
    EXPECT_EQ(readWholeFile(target), "three");
    // This removes the write protection, without which the next write would be refused like the
    // one above.
    EXPECT_TRUE(VyreFilename(target).prepareForWriting());
    EXPECT_TRUE(writeWholeFile(target, "four"));

    // If the system allows it, the new file keeps the owner of the replaced file.
    if (geteuid() == 0) {
        const std::string file = toMachinePath(target);
        // Only root may give a file away, hence the condition. Since a replacement is a new file,
        // it would belong to root if the owner and group weren't carried over.
        ASSERT_EQ(chown(file.c_str(), 1234, 2345), 0);
        ASSERT_TRUE(writeWholeFile(target, "theirs"));
        struct stat status;
        ASSERT_EQ(stat(file.c_str(), &status), 0);
        EXPECT_TRUE(status.st_uid == 1234 && status.st_gid == 2345);
    }

    // Writing to a link replaces the file that it points to, not the link.
    std::filesystem::create_symlink("C/plan.dwg", machine->dataFolder + "/link");
    // The target of the link is relative to the folder of the link, so it leads to C/plan.dwg in
    // the data folder. The link itself lies outside C and doesn't affect the file counts below.
    ASSERT_TRUE(writeWholeFile(fromMachinePath(machine->dataFolder + "/link"), "five"));
    EXPECT_EQ(readWholeFile(target), "five");

    // No temporary files are left. Files left behind by a killed process are deleted, but not those still being
    // written.
    const auto countFiles = [&] {
        // The empty braces become a default directory_iterator, which marks the end. Only direct
        // entries of the folder are counted.
        return std::distance(std::filesystem::directory_iterator(machine->dataFolder + "/C"), {});
    };
    EXPECT_EQ(countFiles(), 1);
    // A temporary name is the name of the target, 16 hexadecimal digits and ".new". The second
    // file lacks the digits, so it must be treated as a file of the user and survive.
    std::ofstream(machine->dataFolder + "/C/plan.dwg.0123456789abcdef.new") << "left";
    std::ofstream(machine->dataFolder + "/C/plan.dwg.new") << "somebody's own";
    {
        const ReplacementFile inWork(target);
        removeAbandonedFiles(target);
        EXPECT_TRUE(exists(inWork.path()));
        // The plan, the user's own file and the file in work remain; the fourth, left behind, is
        // gone. When the block ends, the file in work disappears too, which leaves 2.
        EXPECT_EQ(countFiles(), 3);
    }
    EXPECT_EQ(countFiles(), 2);

    // The longest names that the file system allows.
    for (const int length : {233, 234, 255}) EXPECT_TRUE(writeWholeFile(u"C:\\" + CString(u'x', length), "long"));
    // The usual limit is 255 bytes, not characters: 127 times "ä" takes 254 bytes in UTF-8. The
    // addition to a temporary name has 21 characters, so a name of 234 just leaves room for it
    // (234 + 21 = 255), while longer ones need a shorter temporary name.
    EXPECT_TRUE(writeWholeFile(u"C:\\" + CString(u'ä', 127), "long"));
    EXPECT_EQ(countFiles(), 6);
}

TEST(Files, GetTheirWriteTimeFromAStoppedClock) {
    TestMachine machine;
    machine->clock.fix(1675130167);
    ASSERT_TRUE(writeWholeFile(u"C:\\a", "1"));
    EXPECT_EQ(fileInfo(u"C:\\a")->lastWrite, nowFileTime());
    ASSERT_TRUE(writeWholeFile(u"C:\\a", "2"));
    // The clock stands still, but a replaced file must still get a later time than its
    // predecessor, so its time runs ahead of the clock. Code that compares write times with the
    // current time has to expect this.
    EXPECT_GT(fileInfo(u"C:\\a")->lastWrite, nowFileTime());
}

// The names in a folder are cached, but changes to the folder are noticed.
TEST(Paths, NoticeChangesInCachedFolders) {
    TestMachine machine;
    ASSERT_TRUE(createFolderTree(u"C:\\P\\Sub"));
    const std::filesystem::path folder = toMachinePath(u"c:\\p");
    // Gives the last element of the machine path. If no existing name matches, it comes back as
    // requested, so "TWO.TXT" as a result means that nothing was found.
    const auto nameOf = [](const char16_t* path) {
        return std::filesystem::path(toMachinePath(path)).filename().native();
    };
    std::ofstream(folder / "One.txt") << "1";
    EXPECT_EQ(nameOf(u"C:\\P\\ONE.TXT"), "One.txt");
    EXPECT_EQ(nameOf(u"C:\\P\\TWO.TXT"), "TWO.TXT");
    std::ofstream(folder / "Two.txt") << "2";
    // The unsuccessful search just before must not be remembered once the file has been created.
    EXPECT_EQ(nameOf(u"C:\\P\\TWO.TXT"), "Two.txt");
    std::filesystem::rename(folder / "One.txt", folder / "TWo.txt");
    EXPECT_EQ(nameOf(u"C:\\P\\ONE.TXT"), "ONE.TXT");
    // The folder now holds "Two.txt" and "TWo.txt", and "W" sorts before "w".
    EXPECT_EQ(nameOf(u"C:\\P\\TWO.TXT"), "TWo.txt");  // the first name in sorted order
    // A path that was found in another spelling is still found correctly after its folder was renamed.
    std::filesystem::rename(folder, folder.parent_path() / "Q");
    // Neither "P" nor "p" exists now, so both elements are used as written, although the folder
    // was found under this path before.
    EXPECT_EQ(toMachinePath(u"C:\\p\\TWO.TXT"), machine->dataFolder + "/C/p/TWO.TXT");
    std::filesystem::rename(folder.parent_path() / "Q", folder.parent_path() / "p");
    // The folder is back as "p" and is requested as "P": the new spelling of the folder and the
    // names in it must both be found again.
    EXPECT_EQ(toMachinePath(u"C:\\P\\TWO.TXT"), machine->dataFolder + "/C/p/TWo.txt");
    std::filesystem::rename(folder.parent_path() / "p", folder);
    std::filesystem::remove_all(folder);
    EXPECT_EQ(nameOf(u"C:\\P\\TWO.TXT"), "TWO.TXT");
    ASSERT_TRUE(createFolderTree(u"C:\\P\\Sub"));
    // The new folder has the same path as the deleted one, but the names cached for the old one
    // must not reappear. Otherwise this would give "TWo.txt".
    EXPECT_EQ(nameOf(u"C:\\P\\TWO.TXT"), "TWO.TXT");
    EXPECT_EQ(nameOf(u"C:\\P\\SUB"), "Sub");
}

TEST(Files, AndFoldersCanBeMovedToTheRecycleBin) {
    TestMachine machine;
    // The last folder already exists as the parent of the first, and creating it again still
    // counts as success.
    for (const char16_t* folder : {u"C:\\P\\b\\c", u"C:\\P\\a", u"C:\\P\\b"}) EXPECT_TRUE(createFolderTree(folder));
    ASSERT_TRUE(writeWholeFile(u"C:\\P\\a\\file", ""));
    EXPECT_FALSE(createFolderTree(u"C:\\P\\a\\file"));
    // The folders come sorted, each parent before its children, regardless of the order in which
    // they were created. The starting folder and plain files aren't included.
    EXPECT_EQ(walkFolders(u"C:\\P"), (std::vector<CString>{u"C:\\P\\a", u"C:\\P\\b", u"C:\\P\\b\\c"}));

    EXPECT_TRUE(moveToRecycleBin(u"C:\\P\\a\\file"));
    // A missing file counts as success but isn't recorded, so the list below has only two entries.
    // The folder "b" is moved with its contents and recorded once.
    EXPECT_TRUE(moveToRecycleBin(u"C:\\P\\missing"));
    EXPECT_TRUE(moveToRecycleBin(u"C:\\P\\b"));
    EXPECT_FALSE(exists(u"C:\\P\\a\\file") || exists(u"C:\\P\\b"));
    EXPECT_EQ(machine->recycled, (std::vector<CString>{u"C:\\P\\a\\file", u"C:\\P\\b"}));
    // Whole drives and folders that contain the recycle bin are refused.
    for (const CString& refused : {CString(u"C:\\"), CString(u"C:\\P\\.."), CString(u"Z:\\"),
                                   u"Z:" + PathParts(textOfUtf8(machine->dataFolder)).text()}) {
        // "C:\P\.." shows that the path must be resolved before the check, since it names the
        // whole drive. The last path is the data folder as seen through Z:, which contains the
        // folders of all drives.
        EXPECT_FALSE(moveToRecycleBin(refused));
        EXPECT_TRUE(exists(u"C:\\P\\a"));
    }

    const CString temporary = newTemporaryFile(u"Graph");
    EXPECT_TRUE(canReadWrite(temporary));
    EXPECT_TRUE(VyreFilename(temporary).isBelow(VyreFilename(temporaryFolder())));
    // Temporary files also have to stay within the data folder of the test, not in the temporary
    // folder of the real system.
    EXPECT_TRUE(toMachinePath(temporary).starts_with(machine->dataFolder));
}

// A path and three values that are derived from it.
struct Row {
    const char16_t* path;
    // The meaning differs between the tests; the comment at the top of each table gives the order.
    const char16_t* expected[3];
};

TEST(VyreFilename, KeepsItsExactSpellingInSixteenBytes) {
    static_assert(sizeof(VyreFilename) == 16);
    EXPECT_EQ(VyreFilename(u"$/", 1).text(), u"$/");
    EXPECT_NE(VyreFilename(u"$\\P"), VyreFilename(u"$\\p"));
    // The number given with a path takes no part in comparisons. The text does, including case and
    // the kind of separator; isSamePath is the comparison that ignores these.
    EXPECT_EQ(VyreFilename(u"a", 1), VyreFilename(u"a", 2));
    CString text;
    text.Format(u"<%s>", VyreFilename(u"C:\\a"));
    EXPECT_EQ(text, u"<C:\\a>");
}

TEST(VyreFilename, CanBeNormalised) {
    // In "a//b\.\c\..\d\" the empty element and "." vanish and ".." cancels "c", leaving a\b\d. A
    // ".." at the root of a drive or of "$" is dropped, but one at the start of a relative path is
    // kept because there is nothing to cancel. If nothing remains, the result is ".", while an
    // empty path stays empty even in folder form.
    const Row rows[] = {
        // path, then normalised, normalised with its "\" at the end kept, and in folder form
        {u"a//b\\.\\c\\..\\d\\", {u"a\\b\\d", u"a\\b\\d\\", u"a\\b\\d\\"}},
        {u"C:\\", {u"C:\\", u"C:\\", u"C:\\"}},
        {u"C:/a/../..", {u"C:\\", u"C:\\", u"C:\\"}},
        {u"$\\", {u"$\\", u"$\\", u"$\\"}},
        {u"$/P1/../../P2", {u"$\\P2", u"$\\P2", u"$\\P2\\"}},
        {u"\\\\server\\share\\", {u"\\\\server\\share", u"\\\\server\\share\\", u"\\\\server\\share\\"}},
        {u"..\\a", {u"..\\a", u"..\\a", u"..\\a\\"}},
        {u"a\\..", {u".", u".", u".\\"}},
        {u"http://a/b", {u"http://a/b", u"http://a/b", u"http://a/b\\"}},
        {u"", {u"", u"", u""}},
    };
    for (const auto& [text, expected] : rows) {
        const VyreFilename path(text);
        EXPECT_EQ(utf8(path.normalised()), utf8(expected[0]));
        EXPECT_EQ(utf8(path.normalisedKeepingEnd()), utf8(expected[1]));
        EXPECT_EQ(utf8(path.folderForm()), utf8(expected[2]));
    }
}

TEST(VyreFilename, IsSplitIntoItsParts) {
    // The folder keeps the backslash of a root, as in "$\" or "C:\", because "C:" alone isn't a
    // root folder; withoutLast drops it. Separators stay as written.
    const Row rows[] = {
        // path, then its folder, the path without its last element, and without its first element
        {u"$/P/a.dwg", {u"$/P", u"$/P", u"P/a.dwg"}},
        {u"$\\P", {u"$\\", u"$", u"P"}},
        {u"C:\\a", {u"C:\\", u"C:", u"a"}},
        {u"a", {u"", u"", u""}},
        {u"\\a", {u"\\", u"", u""}},
    };
    for (const auto& [text, expected] : rows) {
        const VyreFilename path(text);
        EXPECT_EQ(utf8(path.folder()), utf8(expected[0]));
        EXPECT_EQ(utf8(path.withoutLast()), utf8(expected[1]));
        EXPECT_EQ(utf8(path.withoutFirst()), utf8(expected[2]));
    }
    EXPECT_EQ(VyreFilename(u"$/P\\\\a").split(), (std::vector<CString>{u"$", u"P", u"a"}));
    EXPECT_EQ(VyreFilename(u"$\\P\\a\\").first(), u"$");
    EXPECT_EQ(VyreFilename(u"$\\P\\a\\").last(), u"a");

    // Only what follows the last dot of the last element is the extension, so the dot in the
    // folder "x.y" doesn't count. The new extension may be given with or without its dot.
    VyreFilename drawing(u"C:\\x.y\\b.c.dwg");
    EXPECT_EQ(drawing.stem(), u"b.c");
    EXPECT_EQ(drawing.setExtension(u"png").text(), u"C:\\x.y\\b.c.png");
    EXPECT_EQ(VyreFilename(u"C:\\x.y\\b").setExtension(u".png").text(), u"C:\\x.y\\b.png");
    EXPECT_EQ(VyreFilename(u"C:\\P").append(u"a.dwg").text(), u"C:\\P\\a.dwg");
    // Joining gives exactly one backslash, whether both sides bring one or neither does. An empty
    // path gets none, as "\a.dwg" would be an absolute path.
    EXPECT_EQ(VyreFilename(u"C:\\P\\").append(u"\\a.dwg").text(), u"C:\\P\\a.dwg");
    EXPECT_EQ(VyreFilename().append(u"a.dwg").text(), u"a.dwg");
    EXPECT_EQ(VyreFilename(u"C:\\P\\\\").ensureTrailingBackslash().text(), u"C:\\P\\");
}

TEST(VyreFilename, KnowsWhetherItIsBelowAFolder) {
    // Whole elements are compared, so "$\P10" isn't below "$\P1" although the text starts the
    // same. Case and separators don't matter, ".." is resolved first, and a folder counts as below
    // itself. Nothing is below an empty folder.
    const std::tuple<const char16_t*, const char16_t*, bool> cases[] = {
        {u"$\\P10\\a", u"$\\P1", false}, {u"$\\p1\\a", u"$/P1/", true}, {u"C:\\P", u"c:\\p\\", true},
        {u"\\srv\\a", u"Z:\\srv", true}, {u"C:\\P", u"", false},        {u"C:\\P\\..\\Q", u"C:\\P", false},
        {u"D:\\P", u"C:\\", false},      {u"..\\x", u".", false},
    };
    for (const auto& [path, folder, isBelow] : cases)
        EXPECT_EQ(VyreFilename(path).isBelow(VyreFilename(folder)), isBelow) << utf8(path) << " in " << utf8(folder);
    EXPECT_TRUE(VyreFilename(u"C:/p/").isSamePath(VyreFilename(u"c:\\P")));
    EXPECT_FALSE(VyreFilename(u"C:\\P\\a").isSamePath(VyreFilename(u"C:\\P")));
}

TEST(FolderOrder, KeepsEverythingBelowAFolderTogether) {
    // A plain text order would tear folders apart: space, "!" and "1" all sort before the
    // backslash, so "C:\P 2", "C:\P!\a" and "C:\P10" would come between "C:\P" and "C:\P\a".
    std::map<VyreFilename, int, FolderOrder> folders;
    for (const char16_t* const path :
         {u"C:\\P", u"c:\\p", u"C:/P/", u"C:\\P\\a", u"C:\\p\\B", u"C:\\P\\a\\b", u"C:\\P 2", u"C:\\P!\\a", u"C:\\P10",
          u"C:\\Q\\..\\P\\x", u"D:\\P", u"\\srv\\a", u"Z:\\SRV", u"$\\P\\a", u"$/p", u"\\\\server\\P\\a"})
        folders[VyreFilename(path)];
    ASSERT_EQ(folders.size(), 16u) << "each spelling of a path is a separate key";

    for (const char16_t* const text :
         {u"C:\\P", u"c:/p/", u"C:\\", u"C:\\P\\A", u"Z:\\srv", u"$\\P", u"$", u"\\\\SERVER\\p", u"E:\\", u""}) {
        const VyreFilename folder(text);
        const auto isBelow = [&](const auto& entry) { return entry.first.isBelow(folder); };
        // Start isn't a key but the position before the first entry of a folder, which allows a
        // search for a folder that isn't in the map itself.
        const auto first = folders.lower_bound(FolderOrder::Start{folder});
        // The left side is the end of the unbroken run starting at first; the right side is where
        // that run must end if it holds every entry below the folder. For "C:\P" these are 7
        // entries, including "C:\Q\..\P\x". For "E:\" and the empty path the run is empty.
        EXPECT_EQ(std::find_if_not(first, folders.end(), isBelow),
                  std::next(first, std::ranges::count_if(folders, isBelow)))
            << utf8(text);
    }
}

TEST(VyreFilename, CanBeMadeRelativeToAFolder) {
    // From C:\P\x\y to C:\P\b, two steps lead up to the common folder, hence "..\..\b". A name
    // starting with "$" gets ".\" in front, because it would otherwise be read as a document path.
    // An empty result means that no relative path exists: another drive, another network share or
    // a path that isn't absolute.
    const std::tuple<const char16_t*, const char16_t*, const char16_t*> cases[] = {
        {u"C:\\P\\A\\b.dwg", u"c:\\p", u"A\\b.dwg"},
        {u"C:\\P\\b", u"C:\\P\\x\\y", u"..\\..\\b"},
        {u"C:\\P", u"C:\\P\\", u"."},
        {u"C:\\P\\$old\\b", u"C:\\P", u".\\$old\\b"},  // "$old" isn't a document
        {u"D:\\P", u"C:\\P", u""},
        {u"a\\b", u"C:\\P", u""},
        {u"\\\\s\\a\\x", u"\\\\s\\b\\x", u""},
    };
    for (const auto& [path, folder, relative] : cases) {
        EXPECT_EQ(utf8(VyreFilename(path).relativeTo(VyreFilename(folder))), utf8(relative)) << utf8(path);
        // Where a relative path exists, resolving it against the folder must lead back to the
        // start. For an empty one, absolute gives no value and there is nothing to compare.
        const auto back = VyreFilename::absolute(VyreFilename(relative), VyreFilename(folder));
        EXPECT_TRUE(!back || back->isSamePath(VyreFilename(path))) << utf8(path);
    }

    VyreFilename stays(u"D:\\P");
    EXPECT_FALSE(stays.makeRelativeTo(VyreFilename(u"C:\\")));
    EXPECT_EQ(stays.text(), u"D:\\P");

    const VyreFilename folder(u"C:\\P\\x");
    EXPECT_EQ(VyreFilename::absolute(VyreFilename(u"..\\b"), folder)->text(), u"C:\\P\\b");
    // A path that is already absolute ignores the folder and keeps its exact spelling, even its
    // slashes.
    EXPECT_EQ(VyreFilename::absolute(VyreFilename(u"D:/b/"), folder)->text(), u"D:/b/");
    EXPECT_FALSE(VyreFilename::absolute(VyreFilename(), folder));
    EXPECT_FALSE(VyreFilename::absolute(VyreFilename(u"b"), VyreFilename()));
}

TEST(VyreFilename, KnowsItsForm) {
    using Form = VyreFilename::Form;
    // The number of leading backslashes decides: one gives an absolute path, two a network path.
    const std::pair<const char16_t*, Form> forms[] = {
        {u"", Form::Empty},           {u"a\\b", Form::Relative}, {u"C:\\a", Form::Absolute}, {u"\\a", Form::Absolute},
        {u"\\\\s\\a", Form::Network}, {u"$/a", Form::Document},  {u"https://a", Form::Url},
    };
    for (const auto& [path, form] : forms) EXPECT_EQ(VyreFilename(path).form(), form) << utf8(path);

    const std::pair<const char16_t*, const char16_t*> urls[] = {
        {u"file:///C:/a%20b.dwg", u"C:\\a b.dwg"},
        {u"FILE://server/x/%C3%A4", u"\\\\server\\x\\ä"},
        {u"file:///srv/100%", u"\\srv\\100%"},
        {u"C:/a%20b", u"C:/a%20b"},
    };
    for (const auto& [url, path] : urls) EXPECT_EQ(utf8(VyreFilename::ofUrl(url)), utf8(path));
}

}  // namespace
