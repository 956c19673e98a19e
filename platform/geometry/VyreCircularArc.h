#pragma once

#include "geometry/OxGePoint2d.h"

// An arc between two points in the plane. The `set…` functions make it from different data. If there is no such arc,
// they return false and leave the old arc unchanged.
class VyreCircularArc {
public:
    // There is no arc if the points are on one line, within the tolerance.
    [[nodiscard]] bool setThreePoints(const OxGePoint2d& start, const OxGePoint2d& pointOnArc, const OxGePoint2d& end,
                                      double tolerance);
    // Makes the arc that is at most half a turn.
    [[nodiscard]] bool setRadius(const OxGePoint2d& start, const OxGePoint2d& end, double radius, bool isClockwise);
    // Start and end must be equally far from the centre.
    [[nodiscard]] bool setCentre(const OxGePoint2d& start, const OxGePoint2d& end, const OxGePoint2d& centre,
                                 bool isClockwise);

    const OxGePoint2d& start() const { return start_; }
    const OxGePoint2d& end() const { return end_; }
    const OxGePoint2d& centre() const { return centre_; }
    double radius() const { return radius_; }
    // The tangent of a quarter of the sweep. It is positive for a counter-clockwise arc.
    double bulge() const { return bulge_; }

private:
    // The points are copied, because they may be those of this arc.
    void set(OxGePoint2d start, OxGePoint2d end, OxGePoint2d centre, bool isClockwise);

    OxGePoint2d start_;
    OxGePoint2d end_;
    OxGePoint2d centre_;
    double radius_ = 0;
    double bulge_ = 0;
};
