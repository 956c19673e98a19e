/*
 * Tests files at two levels: `CFile`, which reports failures by exceptions, and `Utf16TextFile`,
 * which returns false and leaves its target alone until it is closed successfully. Failures are
 * arranged through static functions of `CFile`, which also affect the text file, so the fixture
 * cancels a pending one after each test.
 */
#include <gtest/gtest.h>

#include "machine/CFile.h"
#include "machine/Files.h"
#include "machine/TestMachine.h"
#include "machine/Utf16TextFile.h"
#include "text/CException.h"

using namespace std::string_literals;

namespace {

constexpr auto path = u"C:\\a.txt";
constexpr std::uint32_t create = CFile::modeCreate | CFile::modeWrite;

class TextFiles : public testing::Test {
protected:
    // The setting is static and would otherwise reach into the next test.
    ~TextFiles() override { CFile::failWriteAt(0); }
    TestMachine machine;
};

}  // namespace

TEST_F(TextFiles, ReadWriteAndSeek) {
    CFile file(path, CFile::modeCreate | CFile::modeReadWrite | CFile::typeText);
    file.Write("one\ntwo", 7);
    // Despite `typeText` the line feed stays one byte: 3 + 1 + 3.
    EXPECT_EQ(file.GetLength(), 7u);
    EXPECT_EQ(file.Seek(-3, CFile::end), 4u);
    char bytes[8] = {};
    EXPECT_EQ(file.Read(bytes, 8), 3u);
    EXPECT_STREQ(bytes, "two");
    // The end of the file is reported as zero bytes, not as an exception.
    EXPECT_EQ(file.Read(bytes, 8), 0u);
    file.Write("!", 1);
    EXPECT_EQ(file.Seek(0, CFile::begin), 0u);
    file.Read(bytes, 1);
    // Reading and writing share one position: after one byte was read, this replaces the second,
    // and the position becomes 2.
    file.Write("N", 1);
    EXPECT_EQ(file.GetPosition(), 2u);
    EXPECT_THROW(file.Seek(-1, CFile::begin), CFileException);
    file.Close();
    EXPECT_EQ(readWholeFile(path), "oNe\ntwo!");
    EXPECT_THROW(file.Read(bytes, 1), CFileException);
}

TEST_F(TextFiles, ThrowExceptionsOnFailure) {
    EXPECT_THROW(CFile(path, CFile::modeRead), CFileException);
    // Writing alone doesn't create a missing file; that takes `modeCreate`.
    EXPECT_THROW(CFile(path, CFile::modeWrite), CFileException);
    EXPECT_THROW(CFile(u"C:\\", CFile::modeRead), CFileException);
    EXPECT_THROW(CFile(nullptr, create), CFileException);

    CFile file(path, create);
    char byte;
    EXPECT_THROW(file.Read(&byte, 1), CFileException);
    // Counts writes from here: the second one fails, once, and the third succeeds again.
    CFile::failWriteAt(2);
    EXPECT_NO_THROW(file.Write("a", 1));
    EXPECT_THROW(file.Write("b", 1), CFileException);
    EXPECT_NO_THROW(file.Write("c", 1));
    CFile::failNextClose();
    EXPECT_THROW(file.Close(), CFileException);
    // A failed close still leaves the file closed, so closing again does nothing.
    EXPECT_NO_THROW(file.Close());

    // `/dev/full` refuses all data, but the write is buffered, so the error appears only at
    // closing.
    CFile full(u"Z:\\dev\\full", CFile::modeWrite);
    full.Write("a", 1);
    EXPECT_THROW(full.Close(), CFileException);
}

TEST_F(TextFiles, ReplaceTheirTargetOnlyWhenComplete) {
    ASSERT_TRUE(writeWholeFile(path, "old"));
    {
        Utf16TextFile file(path);
        ASSERT_TRUE(file.isOpen());
        EXPECT_TRUE(file.write(u"a\n"));
        EXPECT_EQ(readWholeFile(path), "old");
        EXPECT_TRUE(file.close());
        // A byte order mark and three units of two bytes, 8 bytes in all, with the line feed
        // expanded. The `s` suffix keeps the text from ending at the first null.
        EXPECT_EQ(readWholeFile(path), "\xFF\xFE\x61\0\r\0\n\0"s);
    }
    {
        Utf16TextFile file(path);
        // Only the first write is made to fail, but the file remembers it: later writes and the
        // close fail too, and the target keeps its 8 bytes.
        CFile::failWriteAt(1);
        EXPECT_FALSE(file.write(u"b"));
        EXPECT_FALSE(file.write(u"c"));
        EXPECT_FALSE(file.close());
    }
    EXPECT_EQ(readWholeFile(path)->size(), 8u);
    EXPECT_FALSE(Utf16TextFile(u"C:\\missing\\a.txt").isOpen());
    EXPECT_FALSE(Utf16TextFile(u"C:\\").isOpen());
}
