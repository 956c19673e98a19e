/*
 * Checks the conversion between local paths and document paths, in which $ stands for the working
 * folder, and some helpers for settings, names and times. The fixture puts the working folder into
 * state that outlives a test and clears it afterwards; the manager's functions take it from there.
 * Registry, environment and locale are set through the test machine, and some checks depend on
 * what earlier lines of the same test have set.
 */
#include <gtest/gtest.h>

#include "DocumentServerTest.h"
#include "docmanagement/DocumentUtilities.h"
#include "docmanagement/StovraNames.h"
#include "docmanagement/WorkingFolder.h"
#include "host/OxDbHostApplicationServices.h"
#include "machine/Environment.h"
#include "machine/Locale.h"
#include "machine/Registry.h"
#include "support/PrintText.h"

namespace {

struct DocumentPathsTest : testing::Test {
    DocumentPathsTest() { workingFolderState().workingFolder = VyreFilename(u"C:\\Projects"); }
    ~DocumentPathsTest() override { workingFolderState() = {}; }

    TestMachine machine;
    VyreStovraManager manager;
};

using Pair = std::pair<const char16_t*, const char16_t*>;

}  // namespace

TEST_F(DocumentPathsTest, ConvertsLocalPathsToDocumentPaths) {
    for (const auto& [local, document] : {Pair{u"c:\\PROJECTS\\P1\\a.dwg", u"$\\P1\\a.dwg"},
                                          {u"C:/Projects/P1/a.dwg", u"$\\P1\\a.dwg"},
                                          {u"C:\\Projects\\P1\\\\x\\..\\a.dwg", u"$\\P1\\a.dwg"},
                                          {u"C:\\ProjectsX\\a.dwg", u"C:\\ProjectsX\\a.dwg"},
                                          {u"C:\\Projects", u"C:\\Projects"},
                                          {u"C:\\Projects\\", u"$\\"},
                                          {u"", u""},
                                          {nullptr, u""}})
        EXPECT_EQ(VyreStovraManager::getStovraPath(local).text(), document);
}

TEST_F(DocumentPathsTest, ConvertsDocumentPathsToLocalPaths) {
    for (const auto& [document, local] : {Pair{u"$/P1/Sub/a.dwg", u"C:\\Projects\\P1\\Sub\\a.dwg"},
                                          {u"$\\P1\\a.dwg", u"C:\\Projects\\P1\\a.dwg"},
                                          {u"$", u"C:\\Projects"},
                                          {u"P1\\a.dwg", u"P1\\a.dwg"},
                                          {u"", u""}})
        EXPECT_EQ(VyreStovraManager::getLocalPath(document).text(), local);

    EXPECT_EQ(manager.getLocalFilePath(u"$/P1/Data", u"a.db").text(), u"C:\\Projects\\P1\\Data\\a.db");
    EXPECT_EQ(manager.getLocalFilePath(u"C:\\x", u"a.db").text(), u"");
    // A project can be given by its name, with a leading backslash, or as a local or document
    // path. Paths on another drive or a network server are kept, and project.xml isn't appended
    // twice.
    for (const char16_t* project : {u"P1", u"\\P1", u"C:\\Projects\\P1", u"$/P1"})
        EXPECT_EQ(manager.getProjectXmlPath(project).text(), u"C:\\Projects\\P1\\project.xml");
    EXPECT_EQ(manager.getProjectXmlPath(u"D:\\P1").text(), u"D:\\P1\\project.xml");
    EXPECT_EQ(manager.getProjectXmlPath(u"\\\\server\\P1").text(), u"\\\\server\\P1\\project.xml");
    EXPECT_EQ(manager.getProjectXmlPath(u"C:\\Q\\project.xml").text(), u"C:\\Q\\project.xml");
    VyreFilename geometry, status;
    manager.getPointsDatabasePaths(u"P1", geometry, status);
    EXPECT_EQ(geometry.text(), u"C:\\Projects\\P1\\PointsGeometry.db");
    EXPECT_EQ(status.text(), u"C:\\Projects\\P1\\PointsStatus.db");

    // The converted path \Projects\P1 starts with a backslash, like the relative \P1 above, but
    // must not get the working folder a second time.
    workingFolderState().workingFolder = VyreFilename(u"\\Projects");
    EXPECT_EQ(manager.getProjectXmlPath(u"$/P1").text(), u"\\Projects\\P1\\project.xml");
}

