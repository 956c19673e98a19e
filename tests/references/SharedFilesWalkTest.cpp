// Simulates people who work on shared drawings for weeks. At random, they open, change and save drawings, restore older
// versions, rename, move and lock files, publish signs, disconnect signs from their sources and connect them again, and
// attach drawings to each other.
//
// The test has its own model of what each file contains. After the references of a drawing are synchronized, they must
// have the data that the files of their sources contain, and must report their status correctly.

#include <filesystem>

#include "RandomWalk.h"
#include "ReferenceTest.h"
#include "Utils/FreshProcess.h"
#include "host/OxDbHostApplicationServices.h"
#include "machine/Clock.h"
#include "machine/TestMachine.h"

using namespace std::chrono_literals;

namespace {

// --- the model ---

struct Sign {
    CString text;
    bool isReference = false;
    // The present or former source: its shortcut, and the place where the source was last found.
    CString shortcut;
    SignPlace source;
};
using Signs = std::map<std::uint64_t, Sign>;   // by handle
using Project = std::map<CString, SignPlace>;  // published signs, by shortcut
struct File {
    Signs signs;
    CString folder;  // folder in which it was last saved
    bool isLocked = false;
};

// A drawing that is open.
struct Desk {
    CString file;
    Signs signs;
    Project project;  // the project as it was when the drawing read it
    OxDbDatabase* drawing = nullptr;
};

CString folderOf(const CString& file) {
    return VyreFilename(file).folder().text();
}
CString inFolder(const CString& folder, const CString& file) {
    return folder + u"\\" + VyreFilename(file).fileName();
}
std::filesystem::path onDisk(const CString& file) {
    return toMachinePath(file);
}

class SharedFilesWalkTest : public RandomWalkTest {
protected:
    static void SetUpTestSuite() { loadRoadSigns(); }
    void walk(int length);

    // --- expected results ---
    // Returns the signs of a file as they are after reading. If a source was in the same folder as the drawing, it is
    // looked for in the drawing's present folder.
    Signs read(const CString& path) const {
        const File& file = files.at(path);
        Signs signs = file.signs;
        for (auto& [handle, sign] : signs) {
            if (!sign.isReference) sign.shortcut.Empty();
            if (folderOf(sign.source.file) == file.folder)
                sign.source.file = inFolder(folderOf(path), sign.source.file);
        }
        return signs;
    }
    SignPlace placeOf(const Sign& sign, const Project& project) const {
        if (const auto published = project.find(sign.shortcut); published != project.end()) return published->second;
        const CString drawing = splitShortcutPath(sign.shortcut).drawing;
        const bool isGone = !files.contains(sign.source.file) && !drawing.IsEmpty();
        return {isGone ? drawing : sign.source.file, sign.source.handle};
    }
    // Copies the text of the source to the sign. Returns false, and leaves the sign unchanged, if the source can't be
    // read.
    bool follow(Sign& sign, const Project& project) const {
        const SignPlace place = placeOf(sign, project);
        const auto file = files.find(place.file);
        if (file == files.end() || file->second.isLocked) return false;
        const auto source = file->second.signs.find(place.handle);
        if (source == file->second.signs.end()) return false;
        sign.text = source->second.text;
        sign.source = place;
        return true;
    }
    void expectCurrent(const OxDbDatabase& drawing, Signs& signs, const Project& project, const char* when) const {
        for (auto& [handle, sign] : signs) {
            const bool isFound = !sign.isReference || follow(sign, project);
            EXPECT_EQ(stateOf(idOf(drawing, handle)), State(isFound ? 1 : 3, !isFound, sign.text))
                << when << ": " << handle << " of " << utf8Of(placeOf(sign, project).file);
        }
        EXPECT_EQ(openObjectCount(&drawing), 0);
    }
    // An attached drawing is synchronized when it is attached, but not later. It has no project that says where its
    // sources are.
    void expectAttached(OxDbObjectId block) const {
        const OxDbDatabase* const attached = SmartObject<OxDbBlockTableRecord>(block)->xrefDatabase();
        if (!attached) return;
        Signs signs = read(attached->originalFileName());
        expectCurrent(*attached, signs, {}, "attached");
    }

