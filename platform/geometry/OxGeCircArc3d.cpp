#include "geometry/OxGeCircArc3d.h"

#include <algorithm>
#include <limits>
#include <utility>

#include "geometry/Reach.h"
#include "geometry/VyreGeUtils.h"

namespace {
constexpr double fullTurn = 2 * std::numbers::pi;
}

OxGeCircArc3d::OxGeCircArc3d(const OxGePoint3d& centre, const OxGeVector3d& normal, double radius)
    : OxGeCircArc3d(centre, normal, normal.perpVector(), radius, 0, fullTurn) {}

OxGeCircArc3d::OxGeCircArc3d(const OxGePoint3d& centre, const OxGeVector3d& normal, const OxGeVector3d& reference,
                             double radius, double startAngle, double endAngle)
    : centre_(centre),
      normal_(normal.normal()),
      reference_(reference.normal()),
      radius_(radius),
      size_(radius),
      startAngle_(startAngle),
      endAngle_(endAngle < startAngle ? startAngle + VyreGeUtils::checkAngle(endAngle - startAngle) : endAngle) {
    start_ = centre_ + radialAtStart() * radius_;
}

OxGeCircArc3d::OxGeCircArc3d(const OxGePoint3d& start, const OxGeVector3d& toCentre, const OxGeVector3d& normal,
                             double sweep)
    : centre_(start + toCentre),
      start_(start),
      normal_(normal.normal()),
      reference_(toCentre / -toCentre.length()),
      radius_(toCentre.length()),
      size_(radius_ * std::min(sweep, 1.0)),
      endAngle_(sweep) {}

OxGeCircArc3d::OxGeCircArc3d(const OxGePoint3d& start, const OxGePoint3d& pointOnArc, const OxGePoint3d& end,
                             const OxGeTol& tol) {
    const OxGeVector3d a = pointOnArc - start, b = end - start;
    const OxGeVector3d across = a.crossProduct(b);
    // The length of `across` is twice the area of the triangle. Divided by the longest side, it is the triangle's
    // smallest height. If this is less than the reach (Reach.h), the points are on one line.
    const double longest = std::max({a.length(), b.length(), (b - a).length()});
    if (across.length() <= longest * reachAt(start, tol)) {
        normal_ = OxGeVector3d::kIdentity;
        return;
    }
    const OxGeVector3d toCentre =
        (b * a.lengthSqrd() - a * b.lengthSqrd()).crossProduct(across) / (2 * across.lengthSqrd());
    centre_ = start + toCentre;
    start_ = start;
    radius_ = toCentre.length();
    normal_ = across / across.length();
    reference_ = toCentre / -radius_;
    const OxGeVector3d along = normal_.crossProduct(reference_);
    endAngle_ = VyreGeUtils::checkAngle(std::atan2(b.dotProduct(along), radius_ + b.dotProduct(reference_)));
    size_ = radius_ * std::min(endAngle_, 1.0);
}

bool OxGeCircArc3d::isBounded() const {
    return endAngle_ - startAngle_ < fullTurn - OxGeContext::gTol.equalPoint();
}

void OxGeCircArc3d::getInterval(double& lower, double& upper) const {
    lower = startAngle_;
    upper = endAngle_;
}

OxGePoint3d OxGeCircArc3d::evalPoint(double parameter, OxGeVector3d& firstDerivative) const {
    const OxGeVector3d x = reference_ * radius_, y = normal_.crossProduct(x);
    const double cosine = std::cos(parameter), sine = std::sin(parameter);
    firstDerivative = y * cosine - x * sine;
    return circlePoint(parameter - startAngle_);
}

OxGePoint3d OxGeCircArc3d::circlePoint(double turn) const {
    if (turn == 0) return start_;
    // Add the chord from the start to the point. It is parallel to the tangent half-way between them.
    const OxGeVector3d radial = radialAtStart(), along = normal_.crossProduct(radial);
    const double sine = std::sin(turn / 2);
    return start_ + (along * std::cos(turn / 2) - radial * sine) * (2 * radius_ * sine);
}

double OxGeCircArc3d::reach(const OxGePoint3d& point, const OxGeTol& tol) const {
    return std::max(reachAt(start_, tol, std::max(usualSize, size_)), reachAt(point, tol));
}

double OxGeCircArc3d::angleToClosestPoint(const OxGePoint3d& point) const {
    const OxGeVector3d way = point - start_, radial = radialAtStart();
    const double x = radius_ + way.dotProduct(radial), y = way.dotProduct(normal_.crossProduct(radial));
    if (std::hypot(x, y) <= reachAt(point, OxGeContext::gTol)) return 0;

    const double turn = std::atan2(y, x), sweep = endAngle_ - startAngle_;
    const double fromStart = VyreGeUtils::checkAngle(turn);
    if (fromStart <= sweep) return turn;
    return fromStart - sweep < fullTurn - fromStart ? sweep : 0;
}

double OxGeCircArc3d::paramOf(const OxGePoint3d& point) const {
    const double turn = angleToClosestPoint(point);
    return startAngle_ + (turn < 0 ? VyreGeUtils::checkAngle(turn) : turn);
}

OxGePoint3d OxGeCircArc3d::closestPointTo(const OxGePoint3d& point) const {
    return circlePoint(angleToClosestPoint(point));
}

