#pragma once

#include <map>
#include <memory>
#include <string>

#include "database/OxDbDatabase.h"
#include "runtime/UnloadingModule.h"

// Opens drawings from which callers only read, and keeps each of them in memory for some seconds. After that time, the
// next call reads the file again.
//
// The cache owns the drawings. A pointer is valid until the same file is read again, or until the cache is cleared or
// destroyed. Different spellings of a path count as different files.
//
// When the host exits, the cache is cleared before the first module is unloaded. At any other time, modules can't be
// unloaded while the cache contains drawings.
class VyreSideDatabaseCache {
public:
    explicit VyreSideDatabaseCache(std::int32_t maxAgeSeconds) : maxAgeSeconds_(maxAgeSeconds) {}

    // Returns null if the file is missing or can't be read.
    OxDbDatabase* getDatabase(const std::u16string& path);
    void clear() { databasesByPath_.clear(); }

private:
    struct Entry {
        std::unique_ptr<OxDbDatabase> database;  // null if the file couldn't be read
        std::int64_t loadedAt = 0;               // in units of 100 ns since 1970
    };

    const std::int32_t maxAgeSeconds_;
    std::map<std::u16string, Entry> databasesByPath_;
    // The drawings may contain objects of the module.
    const OnModuleUnload forget_{[this](const UnloadingModule&) { clear(); }};
};