    // --- changes to an open drawing ---
    CString newText() {
        CString text;
        text.Format(u"%d", ++texts);
        return text;
    }
    SmartObject<VyreDbRoadSign> open(const Desk& desk, std::uint64_t sign) {
        return SmartObject<VyreDbRoadSign>(idOf(*desk.drawing, sign), OxDb::kForWrite);
    }
    void add(Desk& desk) {
        const CString text = newText();
        desk.signs[addSign(*desk.drawing, text).handle().value()].text = text;
    }
    void change(Desk& desk) {
        auto& [handle, sign] = any(desk.signs);
        if (!sign.isReference) write(desk, handle);
    }
    void write(Desk& desk, std::uint64_t sign) {
        const CString text = newText();
        open(desk, sign)->setString(kSignText, text);
        desk.signs[sign].text = text;
        tell("change", sign);
    }
    void erase(Desk& desk) {
        if (desk.signs.size() < 2) return;
        const std::uint64_t handle = any(desk.signs).first;
        open(desk, handle)->erase();
        desk.signs.erase(handle);
        tell("erase", handle);
    }
    void breakOff(Desk& desk) {
        auto& [handle, sign] = any(desk.signs);
        if (!std::exchange(sign.isReference, false)) return;
        open(desk, handle)->clearDataReference();
        tell("break off", handle);
        if (below(2)) write(desk, handle);
    }
    // Connects a random sign to a published sign, to any sign of another file, or to the present or former source of a
    // sign.
    void connect(Desk& desk) {
        auto& [handle, sign] = any(desk.signs);
        Sign shown;
        VyreDataShortcutKey key;
        if (const int what = below(3); what == 0) {
            const auto& [otherHandle, other] = below(2) ? *desk.signs.find(handle) : any(desk.signs);
            if (other.shortcut.IsEmpty()) return;
            shown = other;
            key = *open(desk, otherHandle)->dataShortcutKey();
        } else {
            if (what == 1 && !desk.project.empty()) {
                std::tie(shown.shortcut, shown.source) = any(desk.project);
            } else {
                const auto& [path, file] = any(files);
                shown.source = {path, any(file.signs).first};
                shown.shortcut = path + u":Main";
            }
            key = signKey(shown.shortcut, shown.source);
        }
        if (shown.source.file == desk.file) return;
        const SmartObject<VyreDbRoadSign> opened = open(desk, handle);
        const bool byFlag = below(2), keyFirst = below(2);
        if (keyFirst) opened->setDataShortcutKey(key, false);
        opened->setDataReferenceFlags(byFlag, !byFlag, false);
        if (!keyFirst) opened->setDataShortcutKey(key, false);
        sign = {sign.text, true, shown.shortcut, shown.source};
        tell("connect", handle, byFlag ? "by flag to" : "to", shown.shortcut, "in", shown.source.file,
             shown.source.handle);
    }
    void attach(Desk& desk) {
        const auto& [path, file] = any(files);
        if (path == desk.file || attachedBlocks(*desk.drawing).size() > 2) return;
        tell("attach", path);
        OxDbObjectId block;
        EXPECT_EQ(desk.drawing->attachXref(path, newText(), block) == Quarn::eOk, !file.isLocked);
        if (!block.isNull()) expectAttached(block);
    }
    void detach(Desk& desk) {
        const std::vector<OxDbObjectId> blocks = attachedBlocks(*desk.drawing);
        if (blocks.empty()) return;
        tell("detach");
        EXPECT_EQ(desk.drawing->detachXref(any(blocks)), Quarn::eOk);
    }
    void save(Desk& desk, const CString& path) {
        if (path != desk.file && isOpen(path)) return;
        tell("save", path);
        const bool isLocked = files.contains(path) && files[path].isLocked;
        EXPECT_EQ(desk.drawing->saveAs(path) == Quarn::eOk, !isLocked);
        if (isLocked) return;
        files[path] = {desk.signs, folderOf(path)};
        desk.file = lastUsed = path;
    }

