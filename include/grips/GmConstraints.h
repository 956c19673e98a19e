#pragma once

#include "geometry/OxGeMatrix2d.h"
#include "grips/GmModel.h"

// Defines the shape of one curve in a layout (see GmModel.h), for example by a point through which an arc must pass.
class VyreGmConstraint : public VyreObject {
public:
    enum Kind : std::int32_t { kFixedLine = 0, kPassPoint = 1, kRadius = 2, kFreeArc = 3 };

    virtual std::unique_ptr<VyreGmConstraint> clone() const = 0;
    // Copies the data of `other`. Does nothing if `other` is of another class.
    virtual void copyFrom(const VyreGmConstraint& other) = 0;
    // Returns the same address for all constraints. Use `constraintKind` to distinguish them.
    virtual const void* kindToken() const { return relGraphEntryAddress(); }
    virtual void reserved4() {}
    virtual void reserved5() {}
    virtual void reserved6() {}
    virtual void transformBy(const OxGeMatrix2d& /*matrix*/) {}
    virtual std::int32_t constraintKind() const = 0;
    virtual Quarn::ErrorStatus dwgInFields(OxDbDwgFiler*) { return Quarn::eOk; }
    virtual Quarn::ErrorStatus dwgOutFields(OxDbDwgFiler*) const { return Quarn::eOk; }
};

// Implements `clone` and `copyFrom` for the class `Constraint`, which must have a copy constructor and an assignment
// operator.
template <class Constraint, class Base>
class VyreGmCopyable : public Base {
public:
    std::unique_ptr<VyreGmConstraint> clone() const override { return std::make_unique<Constraint>(self()); }
    void copyFrom(const VyreGmConstraint& other) override {
        if (const auto* const same = dynamic_cast<const Constraint*>(&other)) static_cast<Constraint&>(*this) = *same;
    }

private:
    const Constraint& self() const { return static_cast<const Constraint&>(*this); }
};

// A constraint that defines an arc, by a radius or by a point through which the arc passes. If the constraint has no
// radius, the functions for the radius return false. If it has no such point, the functions for the point return false.
class VyreGmArcConstraint : public VyreGmConstraint {
public:
    // Sets `bulge` to the bulge of the arc from `start` to `end`. Returns false if there is no such arc.
    // `VyreGmFreeArcPassPtConstraint` ignores the given ends: it finds the ends of the arc itself, and sets `start` and
    // `end` to them.
    virtual bool arcBulge(OxGePoint2d& start, OxGePoint2d& end, double& bulge) const = 0;
    virtual bool setPassPoint(const OxGePoint2d& /*point*/) { return false; }
    virtual bool hasPassPoint() const { return false; }
    virtual bool getPassPoint(OxGePoint2d& /*point*/) const { return false; }
    virtual bool setRadius(double /*radius*/, bool /*isClockwise*/) { return false; }
    virtual bool hasRadius() const { return false; }
    virtual bool getRadius(double& /*radius*/, bool& /*isClockwise*/) const { return false; }
};

// An arc through a given point.
class VyrePGPassPtConstraint : public VyreGmCopyable<VyrePGPassPtConstraint, VyreGmArcConstraint> {
public:
    VyrePGPassPtConstraint() = default;
    explicit VyrePGPassPtConstraint(const OxGePoint2d& point) : point_(point) {}

    void transformBy(const OxGeMatrix2d& matrix) override { point_ = matrix * point_; }
    std::int32_t constraintKind() const override { return kPassPoint; }
    Quarn::ErrorStatus dwgInFields(OxDbDwgFiler* filer) override;
    Quarn::ErrorStatus dwgOutFields(OxDbDwgFiler* filer) const override;
    bool arcBulge(OxGePoint2d& start, OxGePoint2d& end, double& bulge) const override;
    bool setPassPoint(const OxGePoint2d& point) override { return point_ = point, true; }
    bool hasPassPoint() const override { return true; }
    bool getPassPoint(OxGePoint2d& point) const override { return point = point_, true; }

private:
    OxGePoint2d point_;
};

