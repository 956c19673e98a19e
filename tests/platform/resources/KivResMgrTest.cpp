/*
 * Checks that strings and bitmaps are found by module name, by module handle and by file path, and
 * that format strings are filled in correctly. Lookups go through static functions of KivResMgr,
 * so the folder of the tables and any text set by hand are shared by the whole process. Tests that
 * need their own tables therefore point setFolder elsewhere for a while and set an empty folder at
 * the end, which brings back the build's tables. Tests of loaded modules also need a TestMachine,
 * whose data folder holds the files of drive C.
 */
#include "resources/KivResMgr.h"

#include <gtest/gtest.h>

#include <chrono>
#include <filesystem>
#include <fstream>

#include "machine/Bitmap.h"
#include "machine/Files.h"
#include "machine/ModuleTable.h"
#include "machine/TestMachine.h"

namespace {

constexpr const char16_t* base = u"VyrevBase130";

// A folder of tables for a test. The build's own tables are used again at the end of the scope.
struct TextFolder {
    TextFolder() {
        std::filesystem::create_directories(path);
        KivResMgr::setFolder(path);
    }
    ~TextFolder() {
        std::filesystem::remove_all(path);
        KivResMgr::setFolder({});
    }
    // The stream is a temporary, so the file is complete and closed before the folder is set
    // again. Setting the folder again makes the next lookup read the tables anew instead of using
    // one read before this write.
    void write(const char* name, const std::string& content) const {
        std::ofstream(path / name, std::ios::binary) << content;
        KivResMgr::setFolder(path);
    }

    const std::filesystem::path path = std::filesystem::path(testing::TempDir()) / "KivResMgrTest";
};

}  // namespace

TEST(KivResMgr, LoadsStringsByModuleAndId) {
    EXPECT_EQ(KivResMgr::load(base, 20458), u"Yes/No");
    EXPECT_EQ(KivResMgr::load(u"vyrevbase130", 20495), u"°");
    EXPECT_EQ(KivResMgr::load(base, 124), u" - ");
    EXPECT_EQ(KivResMgr::load(u"VyreLand130", 4107), u"Style");
    EXPECT_EQ(KivResMgr::load(base, 20148), u"Alignment stationing labels");

    // None of these may give a string: an id that the table lacks, an unknown module, a path in
    // place of a name, and an empty name. The first entry is spelled as a std::pair because the
    // type of the list is deduced from it.
    for (auto [module, id] :
         {std::pair{base, 1u}, {u"LAN_VYREBASE", 124u}, {u"../resources/VyrevBase130", 124u}, {u"", 0u}})
        EXPECT_TRUE(KivResMgr::load(module, id).IsEmpty()) << id;

    // Compares the two pointers, not the characters. Both strings exist until the comparison is
    // done, so separate copies would have different addresses.
    EXPECT_EQ(KivResMgr::load(base, 20458).GetString(), KivResMgr::load(base, 20458).GetString())
        << "shares the buffer";
}

TEST(KivResMgr, FindsTheTableNextToALoadedModule) {
    TestMachine machine;
    const std::filesystem::path folder = std::filesystem::path(machine->dataFolder) / "C/Fences";
    std::filesystem::create_directories(folder);
    std::ofstream(folder / "Fences130.strings") << "1\tFence\n";
    // This table has the name of one of the product's own tables. It must not replace that one, so
    // id 124 still gives " - " after the module is added.
    std::ofstream(folder / "VyrevBase130.strings") << "124\tnot the product's\n";
    // The failed lookup must not be remembered, because the same call has to succeed once a module
    // from that folder is loaded.
    EXPECT_TRUE(KivResMgr::load(u"Fences130", 1).IsEmpty());
    // Only the folder of the module matters here: the module is called Fences, but the table found
    // next to it is Fences130.
    machine->modules.add({.path = u"C:\\Fences\\Fences.mox"});
    EXPECT_EQ(KivResMgr::load(u"Fences130", 1), u"Fence");
    EXPECT_EQ(KivResMgr::load(base, 124), u" - ");
    KivResMgr::setFolder({});
}

TEST(KivResMgr, ReadsStringsExactlyAsWritten) {
    const TextFolder folder;
    // One table with many edge cases. Lines may end in CR LF, blanks around a text stay, and the
    // escapes for tab, line feed and backslash are decoded, while a single backslash at the end is
    // kept. Id 7 occurs twice and the first text counts. A line without a number, one without a
    // tab and one whose id exceeds 32 bits must not disturb the last line, which has no line end.
    folder.write("A.strings",
                 "# note\r\n\r\n7\t two blanks \r\n9\ta\\tb\\nc\\\\d\\\n7\tlate\nno id\tx\n8\n99999999999\tx\n5\tlast");
    EXPECT_EQ(KivResMgr::load(u"a", 7), u" two blanks ");
    EXPECT_EQ(KivResMgr::load(u"A", 9), u"a\tb\nc\\d\\");
    EXPECT_EQ(KivResMgr::load(u"A", 5), u"last");
    EXPECT_TRUE(KivResMgr::load(u"A", 8).IsEmpty());
    // The table starts with a UTF-8 byte order mark, which must not become part of the first id.
    // The literal is split because the digit 1 would otherwise be read as part of the last
    // hexadecimal escape.
    folder.write("Marked.strings",
                 "\xEF\xBB\xBF"
                 "1\tfirst");
    EXPECT_EQ(KivResMgr::load(u"Marked", 1), u"first");
    EXPECT_TRUE(KivResMgr::load(base, 124).IsEmpty());

    // A text set by hand replaces the one read from the file, and it also works for a module that
    // has no file, such as B.
    KivResMgr::setText(u"A", 7, u"new");
    KivResMgr::setText(u"B", 1, u"other");
    EXPECT_EQ(KivResMgr::load(u"A", 7), u"new");
    EXPECT_EQ(KivResMgr::load(u"b", 1), u"other");
}

