#pragma once

#include <cstdint>

#include "machine/Times.h"
#include "text/CString.h"

// Stores the last-write times of files, each under a key that the caller chooses. Also stores a state for each key,
// which is valid until the file changes.
class FileTimeCache {
public:
    // Returns the state. If the key is new, adds it with the state 0.
    static std::uint32_t getFileTimeState(std::uint64_t key);
    // Sets the state to 3 if `flag` is true, or else to 1.
    static void setFileTimeState(std::uint64_t key, bool flag);
    // Stores the current last-write time of the file. Returns false and changes nothing if the file can't be accessed.
    static bool recordFileTime(std::uint64_t key, const CString& path, std::uint32_t state);
    // Stores the given last-write time.
    static void recordFileTime(std::uint64_t key, const CString& path, FILETIME lastWrite, std::uint32_t state);
    static bool isFileUnchanged(std::uint64_t key);
    static void removeFileTime(std::uint64_t key);
};
