#pragma once

#include "associative/VyreRelGraph.h"
#include "geometry/OxGeCircArc2d.h"
#include "geometry/OxGePoint3d.h"
#include "grips/GmTypeRegistry.h"

class OxDbDwgFiler;

// The geometric model describes a layout as a series of lines and arcs, whose shapes are defined by constraints. This
// header defines the interfaces of the lines and arcs. Other modules of the product implement them.

class VyreGmEntity : public VyreObject {
public:
    static VyreGmType type;

    virtual std::uint32_t typeId() const = 0;
    // Returns the operations that are registered for objects of this type (see GmTypeRegistry.h).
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

    // Sets `closest` to the point nearest to `point` on the infinite line through both ends. Always returns true.
    bool closestPointOnLine(const OxGePoint2d& point, OxGePoint3d& closest) const;
    // Sets `closest` to the point nearest to `point` on the infinite line through the start point along `direction()`.
    // Always returns true.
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
    // Returns the tangent of a quarter of the arc's angle. It is negative if the arc runs clockwise.
    virtual double bulge() const = 0;
    virtual bool isFullCircle() const = 0;

    OxGeCircArc2d circularArc2d() const;
    // Returns the distance from an end of the arc to the point where the tangents at both ends meet. Returns 0 for a
    // full circle, and for half a circle, whose tangents are parallel.
    double tangentLength() const;
};

// --- operations that depend on the types of two objects ---

// Call the operation that is registered for the types of `a` and `b`. If there is no such operation, `dispatchApply`
// does nothing and `dispatchTest` returns false.
void dispatchApply(VyreGmEntity& a, VyreGmEntity& b);
bool dispatchTest(const VyreGmEntity& a, const VyreGmEntity& b);

// --- filing ---

// Reads the type of an object, then creates the object and reads its fields. Sets `object` to null if objects of this
// type can't be created. Leaves `object` unchanged if the type is unknown.
Quarn::ErrorStatus readGmObject(std::unique_ptr<VyreGmEntity>& object, OxDbDwgFiler* filer, std::int16_t version);
// Writes the type and the fields of an object. Writes nothing if `object` is null.
Quarn::ErrorStatus writeGmObject(const VyreGmEntity* object, OxDbDwgFiler* filer, std::int16_t version);
