// Loads and unloads real modules. So this program isn't linked to any of them.

#include <dlfcn.h>
#include <gtest/gtest.h>

#include <new>
#ifdef __SANITIZE_ADDRESS__
#include <sanitizer/lsan_interface.h>
#endif

#include "associative/VyreRelGraph.h"
#include "database/OxDbDatabase.h"
#include "database/OxDbObject.h"
#include "editor/CommandLine.h"
#include "editor/PropertyPalette.h"
#include "filers/DwgRecorder.h"
#include "framework/KivAppMox.h"
#include "framework/KivDatabaseData.h"
#include "framework/KivObjectLists.h"
#include "framework/KivSystemTools.h"
#include "host/HostSession.h"
#include "machine/Paths.h"
#include "machine/TestMachine.h"
#include "palette/ComBase.h"
#include "resources/KivResMgr.h"
#include "runtime/HostSwitches.h"
#include "runtime/OxRxEvent.h"
#include "support/BuiltFile.h"

namespace {

using Entries = std::vector<std::pair<CString, OxRxObject*>>;

// Everything that a module can register in the host.
struct HostState {
    Entries classes = oxrxClassDictionary()->newIterator();
    Entries services = oxrxServiceDictionary()->newIterator();
    Entries registry = oxrxSysRegistry()->newIterator();
    std::vector<CString> applications = oxrxDynamicLinker()->applications();
    bool listensToEvents = !oxrxEvent()->reactors.empty();
    bool extendsServices = OxRxService::desc()->hasExtensions();
    const VyreRelFactory* relationNodes = VyreRelFactory::factory();
    std::new_handler newHandler = std::get_new_handler();
    bool com = isCoInitialized();
    bool modeler = oxdbIsModelerStarted();
    bool keepsDrawingData = kivDataManager(u"VyrevBase130");

    friend bool operator==(const HostState&, const HostState&) = default;
};

bool isInMemory(const char* module) {
    void* library = dlopen(builtFile(module).c_str(), RTLD_NOW | RTLD_NOLOAD);
    if (library) dlclose(library);
    return library;
}

// Returns the address of a variable that a module uses.
void* placeIn(const char* module, const char* name) {
    void* const library = dlopen(builtFile(module).c_str(), RTLD_NOW | RTLD_NOLOAD);
    void* const place = dlsym(library, name);
    dlclose(library);
    return place;
}

// Must be called while the modules are still loaded, because the report of a leak needs their symbols.
void expectNoLeak() {
#ifdef __SANITIZE_ADDRESS__
    EXPECT_EQ(__lsan_do_recoverable_leak_check(), 0);
#endif
}

class LoadingTest : public testing::Test {
protected:
    ~LoadingTest() override {
        EXPECT_EQ(HostState(), before);
        EXPECT_FALSE(isInMemory("VyrevBase.mox"));
    }

    Quarn::ErrorStatus load(const char* module) { return host.loadModule(fromMachinePath(builtFile(module))); }
    void unload() {
        expectNoLeak();
        EXPECT_EQ(host.unloadNewestModule(), Quarn::eOk);
    }

    // Returns the fields of all road signs in a drawing as text.
    static std::string signsOf(OxDbDatabase& drawing) {
        DwgRecord record(DwgRecord::Ids::handles);
        DwgRecorder filer(record, OxDbDwgFiler::kFileFiler, &drawing);
        for (const OxDbObjectId id : kivObjectsOfClass(&drawing, oxrxFindOxRxClass(u"VyreDbRoadSign")))
            EXPECT_EQ(OpenedObject<OxDbObject>(id)->dwgOutFields(&filer), Quarn::eOk);
        return record.toText();
    }

    TestMachine machine;
    HostSession host;
    const HostState before;
};

}  // namespace

TEST_F(LoadingTest, ModulesCanBeLoadedTwiceAndSaveTheirObjects) {
    const CString file = u"C:\\signs.dwg";
    for (int time = 0; time < 2; ++time) {
        ASSERT_EQ(load("VyrevBase.mox"), Quarn::eOk);
        ASSERT_EQ(load("RoadSigns.mox"), Quarn::eOk);
        EXPECT_FALSE(HostState() == before);
        EXPECT_EQ(KivResMgr::load(KivSystemTools::moduleInstance(u"RoadSigns130"), 1), u"Road Sign");

        OxDbDatabase* drawing = host.newDocument();
        const std::string signs = signsOf(*drawing);
        EXPECT_NE(signs.find("Caution: school"), std::string::npos);
        EXPECT_EQ(host.saveDocumentAs(drawing, file), Quarn::eOk);
        EXPECT_EQ(host.unloadNewestModule(), Quarn::eInvalidContext) << "a drawing is open";
        host.closeDocument(drawing);
        ASSERT_EQ(host.openDocument(file, drawing), Quarn::eOk);
        EXPECT_EQ(signsOf(*drawing), signs);
        host.closeDocument(drawing);

        unload();
        EXPECT_FALSE(isInMemory("RoadSigns.mox"));
        unload();
    }
}

