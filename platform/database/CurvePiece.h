#pragma once

#include <algorithm>
#include <cmath>
#include <functional>
#include <variant>

#include "geometry/OxArray.h"
#include "geometry/OxGeCircArc3d.h"
#include "geometry/OxGeLineSeg3d.h"
#include "runtime/ErrorStatus.h"

// A polynomial curve of degree 3 or lower.
struct CubicPiece {
    OxGePoint3d points[4];  // Bézier control points
    OxGePoint3d evalPoint(double parameter) const;
};

// A straight piece, an arc or a polynomial. Curve entities consist of a chain of such pieces. Lengths, points and
// intersections are computed from the chain.
using CurvePiece = std::variant<OxGeLinearEnt3d, OxGeCircArc3d, CubicPiece>;

// Called for each piece in order. Returning false ends the walk.
using CurvePieceVisitor = std::function<bool(const CurvePiece&)>;

OxGePoint3d startOf(const CurvePiece& piece);
OxGePoint3d endOf(const CurvePiece& piece);

// Extends a piece without limit at the given ends: a straight piece becomes a ray or a line, an arc becomes a full
// circle. Polynomials are returned unchanged.
CurvePiece extendedPiece(const CurvePiece& piece, bool atStart, bool atEnd);

// Visits the pieces of an open or closed chain. If `extended` is set, the first and the last piece are extended beyond
// the ends of the chain. Other pieces are skipped if `isFar(i)` returns true.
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

// Tests quickly whether a segment lies entirely on one side of a line, as seen along a direction. Such a segment can't
// touch the line, so there is no need to compute an intersection, which is much slower.
class SidesOfLine {
public:
    // An extended line is less exact the further one is from its two points, so the tolerance increases with the
    // distance.
    SidesOfLine(const OxGePoint3d& start, const OxGePoint3d& end, bool isExtended, const OxGeVector3d& sight);
    // Returns true if the segment between the points is too far from the line to touch it.
    bool areOnSameSide(const OxGePoint3d& a, const OxGePoint3d& b) const {
        const double atA = (a - start_).dotProduct(across_), atB = (b - start_).dotProduct(across_);
        if (!(atA > room_ && atB > room_) && !(atA < -room_ && atB < -room_)) return false;
        return !spread_ || std::min(std::abs(atA), std::abs(atB)) >
                               room_ + spread_ * std::max(a.distanceTo(start_), b.distanceTo(start_));
    }

private:
    OxGePoint3d start_;
    OxGeVector3d across_;  // zero if the line is seen as a point; then no segment is on one side
    double room_;
    double spread_;  // additional tolerance for each unit of distance; 0 if the line isn't extended
};

// Appends the intersections of two pieces, as points of `a`. If `sight` isn't null, the pieces only need to cross as
// seen along that direction. Returns `eNotImplementedYet` for unsupported pairs: a polynomial, for example, can only be
// intersected with straight pieces.
Quarn::ErrorStatus intersectPieces(const CurvePiece& a, const CurvePiece& b, const OxGeVector3d* sight,
                                   OxArray<OxGePoint3d>& points);
