/*
 * Translates paths in both directions by splitting them with PathParts, so "." and ".." are
 * resolved before a drive becomes a folder or a folder a drive. The way to the machine ends with a
 * lookup in a FolderNames object that the calls share. The way back works on text, and asks the
 * system for the process's directory if the path is relative.
 */
#include "machine/Paths.h"

#include <unistd.h>

#include <cstdlib>
#include <memory>

#include "machine/FolderNames.h"
#include "machine/Machine.h"
#include "machine/PathParts.h"
#include "text/Encodings.h"

namespace {

// This object is never destroyed, because paths are converted until the process ends.
FolderNames& folderNames() {
    static FolderNames& only = *new FolderNames;
    return only;
}

// Returns the machine path of the drive's root, without a "/" at the end.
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
        // `full` is declared outside this block because the new parts hold views into it.
        full = Machine::current().currentFolder + u'\\';
        full += path;
        parts = PathParts(full);
    }

    const std::string root = folderOf(parts);
    if (parts.elements.empty()) return root.empty() ? "/" : root;

    std::string spelt = root;
    for (const std::u16string_view element : parts.elements) (spelt += '/') += utf8Of(element);
    return folderNames().onDisk(spelt, root.size());
}

CString fromMachinePath(std::string_view machinePath) {
    if (machinePath.empty()) return {};
    CString path = textOfUtf8(machinePath);
    if (machinePath.front() != '/') {
        const std::unique_ptr<char, void (*)(void*)> folder(getcwd(nullptr, 0), free);
        path = (folder ? textOfUtf8(folder.get()) : CString()) + u'/' + path;
    }
    // Several leading slashes become one, since two would be read as a network path.
    path = PathParts((u'/' + path.TrimLeft(u'/')).View()).text();

    // The "\" at the end keeps a folder such as /data2 from matching /data.
    const CString data = PathParts(textOfUtf8(Machine::current().dataFolder + '/').View()).text() + u'\\';
    if (path.View().starts_with(data.View())) {
        const std::u16string_view rest = path.View().substr(data.GetLength());
        if (rest.starts_with(u"UNC\\")) return u"\\\\" + CString(rest.substr(4));
        // Z is left out because it stands for the machine's root. With the data folder /d, /d/C/x
        // becomes C:\x, but /d/Z/x becomes Z:\d\Z\x.
        const bool isDrive =
            !rest.empty() && rest[0] >= u'A' && rest[0] < u'Z' && (rest.size() == 1 || rest[1] == u'\\');
        if (isDrive) return CString(rest[0]) + u":\\" + CString(rest.substr(rest.size() == 1 ? 1 : 2));
    }
    return u"Z:" + path;
}
