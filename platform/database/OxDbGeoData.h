#pragma once

#include "database/ObjectFields.h"
#include "database/OxDbObject.h"

// The position of a drawing on the earth: the design point, in drawing units, is the same place as the reference point
// in a coordinate system. A drawing has at most one such object, which model space owns.
class OxDbGeoData : public OxDbObject {
public:
    OXRX_DECLARE_MEMBERS(OxDbGeoData);

    // Adds the object to the drawing. Fails with `eAlreadyInDb` if the drawing already has such an object.
    Quarn::ErrorStatus postToDb(OxDbDatabase* drawing);

    OXDB_FIELD(OxGePoint3d, referencePoint, setReferencePoint);
    OXDB_FIELD(OxGePoint3d, designPoint, setDesignPoint);
    OXDB_FIELD(double, seaLevelElevation, setSeaLevelElevation, 0.0);
    OXDB_FIELD(bool, doSeaLevelCorrection, setDoSeaLevelCorrection, false);
    OXDB_FIELD(std::int32_t, scaleEstimationMethod, setScaleEstimationMethod, 1);  // from 1 to 4
    OXDB_FIELD(double, scaleFactor, setScaleFactor, 1.0);
    OXDB_FIELD(double, coordinateProjectionRadius, setCoordinateProjectionRadius, 6367400.0);
    OXDB_FIELD(std::int32_t, coordinateType, setCoordinateType, 1);

public:
    // Returns the direction of north as an angle, measured clockwise from the y-axis: at least 0 and below 2π.
    double northDirection() const;
    Quarn::ErrorStatus setNorthDirectionVector(const OxGeVector2d& direction);
    // Units have the same numbers as in INSUNITS. A new object gets the unit of the drawing to which it is added.
    std::int16_t horizontalUnits() const;
    Quarn::ErrorStatus setHorizontalUnits(std::int16_t units);
    // Returns the code of the coordinate system, which is stored in the drawing itself.
    CString coordinateSystem() const;

    OXDB_FILED_FIELDS;
    OxGeVector2d north_ = OxGeVector2d(0, 1);
    std::int16_t horizontalUnits_ = -1;  // not set yet
};

// Fails with `eKeyNotFound` if the drawing has no such object.
Quarn::ErrorStatus oxdbGetGeoDataObjId(OxDbDatabase* drawing, OxDbObjectId& id);
