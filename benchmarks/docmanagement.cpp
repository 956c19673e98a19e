// Converts the paths of 100,000 project files, 100 in each project, and reads the folders of many projects.

#include <map>
#include <vector>

#include "Pair.h"
#include "docmanagement/VyreStovraManager.h"
#include "docmanagement/WorkingFolder.h"
#include "machine/TestMachine.h"

namespace {

// The smaller set of projects takes a tenth of this, so it has to stay a multiple of 10 for ten
// small trees to hold as many entries as the large one.
constexpr int count = 100000;

std::vector<VyreFilename> localPaths() {
    std::vector<VyreFilename> paths;
    for (int i = 0; i < count; ++i) {
        CString path;
        // The index is split so that all paths differ: 12345 gives road 45 in project 123.
        path.Format(u"C:\\Geoforma Projects\\Project %d\\Project Data\\Alignments\\Road %d.xml", i / 100, i % 100);
        paths.emplace_back(path);
    }
    return paths;
}

// Creates project entries, with 100 projects in each folder.
std::vector<StovraProjectEntry> projects(int number) {
    std::vector<StovraProjectEntry> entries(number);
    for (int i = 0; i < number; ++i) {
        CString path, name;
        name.Format(u"Project %d", i);
        // Project 250 lands in region 2, so the tree gets many folders of equal size below one
        // root.
        path.Format(u"$/Region %d/%s", i / 100, name);
        entries[i].folder.id = i;
        entries[i].folder.name = name.View();
        entries[i].folder.path = path.View();
        entries[i].description = u"Alder Hill";
    }
    return entries;
}

// For one project after the other, loads its folders again from the server and looks them up.
double readProjects(int number) {
    // Stands in for the server: each requested project gets five folders with one default entry
    // each, and the call reports 0. The slot is shared state and keeps this function after the
    // return.
    stovraSlots.releaseFoldersSlot = [](const StovraPaths& projects, StovraFolderCache& folders) {
        for (const VyreFilename& project : projects)
            for (const char16_t* const name : {u"Alignments", u"Points", u"Profiles", u"Surfaces", u"Survey"})
                folders[VyreFilename(project).append(name)].resize(1);
        return std::int64_t{0};
    };
    std::vector<VyreFilename> paths(number);
    for (int i = 0; i < number; ++i) {
        CString path;
        path.Format(u"C:\\Geoforma Projects\\Project %d", i);
        paths[i] = VyreFilename(path);
    }
    VyreStovraManager manager;
    // Hands over all projects at once, outside the timing. The timed loop below then asks for them
    // one by one, on a manager that has already seen the whole list.
    manager.releaseFolders(true, false, paths);
    return bench::seconds([&] {
        for (const VyreFilename& path : paths) {
            manager.releaseFolders(true, true, {path});
            std::vector<StovraFolderEntry> entries;
            bench::keep(manager.findEntriesUnderPath(path, entries));
        }
    });
}

}  // namespace

int main() {
    const TestMachine machine;
    const std::vector<VyreFilename> paths = localPaths();
    // This is the root that localPaths() puts in front of its paths. It has to be set before the
    // first conversion, which follows at once to prepare the document paths.
    workingFolderState().workingFolder = VyreFilename(u"C:\\Geoforma Projects");
    std::vector<VyreFilename> documentPaths;
    for (const VyreFilename& path : paths) documentPaths.push_back(VyreStovraManager::getStovraPath(path));

    const auto normalise = [](const std::vector<VyreFilename>& list) {
        for (const VyreFilename& path : list) bench::keep(path.normalised());
    };
    bench::pair(
        "convert local paths to document paths / normalise them", 20,
        [&] {
            for (const VyreFilename& path : paths) bench::keep(VyreStovraManager::getStovraPath(path));
        },
        [&] { normalise(paths); });
    bench::pair(
        "convert document paths to local paths / normalise them", 20,
        [&] {
            for (const VyreFilename& path : documentPaths) bench::keep(VyreStovraManager::getLocalPath(path));
        },
        [&] { normalise(documentPaths); });

    const std::vector<StovraProjectEntry> many = projects(count), few = projects(count / 10);
    VyreStovraProjectPathTree tree;
    bench::pair(
        "build a tree of projects / std::map", 10, [&] { tree.build(many); },
        [&] {
            // The map is created, filled with copies and destroyed in each run, while the tree
            // outlives the runs and is built again in place.
            std::map<VyreFilename, StovraProjectEntry> map;
            for (const StovraProjectEntry& entry : many) map.emplace(TextView(entry.folder.path), entry);
            bench::keep(map);
        });
    bench::pair(
        "build a tree of projects / ten trees with a tenth each", 10, [&] { tree.build(many); },
        [&] {
            // Ten trees of 10,000 entries hold as many as the one of 100,000, so the ratio shows
            // how the cost per entry grows with the size of the tree.
            for (int i = 0; i < 10; ++i) tree.build(few);
        });

    // Both start above any real time, so the first round replaces them. The best of five rounds is
    // kept.
    double readMany = 1e300, readFew = 1e300;
    for (int round = 0; round < 5; ++round) {
        readMany = std::min(readMany, readProjects(10'000));
        readFew = std::min(readFew, readProjects(1'000));
    }
    // Ten times the projects give a ratio of about 10 if each costs the same. If each reload went
    // through all cached folders, the ratio would move towards 100, so the limit of 15 tells the
    // two apart.
    bench::print("read the folders of 10,000 projects again / 1,000 (at most 15)", readMany, readFew);
}
