#pragma once

#include <cfenv>
#include <cstdint>

#ifdef __SSE2__
#include <immintrin.h>
#endif

// Keeps a calculation and its caller out of each other's floating-point state: in between no operation traps and all
// round to the nearest number, and afterwards the caller has its flags and its ways back.
class FloatingPointGuard {
public:
    static constexpr int faults = FE_DIVBYZERO | FE_OVERFLOW | FE_INVALID;
    enum Flags { OfCaller, WithoutFaults };
    FloatingPointGuard(const FloatingPointGuard&) = delete;
    FloatingPointGuard& operator=(const FloatingPointGuard&) = delete;

#ifdef __SSE2__
    // One register has all of it for doubles. The standard functions, which also save the old x87 unit, take longer
    // than most formulas.
    explicit FloatingPointGuard(Flags flags = OfCaller) : callers_(_mm_getcsr()) {
        if (flags == WithoutFaults) callers_ &= ~static_cast<unsigned>(faults);
        clear();
    }
    ~FloatingPointGuard() {
        _mm_setcsr(callers_);
    }

    // Whether nothing traps and all round to the nearest number without a guard. The standard functions set the ways of
    // both units, and to ask the old one is much faster.
    static bool isUsual() {
        std::uint16_t ways;
        asm volatile("fnstcw %0" : "=m"(ways));
        return (ways & 0xC3F) == 0x3F;
    }
    static void clear() {
        _mm_setcsr(_MM_MASK_MASK);
    }
    // The faults since `clear`.
    static int raised() {
        return static_cast<int>(_mm_getcsr()) & faults;
    }

private:
    unsigned callers_;
#else
    explicit FloatingPointGuard(Flags flags = OfCaller) {
        if (flags == WithoutFaults) std::feclearexcept(faults);
        std::feholdexcept(&callers_);
        std::fesetround(FE_TONEAREST);
    }
    ~FloatingPointGuard() {
        std::fesetenv(&callers_);
    }

    static bool isUsual() {
        return false;
    }

    static void clear() {
        std::feclearexcept(FE_ALL_EXCEPT);
    }
    static int raised() {
        return std::fetestexcept(faults);
    }

private:
    std::fenv_t callers_;
#endif
};