    // --- open drawings ---
    bool isOpen(const CString& file) const { return std::ranges::find(desks, file, &Desk::file) != desks.end(); }
    bool isInUse(const CString& file) const {
        const auto known = files.find(file);
        return isOpen(file) || (known != files.end() && known->second.isLocked);
    }
    Desk* anyDesk() {
        if (desks.empty()) return nullptr;
        Desk& desk = any(desks);
        oxdbHostApplicationServices()->setWorkingDatabase(desk.drawing);
        return &desk;
    }
    void openDrawing() {
        const CString* const file = anyFile();
        if (!file || desks.size() > 2) return;
        tell("open", *file);
        Desk desk{*file, read(*file), published};
        ASSERT_EQ(host().openDocument(*file, desk.drawing), Quarn::eOk);
        expectCurrent(*desk.drawing, desk.signs, desk.project, "opened");
        for (const OxDbObjectId block : attachedBlocks(*desk.drawing)) expectAttached(block);
        desks.push_back(std::move(desk));
    }
    void closeDrawing() {
        Desk* const desk = anyDesk();
        if (!desk) return;
        if (below(2)) save(*desk, desk->file);
        tell("close", desk->file);
        lastUsed = desk->file;
        host().closeDocument(desk->drawing);
        desks.erase(desks.begin() + (desk - desks.data()));
    }
    void goOnElsewhere() {
        closeDrawing();
        move();
        openDrawing();
    }
    void workOnDrawing() {
        Desk* const desk = anyDesk();
        if (!desk) return;
        tell("in", desk->file);
        using Work = void (SharedFilesWalkTest::*)(Desk&);
        using Walk = SharedFilesWalkTest;
        static constexpr Work works[] = {&Walk::add,      &Walk::change,  &Walk::change,  &Walk::change, &Walk::erase,
                                         &Walk::breakOff, &Walk::connect, &Walk::connect, &Walk::attach, &Walk::detach};
        for (int i = below(4); i >= 0; --i) (this->*any(works))(*desk);
        if (below(3)) save(*desk, below(6) ? desk->file : anyPath());
    }
    void bringUpToDate(Desk& desk) {
        tell("synchronize", desk.file);
        oxdbHostApplicationServices()->setWorkingDatabase(desk.drawing);
        VyreDataShortcuts::synchronizeReferences(desk.drawing);
        expectCurrent(*desk.drawing, desk.signs, desk.project, "synchronized");
    }
    // A reference must also report its status correctly if it wasn't synchronized. This only applies to sources in the
    // project.
    void look() {
        const Desk* const desk = anyDesk();
        if (!desk) return;
        tell("look at", desk->file);
        for (auto [handle, sign] : desk->signs) {
            const SmartObject<VyreDbRoadSign> shown = open(*desk, handle);
            const bool hasChanged = shown->refreshDataReferenceStatus();
            if (!sign.isReference || hasChanged || !desk->project.contains(sign.shortcut)) continue;
            EXPECT_TRUE(follow(sign, desk->project)) << handle;
            EXPECT_EQ(shown->getString(kSignText), sign.text) << handle;
        }
    }
    void readProjectAnew() {
        Desk* const desk = anyDesk();
        if (!desk) return;
        tell("read the project again in", desk->file);
        DrawingReferences::of(desk->drawing)->ofProject.clear();
        DatabaseHooks::callWorkingDatabaseHook(desk->drawing);
        desk->project = published;
    }

