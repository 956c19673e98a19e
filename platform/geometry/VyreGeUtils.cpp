#include "geometry/VyreGeUtils.h"

#include <numbers>

double VyreGeUtils::checkAngle(double angle) {
    constexpr double fullTurn = 2 * std::numbers::pi;
    double rest = std::fmod(angle, fullTurn);
    if (rest < 0) rest += fullTurn;
    // Adding a full turn to a tiny negative number gives the full turn itself.
    return rest >= fullTurn ? 0 : rest;
}

int VyreGeUtils::threePointDirection(const OxGePoint2d& a, const OxGePoint2d& b, const OxGePoint2d& c) {
    const double turn = (b - a).normal().crossProduct((c - b).normal());
    return turn < -OxGeContext::gTol.equalVector() ? 0 : 1;
}
