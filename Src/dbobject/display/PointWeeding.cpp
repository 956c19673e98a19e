/*
 * Thins out a line of points in one pass. A point is removed if it is too near the last kept point
 * or if the line hardly bends there. Kept points move forward within the same array, and removed
 * ones are appended to `removed`.
 */
#include "dbobject/display/PointWeeding.h"

#include <algorithm>
#include <cmath>

void vyreWeedPoints(OxArray<OxGePoint3d>& points, double maximumLength, double angleTolerance, double gradeTolerance,
                    OxArray<OxGePoint3d>& removed, std::int32_t start, std::int32_t end, double minimumDistance,
                    bool threeDimensional) {
    // Written as a negation, the test also returns for a length that is not a number.
    if (!(maximumLength > 0 && maximumLength >= minimumDistance)) return;
    const int last = points.length() - 1;
    start = std::max(start, 0);
    // An `end` of 0 or less means the last point. The points at `start` and `end` themselves are
    // never removed.
    end = end <= 0 ? last : std::min(end, last);

    const double leastCosine = std::cos(angleTolerance);
    const bool comparesGrades = !threeDimensional && gradeTolerance >= 0;
    const double greatestTurn = std::atan(gradeTolerance > 0 ? gradeTolerance : 1e-8);
    const auto isNear = [&](const OxGeVector3d& way) {
        return std::abs(way.x) < minimumDistance && std::abs(way.y) < minimumDistance &&
               std::abs(way.z) < minimumDistance;
    };
    const auto isAlmostStraight = [&](const OxGeVector3d& in, const OxGeVector3d& out) {
        const OxGeVector3d first(in.x, in.y, threeDimensional ? in.z : 0);
        const OxGeVector3d second(out.x, out.y, threeDimensional ? out.z : 0);
        const double length = first.length(), next = second.length();
        // Comparing with the product of the lengths avoids a division, so a vector of length 0
        // needs no special case.
        if (length + next >= maximumLength || first.dotProduct(second) < length * next * leastCosine) return false;
        return !comparesGrades || std::abs(std::atan2(in.z, length) - std::atan2(out.z, next)) <= greatestTurn;
    };

    int kept = start;  // index of the last point that isn't removed
    for (int i = start + 1; i < end; ++i) {
        // Measured from the last kept point, so many small bends add up until one point is kept.
        // `points[i + 1]` is still unchanged, because `kept` stays below it.
        const OxGeVector3d way = points[i] - points[kept];
        if (isNear(way) || isAlmostStraight(way, points[i + 1] - points[i]))
            removed.append(points[i]);
        else
            points[++kept] = points[i];
    }
    if (start >= end || kept == end - 1) return;
    // Closes the gap. With 10 points, `end` 9 and 3 removed, `kept` is 5: point 9 moves to index
    // 6, and the new length is 7.
    std::copy(points.begin() + end, points.end(), points.begin() + kept + 1);
    points.setLogicalLength(kept + 1 + points.length() - end);
}
