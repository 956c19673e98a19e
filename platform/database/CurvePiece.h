#pragma once

#include <algorithm>
#include <cmath>
#include <functional>
#include <variant>

#include "geometry/OxArray.h"
#include "geometry/OxGeCircArc3d.h"
#include "geometry/OxGeLineSeg3d.h"
#include "runtime/ErrorStatus.h"

// A polynomial of at most the third degree between its first and its last point.
struct CubicPiece {
    OxGePoint3d points[4];  // Bézier's control points
    OxGePoint3d evalPoint(double parameter) const;
};

// Curve entities are chains of these, and all that they measure and where they meet comes from the chain.
using CurvePiece = std::variant<OxGeLinearEnt3d, OxGeCircArc3d, CubicPiece>;

// Called with the pieces in order, until it answers false.
using CurvePieceVisitor = std::function<bool(const CurvePiece&)>;

OxGePoint3d startOf(const CurvePiece& piece);
OxGePoint3d endOf(const CurvePiece& piece);

// The piece without its ends: a straight one as a ray or a line, an arc as a full circle.
CurvePiece extendedPiece(const CurvePiece& piece, bool atStart, bool atEnd);

// Visits the pieces of an open or closed chain. An extended one goes on at its first and its last piece. Others are
// left out where `isFar(i)` says so.
template <class PieceAt, class IsFar>
void visitChain(std::size_t count, bool extended, PieceAt&& pieceAt, const CurvePieceVisitor& visit, IsFar&& isFar) {
    for (std::size_t i = 0; i < count; ++i) {
        const bool first = i == 0, last = i + 1 == count, isExtended = extended && (first || last);
        if (!isExtended && isFar(i)) continue;
        const CurvePiece piece = pieceAt(i);
        if (!visit(isExtended ? extendedPiece(piece, first, last) : piece)) return;
    }
}
template <class PieceAt>
void visitChain(std::size_t count, bool extended, PieceAt&& pieceAt, const CurvePieceVisitor& visit) {
    visitChain(count, extended, pieceAt, visit, [](std::size_t) { return false; });
}

// The two sides of a line, as seen along a direction. Most segments lie on one of them, which is told much faster than
// where they would meet the line.
class SidesOfLine {
public:
    // An extended line is only as exact as its two points: the further from them, the more room it needs.
    SidesOfLine(const OxGePoint3d& start, const OxGePoint3d& end, bool isExtended, const OxGeVector3d& sight);
    // Whether nothing between the points can count as touching the line.
    bool haveOnOneSide(const OxGePoint3d& a, const OxGePoint3d& b) const {
        const double atA = (a - start_).dotProduct(across_), atB = (b - start_).dotProduct(across_);
        if (!(atA > room_ && atB > room_) && !(atA < -room_ && atB < -room_)) return false;
        return !spread_ || std::min(std::abs(atA), std::abs(atB)) >
                               room_ + spread_ * std::max(a.distanceTo(start_), b.distanceTo(start_));
    }

private:
    OxGePoint3d start_;
    OxGeVector3d across_;  // zero for a line that is seen as a point: then nothing is on one side
    double room_;
    double spread_;  // more room for each unit of the way; 0 for a line that ends
};

// Appends the points of `a` where it meets `b`: in space, or as seen along `sight`. 1 for pairs that nobody can
// intersect: a cubic meets straight pieces only.
Quarn::ErrorStatus intersectPieces(const CurvePiece& a, const CurvePiece& b, const OxGeVector3d* sight,
                                   OxArray<OxGePoint3d>& points);
