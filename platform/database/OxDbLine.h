/*
 * Declares a straight curve between two points, which hands its geometry to visitors as pieces.
 */
#pragma once

#include "database/OxDbCurve.h"

class OxDbLine : public OxDbCurve {
public:
    OXRX_DECLARE_MEMBERS(OxDbLine);

    OxDbLine() = default;
    /* The normal keeps its default, the z-axis, even if the line isn't perpendicular to it. */
    OxDbLine(const OxGePoint3d& start, const OxGePoint3d& end) : startPoint_(start), endPoint_(end) {}

    OXDB_FIELD(OxGePoint3d, startPoint, setStartPoint);
    OXDB_FIELD(OxGePoint3d, endPoint, setEndPoint);
    OXDB_FIELD(OxGeVector3d, normal, setNormal, OxGeVector3d::kZAxis);

public:
    Quarn::ErrorStatus eachPiece(const CurvePieceVisitor& visit, bool extended = false) const override;

protected:
    Quarn::ErrorStatus subTransformBy(const OxGeMatrix3d& matrix) override;

    OXDB_FILED_FIELDS;
};
