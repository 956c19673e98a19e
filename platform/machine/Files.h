#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "machine/Times.h"
#include "text/CString.h"

// Functions for files and folders. Paths look like "C:\x\y", see machine/Paths.h. Failures are returned, never thrown.

bool exists(TextView path);
// Returns whether a file or folder can be opened for reading and writing.
bool canReadWrite(TextView path);

struct FileInfo {
    static constexpr std::uint32_t readOnly = 0x1, folder = 0x10, normal = 0x80;

    std::uint32_t attributes = 0;
    FILETIME lastWrite;
};
std::optional<FileInfo> fileInfo(TextView path);
// Returns whether the file still has this write time, so that data read from it earlier is still valid. A file with
// another write time, even an older one, has been replaced since. Returns false if the file is missing.
bool isFileFrom(TextView path, FILETIME lastWrite);

// Creates a folder and its parent folders. Also returns true if the folder already exists.
bool createFolderTree(TextView folder);
// Returns all folders below a folder, on all levels. They are sorted by name, and each is followed by the folders below
// it.
std::vector<CString> walkFolders(TextView folder);

bool deleteFile(TextView path);
// Moves a file or folder to the recycle bin without asking the user. Returns true if it doesn't exist. Refuses whole
// drives and folders that contain the recycle bin.
bool moveToRecycleBin(TextView path);

// Returns the folder for temporary files. Creates it if it is missing.
CString temporaryFolder();
// Creates an empty file with an unpredictable name in the folder for temporary files. Returns its path, or an empty
// string on failure.
CString newTemporaryFile(TextView prefix);

// Renames a finished file to `target` in one step, so that readers see either the complete old content or the complete
// new content. The target gets a new write time. Fails if the target is read-only.
[[nodiscard]] bool replaceFile(TextView newFile, TextView target);

// A new file next to its target. It replaces the target once it is complete.
//
//     ReplacementFile file(target);
//     … write to file.path() …
//     return file.commit();
//
// Without a successful commit, the target is left unchanged and the new file is deleted.
class ReplacementFile {
public:
    explicit ReplacementFile(TextView target);
    ~ReplacementFile();
    ReplacementFile(const ReplacementFile&) = delete;
    ReplacementFile& operator=(const ReplacementFile&) = delete;

    // Returns the path of the new file. Returns an empty string if the target can't be written, because no file can be
    // created there or because the target is a folder or read-only.
    const CString& path() const { return path_; }
    // Appends to the file, for callers that don't open it themselves. If this fails, `commit` fails too.
    bool write(std::string_view bytes);
    [[nodiscard]] bool commit();

private:
    ReplacementFile() = default;

    CString target_;
    CString path_;
    std::string machinePath_;  // the same path as a machine path: the destructor can't allocate memory to convert it
    int file_ = -1;            // open and locked as long as the new file exists
    bool isComplete_ = true;
};
// Deletes replacement files of `target` that were left behind when a process was killed. Files that are still being
// written are kept.
void removeAbandonedFiles(TextView target);

// Locks the folder of a file while the caller reads the file, changes its content and writes it again. Other processes
// that lock the same folder in this way wait.
class FolderLock {
public:
    explicit FolderLock(TextView file);
    ~FolderLock();
    FolderLock(const FolderLock&) = delete;
    FolderLock& operator=(const FolderLock&) = delete;

private:
    const int folder_;
};

// Read and write whole files. `readWholeFile` returns no value if the file can't be read or doesn't begin with `start`;
// in the latter case, the rest of the file isn't read. `writeWholeFile` uses a ReplacementFile.
std::optional<std::string> readWholeFile(TextView path, std::string_view start = {});
[[nodiscard]] bool writeWholeFile(TextView path, std::string_view content);
