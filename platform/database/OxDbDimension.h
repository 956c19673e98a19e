#pragma once

#include "database/OxDbEntity.h"

// A dimension between two points. Such dimensions are shown while a grip is dragged.
class OxDbDimension : public OxDbEntity {
public:
    OXRX_DECLARE_MEMBERS(OxDbDimension);

    OXDB_FIELD(OxGePoint3d, xLine1Point, setXLine1Point);
    OXDB_FIELD(OxGePoint3d, xLine2Point, setXLine2Point);
    OXDB_FIELD(OxGeVector3d, normal, setNormal, OxGeVector3d::kZAxis);
    OXDB_FIELD(double, elevation, setElevation, 0.0);
    // Two display flags that the dragging code always sets together.
    OXDB_FIELD(bool, displayFlag1, setDisplayFlag1, false);
    OXDB_FIELD(bool, displayFlag2, setDisplayFlag2, false);
    OXDB_FIELD(CString, dimensionText, setDimensionText);  // shown instead of the measured value

public:
    virtual double measurement() const = 0;

    OXDB_FILED_FIELDS;
};

// The distance between two points.
class OxDbAlignedDimension : public OxDbDimension {
public:
    OXRX_DECLARE_MEMBERS(OxDbAlignedDimension);

    OXDB_FIELD(OxGePoint3d, dimLinePoint, setDimLinePoint);

public:
    double measurement() const override;

protected:
    bool subWorldDraw(OxGiWorldDraw* draw) override;
    Quarn::ErrorStatus subTransformBy(const OxGeMatrix3d& matrix) override;

    OXDB_FILED_FIELDS;
};

// The angle from the first line to the second one, on the side of the arc point.
class OxDb3PointAngularDimension : public OxDbDimension {
public:
    OXRX_DECLARE_MEMBERS(OxDb3PointAngularDimension);

    OXDB_FIELD(OxGePoint3d, centerPoint, setCenterPoint);
    OXDB_FIELD(OxGePoint3d, arcPoint, setArcPoint);

public:
    double measurement() const override;

protected:
    bool subWorldDraw(OxGiWorldDraw* draw) override;
    Quarn::ErrorStatus subTransformBy(const OxGeMatrix3d& matrix) override;

    OXDB_FILED_FIELDS;
};
