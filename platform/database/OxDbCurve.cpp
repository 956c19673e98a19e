#include "database/OxDbCurve.h"

#include <algorithm>
#include <optional>
#include <vector>

#include "database/OxDbLine.h"
#include "geometry/Reach.h"
#include "runtime/HostRuntime.h"

OXRX_DEFINE_MEMBERS(OxDbCurve)

static const HostClasses classes{{u"OxDbCurve", u"OxDbEntity"}};

namespace {

// Returns the distance along the piece to the point, or no value if the point isn't on the piece.
std::optional<double> distanceAlong(const CurvePiece& piece, const OxGePoint3d& point) {
    double parameter = 0;
    if (const auto* line = std::get_if<OxGeLinearEnt3d>(&piece)) {
        if (!line->isOn(point, parameter)) return {};
        return parameter * line->startToEnd().length();
    }
    const auto& arc = std::get<OxGeCircArc3d>(piece);
    if (!arc.isOn(point, parameter)) return {};
    return (parameter - arc.startAngle()) * arc.radius();
}

double lengthOf(const CurvePiece& piece) {
    if (const auto* line = std::get_if<OxGeLinearEnt3d>(&piece)) return line->startToEnd().length();
    const auto& arc = std::get<OxGeCircArc3d>(piece);
    return (arc.endAngle() - arc.startAngle()) * arc.radius();
}

OxGePoint3d pointAlong(const CurvePiece& piece, double distance) {
    const double length = lengthOf(piece);
    if (length == 0) return startOf(piece);
    if (const auto* line = std::get_if<OxGeLinearEnt3d>(&piece)) return line->evalPoint(distance / length);
    const auto& arc = std::get<OxGeCircArc3d>(piece);
    return arc.evalPoint(arc.startAngle() + distance / arc.radius());
}

// If several points from `first` on are equal, keeps only the first of them. An intersection is found twice if it is at
// the joint of two pieces, or if a curve crosses itself there.
void removeDuplicates(OxArray<OxGePoint3d>& points, int first) {
    if (points.length() - first < 2) return;
    // Sort the points by their position along an oblique line. Curves are rarely perpendicular to it, so usually only
    // equal points become neighbours.
    const OxGeVector3d skew(0.48, 0.6, 0.64);
    std::vector<std::pair<double, int>> places;
    std::vector<bool> isAgain(points.length());
    for (int i = first; i < points.length(); ++i) {
        const double place = (points[i] - OxGePoint3d()).dotProduct(skew);
        if (std::isfinite(place))
            places.emplace_back(place, i);
        else
            isAgain[i] = true;  // the point isn't finite; it comes from a curve without an end
    }
    std::ranges::sort(places);
    for (auto one = places.begin(); one != places.end(); ++one) {
        const double reach = 2 * reachAt(points[one->second], OxGeContext::gTol);
        for (auto other = one + 1; other != places.end() && other->first - one->first <= reach; ++other)
            if (points[one->second].distanceTo(points[other->second]) <= reach)
                isAgain[std::max(one->second, other->second)] = true;
    }
    int kept = first;
    for (int i = first; i < points.length(); ++i)
        if (!isAgain[i]) points[kept++] = points[i];
    points.setLogicalLength(kept);
}

}  // namespace

Quarn::ErrorStatus OxDbCurve::eachPiece(const CurvePieceVisitor&, bool) const {
    return Quarn::eNotImplementedYet;
}

Quarn::ErrorStatus OxDbCurve::getSpline(OxDbCurve*& spline) const {
    spline = nullptr;
    return Quarn::eNotImplementedYet;
}

Quarn::ErrorStatus OxDbCurve::getStartPoint(OxGePoint3d& point) const {
    bool found = false;
    const auto status = eachPiece([&](const CurvePiece& piece) {
        point = startOf(piece);
        found = true;
        return false;
    });
    return status || found ? status : Quarn::eInvalidInput;
}

