// Saves a drawing while one call to the disk fails, for each of these calls in turn.

#include <dlfcn.h>
#include <fcntl.h>
#include <gtest/gtest.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cerrno>
#include <cstdarg>
#include <filesystem>

#include "database/OxDbDatabase.h"
#include "drawings/DrawingFile.h"
#include "machine/Files.h"
#include "machine/TestMachine.h"

// At 0, calls aren't counted and none is made to fail. At n, the nth call fails and leaves the
// counter at 0, so the calls after it succeed again.
static int callsUntilFailure = 0;

// Replaces a function of the operating system. The new function counts down, fails at 0, and otherwise calls the
// original one.
#define MAY_FAIL(name, parameters, arguments, ...)                                            \
    extern "C" auto name parameters __VA_ARGS__->decltype(::name arguments) {                 \
        if (callsUntilFailure && --callsUntilFailure == 0) {                                  \
            errno = EIO;                                                                      \
            return -1;                                                                        \
        }                                                                                     \
        static const auto own = reinterpret_cast<decltype(&::name)>(dlsym(RTLD_NEXT, #name)); \
        return own arguments;                                                                 \
    }
// These definitions take precedence over those of the C library, which dlsym finds with RTLD_NEXT.
// The noexcept of some of them matches the library's own declarations.
MAY_FAIL(write, (int file, const void* bytes, std::size_t size), (file, bytes, size))
MAY_FAIL(fsync, (int file), (file))
MAY_FAIL(flock, (int file, int operation), (file, operation), noexcept)
MAY_FAIL(rename, (const char* from, const char* to), (from, to), noexcept)
MAY_FAIL(chmod, (const char* path, mode_t mode), (path, mode), noexcept)
MAY_FAIL(chown, (const char* path, uid_t owner, gid_t group), (path, owner, group), noexcept)
MAY_FAIL(utimensat, (int folder, const char* path, const timespec* times, int flags), (folder, path, times, flags),
         noexcept)
// `open` has a third argument if it creates a file: the file's mode.
extern "C" int open(const char* path, int flags, ...) {
    if (callsUntilFailure && --callsUntilFailure == 0) {
        errno = EIO;
        return -1;
    }
    va_list more;
    va_start(more, flags);
    // Without O_CREAT the caller needn't pass a mode, and reading an argument that wasn't passed
    // is undefined.
    const mode_t mode = flags & O_CREAT ? va_arg(more, mode_t) : 0;
    va_end(more);
    static const auto own = reinterpret_cast<decltype(&::open)>(dlsym(RTLD_NEXT, "open"));
    return own(path, flags, mode);
}

TEST(FailingDisk, LeavesEitherTheOldOrTheNewFileIntact) {
    TestMachine machine;
    constexpr char16_t path[] = u"C:\\drawing.dwg";
    OxDbDatabase drawing(true);
    ASSERT_EQ(writeDrawingFile(drawing, path), 0u);
    int failures = 0;
    // The number of calls needn't be known: the loop ends with the first save that makes fewer
    // than `call` of them.
    for (int call = 1;; ++call) {
        const auto before = readWholeFile(path);
        // A new value in each turn makes the new file differ from the old one.
        drawing.setLuprec(static_cast<std::int16_t>(100 + call));
        callsUntilFailure = call;
        const auto status = writeDrawingFile(drawing, path);
        // A counter of 0 means that the failure took place. The reset keeps a leftover count from
        // disturbing the reads below.
        const bool hasFailed = !std::exchange(callsUntilFailure, 0);
        // Either the save reports an error and the old file remains, or it reports success and the
        // new file is in place, even if some call failed.
        EXPECT_EQ(readWholeFile(path) == before, status != 0) << call;
        failures += status != 0;
        const std::filesystem::directory_iterator files(machine->dataFolder + "/C");
        EXPECT_EQ(std::distance(begin(files), end(files)), 1) << call;
        OxDbDatabase read(false);
        EXPECT_EQ(readDrawingFile(read, path, false), 0u) << call;
        if (!hasFailed) break;
    }
    // Makes sure that the replaced functions are really used, since otherwise no save would fail.
    EXPECT_GT(failures, 3);
}
