#include "machine/FolderNames.h"

#include <dirent.h>
#include <sys/inotify.h>
#include <sys/stat.h>
#include <unistd.h>

#include <ctime>
#include <memory>
#include <utility>

#include "text/Encodings.h"

static std::pair<CString, std::string> entryOf(const char* name) {
    return {textOfUtf8(name).MakeLower(), name};
}

FolderNames::FolderNames() : news_(inotify_init1(IN_NONBLOCK | IN_CLOEXEC)) {}

FolderNames::~FolderNames() {
    if (news_ >= 0) close(news_);
}

// The system has them ready as soon as a change is done.
void FolderNames::hearNews() {
    alignas(inotify_event) char news[16384];
    for (ssize_t size; news_ >= 0 && (size = read(news_, news, sizeof news)) > 0;) {
        for (const char* at = news; at < news + size;) {
            const auto& event = *reinterpret_cast<const inotify_event*>(at);
            at += sizeof event + event.len;
            if (event.mask & IN_Q_OVERFLOW) {
                for (auto& [watch, folder] : folders_) folder.file = 0;
                continue;
            }
            const auto known = folders_.find(event.wd);
            if (known == folders_.end()) continue;
            Folder& folder = known->second;
            if (event.mask & IN_IGNORED) {
                std::erase_if(watches_, [&](const auto& entry) { return entry.second == event.wd; });
                folders_.erase(known);
                continue;
            }
            folder.hasNews = true;
            if (!event.len) continue;
            if (event.mask & (IN_CREATE | IN_MOVED_TO))
                folder.names.insert(entryOf(event.name));
            else
                folder.names.erase(entryOf(event.name));
        }
    }
}

const FolderNames::Folder* FolderNames::folderAt(const std::string& path) {
    struct stat status;
    if (stat(path.c_str(), &status) != 0) return nullptr;
    const auto known = [&] {
        const auto watch = watches_.find(path);
        return watch == watches_.end() ? nullptr : &folders_[watch->second];
    };
    const auto isSameFolder = [&](const Folder* folder) {
        return folder && folder->device == status.st_dev && folder->file == status.st_ino;
    };
    const auto hasSameTime = [&](const Folder* folder) {
        return folder->seconds == status.st_mtim.tv_sec && folder->nanoseconds == status.st_mtim.tv_nsec;
    };
    Folder* folder = known();
    if (isSameFolder(folder) && folder->isSettled && hasSameTime(folder)) return folder;

    // The beats of a file system's clock are much shorter than a second.
    const bool isSettled = std::time(nullptr) > status.st_mtim.tv_sec + 1;
    hearNews();
    folder = known();
    const bool isSame = isSameFolder(folder), isAsBefore = isSame && hasSameTime(folder);
    if (!isAsBefore && !(isSame && folder->hasNews)) {
        // The watch comes first, so that nothing is missed.
        constexpr std::size_t mostFolders = 1000;
        if (watches_.size() >= mostFolders) {
            for (const auto& [other, number] : watches_) inotify_rm_watch(news_, number);
            watches_.clear();
            folders_.clear();
        }
        const int number = news_ < 0
                               ? -1
                               : inotify_add_watch(news_, path.c_str(),
                                                   IN_CREATE | IN_DELETE | IN_MOVED_FROM | IN_MOVED_TO | IN_ONLYDIR);
        if (number >= 0) watches_[path] = number;
        folder = number < 0 ? &unwatched_ : &folders_[number];
        folder->names.clear();
        const std::unique_ptr<DIR, int (*)(DIR*)> entries(opendir(path.c_str()), closedir);
        if (!entries) return nullptr;
        while (const dirent* entry = readdir(entries.get())) folder->names.insert(entryOf(entry->d_name));
        folder->device = status.st_dev;
        folder->file = status.st_ino;
    }
    folder->seconds = status.st_mtim.tv_sec;
    folder->nanoseconds = status.st_mtim.tv_nsec;
    folder->hasNews = false;
    folder->isSettled = isSettled;
    return folder;
}

std::string FolderNames::find(const std::string& folder, std::u16string_view name) {
    const std::lock_guard lock(mutex_);
    const Folder* const known = folderAt(folder);
    if (!known) return {};
    const CString lower = CString(name).MakeLower();
    const auto found = known->names.lower_bound({lower, {}});
    return found == known->names.end() || found->first != lower ? std::string() : found->second;
}
