#pragma once

#include "associative/VyreRelGraph.h"
#include "geometry/OxGeCircArc2d.h"
#include "geometry/OxGePoint3d.h"
#include "grips/GmTypeRegistry.h"

class OxDbDwgFiler;

// The geometric model describes layouts as curves that are linked by constraints. This header defines the interfaces of
// its objects. Other modules of the product implement them.

class VyreGmEntity : public VyreObject {
public:
    static VyreGmType type;

    virtual std::uint32_t typeId() const = 0;
    // Returns the operations that are registered for the object's type.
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

    // Set `closest` to the point nearest to `point` on the infinite line through both ends, or through the start point
    // along `direction()`. Always return true.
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
    // Returns the tangent of a quarter of the arc's angle.
    virtual double bulge() const = 0;
    virtual bool isFullCircle() const = 0;

    OxGeCircArc2d circularArc2d() const;
    // Returns the distance from an end of the arc to the point where the tangents at both ends meet. Returns 0 for a
    // full circle, and for half a circle, whose tangents are parallel.
    double tangentLength() const;
};

// --- operations that depend on the types of two objects ---

// Call the operation that is registered for the two types. If there is none, `dispatchApply` does nothing and
// `dispatchTest` returns false.
void dispatchApply(VyreGmEntity& a, VyreGmEntity& b);
bool dispatchTest(const VyreGmEntity& a, const VyreGmEntity& b);

// --- filing ---

// Sets `object` to null if its type can't be created. Leaves it unchanged if the type is unknown.
Quarn::ErrorStatus readGmObject(std::unique_ptr<VyreGmEntity>& object, OxDbDwgFiler* filer, std::int16_t version);
// Writes nothing if `object` is null.
Quarn::ErrorStatus writeGmObject(const VyreGmEntity* object, OxDbDwgFiler* filer, std::int16_t version);
