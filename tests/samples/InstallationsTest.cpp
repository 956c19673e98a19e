// A drawing is changed on installations that understand less than ours: some without the sample module, one with only
// the host, and one in another language. They must keep everything that they don't understand, so that nothing is lost
// when we open the drawing again.
//
// Atoms get their numbers separately in each process. So each installation is a process of its own: this program,
// started with a job.

#include <cstdlib>
#include <filesystem>
#include <fstream>

#include "DrawingReport.h"
#include "FeatureHolder.h"
#include "RichDrawing.h"
#include "RoadSignStyle.h"
#include "SampleModule.h"
#include "Utils/ModuleText.h"
#include "VyreDbRoadSign.h"
#include "assoc/VyreDbAssocManager.h"
#include "attributes/PropertySetPaths.h"
#include "database/OxDbAuditInfo.h"
#include "database/OxDbBlockTableRecord.h"
#include "database/OxDbIdMapping.h"
#include "database/OxDbLine.h"
#include "framework/KivObjectLists.h"
#include "machine/TestMachine.h"
#include "resources/KivResMgr.h"
#include "settings/classes/VyreDbClassNode.h"
#include "support/PrintText.h"
#include "support/RunCommand.h"

namespace fs = std::filesystem;

namespace {

// Returns the job for which this process was started, or an empty string in a normal run of the tests.
std::string job() {
    const char* const text = std::getenv("INSTALLATION_JOB");
    return text ? text : "";
}
bool jobHas(const char* word) {
    return job().find(word) != std::string::npos;
}
CString fileOf(const char* name) {
    return fromMachinePath((fs::current_path() / name).string());
}

// Translates the strings before any module starts, because a process reads the names of atoms only once.
const bool isTranslated = [] {
    if (!jobHas("translated")) return false;
    for (const auto& [atom, text] : VyreAtom::resourceIdMap())
        KivResMgr::setText(vyreResourceModule, text, KivResMgr::load(vyreResourceModule, text) + u" (ü)");
    KivResMgr::setText(vyreResourceModule, 20142, u"Standard (ü)");  // the name of the atom "standard"
    for (std::uint32_t text = 1; text < 7; ++text)
        KivResMgr::setText(u"RoadSigns130", text, KivResMgr::load(u"RoadSigns130", text) + u" (ü)");
    return true;
}();

OxDbDatabase& open(const char* name) {
    OxDbDatabase* drawing = nullptr;
    if (host().openDocument(fileOf(name), drawing)) throw std::runtime_error(name);
    return *drawing;
}

OxArray<OxDbObjectId> entitiesOf(const OxDbDatabase& drawing) {
    OxArray<OxDbObjectId> ids;
    for (const OxDbObjectId id : OpenedObject<OxDbBlockTableRecord>(drawing.modelSpaceId())->entities()) ids.append(id);
    return ids;
}

void make() {
    loadObjectProperties();
    makeRichDrawing(fileOf("made.dwg"));
}

// Writes the drawing's content to files.
void writeReports() {
    OxDbDatabase& drawing = open("drawing.dwg");
    VyreDbAssocManager::evaluateTopLevelNetwork({}, &drawing, nullptr, {});
    std::ofstream("signs.txt") << describeForUsers(kivObjectsOfClass(&drawing, VyreDbRoadSign::desc()));
    std::ofstream("report.txt") << reportOf(drawing);
    host().closeDocument(&drawing);
}

// Moves the end of the last line. Nothing in the drawing depends on that line.
void changeLine(OxDbDatabase& drawing) {
    OpenedObject<OxDbLine>(kivObjectsOfClass(&drawing, OxDbLine::desc()).back(), OxDb::kForWrite)
        ->setEndPoint({7, 7, 7});
}

// Moves the roads that signs are anchored to. Also erases the last entity, which is a sign that another sign follows.
void changeRoads(OxDbDatabase& drawing) {
    for (const OxDbObjectId id : kivObjectsOfClass(&drawing, OxDbLine::desc()))
        OpenedObject<OxDbLine>(id, OxDb::kForWrite)->transformBy(OxGeMatrix3d().setToTranslation({0, 10, 0}));
    EXPECT_EQ(OpenedObject<OxDbEntity>(entitiesOf(drawing).last(), OxDb::kForWrite)->erase(), Quarn::eOk);
}

// Gives the style the name that it had in the first release, in any language.
void renameStyle(OxDbDatabase& drawing) {
    const OpenedObject<RoadSignStyle> style(RoadSignStyle::standardOf(&drawing), OxDb::kForWrite);
    EXPECT_TRUE(style->setKey(VyreAtom::findOrCreate(u"Standard", {})));
}

// The new sign must get the same style as the others.
void addSign(OxDbDatabase& drawing) {
    EXPECT_FALSE(VyreDbRoadSign::addTo(&drawing, u"Added", u"Added", RoadSignKind::Warning, {}).isNull());
}

// Adds a user-defined attribute to the class, with a default value for all signs.
void changeClass(OxDbDatabase& drawing) {
    constexpr auto kind = VyreAttribute::kDOUBLE;
    for (const OxDbObjectId id : kivObjectsOfClass(&drawing, VyreDbClassNode::desc()))
        if (const OpenedObject<VyreDbClassNode> node(id, OxDb::kForWrite); node->className() == u"VyreDbRoadSign")
            node->setDouble(node->createUserDefinedAttribute(VyreAtom(kind), u"Post Height", GUID{1, 0, 0, {}},
                                                             VyreAttribute::getTypeInfo(kind, &drawing)),
                            9);
}

// Changes the drawing in a process in which the first atom numbers already belong to other names.
void change(void (*work)(OxDbDatabase&)) {
    VyreAtom::findOrCreate(u"Their number", VyreAttribute::kDOUBLE);
    VyreAtom::findOrCreate(u"Their formula", VyreAttribute::kEXPRESSION);
    OxDbDatabase& drawing = open("drawing.dwg");
    work(drawing);
    OxDbAssocManager::evaluateTopLevel(&drawing, nullptr);
    EXPECT_EQ(auditDatabase(drawing, true).printed(), std::vector<CString>());
    EXPECT_EQ(host().saveDocumentAs(&drawing, fileOf("drawing.dwg")), Quarn::eOk);
    host().closeDocument(&drawing);
}

// Copies the content of a drawing to other drawings in all possible ways.
void copy() {
    OxDbDatabase source(false);
    ASSERT_EQ(source.readDwgFile(fileOf("made.dwg")), Quarn::eOk);
    const OxArray<OxDbObjectId> ids = entitiesOf(source);
    const auto save = [](OxDbDatabase& drawing, const char* name) {
        EXPECT_EQ(drawing.saveAs(fileOf(name)), Quarn::eOk);
    };
    const auto saveMade = [&](Quarn::ErrorStatus status, OxDbDatabase* made, const char* name) {
        ASSERT_EQ(status, Quarn::eOk);
        save(*std::unique_ptr<OxDbDatabase>(made), name);
    };
    OxDbDatabase* made = nullptr;
    const auto whole = source.wblock(made);
    saveMade(whole, made, "whole.dwg");
    const auto part = source.wblock(made, ids, {});
    saveMade(part, made, "part.dwg");

    OxDbObjectId block;
    OxDbDatabase inserted(true, true), asBlock(true, true), bound(true, true);
    // In these drawings, the properties that text refers to have other numbers.
    for (OxDbDatabase* const target : {&inserted, &asBlock, &bound})
        for (const char16_t* const path : {u"Posts:Height", u"Posts:Maker"}) findOrAddPropertySetPath(target, path);
    EXPECT_EQ(inserted.insert(OxGeMatrix3d(), &source), Quarn::eOk);
    save(inserted, "inserted.dwg");
    EXPECT_EQ(asBlock.insert(block, u"Made", &source), Quarn::eOk);
    save(asBlock, "block.dwg");
    EXPECT_EQ(bound.attachXref(fileOf("made.dwg"), u"Made", block), Quarn::eOk);
    EXPECT_EQ(bound.bindXref(block), Quarn::eOk);
    save(bound, "bound.dwg");

    OxDbIdMapping map;
    EXPECT_EQ(source.deepCloneObjects(ids, source.modelSpaceId(), map), Quarn::eOk);
    save(source, "doubled.dwg");
}

}  // namespace

