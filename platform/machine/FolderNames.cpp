/*
 * Resolves a path to its spelling on disk, one name at a time, with a cached listing for each
 * folder. `onDisk` returns at once if the path exists as given. Otherwise it takes the lock, and
 * `search` looks for the last name in the cached listing, or corrects the parent folder first and
 * asks `folderAt` for a current listing. `folderAt` decides from the write time and the inotify
 * reports whether a listing can be kept. `places_` leads from paths to watches and `folders_` from
 * watches to listings, so several spellings of a path can share one listing.
 */
#include "machine/FolderNames.h"

#include <dirent.h>
#include <sys/inotify.h>
#include <sys/stat.h>
#include <unistd.h>

#include <climits>
#include <memory>
#include <utility>

#include "text/Encodings.h"

// `lstat` doesn't follow links, so a link with a missing target still counts as an existing name.
static bool isThere(const std::string& file) {
    struct stat status;
    return lstat(file.c_str(), &status) == 0;
}

static std::pair<CString, std::string> entryOf(const char* name) {
    return {textOfUtf8(name).MakeLower(), name};
}

// If inotify isn't available, `inotify_` is -1. Folders are then listed without a watch.
FolderNames::FolderNames() : inotify_(inotify_init1(IN_NONBLOCK | IN_CLOEXEC)) {}

FolderNames::~FolderNames() {
    if (inotify_ >= 0) close(inotify_);
}

std::string FolderNames::onDisk(const std::string& path, std::size_t root) {
    if (path.size() <= root || path.size() >= PATH_MAX || isThere(path)) return path;
    // The private methods rely on this lock. It is taken here and not in `search`, which calls
    // itself and would block on a mutex it already holds.
    const std::lock_guard lock(mutex_);
    return search(path, root);
}

// Finds a path that doesn't exist as it is spelt.
std::string FolderNames::search(const std::string& path, std::size_t root) {
    const std::size_t end = path.rfind('/');
    const std::string asked = path.substr(0, end);
    const std::string name = path.substr(end + 1);
    const auto wanted = entryOf(name.c_str());
    const auto entryIn = [&wanted](const Names& names) {
        auto at = names.find(wanted);
        // Without an exact match, the empty second part finds the first entry with the same
        // lower-case name. For "readme.txt", "README.TXT" is found before "Readme.txt".
        if (at == names.end()) at = names.lower_bound({wanted.first, {}});
        return at == names.end() || at->first != wanted.first ? std::string() : at->second;
    };

    // If the cached name still exists on disk, there is no need to check its folder.
    applyReportedChanges();
    if (const auto place = places_.find(asked); place != places_.end()) {
        const std::string entry = entryIn(folders_[place->second.watch].names);
        if (std::string file = place->second.path + '/' + entry; !entry.empty() && isThere(file)) return file;
    }

    // Correct the parent folders first. The recursion ends at a folder that exists as spelt or
    // lies within the root.
    const std::string folder = asked.size() <= root || isThere(asked) ? asked : search(asked, root);
    const Folder* const known = folderAt(folder);
    // Look the place up again, because `folderAt` may have cleared or extended `places_`. The
    // asked spelling then leads to the same watch, which is what the quick search above uses next
    // time.
    if (const auto place = places_.find(folder); known && place != places_.end())
        places_.insert_or_assign(asked, place->second);
    const std::string entry = known ? entryIn(known->names) : std::string();
    return folder + '/' + (entry.empty() ? name : entry);
}

// Applies the changes that the system has reported. Each is available here as soon as the change is complete.
void FolderNames::applyReportedChanges() {
    alignas(inotify_event) char news[16384];
    // The instance is non-blocking, so `read` fails instead of waiting once all reports have been
    // taken.
    for (ssize_t size; inotify_ >= 0 && (size = read(inotify_, news, sizeof news)) > 0;) {
        for (const char* at = news; at < news + size;) {
            const auto& event = *reinterpret_cast<const inotify_event*>(at);
            at += sizeof event + event.len;
            if (event.mask & IN_Q_OVERFLOW) {
                // Reports were lost, so no listing can be relied on. With file number 0,
                // `folderAt` no longer recognises the folder and lists it again.
                for (auto& [watch, folder] : folders_) folder.file = 0;
                continue;
            }
            const auto known = folders_.find(event.wd);
            if (known == folders_.end()) continue;
            Folder& folder = known->second;
            // The watch has ended, for example because the folder was deleted. All paths that lead
            // to it must go too, or they would refer to a missing listing.
            if (event.mask & IN_IGNORED) {
                std::erase_if(places_, [&](const auto& place) { return place.second.watch == event.wd; });
                folders_.erase(known);
                continue;
            }
            folder.hasReportedChanges = true;
            if (!event.len) continue;
            if (event.mask & (IN_CREATE | IN_MOVED_TO))
                folder.names.insert(entryOf(event.name));
            else
                folder.names.erase(entryOf(event.name));
        }
    }
}

const FolderNames::Folder* FolderNames::folderAt(const std::string& path) {
    // With the slash at the end, `stat` fails for anything that isn't a folder, and follows a link
    // to a folder.
    const std::string file = path + '/';
    struct stat status;
    if (stat(file.c_str(), &status) != 0) return nullptr;
    // Read the reports after `stat`, so that a new write time isn't mistaken for an unreported
    // change while its report is still waiting.
    applyReportedChanges();
    const auto place = places_.find(path);
    Folder* folder = place == places_.end() ? nullptr : &folders_[place->second.watch];
    const bool isSame = folder && folder->device == status.st_dev && folder->file == status.st_ino;
    const bool isAsBefore =
        isSame && folder->seconds == status.st_mtim.tv_sec && folder->nanoseconds == status.st_mtim.tv_nsec;
    // A new write time is fine if reports explain it, because they have already been applied to
    // the names.
    if (!isAsBefore && !(isSame && folder->hasReportedChanges)) {
        constexpr std::size_t mostPlaces = 1000;
        if (places_.size() >= mostPlaces) {
            for (const auto& [watch, other] : folders_) inotify_rm_watch(inotify_, watch);
            places_.clear();
            folders_.clear();
        }
        // Watch the folder before listing it, so that no change is missed.
        const int watch = inotify_ < 0
                              ? -1
                              : inotify_add_watch(inotify_, file.c_str(),
                                                  IN_CREATE | IN_DELETE | IN_MOVED_FROM | IN_MOVED_TO | IN_ONLYDIR);
        // For a folder that is already watched under another path, inotify returns the same watch,
        // so both places share one listing.
        if (watch >= 0) places_[path] = {path, watch};
        folder = watch < 0 ? &unwatched_ : &folders_[watch];
        folder->names.clear();
        const std::unique_ptr<DIR, int (*)(DIR*)> entries(opendir(file.c_str()), closedir);
        if (!entries) return nullptr;
        while (const dirent* entry = readdir(entries.get())) folder->names.insert(entryOf(entry->d_name));
        folder->device = status.st_dev;
        folder->file = status.st_ino;
    }
    // This is the write time from before the listing. A change made during the listing gives the
    // folder a later time and is noticed on the next call.
    folder->seconds = status.st_mtim.tv_sec;
    folder->nanoseconds = status.st_mtim.tv_nsec;
    folder->hasReportedChanges = false;
    return folder;
}
