#pragma once

#include "database/CurvePiece.h"
#include "database/OxDbEntity.h"

// An entity that runs from one point to another.
//
// A derived class only has to describe itself as a chain of pieces (`eachPiece`) to get all measurements and
// intersections. If it doesn't, these functions return `eNotImplementedYet`, unless the class overrides them.
class OxDbCurve : public OxDbEntity {
public:
    OXRX_DECLARE_MEMBERS(OxDbCurve);

    virtual Quarn::ErrorStatus getStartPoint(OxGePoint3d& point) const;
    virtual Quarn::ErrorStatus getEndPoint(OxGePoint3d& point) const;
    // Distances are measured along the curve from its start. Both functions fail with `eInvalidInput` if the point
    // isn't on the curve or the distance is beyond its ends.
    virtual Quarn::ErrorStatus getDistAtPoint(const OxGePoint3d& point, double& distance) const;
    virtual Quarn::ErrorStatus getPointAtDist(double distance, OxGePoint3d& point) const;
    // Creates a spline with the same shape. The caller deletes it.
    virtual Quarn::ErrorStatus getSpline(OxDbCurve*& spline) const;

    // Calls `visit` for each piece in order. An extended curve continues beyond its open ends: straight pieces are
    // extended without limit, and arcs become full circles.
    virtual Quarn::ErrorStatus eachPiece(const CurvePieceVisitor& visit, bool extended = false) const;
    // Does the same, but may skip pieces that can't intersect `other`. For `sight`, see `intersectPieces`.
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
