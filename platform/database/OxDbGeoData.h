#pragma once

#include "database/ObjectFields.h"
#include "database/OxDbObject.h"

// Where a drawing lies on the earth: its design point in drawing units is the reference point of a coordinate system.
// A drawing has one at most, bound to its model space.
class OxDbGeoData : public OxDbObject {
public:
    OXRX_DECLARE_MEMBERS(OxDbGeoData);

    // Enters the object in the drawing; `eAlreadyInDb` when there is one already.
    Quarn::ErrorStatus postToDb(OxDbDatabase* drawing);

    OXDB_FIELD(OxGePoint3d, referencePoint, setReferencePoint);
    OXDB_FIELD(OxGePoint3d, designPoint, setDesignPoint);
    OXDB_FIELD(double, seaLevelElevation, setSeaLevelElevation, 0.0);
    OXDB_FIELD(bool, doSeaLevelCorrection, setDoSeaLevelCorrection, false);
    OXDB_FIELD(std::int32_t, scaleEstimationMethod, setScaleEstimationMethod, 1);  // 1 to 4
    OXDB_FIELD(double, scaleFactor, setScaleFactor, 1.0);
    OXDB_FIELD(double, coordinateProjectionRadius, setCoordinateProjectionRadius, 6367400.0);
    OXDB_FIELD(std::int32_t, coordinateType, setCoordinateType, 1);

public:
    // Radians, at least 0 and below 2π: the angle whose sine and cosine the vector holds.
    double northDirection() const;
    Quarn::ErrorStatus setNorthDirectionVector(const OxGeVector2d& direction);
    // As INSUNITS; a new object takes the drawing's.
    std::int16_t horizontalUnits() const;
    Quarn::ErrorStatus setHorizontalUnits(std::int16_t units);
    // The code of the drawing's coordinate system: it belongs to the drawing itself.
    CString coordinateSystem() const;

    OXDB_FILED_FIELDS;
    OxGeVector2d north_ = OxGeVector2d(0, 1);
    std::int16_t horizontalUnits_ = -1;  // not set yet
};

// 0, or `eKeyNotFound` when the drawing has none.
Quarn::ErrorStatus oxdbGetGeoDataObjId(OxDbDatabase* drawing, OxDbObjectId& id);
