/*
 * Saves a plan with two references, one of each form, and checks what the host program prints
 * about them. The test doesn't synchronize them before it saves the plan, so their first data must
 * come from elsewhere. Afterwards the source file is deleted, and the program must name the loss
 * but still end with status 0.
 */
#include "ReferenceTest.h"
#include "machine/Paths.h"
#include "machine/TestMachine.h"
#include "support/RunCommand.h"

// Runs the host program as a user would, in the folder that contains both drawings.
TEST_F(ReferenceTest, PrintsTheStatusOfReferencesInTheHostProgram) {
    const ScopedFolder home;
    const auto inHome = [&](const char* name) { return fromMachinePath(home.path + "/" + name); };
    const auto run = [&] {
        const auto [status, said] = runHost(home.path, "plan.dwg");
        EXPECT_EQ(status, 0) << said;
        return said;
    };
    const auto expectSaid = [](const std::string& said, const char* text) {
        EXPECT_NE(said.find(text), std::string::npos) << text << "\n" << said;
    };

    ASSERT_EQ(source.saveAs(inHome("source.dwg")), Quarn::eOk);
    OxDbDatabase* const plan = host().newDocument();
    for (const Form form : {Form::Flag, Form::Attribute}) {
        const SmartObject<VyreDbRoadSign> sign(addReference(form, *plan), OxDb::kForWrite);
        sign->setDataShortcutKey(key(inHome("source.dwg")), false);
    }
    ASSERT_EQ(host().saveDocumentAs(plan, inHome("plan.dwg")), Quarn::eOk);
    host().closeDocument(plan);

    // The second run must say the same about a plan that has already been through the program.
    for (int time = 0; time < 2; ++time) {
        const std::string said = run();
        expectSaid(said, "source.dwg, up to date\n");
        expectSaid(said, "all ");
    }
    deleteFile(inHome("source.dwg"));
    expectSaid(run(), "source.dwg, which can't be read or doesn't contain the object any more\n");
}
