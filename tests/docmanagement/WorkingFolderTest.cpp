/*
 * Tests how the working folder is found, kept and changed. The path comes from an XML file in the
 * user's roaming folder or, if that has none, from a default that is then written to the file. The
 * result stays in a state shared by the whole process, so the fixture clears it around each test,
 * and `read` clears it before asking. Most tests write a file, ask VyreStovraManager for the
 * folder, and then compare both the answer and the exact text that is left in the file.
 */
#include <gtest/gtest.h>

#include "Utils/FreshProcess.h"
#include "docmanagement/DocumentUtilities.h"
#include "docmanagement/StovraProjects.h"
#include "docmanagement/VyreStovraManager.h"
#include "docmanagement/WorkingFolder.h"
#include "host/OxDbHostApplicationServices.h"
#include "machine/Files.h"
#include "machine/Registry.h"
#include "machine/TestMachine.h"
#include "support/PrintText.h"

namespace {

struct WorkingFolderTest : testing::Test {
    // The state outlives the fixture, so it is cleared on both sides: a value from an earlier test
    // can't get in, and a path of this test's machine can't get out.
    WorkingFolderTest() { forget(); }
    ~WorkingFolderTest() override { forget(); }

    // Clears the stored working folder. The start of a new connection does this too.
    static void forget() { workingFolderState() = {}; }
    // The folder is taken from the current machine at each call, so the path isn't tied to the
    // fixture's own machine.
    static CString file() {
        return *Machine::current().roamingFolder + u'\\' + VyreStovraManager::getWorkingFoldersFile();
    }
    static void writeFile(std::string_view text) {
        // The path is prepared first, and if that fails, nothing is written and the test fails.
        EXPECT_TRUE(VyreFilename(file()).prepareForWriting() && writeWholeFile(file(), text));
    }
    static bool read(CString& folder) {
        forget();
        // If the function leaves its argument untouched, the text "before" remains and the
        // comparison of the folder fails.
        VyreFilename path(u"before");
        const bool isKnown = VyreStovraManager::getWorkingFolder(path);
        folder = path.text();
        return isKnown;
    }

    TestMachine machine;
};

// The indentation and the final line break are those that the module itself writes. So the text
// serves both as input and as the expected content after a default was stored.
std::string fileWith(const char* folder) {
    return "<WorkingFolders>\n  <Folder>\n    <VirtualPath>$</VirtualPath>\n    <PhysicalPath>" + std::string(folder) +
           "</PhysicalPath>\n  </Folder>\n</WorkingFolders>\n";
}

}  // namespace

TEST_F(WorkingFolderTest, IsReadFromTheUsersFile) {
    const struct {
        const char* what;
        std::string text;  // empty if there is no file
        // The value of ProjDir in the registry, which is the default if the file gives no path. If
        // it is empty too, the built-in folder is expected.
        const char16_t* projDir;
        // False if the file names no folder at all. An empty path in the file still counts as
        // known, although the folder then comes from ProjDir.
        bool isKnown;
        const char16_t* folder;
        // The expected text of the file after reading, or empty if it isn't compared. In the row
        // "set", the result is normalized to C:\Work\A, but the file keeps C:/Work/./A/.
        std::string after;
    } cases[] = {
        {"first run", "", u"", false, u"C:\\Geoforma Projects", fileWith("C:\\Geoforma Projects")},
        {"first run, installed", "", u"D:\\P", false, u"D:\\P", fileWith("D:\\P")},
        {"set", fileWith("C:/Work/./A/"), u"", true, u"C:\\Work\\A", fileWith("C:/Work/./A/")},
        {"empty", fileWith(""), u"D:\\P", true, u"D:\\P", fileWith("")},
        {"two folders",
         "<WorkingFolders><Folder><PhysicalPath>C:\\A</PhysicalPath></Folder><Folder><PhysicalPath>C:\\B"
         "</PhysicalPath></Folder></WorkingFolders>",
         u"",
         true,
         u"C:\\A",
         {}},
        {"no folder", "<WorkingFolders/>", u"", false, u"C:\\Geoforma Projects", fileWith("C:\\Geoforma Projects")},
        {"an external entity",
         "<!DOCTYPE a [<!ENTITY x SYSTEM 'file:///C:/secret'>]>" + fileWith("&x;"),
         u"",
         true,
         u"&x;",
         {}},
    };
    for (const auto& row : cases) {
        SCOPED_TRACE(row.what);
        // A new machine for each row, so that a file or registry value of the previous row can't
        // change the result.
        TestMachine fresh;
        const CString key = oxdbHostApplicationServices()->machineRegistryProductRootKey + u"\\KIV\\Directories";
        fresh->registry.createKey(HKEY_LOCAL_MACHINE, key).setText(u"ProjDir", row.projDir);
        if (!row.text.empty()) writeFile(row.text);
        CString folder;
        EXPECT_EQ(read(folder), row.isKnown);
        EXPECT_EQ(folder, row.folder);
        EXPECT_TRUE(row.after.empty() || readWholeFile(file()) == row.after);
        // Reading also has to create the folder, because no row creates it beforehand.
        EXPECT_TRUE(exists(folder));
        // The second read is known in every row: where the first one returned false, it has stored
        // the default in the file.
        EXPECT_TRUE(read(folder));
        EXPECT_EQ(folder, row.folder);
    }
}

