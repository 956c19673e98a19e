#include "assoc/PointDensify.h"

#include <algorithm>
#include <cmath>

bool isWithinTolerance(double value, double tolerance) {
    return std::abs(value) < tolerance;
}

void densifyPoints(const OxArray<OxGePoint3d>& points, double maxLength, OxArray<OxGePoint3d>& result,
                   std::int32_t firstIndex, std::int32_t lastIndex, double tolerance) {
    if (points.isEmpty() || std::abs(maxLength) <= tolerance) return;
    const OxArray<OxGePoint3d> run = points;  // a copy, because `result` may be the same array as `points`
    result.removeAll();
    const int first = std::max(firstIndex, 0);
    const int last = lastIndex == 0 || lastIndex >= run.length() ? run.length() - 1 : lastIndex;
    if (first >= run.length()) return;

    constexpr double mostPoints = 1 << 27;  // a segment isn't split if `result` would get more points
    result.append(run[first]);
    for (int i = first + 1; i <= last; ++i) {
        const OxGePoint3d from = run[i - 1];
        const OxGeVector3d way = run[i] - from;
        const double length = way.length();
        const double steps = maxLength > 0 && length > maxLength + tolerance ? std::ceil(length / maxLength) : 1;
        if (result.length() + steps < mostPoints)
            for (double step = 1; step < steps; ++step) result.append(from + way * (step / steps));
        result.append(run[i]);
    }
}