TEST(Installation, RunsAsAChildProcessOfInstallationsTest) {
    if (job().empty()) return;  // a normal run of the tests
    if (jobHas("alone")) {
        EXPECT_EQ(host().unloadNewestModule(), Quarn::eOk);
    }
    if (jobHas("with signs")) loadRoadSigns();
    if (jobHas("with signs") || jobHas("with holders")) FeatureHolder::rxInit();
    for (const auto& [word, work] : {std::pair{"make", &make}, {"tell", &writeReports}, {"copy", &copy}})
        if (jobHas(word)) work();
    for (const auto& [word, work] : {std::pair{"change line", &changeLine},
                                     {"change roads", &changeRoads},
                                     {"rename style", &renameStyle},
                                     {"add sign", &addSign},
                                     {"change class", &changeClass}})
        if (jobHas(word)) change(work);
}

namespace {

class InstallationsTest : public testing::Test {
protected:
    void run(const std::string& what) const {
        const auto [status, said] =
            runCommand(home.path, "INSTALLATION_JOB='" + what + "' '" + fs::canonical("/proc/self/exe").string() +
                                      "' --gtest_filter=Installation.RunsAsAChildProcessOfInstallationsTest");
        EXPECT_EQ(status, 0) << what << '\n' << said;
    }
    std::string contentOf(const char* name) const {
        std::ifstream stream(home.path + "/" + name);
        return {std::istreambuf_iterator(stream), {}};
    }
    // Returns what users with all modules see in the drawing.
    DrawingContent reportFromAllModules() const {
        run("tell with signs");
        std::ifstream stream(home.path + "/report.txt");
        return readReport(stream);
    }
    void take(const char* name) const {
        fs::copy_file(home.path + "/" + name, home.path + "/drawing.dwg", fs::copy_options::overwrite_existing);
    }