bool OxGeCircArc3d::intersectWith(const OxGeLinearEnt3d& line, int& count, OxGePoint3d& p1, OxGePoint3d& p2,
                                  const OxGeTol& tol) const {
    count = 0;
    const OxGePlane plane = getPlane();
    const OxGeVector3d way = line.startToEnd();
    if (way.length() <= tol.equalPoint()) return false;

    OxGePoint3d onLine[2];
    if (plane.isOn(line.startPoint(), tol) && plane.isOn(line.endPoint(), tol))
        return projIntersectWith(line, normal_, count, p1, p2, onLine[0], onLine[1], tol);
    // The line crosses the arc's plane at a single point. Only this point can be on the arc.
    const double reach = this->reach(line.startPoint(), tol), rise = way.dotProduct(normal_);
    double parameter = (start_ - line.startPoint()).dotProduct(normal_) / rise;
    if (rise == 0 || !line.clampParam(parameter, reach / std::abs(rise))) return false;
    const OxGePoint3d pierced = line.evalPoint(parameter), closest = closestPointTo(pierced);
    const double beside = pierced.distanceTo(closest);
    if (beside <= reach) {
        p1 = closest;
        count = 1;
        return true;
    }
    // If the angle between the line and the plane is small, a rounding error moves this point far along the line. In
    // this case, use the point where the line and the arc cross when seen along the normal, which is more exact.
    if (beside * std::abs(rise) > 2 * reach * way.length()) return false;
    OxGePoint3d onArc[2];
    int seen = 0;
    projIntersectWith(line, normal_, seen, onArc[0], onArc[1], onLine[0], onLine[1], tol);
    for (int i = 0; i < seen && count == 0; ++i)
        if (onArc[i].distanceTo(onLine[i]) <= 2 * reach) p1 = onArc[i], count = 1;
    return count > 0;
}

bool OxGeCircArc3d::projIntersectWith(const OxGeLinearEnt3d& line, const OxGeVector3d& direction, int& count,
                                      OxGePoint3d& onArc1, OxGePoint3d& onArc2, OxGePoint3d& onLine1,
                                      OxGePoint3d& onLine2, const OxGeTol& tol) const {
    count = 0;
    const OxGeVector3d sight = direction.normal(tol);
    const OxGeVector3d way = line.startToEnd();
    // The plane that contains the line and the direction of view cuts the circle where line and circle seem to meet.
    const OxGeVector3d cut = way.crossProduct(sight);
    const double wayLength = cut.length();  // length of the line as seen along the direction of view
    if (sight.isZeroLength(tol) || wayLength <= tol.equalPoint()) return false;
    const OxGeVector3d cutNormal = cut / wayLength;
    const OxGeVector3d towards = cutNormal - normal_ * cutNormal.dotProduct(normal_);
    const double tilt = towards.length();
    if (tilt <= tol.equalVector()) return false;

    // The point of the circle at the angle `turn` from the start is on the plane of the line and the direction of view
    // if t = tan(turn / 2) solves this equation:
    //     (2 up + height) t² - 2 along t + height = 0.
    const double reach = this->reach(line.startPoint(), tol);
    const OxGeVector3d radial = radialAtStart();
    const double up = radius_ * radial.dotProduct(cutNormal);
    const double along = radius_ * normal_.crossProduct(radial).dotProduct(cutNormal);
    const double height = (line.startPoint() - start_).dotProduct(cutNormal);
    const double square = along * along - height * (2 * up + height);
    // The distance by which the line passes outside the circle.
    const double outside = -square / ((std::abs(up + height) + radius_ * tilt) * tilt);
    if (outside > reach) return false;
    const bool tangent = outside >= -0.75 * reach;  // one point replaces both crossings, so it must be near both
    const double root = along + std::copysign(tangent ? 0 : std::sqrt(square), along);
    // Returns an angle between -π and π, because small angles are more exact.
    const auto turn = [](double y, double x) { return 2 * (x < 0 ? std::atan2(-y, -x) : std::atan2(y, x)); };
    const double turns[] = {turn(root, 2 * up + height), turn(height, root)};

    const OxGePlane plane = getPlane();
    double parameter = 0, parameters[2];
    const auto isNear = [&](const OxGePoint3d& point) {
        return std::abs((point - line.startPoint()).dotProduct(cutNormal)) <= reach;
    };
    const auto isOnLine = [&](const OxGePoint3d& point) {
        parameter = (point - line.startPoint()).crossProduct(sight).dotProduct(cutNormal) / wayLength;
        return line.clampParam(parameter, reach / wayLength);
    };
    OxGePoint3d* const onArc[] = {&onArc1, &onArc2};
    OxGePoint3d* const onLine[] = {&onLine1, &onLine2};
    for (const double behindStart : turns) {
        if (count == 1 && tangent) break;
        OxGePoint3d point = circlePoint(behindStart);
        isOnLine(point);
        line.clampParam(parameter, std::numeric_limits<double>::infinity());
        const OxGePoint3d lineEnd = line.evalPoint(parameter).project(plane, sight);
        if (!adjustToMeeting(point, lineEnd, isNear, isOnLine)) continue;
        *onArc[count] = point;
        *onLine[count] = line.evalPoint(parameter);
        parameters[count++] = parameter;
    }
    if (count == 2 && parameters[0] > parameters[1]) {
        std::swap(onArc1, onArc2);
        std::swap(onLine1, onLine2);
    }
    return count > 0;
}
