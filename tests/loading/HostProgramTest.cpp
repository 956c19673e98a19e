// The program behind ./run, as a person calls it.

#include <gtest/gtest.h>
#include <sys/wait.h>

#include <cstdio>
#include <filesystem>
#include <fstream>
#include <iterator>

#include "machine/TestMachine.h"

namespace {

namespace fs = std::filesystem;

class HostProgramTest : public testing::Test {
protected:
    // Runs the program in a folder of its own and keeps what it says.
    int run(const char* drawing = "") {
        const std::string program = VYRE_BUILD_FOLDER "/quarnhost ";
        FILE* output = popen(("cd " + home.path + " && HOME=$PWD XDG_DATA_HOME= " + program + drawing).c_str(), "r");
        said.clear();
        for (int c; (c = std::fgetc(output)) != EOF;) said += static_cast<char>(c);
        return WEXITSTATUS(pclose(output));
    }
    static std::string contentOf(const fs::path& file) {
        std::ifstream stream(file, std::ios::binary);
        return {std::istreambuf_iterator(stream), {}};
    }

    const ScopedFolder home;
    const fs::path drawing = fs::path(home.path) / "signs.dwg";
    std::string said;
};

}  // namespace

TEST_F(HostProgramTest, ShowsWhatADrawingHolds) {
    const auto expectSaid = [&](std::initializer_list<const char*> lines) {
        for (const char* line : lines) EXPECT_NE(said.find(line), std::string::npos) << line << "\n" << said;
    };
    EXPECT_EQ(run(), 0) << said;
    expectSaid({"Sign Type      Information             Prohibition   Warning\n",
                "Board Height   0.50m      0.76m      0.50m      0.76m\n",
                "Board Area     1.75sq.m   4.06sq.m   1.75sq.m   4.06sq.m\n"});
    fs::copy_file(VYRE_BUILD_FOLDER "/sample.dwg", drawing);
    EXPECT_EQ(run("signs.dwg"), 0) << said;
    expectSaid({"Board Height   0.50m                   0.50m         0.76m\n"});
}

TEST_F(HostProgramTest, RefusesWhatItCantReadInOneSentence) {
    EXPECT_EQ(run("signs.dwg"), 1);
    EXPECT_EQ(said, "There is no file signs.dwg.\n");

    run();
    const std::string whole = contentOf(VYRE_BUILD_FOLDER "/sample.dwg");
    for (const std::string& content : {std::string(), std::string("a letter"), whole.substr(0, whole.size() / 2)}) {
        std::ofstream(drawing, std::ios::binary) << content;
        EXPECT_EQ(run("signs.dwg"), 1);
        EXPECT_EQ(said, "signs.dwg is no drawing, or it is damaged.\n");
        EXPECT_EQ(contentOf(drawing), content);
    }
}