TEST(KivResMgr, FindsStringsByHandleAndNextToAFile) {
    TestMachine machine;
    const ModuleHandle handle =
        machine->modules.add({.path = u"C:\\App\\VyrevBase130.mox", .symbols = {}, .version = {}});
    // The handle now leads to a table whose name differs from that of the module. Id 1 is not in
    // VyrevBase130, as the first test shows, so "Road Sign" must come from this one.
    machine->modules.setStringTable(handle, u"RoadSigns130");
    EXPECT_EQ(KivResMgr::load(handle, 20460), u"Integer");
    EXPECT_EQ(KivResMgr::load(handle, 1), u"Road Sign");
    machine->modules.remove(handle);
    EXPECT_TRUE(KivResMgr::load(handle, 20460).IsEmpty());
    EXPECT_TRUE(KivResMgr::load(ModuleHandle(), 20460).IsEmpty());

    ASSERT_TRUE(createFolderTree(u"C:\\Other") && writeWholeFile(u"C:\\Other\\Menu.strings", "3\tOpen\n"));
    // The extension of the given file is replaced with ".strings". Case and the direction of the
    // slashes don't matter, and the DLL itself need not exist.
    EXPECT_EQ(KivResMgr::loadFromFile(u"c:/other/menu.dll", 3), u"Open");
    EXPECT_TRUE(KivResMgr::loadFromFile(u"C:\\Other\\Menu.dll", 4).IsEmpty());
    EXPECT_TRUE(KivResMgr::loadFromFile(u"C:\\Other\\None.dll", 3).IsEmpty());
    // A folder that has the name of a table must count as a missing table.
    ASSERT_TRUE(createFolderTree(u"C:\\Other\\Folder.strings"));
    EXPECT_TRUE(KivResMgr::loadFromFile(u"C:\\Other\\Folder.dll", 3).IsEmpty());
    EXPECT_TRUE(KivResMgr::loadFromFile(u"", 3).IsEmpty());
}

TEST(KivResMgr, HasTheGripCursor) {
    const Bitmap cursor = KivResMgr::bitmap(base, 65535);
    ASSERT_EQ(cursor.width, 32);
    ASSERT_EQ(cursor.height, 32);
    ASSERT_EQ(cursor.pixels.size(), cursor.rowSize() * 32);
    // These three bytes read the same in RGB and in BGR order, so the check says nothing about the
    // order of the channels.
    EXPECT_EQ(std::vector(cursor.row(0), cursor.row(0) + 3), (std::vector<std::uint8_t>{255, 0, 255}));
    EXPECT_TRUE(KivResMgr::bitmap(base, 1).pixels.empty());
    EXPECT_TRUE(KivResMgr::bitmap(u"None", 65535).pixels.empty());
}

TEST(KivResMgr, DetectsTheKindOfFormatString) {
    const TextFolder folder;
    // Each text is filled with the arguments "%1!s!" and "%s", which look like inserts themselves
    // and must come out unchanged. In the third case "%%" is a `printf` escape, so "%%1!s!" is a
    // percent sign followed by plain text and not insert 1. In the fourth case there is no third
    // argument, so the insert stays as it is.
    const struct {
        const char16_t* text;
        const char16_t* result;
    } cases[] = {
        {u"%2!s! before %1!s!", u"%s before %1!s!"},
        {u"%s, then %s", u"%1!s!, then %s"},
        {u"%%1!s! of %s", u"%1!s! of %1!s!"},
        {u"%3!s! is missing", u"%3!s! is missing"},
        {u"plain", u"plain"},
    };
    for (const auto& [text, result] : cases) {
        KivResMgr::setText(u"A", 1, text);
        EXPECT_EQ(KivResMgr::format(u"A", 1, u"%1!s!", CString(u"%s")), result);
    }
    EXPECT_TRUE(KivResMgr::format(u"A", 2, 5).IsEmpty());
}

// The module loads the names of about 1,000 atoms while it starts, so this must be fast.
TEST(KivResMgr, LoadsStringsQuickly) {
    using Clock = std::chrono::steady_clock;
    // The best of five rounds counts, which keeps interruptions by other processes out of the
    // result.
    auto best = Clock::duration::max();
    for (int round = 0; round < 5; ++round) {
        // Drops the table that was read in the round before, so that each round includes reading
        // it.
        KivResMgr::setFolder({});
        const auto start = Clock::now();
        int found = 0;
        for (std::uint32_t id = 19500; id < 21449; ++id) found += !KivResMgr::load(base, id).IsEmpty();
        best = std::min(best, Clock::now() - start);
        // Not every id in the range has a string. The count shows that the loop measured real
        // lookups and not mostly misses.
        EXPECT_GT(found, 1500);
    }
    // The time is recorded and printed but not compared with a limit, so a slow machine doesn't
    // fail the test.
    const auto microseconds = std::chrono::duration_cast<std::chrono::microseconds>(best).count();
    RecordProperty("microseconds", static_cast<int>(microseconds));
    std::printf("loading 1,949 ids, including reading the table: %ld us\n", static_cast<long>(microseconds));
}
