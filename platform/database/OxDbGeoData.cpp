/*
 * Places a drawing on the earth by means of one object, which model space owns and the drawing's
 * header refers to. postToDb makes this link once, and oxdbGetGeoDataObjId looks it up. The
 * setters here check their input before they ask for write access, so a refused value changes
 * nothing.
 */
#include "database/OxDbGeoData.h"

#include "database/OxDbDatabase.h"
#include "geometry/VyreGeUtils.h"
#include "runtime/HostRuntime.h"

OXRX_DEFINE_MEMBERS(OxDbGeoData)

static const HostClasses classes{{u"OxDbGeoData", u"OxDbObject", oxrxCreate<OxDbGeoData>}};

OXDB_DEFINE_FILING(OxDbGeoData, OxDbObject, record(referencePoint_), record(designPoint_), record(seaLevelElevation_),
                   record(doSeaLevelCorrection_), record(scaleEstimationMethod_), record(scaleFactor_),
                   record(coordinateProjectionRadius_), record(coordinateType_), record(north_),
                   record(horizontalUnits_))

Quarn::ErrorStatus OxDbGeoData::postToDb(OxDbDatabase* drawing) {
    if (!drawing) return Quarn::eNoDatabase;
    OxDbObjectId id;
    // The lookup returns an error if there is no usable object, so success here means that the
    // place is taken. An erased object doesn't count.
    if (!oxdbGetGeoDataObjId(drawing, id)) return Quarn::eAlreadyInDb;
    if (const auto status = setOwnerId(drawing->modelSpaceId())) return status;
    drawing->recordHeaderForUndo();  // done first, because nothing may fail after the object has been added
    if (const auto status = drawing->addOxDbObject(id, this)) return status;
    // A unit that the caller has already set, even 0, is kept.
    if (horizontalUnits_ < 0) horizontalUnits_ = drawing->insunits();
    drawing->header().geoDataId = id;
    return Quarn::eOk;
}

double OxDbGeoData::northDirection() const {
    assertReadEnabled();
    // With x as the first argument, the angle runs clockwise from the y-axis: (1, 0) gives π/2,
    // and (-1, 0) gives -π/2, which becomes 3π/2.
    return VyreGeUtils::checkAngle(std::atan2(north_.x, north_.y));
}

Quarn::ErrorStatus OxDbGeoData::setNorthDirectionVector(const OxGeVector2d& direction) {
    if (direction.isZeroLength()) return Quarn::eInvalidInput;
    assertWriteEnabled();
    north_ = direction;
    return Quarn::eOk;
}

std::int16_t OxDbGeoData::horizontalUnits() const {
    assertReadEnabled();
    return horizontalUnits_ < 0 ? 0 : horizontalUnits_;
}

Quarn::ErrorStatus OxDbGeoData::setHorizontalUnits(std::int16_t units) {
    // Negative values are reserved for a unit that isn't set yet.
    if (units < 0) return Quarn::eInvalidInput;
    assertWriteEnabled();
    horizontalUnits_ = units;
    return Quarn::eOk;
}

CString OxDbGeoData::coordinateSystem() const {
    assertReadEnabled();
    return database() ? database()->getMapCoordinateSystem() : CString();
}

Quarn::ErrorStatus oxdbGetGeoDataObjId(OxDbDatabase* drawing, OxDbObjectId& id) {
    id = drawing ? drawing->geoDataId() : OxDbObjectId();
    if (!id.isNull() && !id.isErased() && id.objectClass()) return Quarn::eOk;
    // An erased object's id must not reach the caller after a failure.
    id.setNull();
    return Quarn::eKeyNotFound;
}