// An arc with a given radius. The arc is never longer than half a circle.
class VyrePGRadiusConstraint : public VyreGmCopyable<VyrePGRadiusConstraint, VyreGmArcConstraint> {
public:
    VyrePGRadiusConstraint() = default;
    VyrePGRadiusConstraint(double radius, bool isClockwise) : radius_(radius), isClockwise_(isClockwise) {}

    std::int32_t constraintKind() const override { return kRadius; }
    Quarn::ErrorStatus dwgInFields(OxDbDwgFiler* filer) override;
    Quarn::ErrorStatus dwgOutFields(OxDbDwgFiler* filer) const override;
    bool arcBulge(OxGePoint2d& start, OxGePoint2d& end, double& bulge) const override;
    bool setRadius(double radius, bool isClockwise) override;
    bool hasRadius() const override { return true; }
    bool getRadius(double& radius, bool& isClockwise) const override;

private:
    double radius_ = 0;
    bool isClockwise_ = false;
};

// An arc that passes through a point and is tangent to two lines: the one before the arc and the one after it. This
// constraint can't be stored in a drawing, so reading and writing return `eNotImplementedYet`.
class VyreGmFreeArcPassPtConstraint : public VyreGmCopyable<VyreGmFreeArcPassPtConstraint, VyreGmArcConstraint> {
public:
    VyreGmFreeArcPassPtConstraint(VyreRelNode& incoming, VyreRelNode& outgoing, const OxGePoint2d& point)
        : point_(point), incoming_(incoming), outgoing_(outgoing) {}

    std::int32_t constraintKind() const override { return kFreeArc; }
    Quarn::ErrorStatus dwgInFields(OxDbDwgFiler*) override { return Quarn::eNotImplementedYet; }
    Quarn::ErrorStatus dwgOutFields(OxDbDwgFiler*) const override { return Quarn::eNotImplementedYet; }
    bool arcBulge(OxGePoint2d& start, OxGePoint2d& end, double& bulge) const override;
    bool setPassPoint(const OxGePoint2d& point) override { return point_ = point, true; }
    bool hasPassPoint() const override { return true; }
    bool getPassPoint(OxGePoint2d& point) const override { return point = point_, true; }

private:
    OxGePoint2d point_;
    VyreRelPath incoming_, outgoing_;
};

class VyreGmLineConstraint : public VyreGmConstraint {
public:
    virtual bool getPoint1(OxGePoint2d& point) const = 0;
    virtual bool getPoint2(OxGePoint2d& point) const = 0;
    virtual bool setPoint1(const OxGePoint2d& point) = 0;
    virtual bool setPoint2(const OxGePoint2d& point) = 0;
    virtual bool getPoints(OxGePoint2d& point1, OxGePoint2d& point2) const = 0;
};

// A line through two points.
class VyreGmFixedLineConstraint : public VyreGmCopyable<VyreGmFixedLineConstraint, VyreGmLineConstraint> {
public:
    VyreGmFixedLineConstraint() = default;
    VyreGmFixedLineConstraint(const OxGePoint2d& point1, const OxGePoint2d& point2)
        : point1_(point1), point2_(point2) {}

    std::int32_t constraintKind() const override { return kFixedLine; }
    bool getPoint1(OxGePoint2d& point) const override { return point = point1_, true; }
    bool getPoint2(OxGePoint2d& point) const override { return point = point2_, true; }
    bool setPoint1(const OxGePoint2d& point) override { return point1_ = point, true; }
    bool setPoint2(const OxGePoint2d& point) override { return point2_ = point, true; }
    bool getPoints(OxGePoint2d& point1, OxGePoint2d& point2) const override {
        return getPoint1(point1) && getPoint2(point2);
    }

private:
    OxGePoint2d point1_, point2_;
};

// An object that consists of numbered parts, such as the lines and arcs of the geometric model (see GmModel.h). Other
// modules of the product implement this class.
class VyreGmContainer : public VyreObject {
public:
    // Returns the part with this index, counted from 0, or null if there is no such part.
    virtual VyreObject* part(std::uint32_t index) = 0;
};
