#pragma once

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <string>

// A pair of measurements: ours and what a user would take instead, taken in turns in one run, so that both meet the
// same machine. The best of several rounds counts, since noise only ever adds time.
//
//     pair("atom by name", 10, [&] { ours(); }, [&] { reference(); });
//
// prints a line `name  ours  reference  ratio`.
namespace bench {

template <class Work>
double seconds(Work&& work) {
    const auto start = std::chrono::steady_clock::now();
    work();
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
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
    std::printf("%-58s %12s %12s %7.2f\n", name.c_str(), time(ours).c_str(), time(reference).c_str(), ours / reference);
    std::fflush(stdout);
}

template <class Ours, class Reference>
void pair(const std::string& name, int rounds, Ours&& ours, Reference&& reference) {
    double best = 1e300, bestReference = 1e300;
    for (int round = 0; round < rounds; ++round) {
        best = std::min(best, seconds(ours));
        bestReference = std::min(bestReference, seconds(reference));
    }
    print(name, best, bestReference);
}

// Keeps the compiler from dropping a value that only a measurement needs.
template <class T>
void keep(const T& value) {
    asm volatile("" : : "g"(&value) : "memory");
}

}  // namespace bench
