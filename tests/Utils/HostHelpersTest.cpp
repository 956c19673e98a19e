#include "FreshProcess.h"
#include "Utils/ContentFolders.h"
#include "Utils/HostEnvironment.h"
#include "Utils/PathHelpers.h"
#include "Utils/RegistryValues.h"
#include "Utils/ResourceTexts.h"
#include "Utils/SystemVariables.h"
#include "Utils/messages/DrawingFileNames.h"
#include "machine/Environment.h"
#include "machine/Files.h"
#include "machine/ModuleTable.h"
#include "machine/TestMachine.h"
#include "support/DrawingTest.h"
#include "support/PrintText.h"
#include "utilities/SubEntServicesStandIn.h"

TEST(ContentFolders, AreReplacedByPlaceholdersAndBack) {
    TestMachine machine;
    machine->modules.host().path = u"C:\\Apps\\Host\\quarnhost.exe";
    const struct {
        const char16_t* content;  // the environment variable VYRECONTENT_DIR
        bool expand;
        const char16_t *path, *result;  // if null, the path is expected to be unchanged
    } cases[] = {
        {u"D:\\Content\\\\", true, u"%INSTALL_DIR%\\Data\\a.txt", u"C:\\Apps\\Host\\Data\\a.txt"},
        {u"D:\\Content\\\\", true, u"%VYRECONTENT_DIR%/a.txt", u"D:\\Content\\a.txt"},
        {u"D:\\Content", true, u"%INSTALL_DIR%\\%VYRECONTENT_DIR%", u"C:\\Apps\\Host\\%VYRECONTENT_DIR%"},
        {u"D:\\Content", true, u"D:\\x", nullptr},
        {u"D:\\Content", false, u"c:/apps/host/Data/a.txt", u"%INSTALL_DIR%\\Data\\a.txt"},
        {u"D:\\Content", false, u"C:\\Apps\\Host", u"%INSTALL_DIR%"},
        {u"D:\\Content", false, u"C:\\Apps\\Host2\\a.txt", nullptr},  // another folder with a similar name
        {nullptr, false, u"D:\\x.txt", nullptr},
        {u"//server/Content/", false, u"\\\\server\\Content\\a.txt", u"%VYRECONTENT_DIR%\\a.txt"},
        {u"//server/Content/", true, u"%VYRECONTENT_DIR%\\a.txt", u"//server/Content\\a.txt"},
        {u"http://server/Content", true, u"%VYRECONTENT_DIR%\\a.txt", u"http://server/Content\\a.txt"},
        {nullptr, false, u"C:\\x.txt", u"%VYRECONTENT_DIR%\\x.txt"},
        {nullptr, true, u"%VYRECONTENT_DIR%\\x.txt", u"C:\\x.txt"},
        {u"\\", true, u"%VYRECONTENT_DIR%\\x.txt", u"C:\\x.txt"},  // treated as not set
    };
    for (const auto& c : cases) {
        machine->environment.set(u"VYRECONTENT_DIR", c.content ? std::optional<CString>(c.content) : std::nullopt);
        CString result;
        EXPECT_EQ(substituteContentFolders(c.path, c.expand, ContentFolder::OfMachine, result), c.result != nullptr);
        EXPECT_EQ(result, CString(c.result ? c.result : c.path));
    }
}

TEST(ContentFolders, PreferTheFolderSetByTheUser) {
    TestMachine machine;
    const CString key = u"Software\\Vantoro\\Quarnix\\R24.3\\QUARN-7101:409\\KIV\\Settings\\Tools";
    EXPECT_TRUE(writeRegistryString(HKEY_CURRENT_USER, key, u"ToolContentRoot", u"E:\\Tools"));
    EXPECT_EQ(getToolContentRoot(), u"E:\\Tools");
    CString result;
    EXPECT_TRUE(expandContentPath(u"%VYRECONTENT_DIR%\\a", true, ContentFolder::OfUser, result));
    EXPECT_EQ(result, u"E:\\Tools\\a");
    EXPECT_FALSE(expandContentPath(u"http://%VYRECONTENT_DIR%", true, ContentFolder::OfUser, result));
    EXPECT_FALSE(expandContentPath(nullptr, true, ContentFolder::OfUser, result));
    EXPECT_EQ(result, u"E:\\Tools\\a");
    EXPECT_FALSE(isUrlPath(u"https://a"));
    EXPECT_EQ(getKivDataDirectory(), u"C:\\ProgramData\\Vantoro\\Geoforma\\Data\\");
}

