#pragma once

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <ctime>
#include <functional>
#include <initializer_list>
#include <memory>
#include <string>
#include <utility>
#include <vector>

// Measures our code next to a reference, which is what a user would take instead. Both run in turns in the same
// process, so that the machine's load affects both. Only the fastest of several rounds is used, because noise only ever
// adds time.
//
//     pair("atom by name (at most 1.5)", 10, [&] { ours(); }, [&] { reference(); });
//
// prints the line `name  ours  reference  ratio`, and adds a warning if the ratio exceeds the limit stated in the name.
namespace bench {

// `Own` is the processor time of this process, which other programs hardly affect. Work that waits, usually for files,
// needs `Wall`, the time that has really passed.
enum class Clock : clockid_t { Own = CLOCK_PROCESS_CPUTIME_ID, Wall = CLOCK_MONOTONIC };

inline double now(Clock clock) {
    timespec time;
    clock_gettime(static_cast<clockid_t>(clock), &time);
    return static_cast<double>(time.tv_sec) + 1e-9 * static_cast<double>(time.tv_nsec);
}

template <class Work>
double seconds(Work&& work, Clock clock = Clock::Own) {
    const double start = now(clock);
    work();
    return now(clock) - start;
}

inline std::string time(double seconds) {
    char text[32];
    if (seconds < 1e-6)
        std::snprintf(text, sizeof text, "%.1f ns", seconds * 1e9);
    else if (seconds < 1e-3)
        std::snprintf(text, sizeof text, "%.2f us", seconds * 1e6);
    else if (seconds < 1)
        std::snprintf(text, sizeof text, "%.2f ms", seconds * 1e3);
    else
        std::snprintf(text, sizeof text, "%.2f s", seconds);
    return text;
}

inline void print(const std::string& name, double ours, double reference) {
    constexpr char limit[] = "(at most ";
    const std::size_t at = name.find(limit);
    const bool isTooMuch = at != name.npos && ours / reference > std::atof(name.c_str() + at + sizeof limit - 1);
    std::printf("%-66s %12s %12s %7.2f%s\n", name.c_str(), time(ours).c_str(), time(reference).c_str(),
                ours / reference, isTooMuch ? "  exceeds the limit" : "");
    std::fflush(stdout);
}

template <class Ours, class Reference>
void pair(const std::string& name, int rounds, Ours&& ours, Reference&& reference, Clock clock = Clock::Own) {
    double best = 1e300, bestReference = 1e300;
    for (int round = 0; round < rounds; ++round) {
        best = std::min(best, seconds(ours, clock));
        bestReference = std::min(bestReference, seconds(reference, clock));
    }
    print(name, best, bestReference);
}

// Shows whether the time of some steps grows faster than the amount of data: measures one subject with 100,000 elements
// against ten subjects with 10,000 each. All ten are in memory at once, so that both sides use the same amount of
// memory. Each step is done for all subjects before the next step begins.
template <class Subject>
void growth(std::initializer_list<std::pair<const char*, std::function<void(Subject&)>>> steps) {
    constexpr int count = 100'000;
    std::vector<double> best[2];
    for (auto& times : best) times.assign(steps.size(), 1e300);
    for (int round = 0; round < 3; ++round)
        for (const int subjects : {1, 10}) {
            std::vector<std::unique_ptr<Subject>> all;
            for (int i = 0; i < subjects; ++i) all.push_back(std::make_unique<Subject>(count / subjects));
            double* time = best[subjects > 1].data();
            for (const auto& step : steps) {
                *time = std::min(*time, seconds([&] {
                    for (const auto& subject : all) step.second(*subject);
                }));
                ++time;
            }
        }
    for (std::size_t i = 0; i < steps.size(); ++i)
        print(steps.begin()[i].first + std::string(" / ten times 10,000 (at most 2)"), best[0][i], best[1][i]);
}

// Keeps the compiler from removing the computation of a value that nothing else uses.
template <class T>
void keep(const T& value) {
    asm volatile("" : : "g"(&value) : "memory");
}

}  // namespace bench
