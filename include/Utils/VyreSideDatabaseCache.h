#pragma once

#include <map>
#include <memory>
#include <string>

#include "database/OxDbDatabase.h"

// Reads drawings that are only consulted, and hands each out again for some seconds before it reads the file anew.
//
// The cache owns them: one stays valid until it is read anew, or the cache is cleared or ends. Paths are compared as
// they are written.
class VyreSideDatabaseCache {
public:
    explicit VyreSideDatabaseCache(std::int32_t maxAgeSeconds) : maxAgeSeconds_(maxAgeSeconds) {}

    // Null for a file that is missing or can't be read.
    OxDbDatabase* getDatabase(const std::u16string& path);
    void clear() { databasesByPath_.clear(); }

private:
    struct Entry {
        std::unique_ptr<OxDbDatabase> database;  // null after a reading that failed
        std::int64_t loadedAt = 0;               // ticks since 1970
    };

    const std::int32_t maxAgeSeconds_;
    std::map<std::u16string, Entry> databasesByPath_;
};
