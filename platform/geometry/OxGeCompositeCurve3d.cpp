/*
 * Joins the intervals of several curves into one parameter range from 0 to the sum of their
 * lengths. evalPoint finds the curve for a parameter, and nearestTo does the reverse for both
 * paramOf and closestPointTo.
 */
#include "geometry/OxGeCompositeCurve3d.h"

#include <limits>

void OxGeCompositeCurve3d::getInterval(double& lower, double& upper) const {
    lower = upper = 0;
    for (const OxGeCurve3d* curve : curves_) {
        double from, to;
        curve->getInterval(from, to);
        upper += to - from;
    }
}

OxGePoint3d OxGeCompositeCurve3d::evalPoint(double parameter, OxGeVector3d& firstDerivative) const {
    for (std::size_t i = 0; i < curves_.size(); ++i) {
        double from, to;
        curves_[i]->getInterval(from, to);
        // With intervals of lengths 2 and 3, parameter 2 skips the first curve and gives the start
        // of the second. The last curve also takes parameters beyond the end.
        if (parameter < to - from || i + 1 == curves_.size())
            return curves_[i]->evalPoint(from + parameter, firstDerivative);
        parameter -= to - from;
    }
    firstDerivative = OxGeVector3d::kIdentity;
    return OxGePoint3d::kOrigin;
}

double OxGeCompositeCurve3d::paramOf(const OxGePoint3d& point) const {
    return nearestTo(point).parameter;
}

OxGePoint3d OxGeCompositeCurve3d::closestPointTo(const OxGePoint3d& point) const {
    return nearestTo(point).point;
}

OxGeCompositeCurve3d::Nearest OxGeCompositeCurve3d::nearestTo(const OxGePoint3d& point) const {
    Nearest nearest;
    double shortest = std::numeric_limits<double>::infinity();
    double start = 0;
    for (const OxGeCurve3d* curve : curves_) {
        double from, to;
        curve->getInterval(from, to);
        const OxGePoint3d candidate = curve->closestPointTo(point);
        if (const double distance = candidate.distanceTo(point); distance < shortest) {
            shortest = distance;
            // Subtract `from`, because a curve's own interval needn't start at 0. After a curve of
            // length 2, parameter 1.5 on an interval from 1 becomes 2.5.
            nearest = {candidate, start + curve->paramOf(point) - from};
        }
        start += to - from;
    }
    return nearest;
}
