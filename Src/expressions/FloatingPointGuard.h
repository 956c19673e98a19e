#pragma once

#include <cfenv>

#ifdef __SSE2__
#include <immintrin.h>
#endif

// Keeps a calculation and its caller out of each other's floating-point state: in between no operation traps and all
// round to the nearest number, and afterwards the caller has its flags and its ways back.
class FloatingPointGuard {
public:
    static constexpr int faults = FE_DIVBYZERO | FE_OVERFLOW | FE_INVALID;
    FloatingPointGuard(const FloatingPointGuard&) = delete;
    FloatingPointGuard& operator=(const FloatingPointGuard&) = delete;

#ifdef __SSE2__
    // One register has all of it for doubles. To write it takes as long as to read an attribute, so that is only done
    // where there is something to change; and the standard functions, which also save the old x87 unit, take longer
    // than most formulas.
    FloatingPointGuard() : callers_(_mm_getcsr()) {
        if ((callers_ & ~harmless) != _MM_MASK_MASK) clear();
    }
    ~FloatingPointGuard() {
        if (_mm_getcsr() != callers_) _mm_setcsr(callers_);
    }

    static void clear() {
        _mm_setcsr(_MM_MASK_MASK);
    }
    // The faults since `clear`.
    static int raised() {
        return static_cast<int>(_mm_getcsr()) & faults;
    }

private:
    static constexpr unsigned harmless = FE_INEXACT | FE_UNDERFLOW | _MM_EXCEPT_DENORM;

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
};
