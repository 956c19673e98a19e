#pragma once

#include "geometry/OxGeMatrix3d.h"

class KivImpObj;

// The place of an entity: an origin and three axes of unit length. The default is the world coordinate system.
//
// The implementation of an entity (KivImpObj.h) has its place as a member, and sets `ownerLink` to itself. Each setter
// first calls `assertWriteEnabled` of `ownerLink`, which also records undo. If `ownerLink` is null, setters check and
// record nothing.
class KivCoordinateSystem {
public:
    explicit KivCoordinateSystem(KivImpObj* owner) : ownerLink(owner) {}

    const OxGePoint3d& origin() const { return origin_; }
    const OxGeVector3d& xAxis() const { return xAxis_; }
    const OxGeVector3d& yAxis() const { return yAxis_; }
    const OxGeVector3d& zAxis() const { return zAxis_; }
    // Returns false if a coordinate isn't finite, or if the axes lie in one plane.
    bool isValid() const;
    OxGeMatrix3d matrix() const { return OxGeMatrix3d().setCoordSystem(origin_, xAxis_, yAxis_, zAxis_); }

    void setOrigin(const OxGePoint3d& origin) { set(origin, xAxis_, yAxis_, zAxis_); }
    void setXAxis(const OxGeVector3d& axis) { set(origin_, axis, yAxis_, zAxis_); }
    void setYAxis(const OxGeVector3d& axis) { set(origin_, xAxis_, axis, zAxis_); }
    void setZAxis(const OxGeVector3d& axis) { set(origin_, xAxis_, yAxis_, axis); }
    void set(const OxGePoint3d& origin, const OxGeVector3d& xAxis, const OxGeVector3d& yAxis,
             const OxGeVector3d& zAxis);
    // Gives all axes unit length, so that any scaling in the matrix is lost.
    void setMatrix(const OxGeMatrix3d& matrix);
    // Never calls `assertWriteEnabled`. For field readers and copies. The values are copied, because they may be those
    // of this place.
    void setRaw(OxGePoint3d origin, OxGeVector3d xAxis, OxGeVector3d yAxis, OxGeVector3d zAxis);

    KivImpObj* ownerLink;
    // Whether the anchor must be applied again, because an object that the entity follows has changed.
    bool updatePending = false;

private:
    OxGePoint3d origin_;
    OxGeVector3d xAxis_ = OxGeVector3d::kXAxis, yAxis_ = OxGeVector3d::kYAxis, zAxis_ = OxGeVector3d::kZAxis;
};
