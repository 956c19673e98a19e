#pragma once

#include <cfenv>
#include <cstdint>

#ifdef __SSE2__
#include <immintrin.h>
#endif

// Separates the floating-point state of a calculation from that of its caller. During the calculation, no operation
// traps, and all of them round to the nearest number. The destructor restores the caller's flags, traps and rounding
// mode. With `WithoutFaults`, it clears the caller's fault flags.
class FloatingPointGuard {
public:
    static constexpr int faults = FE_DIVBYZERO | FE_OVERFLOW | FE_INVALID;
    enum Flags { OfCaller, WithoutFaults };
    FloatingPointGuard(const FloatingPointGuard&) = delete;
    FloatingPointGuard& operator=(const FloatingPointGuard&) = delete;

#ifdef __SSE2__
    // For doubles, one register contains the whole state. The standard functions also save the state of the old x87
    // unit, which takes longer than most formulas.
    explicit FloatingPointGuard(Flags flags = OfCaller) : callers_(_mm_getcsr()) {
        if (flags == WithoutFaults) callers_ &= ~static_cast<unsigned>(faults);
        clear();
    }
    ~FloatingPointGuard() {
        _mm_setcsr(callers_);
    }

    // Returns whether a guard isn't needed, because no operation traps and all of them round to the nearest number
    // anyway. This reads the settings of the old x87 unit, because reading those of the SSE unit is much slower. Both
    // units have the same settings, because the standard functions always change them together.
    static bool isUsual() {
        std::uint16_t ways;
        asm volatile("fnstcw %0" : "=m"(ways));
        return (ways & 0xC3F) == 0x3F;
    }
    static void clear() {
        _mm_setcsr(_MM_MASK_MASK);
    }
    // Returns the faults since the last call of `clear`.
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
