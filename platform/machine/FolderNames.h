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

    // The folder's entry of that name, of several the first. Empty when there is none.
    std::string find(const std::string& folder, std::u16string_view name);

private:
    struct Folder {
        std::uint64_t device = 0, file = 0;
        std::int64_t seconds = 0, nanoseconds = 0;  // of the last change that is known
        bool hasNews = false;
        bool isSettled = false;  // a later change will have another time
        std::set<std::pair<CString, std::string>> names;  // in lower case, and as they are
    };

    void hearNews();
    const Folder* folderAt(const std::string& path);

    std::mutex mutex_;
    const int news_;                      // an inotify instance, or -1
    std::map<std::string, int> watches_;  // by path
    std::map<int, Folder> folders_;       // by watch
    Folder unwatched_;                    // the last one that can't be watched
};
