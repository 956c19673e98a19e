#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "machine/Times.h"
#include "text/CString.h"

// Files and folders, by paths of the system. Failures are answers, never exceptions.

bool exists(TextView path);
// Whether a file could be opened for reading and writing; a folder can, too.
bool canReadWrite(TextView path);

struct FileInfo {
    static constexpr std::uint32_t readOnly = 0x1, folder = 0x10, normal = 0x80;

    std::uint32_t attributes = 0;
    FILETIME lastWrite;
};
std::optional<FileInfo> fileInfo(TextView path);
// Whether the file is the one that was written then: what was read from that one still holds. A later one may have
// taken its place, or an older one that somebody has brought back. False for a missing file.
bool isFileFrom(TextView path, FILETIME lastWrite);

// True also when the folder exists.
bool createFolderTree(TextView folder);
// All folders below one, on all levels: parents first, by name.
std::vector<CString> walkFolders(TextView folder);

bool deleteFile(TextView path);
// Without any question. A missing file is passed over.
bool moveToRecycleBin(TextView path);

// The folder of temporary files; made when missing.
CString temporaryFolder();
// The file is made at once, with a name that nobody can foresee. Empty on failure.
CString newTemporaryFile(TextView prefix);

// Puts a finished file in the target's place, in one step: whoever looks sees the old content or the new one, whole.
// Afterwards the target has a new write time. A read-only target stays as it is.
[[nodiscard]] bool replaceFile(TextView newFile, TextView target);

// A new file beside its target, which takes the target's place once it's whole.
//
//     ReplacementFile file(target);
//     … write to file.path() …
//     return file.commit();
//
// Without a successful commit the target stays untouched and nothing is left behind.
class ReplacementFile {
public:
    explicit ReplacementFile(TextView target);
    ~ReplacementFile();
    ReplacementFile(const ReplacementFile&) = delete;
    ReplacementFile& operator=(const ReplacementFile&) = delete;

    // Empty when the target can't be written: no file could be made, or a folder or a read-only file is in its place.
    const CString& path() const { return path_; }
    // Appends to the file, for those who don't open it themselves. Once it fails, `commit` does too.
    bool write(std::string_view bytes);
    [[nodiscard]] bool commit();

private:
    ReplacementFile() = default;

    CString target_;
    CString path_;
    std::string machinePath_;  // the same: removing the file takes no memory
    int file_ = -1;            // open and locked for as long as the file is there
    bool isWhole_ = true;
};
// Removes what killed processes have left of such files. Those that somebody still writes stay.
void removeAbandonedFiles(TextView target);

// Keeps others out who read a file, change its content and write it again.
class FolderLock {
public:
    explicit FolderLock(TextView file);
    ~FolderLock();
    FolderLock(const FolderLock&) = delete;
    FolderLock& operator=(const FolderLock&) = delete;

private:
    const int folder_;
};

// Whole files at once. Nothing comes back of a file that doesn't begin with `start`: it isn't read any further. Writing
// goes through a replacement file.
std::optional<std::string> readWholeFile(TextView path, std::string_view start = {});
[[nodiscard]] bool writeWholeFile(TextView path, std::string_view content);
