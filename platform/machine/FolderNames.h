#pragma once

#include <map>
#include <mutex>
#include <set>
#include <string>
#include <string_view>

#include "text/CString.h"

// Finds files by name regardless of case, on a file system that distinguishes case.
//
// Listing a large folder is slow, so the names in each folder are cached. The operating system reports files that are
// created, renamed or deleted there. Some changes aren't reported, for example those that other machines make on a
// network drive. If a folder has a new write time without a report, it is listed again.
class FolderNames {
public:
    FolderNames();
    ~FolderNames();
    FolderNames(const FolderNames&) = delete;
    FolderNames& operator=(const FolderNames&) = delete;

    // Returns the path with all names spelt as on disk. The first `root` bytes of the path and names that don't exist
    // are left unchanged. If several names differ only in case, the exact spelling is preferred, then the first name in
    // sorted order.
    std::string onDisk(const std::string& path, std::size_t root);

private:
    using Names = std::set<std::pair<CString, std::string>>;  // each name in lower case, and as on disk
    struct Folder {
        std::uint64_t device = 0, file = 0;
        std::int64_t seconds = 0, nanoseconds = 0;  // the folder's write time when it was last checked
        bool hasReportedChanges = false;
        Names names;
    };
    struct Place {
        std::string path;  // spelt as on disk
        int watch = -1;
    };

    std::string search(const std::string& path, std::size_t root);
    const Folder* folderAt(const std::string& path);
    void applyReportedChanges();

    std::mutex mutex_;
    const int inotify_;                    // an inotify instance, or -1
    std::map<std::string, Place> places_;  // folders by the path that a caller used
    std::map<int, Folder> folders_;        // by inotify watch
    Folder unwatched_;                     // the last folder that can't be watched
};
