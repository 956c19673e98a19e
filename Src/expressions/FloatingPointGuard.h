#pragma once

#include <cfenv>
#include <cstdint>

#ifdef __SSE2__
#include <immintrin.h>
#endif

// Gives a calculation its own floating-point state: errors don't trap, and results are rounded to the nearest number.
// The destructor restores the caller's flags, traps and rounding mode. But with `WithoutFaults`, the flags for the
// errors in `faults` are cleared.
class FloatingPointGuard {
public:
    static constexpr int faults = FE_DIVBYZERO | FE_OVERFLOW | FE_INVALID;
    enum Flags { OfCaller, WithoutFaults };
    FloatingPointGuard(const FloatingPointGuard&) = delete;
    FloatingPointGuard& operator=(const FloatingPointGuard&) = delete;

#ifdef __SSE2__
    // Calculations with `double` only use the processor's SSE unit, whose state is in one register. The standard
    // functions also save the state of the old x87 unit, which takes longer than running most formulas.
    explicit FloatingPointGuard(Flags flags = OfCaller) : callers_(_mm_getcsr()) {
        if (flags == WithoutFaults) callers_ &= ~static_cast<unsigned>(faults);
        clear();
    }
    ~FloatingPointGuard() {
        _mm_setcsr(callers_);
    }

    // Returns whether no guard is needed, because the current state has no traps and rounds to the nearest number. Only
    // the settings of the old x87 unit are read, which is much faster than reading those of the SSE unit. The standard
    // functions always change the settings of both units together.
    static bool isUsual() {
        std::uint16_t ways;
        asm volatile("fnstcw %0" : "=m"(ways));
        return (ways & 0xC3F) == 0x3F;
    }
    static void clear() {
        _mm_setcsr(_MM_MASK_MASK);
    }
    // Returns the flags of the errors that have occurred since `clear` was called.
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
