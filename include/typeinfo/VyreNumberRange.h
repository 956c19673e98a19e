#pragma once

#include <cstdint>

// Which numbers a type info allows. Classes differ in what each of them checks.
enum VyreRangeMode : std::uint32_t {
    kAnyNumber = 0,
    kWithinBounds = 1,
    kNotZero = 2,
    kNotNegative = 3,
    kNotPositive = 4,
    kPositive = 5,
    kNegative = 6
};

template <class T>
struct VyreNumberRange {
    T minimum;
    T maximum;
    bool minimumInclusive = true;
    bool maximumInclusive = true;

    bool isAboveMinimum(T number) const { return minimumInclusive ? number >= minimum : number > minimum; }
    bool isBelowMaximum(T number) const { return maximumInclusive ? number <= maximum : number < maximum; }
    bool contains(T number) const { return isAboveMinimum(number) && isBelowMaximum(number); }

    // Messages about ranges come in fours, in this order: no bound open, the maximum, the minimum, both.
    std::uint32_t openBounds() const { return 2 * !minimumInclusive + !maximumInclusive; }
};
