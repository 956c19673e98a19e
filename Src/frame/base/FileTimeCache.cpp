#include "frame/base/FileTimeCache.h"

#include <unordered_map>

#include "machine/Files.h"

namespace {

struct Entry {
    std::uint32_t state = 0;
    FILETIME lastWrite;
    CString path;
};
std::unordered_map<std::uint64_t, Entry> entries;

}  // namespace

std::uint32_t FileTimeCache::getFileTimeState(std::uint64_t key) {
    return entries[key].state;
}

void FileTimeCache::setFileTimeState(std::uint64_t key, bool flag) {
    entries[key].state = flag ? 3 : 1;
}

bool FileTimeCache::recordFileTime(std::uint64_t key, const CString& path, std::uint32_t state) {
    const auto file = fileInfo(path);
    if (!file) return false;
    recordFileTime(key, path, file->lastWrite, state);
    return true;
}

void FileTimeCache::recordFileTime(std::uint64_t key, const CString& path, FILETIME lastWrite, std::uint32_t state) {
    entries[key] = {state, lastWrite, path};
}

bool FileTimeCache::isFileUnchanged(std::uint64_t key) {
    const auto entry = entries.find(key);
    return entry != entries.end() && isFileFrom(entry->second.path, entry->second.lastWrite);
}

void FileTimeCache::removeFileTime(std::uint64_t key) {
    entries.erase(key);
}
