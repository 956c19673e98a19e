// Shortcuts of a large project: 10,000 are loaded and 1,000 looked up, every tenth of these by its master file.

#include <map>
#include <vector>

#include "Pair.h"
#include "docmanagement/WorkingFolder.h"
#include "machine/TestMachine.h"
#include "projects/VyreDataShortcuts.h"

namespace {

struct Shortcut {
    VyreDataShortcutKey key;
    VyreDataShortcutValue value;
};

std::vector<Shortcut> makeShortcuts(const char16_t* folder) {
    std::vector<Shortcut> shortcuts(10000);
    for (int i = 0; i < std::ssize(shortcuts); ++i) {
        auto& [key, value] = shortcuts[i];
        // In no order.
        const int number = i * 7919 % 10000;
        key.shortcutFile.Format(u"%s\\Project %d\\Project Data\\Alignments\\Road %d.xml", folder, number / 100, number);
        key.objectType = u"VyreDbAlignment";
        key.masterFileId = number / 100;
        key.handle = OxDbHandle(number + 1);
        value.setObjectName(key.shortcutFile.Right(8));
        value.setSourceFileName(u"C:\\Geoforma Projects\\Plan.dwg");
        value.setHandle(key.handle);
    }
    return shortcuts;
}

void measure(const char* name, const char16_t* folder) {
    const std::vector<Shortcut> all = makeShortcuts(folder);
    std::vector<VyreDataShortcutKey> wanted;
    for (int i = 0; i < 1000; ++i) {
        wanted.push_back(all[i * 10].key);
        if (i % 10 == 0) wanted.back().shortcutFile += u".moved";
    }

    bench::pair(
        name, 30,
        [&] {
            VyreDataShortcuts shortcuts;
            for (const auto& [key, value] : all) shortcuts.addShortcut(key, value);
            int found = 0;
            for (const VyreDataShortcutKey& key : wanted) found += shortcuts.findValue(key, false) != nullptr;
            if (found != std::ssize(wanted)) std::abort();
        },
        [&] {
            std::map<std::pair<CString, CString>, VyreDataShortcutValue> map;
            for (const auto& [key, value] : all) map.emplace(std::pair(key.shortcutFile, key.objectType), value);
            int found = 0;
            for (const VyreDataShortcutKey& key : wanted) found += map.contains({key.shortcutFile, key.objectType});
            if (found != std::ssize(wanted) * 9 / 10) std::abort();
        });
}

}  // namespace

int main() {
    const TestMachine machine;
    workingFolderState().workingFolder = VyreFilename(u"C:\\Geoforma Projects");
    measure("shortcuts by local path (against a std::map)", u"C:\\Geoforma Projects");
    measure("shortcuts by document path (against a std::map)", u"$");
}
