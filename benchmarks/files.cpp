// Finds files by names in another case than on disk, compared with their exact names. Also creates files by their host
// paths, compared with their paths on this machine.
#include <filesystem>
#include <fstream>
#include <vector>

#include "Pair.h"
#include "machine/Files.h"
#include "machine/Paths.h"
#include "machine/TestMachine.h"

int main() {
    constexpr int count = 10000;
    const TestMachine machine;
    createFolderTree(u"C:\\Files");
    // The reference builds its paths from this machine path, so the conversion of host paths is
    // missing from its time.
    const std::string folder = toMachinePath(u"C:\\Files");
    std::vector<CString> exact(count), other(count);
    for (int i = 0; i < count; ++i) {
        exact[i].Format(u"C:\\Files\\Drawing %d.dwg", i);
        // MakeUpper() changes the string in place, so it works on a copy and the exact name is
        // kept. The folder changes as well: "C:\FILES\DRAWING 42.DWG".
        other[i] = CString(exact[i]).MakeUpper();
    }

    // Both sides have to start without files, because opening an existing file is other work than
    // creating one. This runs outside the timing.
    const auto empty = [&] {
        std::filesystem::remove_all(folder);
        std::filesystem::create_directory(folder);
    };
    double ours = 1e300, direct = 1e300;
    for (int round = 0; round < 5; ++round) {
        empty();
        ours = std::min(ours, bench::seconds(
                                  [&] {
                                      for (const CString& path : exact) std::ofstream(toMachinePath(path)).put('1');
                                  },
                                  bench::Clock::Wall));
        empty();
        direct = std::min(direct, bench::seconds(
                                      [&] {
                                          for (int i = 0; i < count; ++i)
                                              std::ofstream(folder + "/Drawing " + std::to_string(i) + ".dwg").put('1');
                                      },
                                      bench::Clock::Wall));
    }
    bench::print("create 10,000 files by host paths / by machine paths", ours, direct);

    // Looks for the files that the last round above left on disk, so it has to run after the
    // creation. A missing file is reported, but doesn't stop the benchmark.
    const auto find = [](const std::vector<CString>& paths) {
        for (const CString& path : paths)
            if (!exists(path)) std::puts("A file isn't found.");
    };
    bench::pair(
        "find 10,000 files by names in upper case / exact names", 5, [&] { find(other); }, [&] { find(exact); },
        bench::Clock::Wall);
}
