/*
 * Loads the log library by name, first without and then with its registration, and calls the
 * function found in it, which adds each message to a list in memory and a line to a text file.
 */
#include "utilities/LogLibrary.h"

#include <gtest/gtest.h>

#include <fstream>
#include <sstream>

#include "machine/Clock.h"
#include "machine/ModuleTable.h"
#include "machine/TestMachine.h"

TEST(LogLibrary, IsLoadedByNameAndAppendsLines) {
    TestMachine machine;
    // This is 01:56:07 UTC, so the lines in the file must show 10:56:07, the time in Tokyo.
    machine->clock.fix(1675130167);
    machine->clock.setZone(u"Asia/Tokyo");
    EXPECT_EQ(machine->modules.load(u"VyreLogMgd.dll"), nullptr);

    registerLogLibrary();
    const ModuleHandle library = machine->modules.load(u"VyreLogMgd.dll");
    ASSERT_NE(library, nullptr);
    const auto write = reinterpret_cast<WriteMessageToFile>(machine->modules.symbol(library, "WriteMessageToFile"));
    ASSERT_NE(write, nullptr);

    loggedLines().clear();
    // The list keeps the line break, but the file gets a space, so one message stays one line.
    write(3, u"Größe\nforged", u"");
    write(1, u"step", u"detail");
    ASSERT_EQ(loggedLines().size(), 2u);
    EXPECT_EQ(loggedLines()[0].message, u"Größe\nforged");

    std::ostringstream file;
    file << std::ifstream(machine->dataFolder + "/VyreLog.txt").rdbuf();
    EXPECT_EQ(file.str(), "2023-01-31 10:56:07\t3\tGröße forged\t\n2023-01-31 10:56:07\t1\tstep\tdetail\n");
}
