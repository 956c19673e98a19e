#pragma once

#include "database/CurvePiece.h"
#include "database/OxDbEntity.h"

// An entity that runs from one point to another.
//
// A class that describes itself as a chain of pieces gets its measuring and its intersections from here. Others answer
// 1, unless they bring their own.
class OxDbCurve : public OxDbEntity {
public:
    OXRX_DECLARE_MEMBERS(OxDbCurve);

    virtual Quarn::ErrorStatus getStartPoint(OxGePoint3d& point) const;
    virtual Quarn::ErrorStatus getEndPoint(OxGePoint3d& point) const;
    // Along the curve from its start. `eInvalidInput` for a point that isn't on it, and for a distance beyond its ends.
    virtual Quarn::ErrorStatus getDistAtPoint(const OxGePoint3d& point, double& distance) const;
    virtual Quarn::ErrorStatus getPointAtDist(double distance, OxGePoint3d& point) const;
    // The same curve as a spline, which the caller deletes.
    virtual Quarn::ErrorStatus getSpline(OxDbCurve*& spline) const;

    // Calls `visit` with the pieces in order. An extended curve goes on at its open ends: straight pieces without end,
    // arcs as full circles.
    virtual Quarn::ErrorStatus eachPiece(const CurvePieceVisitor& visit, bool extended = false) const;
    // The same, but pieces that surely don't meet `other` may be left out. `sight` as for `intersectPieces`.
    virtual Quarn::ErrorStatus eachPieceNear(const CurvePiece& /*other*/, const OxGeVector3d* /*sight*/,
                                             const CurvePieceVisitor& visit, bool extended) const {
        return eachPiece(visit, extended);
    }

protected:
    bool subWorldDraw(OxGiWorldDraw* draw) override;
    Quarn::ErrorStatus subIntersectWith(const OxDbEntity* other, OxDb::Intersect type, const OxGePlane* plane,
                                        OxArray<OxGePoint3d>& points, std::int64_t thisMarker,
                                        std::int64_t otherMarker) const override;
};
