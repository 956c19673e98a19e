#include "machine/Paths.h"

#include <dirent.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cstdlib>
#include <memory>

#include "machine/Machine.h"
#include "machine/PathParts.h"
#include "text/Encodings.h"

namespace {

bool isThere(const std::string& file) {
    struct stat status;
    return lstat(file.c_str(), &status) == 0;
}

// The folder's entry of that name, whatever its case; of several the first by name. Empty when there is none.
std::string entryNoCase(const std::string& folder, std::u16string_view name) {
    std::string found;
    const std::unique_ptr<DIR, int (*)(DIR*)> entries(opendir(folder.c_str()), closedir);
    if (!entries) return found;
    while (const dirent* entry = readdir(entries.get())) {
        const std::string_view candidate = entry->d_name;
        if ((found.empty() || candidate < found) && compareTextNoCase(textOfUtf8(candidate), name) == 0)
            found = candidate;
    }
    return found;
}

// The drive's folder, without a "/" at its end.
std::string folderOf(const PathParts& parts) {
    const std::string& data = Machine::current().dataFolder;
    switch (parts.root) {
        case PathParts::Root::Drive:
            return parts.drive == u'Z' ? std::string() : data + '/' + static_cast<char>(parts.drive);
        case PathParts::Root::Network:
            return data + "/UNC";
        default:
            return {};
    }
}

}  // namespace

std::string toMachinePath(TextView path) {
    if (path.empty() || path.find(u'\0') != path.npos) return {};

    PathParts parts(path);
    CString full;
    if (parts.root == PathParts::Root::None || parts.root == PathParts::Root::Document) {
        full = Machine::current().currentFolder + u'\\';
        full += path;
        parts = PathParts(full);
    }

    const std::string root = folderOf(parts);
    if (parts.elements.empty()) return root.empty() ? "/" : root;

    std::string asWritten = root;
    for (const std::u16string_view element : parts.elements) (asWritten += '/') += utf8Of(element);
    if (isThere(asWritten)) return asWritten;

    std::string found = root;
    for (bool known = true; const std::u16string_view element : parts.elements) {
        std::string name = utf8Of(element);
        if (known && !isThere(found + '/' + name)) {
            std::string entry = entryNoCase(found.empty() ? "/" : found, element);
            known = !entry.empty();
            if (known) name = std::move(entry);
        }
        (found += '/') += name;
    }
    return found;
}

CString fromMachinePath(std::string_view machinePath) {
    if (machinePath.empty()) return {};
    CString path = textOfUtf8(machinePath);
    if (machinePath.front() != '/') {
        const std::unique_ptr<char, void (*)(void*)> folder(getcwd(nullptr, 0), free);
        path = (folder ? textOfUtf8(folder.get()) : CString()) + u'/' + path;
    }
    path = PathParts((u'/' + path.TrimLeft(u'/')).View()).text();

    const CString data = PathParts(textOfUtf8(Machine::current().dataFolder + '/').View()).text() + u'\\';
    if (path.View().starts_with(data.View())) {
        const std::u16string_view rest = path.View().substr(data.GetLength());
        if (rest.starts_with(u"UNC\\")) return u"\\\\" + CString(rest.substr(4));
        const bool isDrive =
            !rest.empty() && rest[0] >= u'A' && rest[0] < u'Z' && (rest.size() == 1 || rest[1] == u'\\');
        if (isDrive) return CString(rest[0]) + u":\\" + CString(rest.substr(rest.size() == 1 ? 1 : 2));
    }
    return u"Z:" + path;
}