TEST(PathHelpers, ConvertBetweenAbsoluteAndRelativePaths) {
    const struct {
        const char16_t* path;
        bool makeAbsolute;
        const char16_t* result;
    } cases[] = {
        {u"sub\\a.dwg", true, u"C:\\P\\sub\\a.dwg"},  {u"file:///C:/P/a%20b.dwg", false, u"a b.dwg"},
        {u"C:\\P\\sub\\a.dwg", false, u"sub\\a.dwg"}, {u"C:\\a.dwg", false, u"C:\\a.dwg"},  // outside the folder
        {u"D:\\P\\a.dwg", false, u"D:\\P\\a.dwg"},
    };
    for (const auto& c : cases) {
        CString result;
        EXPECT_TRUE(resolvePathAgainstBase(u"C:\\P", c.path, c.makeAbsolute, result));
        EXPECT_EQ(result, CString(c.result));
    }
    CString result;
    EXPECT_FALSE(resolvePathAgainstBase(nullptr, u"a", true, result));
    EXPECT_EQ(expandPathVariable(u"$\\a.txt", u"C:\\P"), u"C:\\P\\a.txt");
    EXPECT_EQ(expandPathVariable(u"a$", u"C:\\P"), u"a$");
}

TEST(PathHelpers, RecogniseSynchronisedFiles) {
    TestMachine machine;
    EXPECT_FALSE(isInCloudDriveWorkspace(u"C:\\Drive\\a.dwg"));
    const CString workspaces[] = {u"C:\\Drive", u"D:\\Other"};
    machine->registry.createKey(HKEY_CURRENT_USER, u"Software\\Vantoro\\Cloudmere").setList(u"Workspaces", workspaces);
    EXPECT_TRUE(isInCloudDriveWorkspace(u"c:/drive/a.dwg"));
    EXPECT_FALSE(isInCloudDriveWorkspace(u"C:\\Drive2\\a.dwg"));

    const auto isTemporary = [](const char16_t* path) { return isFilebridgeTempFile(VyreFilename(path)); };
    EXPECT_TRUE(isTemporary(u"C:\\ProgramData\\Vantoro\\KQZ\\1\\aFOStmp7.dwg"));
    EXPECT_FALSE(isTemporary(u"C:\\ProgramData\\Vantoro\\KQZ\\1\\afostmp7.dwg"));
    EXPECT_FALSE(isTemporary(u"C:\\aFOStmp7.dwg"));
}

class DrawingFileNamesTest : public DrawingTest {};

TEST_F(DrawingFileNamesTest, DependOnTheFileOfTheDrawing) {
    EXPECT_EQ(resolveDrawingRelativePath(u"a.txt"), u"a.txt");
    EXPECT_EQ(getDatabasePathHash(&drawing), u"");
    ASSERT_TRUE(createFolderTree(u"C:\\P"));
    ASSERT_EQ(drawing.saveAs(u"C:\\P\\Road.dwg"), Quarn::eOk);
    EXPECT_EQ(getDatabaseFileName(&drawing), u"C:\\P\\Road.dwg");
    EXPECT_EQ(resolveDrawingRelativePath(u"a.txt"), u"C:\\P\\a.txt");
    EXPECT_EQ(adjustPathToWorkingDrawing(u"D:\\Q\\a.txt"), u"C:\\P\\a.txt");
    const CString hash = getDatabasePathHash(&drawing);
    EXPECT_EQ(hash, makeNameHash(u"c:\\p\\road.dwg"));

    SubEntServicesStandIn services;
    services.fileNames[&drawing] = u"C:\\Original.dwg";
    EXPECT_EQ(getDatabaseSourceFileName(&drawing), u"C:\\Original.dwg");
    EXPECT_EQ(getDatabaseFileName(&drawing), u"C:\\P\\Road.dwg");
    EXPECT_EQ(getDatabaseSourceFileName(nullptr), u"");
}

TEST(DrawingFileNames, AreHashedAsUtf16WithSha1) {
    EXPECT_EQ(makeNameHash(u"abc"), u"9F04F41A848514162050E3D68C1A7ABB441DC2B5");
    EXPECT_EQ(makeNameHash(u""), u"");
}

TEST(ResourceTexts, AreFoundByNumber) {
    ASSERT_TRUE(writeWholeFile(u"C:\\Part.strings", "7\tKerb\n"));
    const CString module = u"C:\\Part.dll";
    EXPECT_EQ(loadStringFromModuleFile(module, 7), u"Kerb");
    EXPECT_EQ(resolveResourceTextFromFile(module, u"07"), u"Kerb");
    for (const char16_t* itself : {u"0", u"7a", u"", u"8", u"99999999999"})
        EXPECT_EQ(resolveResourceTextFromFile(module, itself), CString(itself));
    EXPECT_EQ(resolveResourceTextFromFile(u"C:\\missing.dll", u"7"), u"7");
}

