// If a program is linked to its modules, as this one is, they remain in memory when the host ends. Their static objects
// then aren't created again when the host starts the next time.

#include <unistd.h>

#include <cstdio>
#include <cstdlib>

#include "SampleModule.h"
#include "VyreDbRoadSign.h"
#include "assoc/RelationNodes.h"
#include "editor/PropertyPalette.h"
#include "framework/KivObjectLists.h"
#include "machine/Desktop.h"
#include "machine/Machine.h"
#include "runtime/UnloadingModule.h"
#include "support/PrintText.h"

namespace {

std::vector<CString> rowsOfNewSign(HostSession& session) {
    OxDbDatabase* const drawing = session.newDocument();
    PropertyPalette palette;
    palette.select({kivObjectsOfClass(drawing, VyreDbRoadSign::desc()).back()});
    std::vector<CString> rows;
    for (const auto& row : palette.rows()) rows.push_back(row.category + u": " + row.name);
    EXPECT_EQ(session.saveDocumentAs(drawing, u"C:\\signs.dwg"), Quarn::eOk);
    session.closeDocument(drawing);
    return rows;
}

// Must run in a process of its own, because it unloads the modules of the host.
void restart() {
    for (int time = 0; time < 3; ++time) {
        while (host().unloadNewestModule() == Quarn::eOk) continue;
        Machine::current().desktop.debugOutput.clear();
        for (const char* const module : {"VyrevBase.mox", "RoadSigns.mox"})
            ASSERT_EQ(host().loadModule(fromMachinePath(builtFile(module))), Quarn::eOk);
        const auto rows = rowsOfNewSign(host());
        EXPECT_TRUE(std::ranges::count(rows, u"Road Sign: Board Height")) << testing::PrintToString(rows);
        EXPECT_EQ(VyreRelFactory::factory(), &VyreOIDHandler::instance());
    }
    const auto& reports = Machine::current().desktop.debugOutput;
    EXPECT_EQ(std::vector(reports.begin(), reports.end()), std::vector<CString>());
}

// Destroyed at the same time as a static host session would be: after everything that the modules have created on
// demand.
struct AtExit {
    ~AtExit() {
        if (!callsUnloadListeners) return;
        alarm(60);  // a loop over a destroyed list may never end
        OnModuleUnload::callAll(UnloadingModule(nullptr), OnModuleUnload::BeforeCodeIsUnloaded);
        std::_Exit(0);
    }
    bool callsUnloadListeners = false;
} atExit;

}  // namespace

TEST(RestartTest, StartsLinkedModulesAgain) {
    EXPECT_EXIT((restart(), std::fflush(stdout), std::_Exit(HasFailure())), testing::ExitedWithCode(0), "");
}

TEST(RestartTest, DestroysUnloadListenersBeforeTheirContainers) {
    EXPECT_EXIT((restart(), atExit.callsUnloadListeners = true, std::exit(1)), testing::ExitedWithCode(0), "");
}
