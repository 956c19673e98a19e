#pragma once

// How far apart two points, or the tips of two vectors, may lie and still count as the same.
//
// The point tolerance also serves for plain numbers: parameters, factors, determinants, unit values.
class OxGeTol {
public:
    constexpr explicit OxGeTol(double equalPoint = 1e-10, double equalVector = 1e-10)
        : equalPoint_(equalPoint), equalVector_(equalVector) {}

    constexpr double equalPoint() const { return equalPoint_; }
    constexpr double equalVector() const { return equalVector_; }
    constexpr void setEqualPoint(double distance) { equalPoint_ = distance; }
    constexpr void setEqualVector(double distance) { equalVector_ = distance; }

private:
    double equalPoint_;  // stays first: readers take it for the tolerance of numbers
    double equalVector_;
};
