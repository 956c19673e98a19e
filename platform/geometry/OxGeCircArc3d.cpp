#include "geometry/OxGeCircArc3d.h"

#include <algorithm>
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
      startAngle_(startAngle),
      endAngle_(endAngle < startAngle ? startAngle + VyreGeUtils::checkAngle(endAngle - startAngle) : endAngle) {}

OxGeCircArc3d::OxGeCircArc3d(const OxGePoint3d& start, const OxGePoint3d& pointOnArc, const OxGePoint3d& end,
                             const OxGeTol& tol) {
    const OxGeVector3d a = pointOnArc - start, b = end - start;
    const OxGeVector3d across = a.crossProduct(b);
    // Twice the triangle's area by its longest side: its lowest height.
    const double longest = std::max({a.length(), b.length(), (b - a).length()});
    if (across.length() <= longest * tol.equalPoint()) {
        normal_ = OxGeVector3d::kIdentity;
        return;
    }
    const OxGeVector3d toCentre =
        (b * a.lengthSqrd() - a * b.lengthSqrd()).crossProduct(across) / (2 * across.lengthSqrd());
    centre_ = start + toCentre;
    radius_ = toCentre.length();
    normal_ = across / across.length();
    reference_ = toCentre / -radius_;
    endAngle_ = reference_.angleTo(end - centre_, normal_);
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
    return centre_ + x * cosine + y * sine;
}

double OxGeCircArc3d::paramOf(const OxGePoint3d& point) const {
    const OxGeVector3d way = point - centre_;
    const double x = way.dotProduct(reference_), y = way.dotProduct(normal_.crossProduct(reference_));
    if (std::hypot(x, y) <= reachAt(point, OxGeContext::gTol)) return startAngle_;

    const double sweep = endAngle_ - startAngle_;
    const double fromStart = VyreGeUtils::checkAngle(std::atan2(y, x) - startAngle_);
    if (fromStart <= sweep) return startAngle_ + fromStart;
    return fromStart - sweep < fullTurn - fromStart ? endAngle_ : startAngle_;
}

bool OxGeCircArc3d::intersectWith(const OxGeLinearEnt3d& line, int& count, OxGePoint3d& p1, OxGePoint3d& p2,
                                  const OxGeTol& tol) const {
    count = 0;
    const OxGePlane plane = getPlane();
    const OxGeVector3d way = line.endPoint() - line.startPoint();
    if (way.length() <= tol.equalPoint()) return false;

    if (way.isPerpendicularTo(normal_, tol)) {
        if (!plane.isOn(line.pointOnLine(), tol)) return false;
        OxGePoint3d onLine1, onLine2;
        return projIntersectWith(line, normal_, count, p1, p2, onLine1, onLine2, tol);
    }
    // The line pierces the plane: only that point can lie on the arc.
    double parameter = (centre_ - line.startPoint()).dotProduct(normal_) / way.dotProduct(normal_);
    if (!line.clampParam(parameter, reachAt(centre_, tol) / way.length())) return false;
    const OxGePoint3d pierced = line.evalPoint(parameter);
    if (!isOn(pierced, tol)) return false;
    p1 = closestPointTo(pierced);
    count = 1;
    return true;
}

bool OxGeCircArc3d::projIntersectWith(const OxGeLinearEnt3d& line, const OxGeVector3d& direction, int& count,
                                      OxGePoint3d& onArc1, OxGePoint3d& onArc2, OxGePoint3d& onLine1,
                                      OxGePoint3d& onLine2, const OxGeTol& tol) const {
    count = 0;
    const OxGeVector3d sight = direction.normal(tol);
    const OxGeVector3d way = line.endPoint() - line.startPoint();
    // The plane through the line and along the sight cuts the circle where the two seem to meet.
    const OxGeVector3d cut = way.crossProduct(sight);
    const double wayLength = cut.length();  // as seen along the direction
    if (sight.isZeroLength(tol) || wayLength <= tol.equalPoint()) return false;
    const OxGeVector3d cutNormal = cut / wayLength;
    const OxGeVector3d towards = cutNormal - normal_ * cutNormal.dotProduct(normal_);
    const double tilt = towards.length();
    if (tilt <= tol.equalVector()) return false;

    const double reach = reachAt(centre_, tol);
    const double distance = (line.startPoint() - centre_).dotProduct(cutNormal) / tilt;
    if (std::abs(distance) > radius_ + reach) return false;
    const bool tangent = std::abs(distance) >= radius_ - reach;
    const OxGePoint3d middle = centre_ + towards * (distance / tilt);
    const OxGeVector3d half =
        normal_.crossProduct(towards / tilt) * (tangent ? 0 : std::sqrt(radius_ * radius_ - distance * distance));

    double parameters[2];
    OxGePoint3d* const onArc[] = {&onArc1, &onArc2};
    OxGePoint3d* const onLine[] = {&onLine1, &onLine2};
    for (const OxGePoint3d& point : {middle - half, middle + half}) {
        if (count == 1 && tangent) break;
        double parameter = (point - line.startPoint()).crossProduct(sight).dotProduct(cutNormal) / wayLength;
        if (!isOn(point, tol) || !line.clampParam(parameter, reach / wayLength)) continue;
        *onArc[count] = closestPointTo(point);
        *onLine[count] = line.evalPoint(parameter);
        parameters[count++] = parameter;
    }
    if (count == 2 && parameters[0] > parameters[1]) {
        std::swap(onArc1, onArc2);
        std::swap(onLine1, onLine2);
    }
    return count > 0;
}