TEST_F(WorkingFolderTest, IsReadOnceUntilAConnectionStartsOrEnds) {
    CString folder;
    writeFile(fileWith("C:\\A"));
    EXPECT_TRUE(read(folder));
    writeFile(fileWith("C:\\B"));
    VyreFilename path;
    // Called directly and not through `read`, which would clear the state. The file already says
    // C:\B, but the stored C:\A must be returned.
    EXPECT_TRUE(VyreStovraManager::getWorkingFolder(path));
    EXPECT_EQ(path.text(), u"C:\\A");
    VyreStovraManager().resetConnection();
    EXPECT_TRUE(VyreStovraManager::getWorkingFolder(path));
    EXPECT_EQ(path.text(), u"C:\\B");
}

TEST_F(WorkingFolderTest, IsWrittenWithoutChangingOtherPartsOfTheFile) {
    // Stands in for the list of projects and counts how often it is told to refresh.
    struct Projects : StovraProjects {
        StovraProject* projectWithId(std::int64_t) override { return nullptr; }
        StovraProject* projectOfRelativePath(const VyreFilename&) override { return nullptr; }
        void refreshProjects() override { ++refreshes; }
        int refreshes = 0;
    } projects;
    setStovraProjects(&projects);

    // The first folder has an attribute and a virtual path but no physical path, and the second is
    // empty. The new path must go into the first one, and the comment, the attribute and the
    // second folder must survive.
    writeFile(
        "<!--mine--><WorkingFolders><Folder a=\"1\"><VirtualPath>$/X</VirtualPath></Folder><Folder/></WorkingFolders>");
    VyreStovraManager::setWorkingFolder(VyreFilename(u"C:/Work/"));
    EXPECT_EQ(readWholeFile(file()),
              "<!--mine-->\n<WorkingFolders>\n  <Folder a=\"1\">\n    <VirtualPath>$/X</VirtualPath>\n"
              "    <PhysicalPath>C:\\Work</PhysicalPath>\n  </Folder>\n  <Folder />\n</WorkingFolders>\n");
    EXPECT_EQ(projects.refreshes, 1);
    // The module holds a pointer to a local object, so it must be removed before the function
    // ends. The checks above don't return early, so this line is reached.
    setStovraProjects(nullptr);
}

TEST_F(WorkingFolderTest, IsResetButADamagedFileIsKeptAsABackup) {
    const std::string damaged = "<WorkingFolders><Folder>";
    writeFile(damaged);
    CString folder;
    EXPECT_FALSE(read(folder));
    EXPECT_EQ(readWholeFile(file() + u".damaged"), damaged);
    EXPECT_EQ(readWholeFile(file()), fileWith("C:\\Geoforma Projects"));

    // This text is well-formed but has another root element, and is treated like a damaged file.
    // Its backup replaces the one made above.
    writeFile("<Other/>");
    VyreStovraManager::setWorkingFolder(VyreFilename(u"C:\\Work"));
    EXPECT_EQ(readWholeFile(file() + u".damaged"), "<Other/>");
    EXPECT_EQ(readWholeFile(file()), fileWith("C:\\Work"));
}

TEST_F(WorkingFolderTest, IsStoredInTheProductsFolderForRoamingData) {
    const CString& user = oxdbHostApplicationServices()->userRegistryProductRootKey;
    const CString roaming = *machine->roamingFolder;
    const struct {
        std::optional<CString> roamable;
        const char16_t* folder;
    } cases[] = {
        {roaming + u"\\Vantoro\\G\\deu", u"Vantoro\\G\\deu\\Project Management\\"},
        {u"C:\\Elsewhere", u"Vantoro\\Geoforma\\enu\\Project Management\\"},
        {std::nullopt, u"Vantoro\\Geoforma\\enu\\Project Management\\"},
    };
    for (const auto& [roamable, folder] : cases) {
        // The rows share one machine, and the state isn't cleared between them. So a changed
        // registry value must take effect without a reset, and the last row has to delete the
        // value that the row before it has set.
        RegistryKey key = machine->registry.createKey(HKEY_CURRENT_USER, user);
        if (roamable)
            key.setText(u"RoamableRootFolder", *roamable);
        else
            key.deleteValue(u"RoamableRootFolder");
        VyreStovraManager::ensureProjectManagementFolder();
        // The path is relative to the roaming folder. A root below that folder gives the part
        // after it, and a root elsewhere or a missing one gives the default.
        EXPECT_EQ(VyreStovraManager::getProjectsSelectInfoPath(), CString(folder) + u"ProjectsSelectInfo.xml");
    }
    EXPECT_FALSE(exists(u"Project Management")) << "no file may be created in the current folder";
}

TEST_F(WorkingFolderTest, IsUnknownInANewProcess) {
    // Other tests have already assigned the state in this process, so its initial values can be
    // seen only in a new one.
    inFreshProcess([] {
        EXPECT_TRUE(workingFolderState().workingFolder.isEmpty());
        EXPECT_TRUE(workingFolderState().managementFolder.isEmpty());
        EXPECT_FALSE(VyreStovraManager::isServerWorkingFolder());
    });
}

TEST_F(WorkingFolderTest, CanBeCheckedForWriteAccess) {
    ASSERT_TRUE(createFolderTree(u"C:\\Work"));
    // Fixes the next GUID, so that the test knows which name to look for: nothing with this name
    // may remain in the folder after the check.
    machine->guids.row = {GUID{1, 2, 0xABCD}};
    EXPECT_TRUE(VyreStovraManager::isFolderWritable(VyreFilename(u"C:\\Work")));
    EXPECT_FALSE(exists(u"C:\\Work\\" + guidToBracedString({1, 2, 0xABCD})));
    EXPECT_FALSE(VyreStovraManager::isFolderWritable(VyreFilename(u"C:\\Missing")));
}
