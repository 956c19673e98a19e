#pragma once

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

// Visits the pieces of an open or closed chain. An extended one goes on at its first and its last piece.
template <class PieceAt>
void visitChain(std::size_t count, bool extended, PieceAt&& pieceAt, const CurvePieceVisitor& visit) {
    for (std::size_t i = 0; i < count; ++i) {
        const bool first = i == 0, last = i + 1 == count;
        const CurvePiece piece = pieceAt(i);
        if (!visit(extended && (first || last) ? extendedPiece(piece, first, last) : piece)) return;
    }
}

// Appends the points of `a` where it meets `b`: in space, or as seen along `sight`. 1 for pairs that nobody can
// intersect: a cubic meets straight pieces only.
Quarn::ErrorStatus intersectPieces(const CurvePiece& a, const CurvePiece& b, const OxGeVector3d* sight,
                                   OxArray<OxGePoint3d>& points);
