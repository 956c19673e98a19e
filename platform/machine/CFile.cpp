#include "machine/CFile.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <utility>

#include "machine/Paths.h"

namespace {

int writesUntilFailure = 0;
bool nextCloseFails = false;

std::FILE* openFile(TextView path, std::uint32_t flags) {
    const bool writes = flags & (CFile::modeWrite | CFile::modeReadWrite);
    int how = O_CLOEXEC | (flags & CFile::modeReadWrite ? O_RDWR : writes ? O_WRONLY : O_RDONLY);
    if (flags & CFile::modeCreate) how |= O_CREAT | (flags & CFile::modeNoTruncate ? 0 : O_TRUNC);

    const int descriptor = open(toMachinePath(path).c_str(), how, 0666);
    if (descriptor < 0) return nullptr;
    struct stat status;
    std::FILE* file = nullptr;
    if (fstat(descriptor, &status) == 0 && !S_ISDIR(status.st_mode))
        file = fdopen(descriptor, flags & CFile::modeReadWrite ? "r+" : writes ? "w" : "r");
    if (!file) close(descriptor);
    return file;
}

void throwUnless(bool done) {
    if (!done) throw CFileException();
}

}  // namespace

CFile::CFile(TextView path, std::uint32_t flags) : file_(openFile(path, flags)) {
    throwUnless(file_);
}

CFile::~CFile() {
    if (file_) std::fclose(file_);
}

void CFile::turnTo(Last operation) {
    throwUnless(file_);
    if (last_ != Last::None && last_ != operation) throwUnless(fseeko(file_, 0, SEEK_CUR) == 0);
    last_ = operation;
}

std::uint32_t CFile::Read(void* buffer, std::uint32_t count) {
    turnTo(Last::Read);
    const std::size_t read = std::fread(buffer, 1, count, file_);
    throwUnless(!std::ferror(file_));
    return static_cast<std::uint32_t>(read);
}

void CFile::Write(const void* bytes, std::uint32_t count) {
    turnTo(Last::Write);
    throwUnless(!writesUntilFailure || --writesUntilFailure);
    throwUnless(std::fwrite(bytes, 1, count, file_) == count);
}

std::uint64_t CFile::Seek(std::int64_t offset, SeekPosition from) {
    throwUnless(file_ && fseeko(file_, offset, from == begin ? SEEK_SET : from == current ? SEEK_CUR : SEEK_END) == 0);
    last_ = Last::None;
    return GetPosition();
}

std::uint64_t CFile::GetPosition() const {
    throwUnless(file_);
    const off_t position = ftello(file_);
    throwUnless(position >= 0);
    return position;
}

std::uint64_t CFile::GetLength() const {
    struct stat status;
    throwUnless(file_ && (last_ != Last::Write || std::fflush(file_) == 0) && fstat(fileno(file_), &status) == 0);
    return status.st_size;
}

void CFile::Close() {
    if (!file_) return;
    const bool closed = std::fclose(std::exchange(file_, nullptr)) == 0;
    throwUnless(!std::exchange(nextCloseFails, false) && closed);
}

void CFile::failWriteAt(int n) {
    writesUntilFailure = n;
}

void CFile::failNextClose() {
    nextCloseFails = true;
}