TEST_F(DocumentPathsTest, ConvertsNothingWithoutAWorkingFolder) {
    workingFolderState().workingFolder = {};
    // These two calls can't be swapped: the first returns the path unchanged, and only the second
    // uses the default folder.
    EXPECT_EQ(VyreStovraManager::getLocalPath(u"$/P1").text(), u"$/P1") << "the first call finds no file";
    EXPECT_EQ(VyreStovraManager::getLocalPath(u"$/P1").text(), u"C:\\Geoforma Projects\\P1");
}

TEST_F(DocumentServerTest, ReplacesTheWorkingFolderInPathsWithMatchingCase) {
    for (const auto& [folder, path, expected] : {std::tuple{u"C:\\Work", u"C:\\Work\\P1\\a.dwg", u"$\\P1\\a.dwg"},
                                                 {u"C:\\Work", u"c:\\work\\P1\\a.dwg", u"c:\\work\\P1\\a.dwg"},
                                                 {u"C:\\Work", u"C:\\Work/P1/a.dwg", u"$\\P1\\a.dwg"},
                                                 {u"C:\\Work", u"C:\\Work 2\\a.dwg", u"C:\\Work 2\\a.dwg"},
                                                 {u"C:\\Work", u"C:\\Work", u"$"},
                                                 {u"C:\\", u"C:\\P1\\a.dwg", u"$\\P1\\a.dwg"}}) {
        VyreStovraManager::setWorkingFolder(VyreFilename(folder));
        EXPECT_EQ(VyreStovraManager::replaceWorkingFolder(VyreFilename(path)).text(), expected);
    }
}

TEST_F(DocumentPathsTest, ConvertsPathsRelativeToARootFolder) {
    const struct {
        const char16_t *root, *path;
        bool backslashes;
        const char16_t* expected;
    } cases[] = {
        {u"C:\\WORK", u"c:/work/P/a.DWG", false, u"$/P/a.DWG"},
        {u"C:\\WORK\\", u"c:\\work\\P\\a", true, u"$\\P\\a"},
        {u"C:\\W", u"C:\\W\\\\P\\.\\a", false, u"$/P/a"},
        {u"C:\\W", u"C:\\WX\\a", false, u"before"},
        {u"C:\\W", u"C:\\W", false, u"before"},
    };
    for (const auto& [root, path, backslashes, expected] : cases) {
        // On failure the output must remain untouched, so "before" serves both as the initial
        // value and as the mark of the cases that return false.
        VyreFilename documentPath(u"before");
        EXPECT_EQ(makeRelativeProjectPath(VyreFilename(root), path, documentPath, backslashes),
                  CString(expected) != u"before");
        EXPECT_EQ(documentPath.text(), expected);
    }
    std::vector<VyreFilename> elements;
    VyreStovraManager::splitStovraPath(VyreFilename(u"$/P1\\Data/a"), elements);
    EXPECT_EQ(elements, (std::vector{VyreFilename(u"P1"), VyreFilename(u"Data"), VyreFilename(u"a")}));
    EXPECT_TRUE(isSlashDocumentPath(u"$/") && !isSlashDocumentPath(u"$\\a") && !isSlashDocumentPath(u"$"));
}

