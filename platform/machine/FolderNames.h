#pragma once

#include <map>
#include <mutex>
#include <set>
#include <string>
#include <string_view>

#include "text/CString.h"

// Names of files whatever their case, in folders that tell them apart.
//
// To list a folder takes as long as it has entries. So its names are remembered, and the system tells what comes and
// goes in it. A folder that changed without a word, as on other machines' disks, is listed again.
class FolderNames {
public:
    FolderNames();
    ~FolderNames();
    FolderNames(const FolderNames&) = delete;
    FolderNames& operator=(const FolderNames&) = delete;

    // The path as it is on disk. Names that aren't there stay as they are, and so does what `root`, a length, covers.
    // Of several names that differ in case only, the one asked for comes first, then the first in order.
    std::string onDisk(const std::string& path, std::size_t root);

private:
    using Names = std::set<std::pair<CString, std::string>>;  // in lower case, and as they are
    struct Folder {
        std::uint64_t device = 0, file = 0;
        std::int64_t seconds = 0, nanoseconds = 0;  // of the last change that is known
        bool hasNews = false;
        Names names;
    };
    struct Place {
        std::string path;  // on disk
        int watch = -1;
    };

    std::string search(const std::string& path, std::size_t root);
    const Folder* folderAt(const std::string& path);
    void hearNews();

    std::mutex mutex_;
    const int news_;                       // an inotify instance, or -1
    std::map<std::string, Place> places_;  // of folders, by paths that were asked for
    std::map<int, Folder> folders_;        // by watch
    Folder unwatched_;                     // the last one that can't be watched
};
