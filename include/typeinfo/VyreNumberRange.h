#pragma once

#include <cstdint>

// Says which numbers a type info allows. Not all classes support every mode.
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

    // Each message about a range has four versions with consecutive ids: for two included bounds, an excluded maximum,
    // an excluded minimum, and two excluded bounds. Returns the number to add to the first id, from 0 to 3.
    std::uint32_t openBounds() const { return 2 * !minimumInclusive + !maximumInclusive; }
};