TEST_F(LoadingTest, SignsCanBeCopiedWithoutTheirModule) {
    const CString file = u"C:\\signs.dwg", part = u"C:\\part.dwg";
    ASSERT_EQ(load("VyrevBase.mox"), Quarn::eOk);
    ASSERT_EQ(load("RoadSigns.mox"), Quarn::eOk);
    OxDbDatabase* drawing = host.newDocument();
    EXPECT_EQ(host.saveDocumentAs(drawing, file), Quarn::eOk);
    host.closeDocument(drawing);
    unload();
    {
        OxDbDatabase whole(false);
        ASSERT_EQ(whole.readDwgFile(file), Quarn::eOk);
        OxDbDatabase* made = nullptr;
        ASSERT_EQ(whole.wblock(made), Quarn::eOk);
        const std::unique_ptr<OxDbDatabase> copy(made);
        EXPECT_EQ(copy->saveAs(part), Quarn::eOk);
    }
    ASSERT_EQ(load("RoadSigns.mox"), Quarn::eOk);
    ASSERT_EQ(host.openDocument(part, drawing), Quarn::eOk);
    const std::string signs = signsOf(*drawing);
    for (const char* const text : {"Welcome to Alder Hill", "50", "Caution: school"})
        EXPECT_NE(signs.find(text), std::string::npos) << text;
    host.closeDocument(drawing);
    unload();
    unload();
}

// The properties in the palette are objects of the module. They must not be used after it has been unloaded.
TEST_F(LoadingTest, ThePaletteIsEmptiedWhenTheDrawingCloses) {
    ASSERT_EQ(load("VyrevBase.mox"), Quarn::eOk);
    ASSERT_EQ(load("RoadSigns.mox"), Quarn::eOk);
    OxDbDatabase* const drawing = host.newDocument();
    PropertyPalette palette;
    palette.select(kivObjectsOfClass(drawing, oxrxFindOxRxClass(u"VyreDbRoadSign")));
    EXPECT_FALSE(palette.rows().empty());
    host.closeDocument(drawing);
    EXPECT_TRUE(palette.rows().empty());
    unload();
    unload();
    palette.refresh();
}

// The add-in connects to the server, so VyrevBase's manager knows it. The manager is destroyed later than the add-in,
// and must not call it any more.
TEST_F(LoadingTest, TheDocumentServerAddInCanBeLoadedAndUnloaded) {
    for (int time = 0; time < 2; ++time) {
        ASSERT_EQ(load("VyrevBase.mox"), Quarn::eOk);
        ASSERT_EQ(load("DocumentServer.mox"), Quarn::eOk);
        unload();
        EXPECT_FALSE(isInMemory("DocumentServer.mox"));
        unload();
    }
}

TEST_F(LoadingTest, UnloadingRemovesWhatAModuleForgotToUnregister) {
    ASSERT_EQ(load("VyrevBase.mox"), Quarn::eOk);
    ASSERT_EQ(load("RoadSigns.mox"), Quarn::eOk);
    const auto rowsOfSigns = [&] {
        OxDbDatabase* const drawing = host.newDocument();
        PropertyPalette palette;
        palette.select(kivObjectsOfClass(drawing, oxrxFindOxRxClass(u"VyreDbRoadSign")));
        const std::size_t rows = palette.rows().size();
        oxutPrint(u"");
        EXPECT_EQ(host.saveDocumentAs(drawing, u"C:\\signs.dwg"), Quarn::eOk);
        host.closeDocument(drawing);
        return rows;
    };
    const std::size_t rows = rowsOfSigns();
    EXPECT_GT(rows, 0u);
    const HostState state;
    for (int time = 0; time < 2; ++time) {
        ASSERT_EQ(load("Forgetful.mox"), Quarn::eOk);
        EXPECT_NE(rowsOfSigns(), rows);
        for (const char* name :
             {"_ZN17TreeCopyConflicts7currentE", "_ZN17VyreStovraManager12optionFlagA_E", "kivPrintsDiagnostics"})
            EXPECT_EQ(placeIn("Forgetful.mox", name), placeIn("VyrevBase.mox", name))
                << "all modules must share the variable";
        unload();
        EXPECT_FALSE(isInMemory("Forgetful.mox"));
        EXPECT_EQ(rowsOfSigns(), rows);
        EXPECT_EQ(HostState(), state);
    }
    unload();
    unload();
}

TEST_F(LoadingTest, TheHostCanExitWithLoadedModules) {
    const auto end = [&] {
        load("VyrevBase.mox");
        load("RoadSigns.mox");
        host.newDocument();
        std::exit(0);
    };
    EXPECT_EXIT(end(), testing::ExitedWithCode(0), "");
}

TEST_F(LoadingTest, ModulesNameTheModuleThatTheyNeed) {
    EXPECT_DEATH(load("RoadSigns.mox"), "has no parent VyreDb");
    EXPECT_DEATH(load("ObjectProperties.mox"), "needs VyrevBase.mox");
}

TEST_F(LoadingTest, AFailedStartIsCompletelyUndone) {
    kivSetServicesAvailable(false);
    EXPECT_EQ(load("VyrevBase.mox"), Quarn::eInvalidInput);
    kivSetServicesAvailable(true);
}

TEST_F(LoadingTest, AModelerThatWasAlreadyRunningIsNotEnded) {
    oxdbModelerStart();
    EXPECT_EQ(load("VyrevBase.mox"), Quarn::eOk);
    unload();
    EXPECT_TRUE(oxdbIsModelerStarted());
    oxdbModelerEnd();
}
