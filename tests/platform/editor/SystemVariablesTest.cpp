/*
 * Sets variables by direct calls and reads them through a function that is looked up by name in
 * the core library. Names match regardless of upper and lower case.
 */
#include "editor/SystemVariables.h"

#include <gtest/gtest.h>

#include "machine/ModuleTable.h"
#include "machine/TestMachine.h"
#include "runtime/OxHeap.h"

TEST(SystemVariables, AreReadThroughTheCoreLibrary) {
    TestMachine machine;
    startCoreLibrary();
    const ModuleHandle core = machine->modules.find(u"C:\\Program Files\\Vantoro\\Quarnix\\oxcore.dll");
    const auto read = reinterpret_cast<OxedGetVar>(machine->modules.symbol(core, "oxedGetVar"));
    ASSERT_NE(read, nullptr);

    resbuf value;
    EXPECT_EQ(read(u"pipenetworksyncmode", &value), OxEd::kRead);
    EXPECT_EQ(value.resval.rint, 1);
    oxedSetVar(u"DEPTH", OxEd::kInt16, -1);
    EXPECT_EQ(read(u"Depth", &value), OxEd::kRead);
    EXPECT_EQ(value.resval.rlong, -1);  // read as a wider integer than it was set with

    oxedSetVar(u"TITLE", OxEd::kText, u"road");
    EXPECT_EQ(read(u"TITLE", &value), OxEd::kRead);
    // Removing the variable before the comparison shows that the reader got its own copy of the
    // text, which it has to free.
    oxedRemoveVar(u"title");
    EXPECT_EQ(value.resval.rstring, CString(u"road"));
    oxHeapFree(value.resval.rstring);
    EXPECT_NE(read(u"TITLE", &value), OxEd::kRead);
}
