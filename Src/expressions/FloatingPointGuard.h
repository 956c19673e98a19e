#pragma once

#include <cfenv>

#ifdef __SSE2__
#include <immintrin.h>
#endif

// Keeps a calculation and its caller out of each other's floating-point state: in between no operation traps and all
// round to the nearest number, and afterwards the caller has its flags and its ways back.
//
// Processors with SSE have all of it for doubles in one register. The standard functions also save the old x87 unit,
// which takes longer than most formulas.
class FloatingPointGuard {
public:
    static constexpr int faults = FE_DIVBYZERO | FE_OVERFLOW | FE_INVALID;

#ifdef __SSE2__
    FloatingPointGuard() : callers_(_mm_getcsr()) {
        if ((callers_ & ~_MM_EXCEPT_MASK) != _MM_MASK_MASK) clear();
    }
    ~FloatingPointGuard() {
        _mm_setcsr(callers_);
    }

    static void clear() {
        _mm_setcsr(_MM_MASK_MASK);
    }
    // The faults since `clear`.
    static int raised() {
        return static_cast<int>(_mm_getcsr()) & faults;
    }

private:
    const unsigned callers_;
#else
    FloatingPointGuard() {
        std::feholdexcept(&callers_);
        std::fesetround(FE_TONEAREST);
    }
    ~FloatingPointGuard() {
        std::fesetenv(&callers_);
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

public:
    FloatingPointGuard(const FloatingPointGuard&) = delete;
    FloatingPointGuard& operator=(const FloatingPointGuard&) = delete;
};
