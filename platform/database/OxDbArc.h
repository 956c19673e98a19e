#pragma once

#include "database/OxDbCurve.h"

// An arc that runs counter-clockwise around its normal. Angles are measured from the normal's `perpVector`.
class OxDbArc : public OxDbCurve {
public:
    OXRX_DECLARE_MEMBERS(OxDbArc);

    OxDbArc() = default;
    OxDbArc(const OxGePoint3d& center, const OxGeVector3d& normal, double radius, double startAngle, double endAngle)
        : center_(center), normal_(normal), radius_(radius), startAngle_(startAngle), endAngle_(endAngle) {}

    OXDB_FIELD(OxGePoint3d, center, setCenter);
    OXDB_FIELD(OxGeVector3d, normal, setNormal, OxGeVector3d::kZAxis);
    OXDB_FIELD(double, radius, setRadius, 1.0);
    OXDB_FIELD(double, startAngle, setStartAngle, 0.0);
    OXDB_FIELD(double, endAngle, setEndAngle, 0.0);

public:
    Quarn::ErrorStatus eachPiece(const CurvePieceVisitor& visit, bool extended = false) const override;

protected:
    Quarn::ErrorStatus subTransformBy(const OxGeMatrix3d& matrix) override;

    OXDB_FILED_FIELDS;
};

// A circle. It starts in the direction of its normal's `perpVector`, as seen from the centre. Distances along the
// circle may exceed its length.
class OxDbCircle : public OxDbCurve {
public:
    OXRX_DECLARE_MEMBERS(OxDbCircle);

    OxDbCircle() = default;
    OxDbCircle(const OxGePoint3d& center, const OxGeVector3d& normal, double radius)
        : center_(center), normal_(normal), radius_(radius) {}

    OXDB_FIELD(OxGePoint3d, center, setCenter);
    OXDB_FIELD(OxGeVector3d, normal, setNormal, OxGeVector3d::kZAxis);
    OXDB_FIELD(double, radius, setRadius, 1.0);

public:
    Quarn::ErrorStatus getDistAtPoint(const OxGePoint3d& point, double& distance) const override;
    Quarn::ErrorStatus getPointAtDist(double distance, OxGePoint3d& point) const override;
    Quarn::ErrorStatus eachPiece(const CurvePieceVisitor& visit, bool extended = false) const override;

protected:
    Quarn::ErrorStatus subTransformBy(const OxGeMatrix3d& matrix) override;

    OXDB_FILED_FIELDS;
};