TEST_F(DocumentPathsTest, ReadsSettingsOfTheMachine) {
    // The third group comes out in lower case, the others in upper case. Bytes below 16 are
    // padded, so 1 becomes 01.
    EXPECT_EQ(guidToBracedString({0xABCDEF01, 0xABCD, 0xCDEF, {0xAB, 1, 2, 3, 4, 5, 6, 0xFF}}),
              u"{ABCDEF01-ABCD-cdef-AB01-0203040506FF}");
    machine->guids.fails = true;
    EXPECT_EQ(newGuidString(), u"{00000000-0000-0000-0000-000000000000}");

    // The pointer moves past what was read. In "1g2" the invalid g is consumed as well, which
    // leaves "2" and the number 0. Nine digits overflow 32 bits and lose the first one: 123456789
    // gives 0x23456789.
    for (const auto& [text, number, rest] :
         {std::tuple{u"1f", 31u, u""}, {u"1g2", 0u, u"2"}, {u"", 0u, u""}, {u"123456789", 0x23456789u, u""}}) {
        const char16_t* at = text;
        EXPECT_EQ(parseHexNumber(at), number);
        EXPECT_EQ(CString(at), rest);
    }
    EXPECT_EQ(getProjectFolderName(0) + getProjectFolderName(17), u"");
    EXPECT_EQ(getProjectFolderName(9), u"Rail Alignments");

    const auto& services = *oxdbHostApplicationServices();
    machine->environment.set(u"TEMPLATES", u"C:\\T");
    machine->registry
        .createKey(HKEY_CURRENT_USER, services.userRegistryProductRootKey + u"\\Profiles\\Geoforma\\General")
        .setText(u"QNewTemplate", u"%TEMPLATES%\\a.dwt");
    EXPECT_EQ(getNewTemplatePath(), u"C:\\T\\a.dwt");
    machine->computerName = std::nullopt;
    EXPECT_EQ(getComputerName(), u"");

    EXPECT_FALSE(VyreStovraManager::isAddInInstalled());
    // Two things are needed: this file and the release number in the registry, which matches the
    // 24 in the folder name. They are added one after the other, and the answer changes only with
    // the second.
    const CString plugin =
        u"C:\\Program Files\\Vantoro\\ApplicationPlugins\\StovraQuarnix24.bundle\\Contents\\StOx_startupUI.plg";
    ASSERT_TRUE(VyreFilename(plugin).prepareForWriting() && writeWholeFile(plugin, ""));
    EXPECT_FALSE(VyreStovraManager::isAddInInstalled()) << "the release number is missing";
    machine->registry.createKey(HKEY_LOCAL_MACHINE, services.machineRegistryProductRootKey)
        .setText(u"UPIRELEASE", u"24");
    EXPECT_TRUE(VyreStovraManager::isAddInInstalled());
}

TEST_F(DocumentPathsTest, FormatsTimesForTheUsersLocale) {
    const std::tm time = *utcTime(1675130167);  // 2023-01-31 01:56:07
    // Separators are copied literally, so the letter in " h " isn't replaced by the hour. The
    // leading zero decides between 1 and 01, and AM remains even with the 24-hour setting.
    const struct {
        const char16_t *twentyFourHours, *leadingZero, *separator, *text;
    } cases[] = {{u"0", u"0", u" h ", u"1 h 56 AM"},
                 {u"0", u"0", u" o'c ", u"1 o'c 56 AM"},
                 {u"0", u"0", u"", u"156 AM"},
                 {u"0", u"1", u":", u"01:56 AM"},
                 {u"1", u"1", u":", u"01:56 AM"}};
    CString text;
    for (const auto& [twentyFourHours, leadingZero, separator, expected] : cases) {
        machine->locale.replaceItem(LocaleItem::TwentyFourHours, twentyFourHours);
        machine->locale.replaceItem(LocaleItem::LeadingZero, leadingZero);
        machine->locale.replaceItem(LocaleItem::TimeSeparator, separator);
        formatTimeText(time, text);
        EXPECT_EQ(text, expected);
    }
    // Uses the locale left by the last case above, which is why the time reads 01:56 with a colon.
    formatDateTime(time, text);
    EXPECT_EQ(text, u"Tuesday, January 31, 2023 01:56 AM");
}