    const ScopedFolder home;
};

}  // namespace

TEST_F(InstallationsTest, KeepDataThatTheyDoNotUnderstand) {
    run("make with signs");
    const auto after = [&](const char* work, const char* installation) {
        take("made.dwg");
        if (*work) run(std::string(work) + ' ' + installation);
        return reportFromAllModules();
    };
    const auto withoutLines = [](DrawingContent content) {
        std::erase_if(content, [](const auto& entry) { return entry.second.name == "OxDbLine"; });
        return content;
    };
    const DrawingContent made = withoutLines(after("", ""));
    for (const char* const installation :
         {"with signs", "with holders", "without", "alone", "translated", "translated with signs"})
        expectSame(withoutLines(after("change line", installation)), made, installation);

    // The result must be the same on all installations.
    const auto expectSameWork = [&](const char* work, std::initializer_list<const char*> installations) {
        const DrawingContent changed = after(work, "with signs");
        for (const char* const installation : installations)
            expectSame(after(work, installation), changed, std::string(work) + ' ' + installation);
    };
    expectSameWork("change roads", {"without", "alone", "translated"});
    expectSameWork("change class", {"without", "translated"});
    expectSameWork("add sign", {"translated with signs"});
    expectSameWork("rename style, add sign", {"translated with signs"});
}

TEST_F(InstallationsTest, CopySignsWithEverythingThatBelongsToThem) {
    run("make with signs");
    std::map<std::string, std::string> expected;
    for (const char* const installation : {"with signs", "without"}) {
        run(std::string("copy ") + installation);
        for (const char* const copy :
             {"whole.dwg", "part.dwg", "inserted.dwg", "block.dwg", "bound.dwg", "doubled.dwg"}) {
            take(copy);
            reportFromAllModules();
            const std::string signs = contentOf("signs.txt");
            EXPECT_EQ(signs, expected.try_emplace(copy, signs).first->second) << copy << ' ' << installation;
        }
    }
}
