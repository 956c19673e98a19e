#pragma once

#include <algorithm>

#include "geometry/OxGePoint3d.h"

// A bounding box with sides parallel to the axes. By default it is empty: its minimum is greater than its maximum, so
// that the first point that is added determines the whole box.
class OxDbExtents {
public:
    OxDbExtents() = default;
    OxDbExtents(const OxGePoint3d& minimum, const OxGePoint3d& maximum) : minimum_(minimum), maximum_(maximum) {}

    const OxGePoint3d& minPoint() const { return minimum_; }
    const OxGePoint3d& maxPoint() const { return maximum_; }
    void set(const OxGePoint3d& minimum, const OxGePoint3d& maximum) { *this = {minimum, maximum}; }
    bool isEmpty() const { return minimum_.x > maximum_.x; }

    void addPoint(const OxGePoint3d& point) {
        for (int axis = 0; axis < 3; ++axis) {
            minimum_[axis] = std::min(minimum_[axis], point[axis]);
            maximum_[axis] = std::max(maximum_[axis], point[axis]);
        }
    }
    void addExt(const OxDbExtents& other) {
        if (other.isEmpty()) return;
        addPoint(other.minimum_);
        addPoint(other.maximum_);
    }

private:
    OxGePoint3d minimum_{1e20, 1e20, 1e20};
    OxGePoint3d maximum_{-1e20, -1e20, -1e20};
};
