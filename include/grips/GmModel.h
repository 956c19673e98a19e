#pragma once

#include "associative/VyreRelGraph.h"
#include "geometry/OxGeCircArc2d.h"
#include "geometry/OxGePoint3d.h"
#include "grips/GmTypeRegistry.h"

class OxDbDwgFiler;

// The geometric model: layouts as curves that constraints link to each other. These are the interfaces of its objects;
// the classes themselves belong to other modules of the product.

class VyreGmEntity : public VyreObject {
public:
    static VyreGmType type;

    virtual std::uint32_t typeId() const = 0;
    // That of its type's record.
    virtual const VyreGmDispatchRow& dispatchRow() const = 0;
    virtual Quarn::ErrorStatus readFields(OxDbDwgFiler* filer, std::int16_t version) = 0;
    virtual Quarn::ErrorStatus writeFields(OxDbDwgFiler* filer, std::int16_t version) const = 0;
};

class VyreGmCurve : public VyreGmEntity {
public:
    static VyreGmType type;
};

class VyreGmLinearCurve : public VyreGmCurve {
public:
    static VyreGmType type;

    virtual OxGePoint2d startPoint() const = 0;
    virtual OxGePoint2d endPoint() const = 0;
    virtual OxGeVector2d direction() const = 0;  // unit length
    virtual double length() const { return startPoint().distanceTo(endPoint()); }
};

class VyreGmLineSeg : public VyreGmLinearCurve {
public:
    static VyreGmType type;

    // On the line without ends, through both its points or through the first one along the direction. True.
    bool closestPointOnLine(const OxGePoint2d& point, OxGePoint3d& closest) const;
    bool closestPointAlongDirection(const OxGePoint2d& point, OxGePoint3d& closest) const;
};

class VyreGmConicCurve : public VyreGmCurve {
public:
    static VyreGmType type;
};

class VyreGmCircularCurve : public VyreGmConicCurve {
public:
    static VyreGmType type;
};

class VyreGmArcSeg : public VyreGmCircularCurve {
public:
    static VyreGmType type;

    virtual OxGePoint2d center() const = 0;
    virtual double radius() const = 0;
    virtual OxGePoint2d startPoint() const = 0;
    virtual OxGePoint2d endPoint() const = 0;
    // The tangent of a quarter of the sweep.
    virtual double bulge() const = 0;
    virtual bool isFullCircle() const = 0;

    OxGeCircArc2d circularArc2d() const;
    // From an end to where the tangents of both ends meet. 0 for a full circle, and where they don't.
    double tangentLength() const;
};

// --- operations by the types of two objects ---

// Nothing, or false, where there is no method for the pair.
void dispatchApply(VyreGmEntity& a, VyreGmEntity& b);
bool dispatchTest(const VyreGmEntity& a, const VyreGmEntity& b);

// --- filing ---

// Null for a type that can't be made. An unknown type leaves the object as it was.
Quarn::ErrorStatus readGmObject(std::unique_ptr<VyreGmEntity>& object, OxDbDwgFiler* filer, std::int16_t version);
// Writes nothing for null.
Quarn::ErrorStatus writeGmObject(const VyreGmEntity* object, OxDbDwgFiler* filer, std::int16_t version);
