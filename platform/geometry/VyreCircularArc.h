#pragma once

#include "geometry/OxGePoint2d.h"

// An arc between two points of the plane, made from whatever is known of it.
//
// Each maker answers false when there is no such arc, and leaves the old one as it was.
class VyreCircularArc {
public:
    // Points in one line within the tolerance have no arc.
    [[nodiscard]] bool setThreePoints(const OxGePoint2d& start, const OxGePoint2d& pointOnArc, const OxGePoint2d& end,
                                      double tolerance);
    // The arc of at most half a turn.
    [[nodiscard]] bool setRadius(const OxGePoint2d& start, const OxGePoint2d& end, double radius, bool isClockwise);
    // Start and end must be equally far from the centre.
    [[nodiscard]] bool setCentre(const OxGePoint2d& start, const OxGePoint2d& end, const OxGePoint2d& centre,
                                 bool isClockwise);

    const OxGePoint2d& start() const { return start_; }
    const OxGePoint2d& end() const { return end_; }
    const OxGePoint2d& centre() const { return centre_; }
    double radius() const { return radius_; }
    // The tangent of a quarter of the sweep, positive for counter-clockwise.
    double bulge() const { return bulge_; }

private:
    void set(const OxGePoint2d& start, const OxGePoint2d& end, const OxGePoint2d& centre, bool isClockwise);

    OxGePoint2d start_;
    OxGePoint2d end_;
    OxGePoint2d centre_;
    double radius_ = 0;
    double bulge_ = 0;
};
