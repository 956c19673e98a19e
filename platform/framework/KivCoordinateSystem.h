#pragma once

#include "geometry/OxGeMatrix3d.h"

class KivImpObj;

// The place of an entity: an origin and three axes of unit length, at first those of the world.
//
// An implementation holds it by value. Each setter first asks that owner for write access with undo; without an owner
// link nothing is asked.
class KivCoordinateSystem {
public:
    explicit KivCoordinateSystem(KivImpObj* owner) : ownerLink(owner) {}

    const OxGePoint3d& origin() const { return origin_; }
    const OxGeVector3d& xAxis() const { return xAxis_; }
    const OxGeVector3d& yAxis() const { return yAxis_; }
    const OxGeVector3d& zAxis() const { return zAxis_; }
    // False for a point or axes that aren't numbers, and for axes that lie in one plane.
    bool isValid() const;
    OxGeMatrix3d matrix() const { return OxGeMatrix3d().setCoordSystem(origin_, xAxis_, yAxis_, zAxis_); }

    void setOrigin(const OxGePoint3d& origin) { set(origin, xAxis_, yAxis_, zAxis_); }
    void setXAxis(const OxGeVector3d& axis) { set(origin_, axis, yAxis_, zAxis_); }
    void setYAxis(const OxGeVector3d& axis) { set(origin_, xAxis_, axis, zAxis_); }
    void setZAxis(const OxGeVector3d& axis) { set(origin_, xAxis_, yAxis_, axis); }
    void set(const OxGePoint3d& origin, const OxGeVector3d& xAxis, const OxGeVector3d& yAxis,
             const OxGeVector3d& zAxis);
    // Scaling gets lost.
    void setMatrix(const OxGeMatrix3d& matrix);
    // For field readers and copies: never asks.
    void setRaw(const OxGePoint3d& origin, const OxGeVector3d& xAxis, const OxGeVector3d& yAxis,
                const OxGeVector3d& zAxis);

    KivImpObj* ownerLink;
    // What it follows has changed; the anchor must be applied again.
    bool updatePending = false;

private:
    OxGePoint3d origin_;
    OxGeVector3d xAxis_ = OxGeVector3d::kXAxis, yAxis_ = OxGeVector3d::kYAxis, zAxis_ = OxGeVector3d::kZAxis;
};
