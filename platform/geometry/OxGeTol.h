#pragma once

// The largest distance at which two points, or the tips of two vectors, count as equal.
//
// The point tolerance is also used for plain numbers: parameters, factors, determinants and unit values.
class OxGeTol {
public:
    constexpr explicit OxGeTol(double equalPoint = 1e-10, double equalVector = 1e-10)
        : equalPoint_(equalPoint), equalVector_(equalVector) {}

    constexpr double equalPoint() const { return equalPoint_; }
    constexpr double equalVector() const { return equalVector_; }
    constexpr void setEqualPoint(double distance) { equalPoint_ = distance; }
    constexpr void setEqualVector(double distance) { equalVector_ = distance; }

private:
    double equalPoint_;  // must be the first member: some code reads it as the tolerance for numbers
    double equalVector_;
};
