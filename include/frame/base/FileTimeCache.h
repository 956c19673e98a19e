#pragma once

#include <cstdint>

#include "machine/Times.h"
#include "text/CString.h"

// Remembers for a key of the caller's what a file's last-write time was, with a state that holds until the file
// changes.
class FileTimeCache {
public:
    // 0 for a key that is new; it is entered.
    static std::uint32_t getFileTimeState(std::uint64_t key);
    // 3 for true, 1 for false.
    static void setFileTimeState(std::uint64_t key, bool flag);
    // False, and nothing changes, when the file can't be asked.
    static bool recordFileTime(std::uint64_t key, const CString& path, std::uint32_t state);
    // The file as it was at that time.
    static void recordFileTime(std::uint64_t key, const CString& path, FILETIME lastWrite, std::uint32_t state);
    static bool isFileUnchanged(std::uint64_t key);
    static void removeFileTime(std::uint64_t key);
};
