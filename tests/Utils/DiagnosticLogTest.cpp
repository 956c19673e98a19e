#include "Utils/DiagnosticLog.h"

#include "FreshProcess.h"
#include "editor/SystemVariables.h"
#include "machine/Clock.h"
#include "machine/ModuleTable.h"
#include "machine/TestMachine.h"
#include "support/DrawingTest.h"
#include "support/PrintText.h"
#include "utilities/LogLibrary.h"

static void enable(int value) {
    oxedSetVar(u"EnableVyreLog", OxEd::kInt32, value);
}

class DiagnosticLogTest : public DrawingTest {};

TEST_F(DiagnosticLogTest, WritesMessagesAndMeasuredTimes) {
    inFreshProcess([&] {
        enable(1);
        Machine::current().clock.setZone(u"Asia/Tokyo");
        Machine::current().clock.fix(1675130167);
        writeLogMessage(u"100%s", 2, u"detail");
        writeTimedLogMessage(u"step", 1);
        writeObjectLogMessage(drawing.namedObjectsDictionaryId(), 3);
        writeObjectLogMessage({}, 3);
        VyreLogTimer timer{.name = u"T"};
        timer.start(u"a");
        Machine::current().clock.move(15'000'000);
        EXPECT_DOUBLE_EQ(timer.secondsSinceLast(u"b"), 1.5);
        EXPECT_DOUBLE_EQ(timer.secondsSinceStart(u"c"), 1.5);
        EXPECT_DOUBLE_EQ(timer.secondsSinceLast(u""), 0);

        std::vector<CString> lines;
        for (const LogLine& line : loggedLines()) lines.push_back(line.message);
        const CString handle = drawing.namedObjectsDictionaryId().handle().text();
        EXPECT_EQ(lines,
                  (std::vector<CString>{u"100%s", u"Time : 2023-01-31 10:56:07, Message : step",
                                        u"Object className=OxDbDictionary , handle=" + handle,
                                        u"Object className= , handle=0", u"Start timer T at : 2023-01-31 10:56:07 a",
                                        u"Time span of timer T from last : 1.500000 seconds b",
                                        u"Time span of timer T from last : 1.500000 seconds c",
                                        u"Time span of timer T from last : 0.000000 seconds "}));
        EXPECT_EQ(loggedLines()[0].detail, u"detail");

        // Nothing is written while a library is being loaded, or if that can't be determined.
        for (const std::optional<bool> held : {std::optional(true), std::optional<bool>()}) {
            Machine::current().modules.loaderLockHeld = held;
            writeLogMessage(u"lost", 1);
        }
        EXPECT_EQ(loggedLines().size(), lines.size());
    });
}

TEST_F(DiagnosticLogTest, IsSwitchedOnOrOffByTheFirstCall) {
    inFreshProcess([] {
        EXPECT_FALSE(isLogEnabled());
        enable(1);
        writeLogMessage(u"lost", 1);
        EXPECT_FALSE(isLogEnabled());
        EXPECT_TRUE(loggedLines().empty());
    });
    inFreshProcess([] {
        enable(1);
        ModuleTable& modules = Machine::current().modules;
        modules.remove(modules.load(u"VyreLogMgd.dll"));
        EXPECT_FALSE(isLogEnabled());
    });
}