Quarn::ErrorStatus OxDbCurve::getEndPoint(OxGePoint3d& point) const {
    bool found = false;
    const auto status = eachPiece([&](const CurvePiece& piece) {
        point = endOf(piece);
        return found = true;
    });
    return status || found ? status : Quarn::eInvalidInput;
}

Quarn::ErrorStatus OxDbCurve::getDistAtPoint(const OxGePoint3d& point, double& distance) const {
    bool measurable = true;
    double before = 0;
    std::optional<double> along;
    const auto status = eachPiece([&](const CurvePiece& piece) {
        measurable = !std::holds_alternative<CubicPiece>(piece);
        if (!measurable) return false;
        along = distanceAlong(piece, point);
        if (!along) before += lengthOf(piece);
        return !along;
    });
    if (status || !measurable) return Quarn::eNotImplementedYet;
    if (!along) return Quarn::eInvalidInput;
    distance = before + *along;
    return Quarn::eOk;
}

Quarn::ErrorStatus OxDbCurve::getPointAtDist(double distance, OxGePoint3d& point) const {
    // The distance may come from lengths that the caller has added up, so allow for rounding errors.
    const double slack = OxGeContext::gTol.equalPoint() + 1e-14 * std::abs(distance);
    bool measurable = true;
    double left = distance < 0 && distance >= -slack ? 0 : distance;
    if (left < 0 || !std::isfinite(left)) return Quarn::eInvalidInput;
    std::optional<CurvePiece> reached;
    const auto status = eachPiece([&](const CurvePiece& piece) {
        measurable = !std::holds_alternative<CubicPiece>(piece);
        if (!measurable) return false;
        if (reached) left -= lengthOf(*reached);
        reached = piece;
        return left > lengthOf(piece);
    });
    if (status || !measurable) return Quarn::eNotImplementedYet;
    if (!reached || left > lengthOf(*reached) + slack + reachAt(endOf(*reached), OxGeContext::gTol))
        return Quarn::eInvalidInput;
    point = pointAlong(*reached, std::min(left, lengthOf(*reached)));
    return Quarn::eOk;
}

Quarn::ErrorStatus OxDbCurve::subIntersectWith(const OxDbEntity* other, OxDb::Intersect type, const OxGePlane* plane,
                                               OxArray<OxGePoint3d>& points, std::int64_t thisMarker,
                                               std::int64_t otherMarker) const {
    const auto* otherCurve = dynamic_cast<const OxDbCurve*>(other);
    if (!otherCurve) return OxDbEntity::subIntersectWith(other, type, plane, points, thisMarker, otherMarker);

    const OxGeVector3d* sight = plane ? &plane->normal() : nullptr;
    const int first = points.length();
    Quarn::ErrorStatus result = Quarn::eOk, innerStatus = Quarn::eOk;
    const auto meet = [&](const CurvePiece& mine, const CurvePiece& theirs) {
        result = intersectPieces(mine, theirs, sight, points);
        return !result;
    };
    // Normally, the loop visits the pieces of this curve in order, and for each piece those of the other curve. A line
    // has only one piece. It is therefore used for the outer loop, so that the inner loop can skip pieces that are far
    // from it.
    const bool isLine = dynamic_cast<const OxDbLine*>(other);
    const OxDbCurve &outer = isLine ? *otherCurve : *this, &inner = isLine ? *this : *otherCurve;
    const int extendOuter = isLine ? OxDb::kExtendOther : OxDb::kExtendThis;
    const auto status = outer.eachPiece(
        [&](const CurvePiece& piece) {
            innerStatus = inner.eachPieceNear(
                piece, sight, [&](const CurvePiece& near) { return isLine ? meet(near, piece) : meet(piece, near); },
                type & (OxDb::kExtendBoth ^ extendOuter));
            return !result && !innerStatus;
        },
        type & extendOuter);
    removeDuplicates(points, first);
    return status ? status : innerStatus ? innerStatus : result;
}
