#include "docmanagement/OxCStdioFile.h"

#include <gtest/gtest.h>

#include "machine/Files.h"
#include "machine/TestMachine.h"
#include "support/PrintText.h"

namespace {

constexpr char16_t path[] = u"C:\\a.txt";
using Encoding = OxCStdioFile::Encoding;

struct TextFileTest : testing::Test {
    std::vector<CString> linesOf(std::string_view bytes, int encoding, bool crlf = true, bool escapes = true) {
        EXPECT_TRUE(writeWholeFile(path, bytes));
        OxCStdioFile file(path, CFile::modeRead | CFile::typeText);
        file.encoding = encoding, file.crlf = crlf, file.unicodeEscapes = escapes;
        std::vector<CString> lines;
        for (CString line; file.ReadString(line);) lines.push_back(line);
        return lines;
    }
    TestMachine machine;
};

using Lines = std::vector<CString>;

}  // namespace

TEST_F(TextFileTest, ReadsLines) {
    using namespace std::string_view_literals;
    EXPECT_EQ(linesOf("\0A\0\r\0\n\0B"sv, Encoding::utf16Big), (Lines{u"A", u"B"}));
    EXPECT_EQ(linesOf("\0A\0\r\0\n\0B"sv, Encoding::utf16Big, false), (Lines{u"A\r", u"B"}));
    EXPECT_EQ(linesOf("A\0\n\0\n\0B\0C"sv, Encoding::utf16Little), (Lines{u"A", u"", u"B"}));
    EXPECT_EQ(linesOf("a\r\n\rb\r", Encoding::ansi), (Lines{u"a", u"\rb\r"}));
    EXPECT_EQ(linesOf("\xC3\xA4\xE2\x82\xAC\xF0\x9F\x98\x80\x80\n", Encoding::utf8), (Lines{u"ä€😀\uFFFD"}));
    EXPECT_EQ(linesOf("a\n", 7), Lines());
}

TEST_F(TextFileTest, DecodesEscapesInAnsiText) {
    const char text[] = "x\\U+00e9y\\u+263A\\M+12345\\U+00e";
    EXPECT_EQ(linesOf(text, Encoding::ansi), (Lines{u"xéy☺\\M+12345\\U+00e"}));
    EXPECT_EQ(linesOf(text, Encoding::ansi, true, false), (Lines{CString(text)}));
}

TEST_F(TextFileTest, ReadsIntoABuffer) {
    ASSERT_TRUE(writeWholeFile(path, "abcdef\ng\n"));
    OxCStdioFile file(path, CFile::modeRead);
    char16_t buffer[4] = u"zzz";
    EXPECT_EQ(file.ReadString(buffer, 0), nullptr);
    EXPECT_EQ(buffer[0], u'z');
    EXPECT_EQ(file.ReadString(buffer, 1), nullptr);
    for (const char16_t* expected : {u"abc", u"def", u"\n", u"g\n"}) {
        EXPECT_EQ(file.ReadString(buffer, 4), buffer);
        EXPECT_EQ(CString(buffer), expected);
    }
    EXPECT_EQ(file.ReadString(buffer, 4), nullptr);
}

TEST_F(TextFileTest, ReadsBackWhatItHasWritten) {
    const CString text = u"aä☺😀\\\n";
    for (const int encoding : {Encoding::ansi, Encoding::utf8, Encoding::utf16Little, Encoding::utf16Big})
        for (const std::uint32_t size : {0, 4, 12}) {
            unsigned char buffer[12];
            OxCStdioFile file(path, CFile::modeCreate | CFile::modeWrite);
            file.encoding = encoding, file.crlf = file.unicodeEscapes = true;
            file.writeBuffer = size ? buffer : nullptr, file.writeBufferSize = size;
            file.WriteString(text + text);
            file.Write(buffer, file.writeBufferUsed);
            file.Close();
            EXPECT_EQ(linesOf(*readWholeFile(path), encoding), Lines(2, text.Left(text.GetLength() - 1)))
                << encoding << ' ' << size;
        }
}