    // --- changes to files ---
    CString anyPath() {
        static constexpr const char16_t* names[] = {u"north.dwg", u"south.dwg", u"plan.dwg", u"site.dwg"};
        return inFolder(below(2) ? u"C:\\Job" : u"C:\\Old", any(names));
    }
    // Returns a file that isn't open or locked, or null if there is none. Often returns the file that was used last.
    const CString* anyFile() {
        std::vector<const CString*> free;
        for (const auto& [path, file] : files)
            if (!isInUse(path)) free.push_back(&path);
        const auto last = std::ranges::find(free, lastUsed, [](const CString* path) { return *path; });
        if (last != free.end() && below(2)) return *last;
        return free.empty() ? nullptr : any(free);
    }
    void changeElsewhere() {
        const CString* const file = anyFile();
        if (!file) return;
        tell("another user changes", *file);
        OxDbDatabase drawing(false, true);
        ASSERT_EQ(drawing.readDwgFile(*file), Quarn::eOk);
        Desk desk{*file, read(*file), {}, &drawing};
        for (int i = below(3); i >= 0; --i) change(desk);
        save(desk, below(4) ? desk.file : anyPath());
    }
    void publish() {
        const CString* const file = anyFile();
        if (!file) return;
        CString shortcut;
        shortcut.Format(u"C:\\Job\\Alder\\%d.xml", below(2));
        tell("publish", shortcut, "in", *file);
        published[shortcut] = {*file, any(files[*file].signs).first};
        AlderProject::publish(published);
    }
    void backUp() {
        const CString* const file = anyFile();
        if (!file) return;
        tell("back up", *file);
        backups[*file] = {readWholeFile(*file).value(), files[*file], std::filesystem::last_write_time(onDisk(*file))};
    }
    // The restored file has the current time or its original one.
    void restore() {
        if (backups.empty()) return;
        const auto& [path, backup] = any(backups);
        if (isInUse(path)) return;
        tell("restore", path);
        EXPECT_TRUE(writeWholeFile(path, backup.content));
        if (below(2)) std::filesystem::last_write_time(onDisk(path), backup.lastWrite);
        files[path] = backup.file;
    }
    // Often moves a file back to its former path.
    void move() {
        const CString* const file = anyFile();
        if (!file) return;
        const CString from = *file, to = from == lastUsed && below(2) ? formerPath : anyPath();
        if (from == to || to.IsEmpty() || isInUse(to)) return;
        tell("move", from, "to", to);
        std::filesystem::rename(onDisk(from), onDisk(to));
        files[to] = std::move(files.extract(from).mapped());
        formerPath = from;
        lastUsed = to;
    }
    // While another program saves a file, the file has a new time and can't be read. A folder in its place has the same
    // effect.
    void lock() {
        auto path = std::ranges::find_if(files, [](const auto& file) { return file.second.isLocked; });
        if (path == files.end()) path = files.find(any(files).first);
        File& file = path->second;
        if (isOpen(path->first)) return;
        const std::filesystem::path there = onDisk(path->first), aside = there.string() + ".aside";
        file.isLocked = !file.isLocked;
        tell(file.isLocked ? "lock" : "unlock", path->first);
        if (file.isLocked) {
            std::filesystem::rename(there, aside);
            std::filesystem::create_directory(there);
            std::filesystem::last_write_time(there, std::filesystem::last_write_time(aside) + 500ms);
        } else {
            std::filesystem::remove(there);
            std::filesystem::rename(aside, there);
        }
    }

    struct Backup {
        std::string content;
        File file;
        std::filesystem::file_time_type lastWrite;
    };
    std::map<CString, File> files;
    std::map<CString, Backup> backups;
    CString lastUsed, formerPath;  // former path of the file that was moved last
    Project published;
    std::vector<Desk> desks;
    int texts = 0;
};

void SharedFilesWalkTest::walk(int length) {
    TestMachine machine;
    machine->flushesFiles = false;
    // Gives all files different times, also in different walks.
    static std::int64_t start = 1'700'000'000;
    machine->clock.fix(start += 1'000'000, ticksPerSecond);
    const AlderProject project;
    createFolderTree(u"C:\\Old");
    files.clear(), backups.clear(), published.clear(), lastUsed.Empty(), formerPath.Empty(), texts = 0;
    for (const char16_t* const path : {u"C:\\Job\\north.dwg", u"C:\\Job\\south.dwg", u"C:\\Job\\plan.dwg"}) {
        OxDbDatabase drawing(true, true);
        Desk desk{path, {}, {}, &drawing};
        for (int i = 0; i < 2; ++i) add(desk);
        save(desk, path);
    }

    // Each step calls one of these functions. The number says how often it is called in 21 steps on average. After each
    // step, some of the open drawings are synchronized.
    using Walk = SharedFilesWalkTest;
    static constexpr std::pair<int, void (Walk::*)()> actions[] = {
        {2, &Walk::openDrawing},     {1, &Walk::closeDrawing}, {1, &Walk::goOnElsewhere},
        {5, &Walk::workOnDrawing},   {1, &Walk::look},         {1, &Walk::readProjectAnew},
        {2, &Walk::changeElsewhere}, {1, &Walk::publish},      {1, &Walk::backUp},
        {1, &Walk::restore},         {3, &Walk::move},         {2, &Walk::lock}};
    runSteps(length, [&] {
        int chance = below(21);
        for (const auto& [weight, act] : actions)
            if ((chance -= weight) < 0) {
                (this->*act)();
                break;
            }
        for (Desk& desk : desks)
            if (below(2)) bringUpToDate(desk);
    });
    while (!desks.empty()) closeDrawing();
}

}  // namespace

TEST_F(SharedFilesWalkTest, KeepsReferencesUpToDateWhileManyPeopleWork) {
    inFreshProcess([this] {  // other tests count the files in the cache's list, which this one fills
        runWalks(40, 250, [this](int length) { walk(length); });
    });
}
