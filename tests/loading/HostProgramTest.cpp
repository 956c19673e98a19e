// Tests the program that ./run starts, with its command line and its output.

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <iterator>
#include <tuple>

#include "database/OxDbDatabase.h"
#include "database/OxDbDictionary.h"
#include "host/HostSession.h"
#include "machine/Paths.h"
#include "machine/TestMachine.h"
#include "support/BuiltFile.h"
#include "support/RunCommand.h"

namespace {

namespace fs = std::filesystem;

// A dictionary class that this test program registers and the started program doesn't know.
struct Fence : OxDbDictionary {
    OXRX_DECLARE_MEMBERS(Fence);
};
OXRX_DEFINE_MEMBERS(Fence)

class HostProgramTest : public testing::Test {
protected:
    // Runs the program in a separate folder and stores its output in `said`.
    int run(const char* drawing = "") {
        int status = 0;
        // Assigns both results at once. `said` holds the output of the latest run, so check it
        // before the next one.
        std::tie(status, said) = runHost(home.path, drawing);
        return status;
    }
    static std::string contentOf(const fs::path& file) {
        // Binary mode keeps the bytes as they are, which the comparisons of whole files need.
        std::ifstream stream(file, std::ios::binary);
        return {std::istreambuf_iterator(stream), {}};
    }

    void expectSaid(std::initializer_list<const char*> lines) const {
        // Looks for each text anywhere in the output; their order isn't checked.
        for (const char* line : lines) EXPECT_NE(said.find(line), std::string::npos) << line << "\n" << said;
    }

    // Must stay before `drawing`, whose initial value uses its path: members are initialized in
    // the order of their declaration.
    const ScopedFolder home;
    const fs::path drawing = fs::path(home.path) / "signs.dwg";
    std::string said;
};

}  // namespace

TEST_F(HostProgramTest, ListsTheProductDataOfADrawing) {
    EXPECT_EQ(run(), 0) << said;
    expectSaid(
        {"Name           Entry                   Limit         School\n",
         "Sign Type      Information             Prohibition   Warning           Information | Warning | Prohibition\n",
         "Board Height   0.50m      0.76m      0.50m      0.76m\n",
         "Sign Type   Warning   Prohibition   Warning   Prohibition\n",
         "Typing \"wide\" as the Board Height of all signs is refused: Enter",
         "Board Area     1.75sq.m   4.06sq.m   1.75sq.m   4.06sq.m\n"});
    EXPECT_EQ(said.find("Vyre"), std::string::npos) << "the output must not contain class names\n" << said;
    fs::copy_file(builtFile("sample.dwg"), drawing);
    EXPECT_EQ(run("signs.dwg"), 0) << said;
    expectSaid({"Board Height   0.50m                   0.50m         0.76m\n"});
}

TEST_F(HostProgramTest, PrintsOneSentenceIfAFileCannotBeRead) {
    EXPECT_EQ(run("signs.dwg"), 1);
    EXPECT_EQ(said, "There is no file signs.dwg.\n");
    // The quotes pass an empty argument, whereas an empty string here means that no drawing is
    // named at all.
    EXPECT_EQ(run("''"), 1);
    EXPECT_EQ(said, "The drawing's name is empty.\n");

    run();
    const std::string whole = contentOf(builtFile("sample.dwg"));
    std::string flipped = whole;
    // Changes one bit in the middle. The length stays the same, so the damage can be found by the
    // content alone.
    flipped[whole.size() / 2] ^= 1;
    for (const std::string& content : {std::string(), std::string("a letter"), whole.substr(0, 1000), flipped}) {
        // The temporary stream is closed at the end of this statement, so the content is complete
        // on disk before the program starts.
        std::ofstream(drawing, std::ios::binary) << content;
        EXPECT_EQ(run("signs.dwg"), 1);
        EXPECT_EQ(said, "signs.dwg isn't a drawing, or it is damaged.\n");
        // A failed run must leave the file exactly as it was.
        EXPECT_EQ(contentOf(drawing), content);
    }
}

TEST_F(HostProgramTest, DoesNotChangeAReadOnlyDrawing) {
    run();
    fs::copy_file(builtFile("sample.dwg"), drawing);
    fs::permissions(drawing, fs::perms::owner_read);
    const auto written = fs::last_write_time(drawing);
    EXPECT_EQ(run("signs.dwg"), 1);
    // The drawing is still read and its data printed before saving fails. The leading line break
    // requires the sentence to start its own line.
    expectSaid({"Caution: school", "\nsigns.dwg is read-only, so it can't be saved.\n"});
    EXPECT_EQ(fs::last_write_time(drawing), written);
}

TEST_F(HostProgramTest, KeepsObjectsOfMissingModules) {
    {
        // This session ends with the block, before the program is started on the saved file.
        HostSession host;
        newOxRxClass(u"Fence", u"OxDbDictionary", 0, 0, 0, oxrxCreate<Fence>, u"FENCE", u"Fences");
        oxrxBuildClassHierarchy();
        OxDbDatabase* const garden = host.newDocument();
        OxDbObjectId id;
        auto* const fence = new Fence;
        // The dictionary is opened for writing just for this statement.
        ASSERT_EQ(OpenedObject<OxDbDictionary>(garden->namedObjectsDictionaryId(), OxDb::kForWrite)
                      ->setAt(u"HEDGE", fence, id),
                  Quarn::eOk);
        // The new object stays open after setAt, so it is closed before the drawing is saved.
        fence->close();
        ASSERT_EQ(host.saveDocumentAs(garden, fromMachinePath(drawing.string())), Quarn::eOk);
        // The document goes first because its Fence object still needs the class that is deleted
        // next.
        host.closeDocument(garden);
        deleteOxRxClass(Fence::desc());
    }
    // The second run reads the drawing that the program has saved in the first one.
    for (int time = 0; time < 2; ++time) {
        // The object must survive being loaded and saved by a program without its class: if the
        // first run lost it, the second would no longer list HEDGE.
        EXPECT_EQ(run("signs.dwg"), 0) << said;
        expectSaid({"Objects whose module isn't loaded (1)\n    HEDGE\n"});
    }
}
