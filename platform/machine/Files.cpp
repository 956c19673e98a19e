#include "machine/Files.h"

#include <dirent.h>
#include <fcntl.h>
#include <sys/file.h>
#include <sys/mman.h>
#include <sys/random.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <filesystem>
#include <memory>
#include <system_error>
#include <utility>

#include "machine/Clock.h"
#include "machine/Environment.h"
#include "machine/Machine.h"
#include "machine/PathParts.h"
#include "machine/Paths.h"
#include "text/Encodings.h"

namespace {

constexpr mode_t anyoneMayWrite = S_IWUSR | S_IWGRP | S_IWOTH;

struct FileDescriptor {
    explicit FileDescriptor(int number) : number(number) {}
    ~FileDescriptor() { close(); }
    FileDescriptor(const FileDescriptor&) = delete;
    FileDescriptor& operator=(const FileDescriptor&) = delete;
    bool close() { return number < 0 || ::close(std::exchange(number, -1)) == 0; }

    int number;
};

std::optional<struct stat> statusOf(const std::string& file) {
    struct stat status;
    if (file.empty() || stat(file.c_str(), &status) != 0) return {};
    return status;
}

bool isReadOnly(const struct stat& status) {
    return !S_ISDIR(status.st_mode) && !(status.st_mode & anyoneMayWrite);
}

bool isReplaceable(const struct stat& status) {
    return !isReadOnly(status) && !S_ISDIR(status.st_mode);
}

// Returns the last write time in ticks since 1970.
std::int64_t writeTimeOf(const struct stat& status) {
    return status.st_mtim.tv_sec * ticksPerSecond + status.st_mtim.tv_nsec / 100;
}

// Returns the machine path of the file to replace. If the path names a link, this is the file that the link points to,
// so that the link itself is kept.
std::string replacementTarget(TextView path) {
    const std::string file = toMachinePath(path);
    std::error_code error;
    const std::filesystem::path real = std::filesystem::canonical(file, error);
    return error ? file : real.native();
}

// Tries to lock a file that was just created. Returns true if the file can't be used, because another process has taken
// it for an abandoned file and has locked or deleted it.
bool isTakenByAnotherProcess(int file) {
    struct stat status;
    return (flock(file, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK) ||
           (fstat(file, &status) == 0 && status.st_nlink == 0);
}

std::string randomName() {
    std::uint64_t bits = 0;
    if (getrandom(&bits, sizeof bits, 0) != sizeof bits) return {};
    std::string name;
    for (int digit = 0; digit < 16; ++digit, bits >>= 4) name += "0123456789abcdef"[bits & 15];
    return name;
}

// Creates an empty file. Its name consists of `start`, random digits and `ending`. Returns its machine path, or an
// empty string on failure. If `held` isn't null, the file is left open and locked, and `held` receives its descriptor.
std::string makeNewFile(const std::string& start, const char* ending, mode_t mode, int* held = nullptr) {
    for (int attempt = 0; attempt < 10; ++attempt) {
        const std::string chance = randomName();
        if (chance.empty()) break;
        std::string file = start + chance + ending;
        FileDescriptor made(open(file.c_str(), O_CREAT | O_EXCL | O_WRONLY | O_CLOEXEC, mode));
        if (made.number < 0 && errno != EEXIST) break;
        if (made.number < 0 || (held && isTakenByAnotherProcess(made.number))) continue;
        if (held) *held = std::exchange(made.number, -1);
        return file;
    }
    return {};
}

bool flush(const std::string& file, int flags) {
    if (!Machine::current().flushesFiles) return true;
    FileDescriptor opened(open(file.c_str(), flags | O_CLOEXEC));
    return opened.number >= 0 && fsync(opened.number) == 0 && opened.close();
}

// Returns the beginning of the path that all replacements of a file share. Random digits and ".new" follow it, so the
// file's name is shortened if the whole name would exceed 255 bytes.
std::string startOfReplacements(const std::string& file) {
    constexpr std::size_t longest = 255 - std::string_view(".0123456789abcdef.new").size();
    const std::size_t name = file.rfind('/') + 1;
    std::size_t end = std::min(file.size(), name + longest);
    while (end < file.size() && (file[end] & 0xC0) == 0x80) --end;  // don't cut a UTF-8 character in two
    return file.substr(0, end) + '.';
}

// Gives the new file the owner and group of the replaced file. If the system doesn't allow changing the owner, this
// only keeps the group.
void keepOwner(const std::string& file, const struct stat& before) {
    static_cast<void>(chown(file.c_str(), before.st_uid, before.st_gid) == 0 ||
                      chown(file.c_str(), -1, before.st_gid) == 0);
}

// Gives the file a write time later than that of the replaced file, even if both were written within one tick of the
// file system's clock. If a test has stopped the machine's clock, the write time is taken from that clock.
bool stampWriteTime(const std::string& file, const std::optional<struct stat>& before) {
    const auto status = statusOf(file);
    if (!status) return false;
    Clock& clock = Machine::current().clock;
    std::int64_t time = clock.isFixed() ? clock.now() : writeTimeOf(*status);
    if (before) time = std::max(time, writeTimeOf(*before) + 1);
    if (time == writeTimeOf(*status)) return true;
    const timespec times[] = {{0, UTIME_OMIT}, {time / ticksPerSecond, time % ticksPerSecond * 100}};
    return utimensat(AT_FDCWD, file.c_str(), times, 0) == 0;
}

void addFoldersBelow(const std::string& folder, const CString& path, std::vector<CString>& found) {
    std::vector<std::filesystem::directory_entry> folders;
    std::error_code error;
    for (std::filesystem::directory_iterator entry(folder, error), end; !error && entry != end;
         entry.increment(error)) {
        std::error_code ignored;
        if (entry->is_directory(ignored)) folders.push_back(*entry);
    }
    std::sort(folders.begin(), folders.end());
    for (const auto& entry : folders) {
        found.push_back(path + textOfUtf8(entry.path().filename().native()));
        // A link to a folder is listed, but not searched, because it may lead back to a parent folder.
        std::error_code ignored;
        if (!entry.is_symlink(ignored)) addFoldersBelow(entry.path(), found.back() + u'\\', found);
    }
}

}  // namespace

bool exists(TextView path) {
    return statusOf(toMachinePath(path)).has_value();
}

bool canReadWrite(TextView path) {
    const std::string file = toMachinePath(path);
    const auto status = statusOf(file);
    return status && !isReadOnly(*status) && access(file.c_str(), R_OK | W_OK) == 0;
}

std::optional<FileInfo> fileInfo(TextView path) {
    const auto status = statusOf(toMachinePath(path));
    if (!status) return {};
    FileInfo info;
    if (S_ISDIR(status->st_mode)) info.attributes |= FileInfo::folder;
    if (isReadOnly(*status)) info.attributes |= FileInfo::readOnly;
    if (!info.attributes) info.attributes = FileInfo::normal;
    info.lastWrite = FILETIME::ofTicks(writeTimeOf(*status) + FILETIME::ticksTo1970);
    return info;
}

bool isFileFrom(TextView path, FILETIME lastWrite) {
    const auto file = fileInfo(path);
    return file && file->lastWrite == lastWrite;
}

bool createFolderTree(TextView folder) {
    const std::string path = toMachinePath(folder);
    if (path.empty()) return false;
    std::error_code error;
    std::filesystem::create_directories(path, error);
    return std::filesystem::is_directory(path, error);
}

std::vector<CString> walkFolders(TextView folder) {
    std::vector<CString> found;
    const std::string machinePath = toMachinePath(folder);
    if (machinePath.empty()) return found;
    CString path(folder);
    if (!isPathSeparator(folder.back())) path += u'\\';
    addFoldersBelow(machinePath, path, found);
    return found;
}

bool deleteFile(TextView path) {
    const std::string file = toMachinePath(path);
    const auto status = statusOf(file);
    return status && !isReadOnly(*status) && unlink(file.c_str()) == 0;
}

bool moveToRecycleBin(TextView path) {
    const std::string file = toMachinePath(path);
    if (!statusOf(file)) return true;

    // Refuse whole drives and folders that contain the recycle bin.
    Machine& machine = Machine::current();
    std::error_code error;
    if (PathParts(fromMachinePath(file)).elements.empty()) return false;
    const std::filesystem::path moved = std::filesystem::canonical(file, error),
                                data = std::filesystem::canonical(machine.dataFolder, error);
    if (error || std::mismatch(moved.begin(), moved.end(), data.begin(), data.end()).first == moved.end()) return false;

    const std::filesystem::path place = machine.dataFolder + "/Recycled/" + randomName();
    const std::filesystem::path target = place / std::filesystem::path(file).filename();
    std::filesystem::create_directories(place, error);
    if (error) return false;
    std::filesystem::rename(file, target, error);
    if (error == std::errc::cross_device_link) {
        // Delete the original only after it was copied completely.
        std::filesystem::copy(file, target,
                              std::filesystem::copy_options::recursive | std::filesystem::copy_options::copy_symlinks,
                              error);
        if (!error) std::filesystem::remove_all(file, error);
    }
    if (error) return false;
    machine.recycled.push_back(CString(path));
    return true;
}

CString temporaryFolder() {
    const CString folder = Machine::current().environment.get(u"TEMP").value_or(u"C:\\Temp");
    createFolderTree(folder);
    return folder;
}

CString newTemporaryFile(TextView prefix) {
    const CString folder = temporaryFolder();
    const std::string file = makeNewFile(toMachinePath(folder) + '/' + utf8Of(prefix), ".tmp", 0600);
    return file.empty() ? CString() : fromMachinePath(file);
}

bool replaceFile(TextView newFile, TextView target) {
    const std::string from = toMachinePath(newFile);
    const std::string to = replacementTarget(target);
    if (from.empty() || to.empty()) return false;

    const std::string folder = std::filesystem::path(to).parent_path();
    const auto before = statusOf(to);
    if (before && !isReplaceable(*before)) return false;
    if (before) keepOwner(from, *before);
    if (before && chmod(from.c_str(), before->st_mode & 07777) != 0) return false;
    if (!stampWriteTime(from, before) || !flush(from, O_RDONLY) || rename(from.c_str(), to.c_str()) != 0) return false;
    // The target is replaced now, so ignore any failure from here on. Flushing the folder only makes the new name
    // survive a power failure.
    flush(folder, O_RDONLY | O_DIRECTORY);
    return true;
}

ReplacementFile::ReplacementFile(TextView target) : ReplacementFile() {
    // The object is already constructed by the delegated constructor, so if this throws, the destructor deletes the
    // file.
    target_ = CString(target);
    const std::string file = replacementTarget(target);
    if (const auto before = statusOf(file); file.empty() || (before && !isReplaceable(*before))) return;
    machinePath_ = makeNewFile(startOfReplacements(file), ".new", 0666, &file_);
    if (!machinePath_.empty()) path_ = fromMachinePath(machinePath_);
}

ReplacementFile::~ReplacementFile() {
    if (!machinePath_.empty()) unlink(machinePath_.c_str());
    if (file_ >= 0) close(file_);
}

void removeAbandonedFiles(TextView target) {
    const std::string start = startOfReplacements(replacementTarget(target));
    const std::size_t name = start.rfind('/') + 1;
    const std::unique_ptr<DIR, int (*)(DIR*)> folder(opendir(start.substr(0, name).c_str()), closedir);
    while (const dirent* entry = folder ? readdir(folder.get()) : nullptr) {
        const std::string_view present = entry->d_name;
        if (!present.starts_with(std::string_view(start).substr(name))) continue;
        const std::string_view rest = present.substr(start.size() - name);
        if (rest.size() != 20 || !rest.ends_with(".new") || rest.find_first_not_of("0123456789abcdef") != 16) continue;
        const std::string file = start.substr(0, name) + entry->d_name;
        const FileDescriptor left(open(file.c_str(), O_RDONLY | O_NONBLOCK | O_CLOEXEC));
        if (left.number >= 0 && flock(left.number, LOCK_EX | LOCK_NB) == 0) unlink(file.c_str());
    }
}

bool ReplacementFile::write(std::string_view bytes) {
    isComplete_ = isComplete_ && file_ >= 0;
    while (isComplete_ && !bytes.empty()) {
        const ssize_t count = ::write(file_, bytes.data(), bytes.size());
        if (count < 0 && errno == EINTR) continue;
        isComplete_ = count > 0;
        if (isComplete_) bytes.remove_prefix(count);
    }
    return isComplete_;
}

bool ReplacementFile::commit() {
    if (!isComplete_ || path_.IsEmpty() || !replaceFile(path_, target_)) return false;
    machinePath_.clear();
    path_.Empty();
    close(std::exchange(file_, -1));
    return true;
}

FolderLock::FolderLock(TextView file)
    : folder_(open(std::filesystem::path(replacementTarget(file)).parent_path().c_str(),
                   O_RDONLY | O_DIRECTORY | O_CLOEXEC)) {
    while (folder_ >= 0 && flock(folder_, LOCK_EX) != 0 && errno == EINTR) {
    }
}

FolderLock::~FolderLock() {
    if (folder_ >= 0) close(folder_);
}

// Asks the system for large memory pages. With small pages, providing new memory takes a quarter of the time that it
// takes to read a large file.
static void preferLargePages(std::string& buffer) {
    constexpr std::uintptr_t page = 2 << 20;
    const auto start = reinterpret_cast<std::uintptr_t>(buffer.data()), first = (start + page - 1) / page * page;
    const std::uintptr_t end = (start + buffer.capacity()) / page * page;
    if (first < end) madvise(buffer.data() + (first - start), end - first, MADV_HUGEPAGE);
}

std::optional<std::string> readWholeFile(TextView path, std::string_view start) {
    // Opening a pipe would block until another process writes to it. Only regular files are read.
    const FileDescriptor file(open(toMachinePath(path).c_str(), O_RDONLY | O_NONBLOCK | O_CLOEXEC));
    struct stat status;
    if (file.number < 0 || fstat(file.number, &status) != 0 || !S_ISREG(status.st_mode)) return {};

    std::string content(start.size(), '\0');
    std::size_t size = 0;
    const auto fill = [&] {
        while (size < content.size()) {
            const ssize_t count = read(file.number, content.data() + size, content.size() - size);
            if (count < 0 && errno == EINTR) continue;
            if (count <= 0) return count == 0;
            size += count;
        }
        return true;
    };
    if (!fill() || size < start.size() || content != start) return {};
    content.reserve(status.st_size + 1);
    preferLargePages(content);
    // Don't rely on the size: the file may be growing, and some special files report a size of 0.
    for (std::size_t more = std::max<std::size_t>(status.st_size, size) - size + 1; size == content.size();
         more = 65536) {
        content.resize(size + more);
        if (!fill()) return {};
    }
    content.resize(size);
    return content;
}

bool writeWholeFile(TextView path, std::string_view content) {
    ReplacementFile file(path);
    return file.write(content) && file.commit();
}