TEST(RegistryValues, CanBeWrittenAndRead) {
    TestMachine machine;
    const CString key = u"Software\\Test";
    EXPECT_TRUE(writeRegistryString(HKEY_CURRENT_USER, key, u"text", u"a b"));
    EXPECT_TRUE(writeRegistryDword(HKEY_CURRENT_USER, key, u"", 0x100));
    EXPECT_EQ(readRegistryValueString(HKEY_CURRENT_USER, key, u"text"), u"a b");
    EXPECT_TRUE(readRegistryFlag(HKEY_CURRENT_USER, key, u"(Default)"));
    EXPECT_FALSE(readRegistryFlag(HKEY_CURRENT_USER, key, u"missing"));

    const struct {
        std::u16string_view stored;
        std::vector<CString> texts;
    } lists[] = {{std::u16string_view(u"a\0b\0\0", 5), {u"a", u"b"}},
                 {std::u16string_view(u"a\0\0b\0\0", 6), {u"a"}},
                 {std::u16string_view(u"\0b\0\0", 4), {}},
                 {u"unended", {u"unended"}}};
    for (const auto& list : lists) {
        machine->registry.createKey(HKEY_CURRENT_USER, key)
            .setValue(u"list", REG_MULTI_SZ, list.stored.data(), static_cast<std::uint32_t>(2 * list.stored.size()));
        std::vector<CString> texts;
        EXPECT_EQ(readRegistryStringList(HKEY_LOCAL_MACHINE, key, u"list", texts), !list.texts.empty());
        EXPECT_EQ(texts, list.texts);
    }

    machine->registry.refuseValues(HKEY_CURRENT_USER, key);
    EXPECT_FALSE(writeRegistryString(HKEY_CURRENT_USER, key, u"text", u"new"));
    EXPECT_FALSE(writeRegistryDword(HKEY_CURRENT_USER, key, u"number", 1));
}

TEST(HostEnvironment, FindsTheRegistryKeyOfTheRunningHost) {
    {
        TestMachine machine;
        machine->modules.host().path = u"D:\\Second\\addinprocess.exe";
        writeRegistryString(HKEY_LOCAL_MACHINE, u"SOFTWARE\\Vantoro\\Quarnix\\R24.3\\QUARN-7102:409", u"Location",
                            u"d:\\second\\");
        EXPECT_EQ(findHostRegistryRoot(), u"SOFTWARE\\Vantoro\\Quarnix\\R24.3\\QUARN-7102:409");
        EXPECT_TRUE(isAddInProcess());
    }
    EXPECT_EQ(getHostRegistryRoot(), u"SOFTWARE\\Vantoro\\Quarnix\\R24.3\\QUARN-7101:409");
    EXPECT_FALSE(isAddInProcess());
    EXPECT_EQ(getModuleFolder(u"oxcore.dll"), u"C:\\Program Files\\Vantoro\\Quarnix\\");
    EXPECT_EQ(getModuleFilePath(u"missing.dll"), u"");
}

TEST(SystemVariables, AreReadByType) {
    oxedSetVar(u"COUNT", OxEd::kInt16, -2);
    oxedSetVar(u"SIZE", OxEd::kReal, 1e-12);
    oxedSetVar(u"TITLE", OxEd::kText, u"road");
    std::int32_t number = 0;
    double real = 5;
    CString text;
    bool flag = true;
    EXPECT_TRUE(getSysVarInt32(u"count", number));
    EXPECT_EQ(number, -2);
    EXPECT_FALSE(getSysVarReal(u"COUNT", real));
    EXPECT_FALSE(getSysVarString(u"SIZE", text));
    EXPECT_TRUE(getSysVarString(u"TITLE", text));
    EXPECT_EQ(text, u"road");
    EXPECT_TRUE(getSysVarBool(u"TITLE", flag));
    EXPECT_TRUE(flag);
    EXPECT_TRUE(getSysVarBool(u"SIZE", flag));
    EXPECT_FALSE(flag);
    EXPECT_FALSE(getSysVarBool(u"", flag));

    TestMachine machine;  // the registry of this machine names a folder that doesn't contain the core library
    writeRegistryString(HKEY_LOCAL_MACHINE, u"SOFTWARE\\Vantoro\\Quarnix\\R24.3\\QUARN-7101:409\\Directories",
                        u"INSTALLDIR", u"D:\\");
    EXPECT_FALSE(getSysVarInt32(u"COUNT", number));
}

TEST(SystemVariables, AreOnlyCachedIfNeededForDrawing) {
    const auto read = [](const char16_t* name) {
        std::int16_t value = -1;
        EXPECT_TRUE(getSysVarInt16(name, value, true));
        return value;
    };
    for (const char16_t* name : {u"VYREVIEWPORTOPT", u"OTHER"}) oxedSetVar(name, OxEd::kInt16, 1);
    EXPECT_EQ(read(u"VyreViewportOpt") + read(u"OTHER"), 2);
    for (const char16_t* name : {u"VYREVIEWPORTOPT", u"OTHER"}) oxedSetVar(name, OxEd::kInt16, 5);
    EXPECT_EQ(read(u"vyreviewportopt"), 1);
    EXPECT_EQ(read(u"OTHER"), 5);
    refreshCachedSysVar(u"VyreViewportOpt");
    EXPECT_EQ(read(u"VYREVIEWPORTOPT"), 5);
}
