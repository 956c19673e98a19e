#pragma once

#include "editor/KivGripDimensions.h"
#include "frame/base/ClassRegistration.h"
#include "geometry/OxGePlane.h"
#include "grips/VyreEditDimensionAngle.h"
#include "grips/VyreEditDimensionLength.h"

// The dimensions that are shown for a grip:
//
//     grip->setDimensions(std::make_unique<Vyre_GripDimensionsPosition>(
//         grip, handlerX, handlerY, origin, xAxis, yAxis, OxGeVector3d::kZAxis, offset, 0));
//
// The user can type values into a dimension that has a value handler. A dimension without one is only shown.

using KivValueHandlerPtr = std::shared_ptr<KivValueHandler>;

// Shows no dimensions.
class VyreGripDimensionsNone : public KivGripDimensions {
    VYRE_DECLARE_CLASS(VyreGripDimensionsNone);
    explicit VyreGripDimensionsNone(KivGrip* grip) : KivGripDimensions(grip) {}
    void setState(bool) override {}
};

// Shows the angle of an arc, about its centre, from the first point to the dragged point.
class VyreGripDimensionsAngle : public KivGripDimensions {
    VYRE_DECLARE_CLASS(VyreGripDimensionsAngle);

    enum Flag : std::uint16_t { kEditable = 1, kHasFocus = 2 };

    // `arcPoint` is any point of the arc between the first and the third point. While the grip is dragged, the code
    // that owns the grip must pass on the current arc by `setCurrentPoints` or `setSweepAngle`.
    VyreGripDimensionsAngle(KivGrip* grip, KivValueHandlerPtr handler, const OxGePoint3d& first,
                            const OxGePoint3d& arcPoint, const OxGePoint3d& third, const OxGePoint3d& center,
                            const OxGeVector3d& normal, std::intptr_t baseArgument, double offset,
                            std::uint16_t baseFlags, std::uint16_t flags);
    // For an arc with a fixed centre that ends at the grip. The caller needn't pass on the current arc while the grip
    // is dragged.
    VyreGripDimensionsAngle(KivGrip* grip, KivValueHandlerPtr handler, const OxGePoint3d& first,
                            const OxGePoint3d& arcPoint, const OxGePoint3d& center, const OxGeVector3d& normal,
                            std::intptr_t baseArgument, double offset, std::uint16_t baseFlags, std::uint16_t flags);

    void releaseDimensions() override { dimension_.reset(); }
    void appendStaticDimData(OxDbObjectId entity, double scale, OxArray<OxDbDimData*>& records) override;
    void appendEditDimData(OxDbObjectId entity, double scale, OxArray<OxDbDimData*>& records) override;
    void updateDimensions(OxDbObjectId entity, double scale, OxArray<OxDbDimData*>& records) override;
    void setState(bool state) override;

    // Does nothing if one of the points is at the centre. If the arc has no length, all its points are set to the first
    // one.
    virtual void setCurrentPoints(const OxGePoint3d& first, const OxGePoint3d& arcPoint, const OxGePoint3d& third,
                                  const OxGePoint3d& center);
    // Also computes the centre, unless the centre is fixed or there is no arc through the three points.
    virtual void setCurrentPoints(const OxGePoint3d& first, const OxGePoint3d& arcPoint, const OxGePoint3d& third);
    virtual double offset() const { return offset_; }
    // Used instead of `offset` if there is no room for the dimension inside the arc.
    virtual double alternativeOffset() const { return offset_; }
    virtual void setSweepAngle(double angle);

    // See the functions of the same names in VyreEditDimensionAngle.h.
    void setPlaneTest(bool on) { isPlaneTested_ = on; }
    void setSense(bool sense) { sense_ = sense; }

private:
    struct Arc {
        OxGePoint3d center, first, arcPoint, third;
    };
    VyreGripDimensionsAngle(KivGrip* grip, KivValueHandlerPtr handler, const Arc& arc, const OxGeVector3d& normal,
                            std::intptr_t baseArgument, double offset, std::uint16_t baseFlags, std::uint16_t flags,
                            bool isCenterFixed);
    std::unique_ptr<VyreEditDimensionAngle> makeDimension(KivValueHandlerPtr handler) const;
    void prepare(VyreEditDimensionAngle& dimension) const;
    // Places the dimension inside the arc, or outside if there is no room.
    void placeInside(VyreEditDimensionAngle& dimension, double radius) const;

    OxGeVector3d arcNormal_;
    const Arc initial_;
    Arc current_;
    const double offset_;
    const KivValueHandlerPtr handler_;
    std::unique_ptr<VyreEditDimensionAngle> dimension_;  // only during a drag
    const bool isCenterFixed_;
    const std::uint16_t editFlags_;
    std::optional<bool> sense_;
    bool isPlaneTested_ = false;
};

// Shows the position of a grip in a local coordinate system as a chain of lengths: from the origin along the x axis,
// the y axis, and a third axis N for the elevation.
class Vyre_GripDimensionsPosition : public KivGripDimensions {
    VYRE_DECLARE_CLASS(Vyre_GripDimensionsPosition);

    // `order` is the order of the lengths in the chain: 0 is X Y N, 1 is Y X N, 2 is X N Y, 3 is N X Y, 4 is Y N X and
    // 5 is N Y X. Other numbers are treated as 0. The dimensions face the side to which `reference` points.
    Vyre_GripDimensionsPosition(KivGrip* grip, KivValueHandlerPtr handlerX, KivValueHandlerPtr handlerY,
                                KivValueHandlerPtr handlerZ, const OxGePoint3d& origin, const OxGeVector3d& xAxis,
                                const OxGeVector3d& yAxis, const OxGeVector3d& elevationAxis,
                                const OxGeVector3d& reference, double offset, std::int32_t order);
    // For a grip in a plane, without the elevation. If `order` is 1, Y comes before X.
    Vyre_GripDimensionsPosition(KivGrip* grip, KivValueHandlerPtr handlerX, KivValueHandlerPtr handlerY,
                                const OxGePoint3d& origin, const OxGeVector3d& xAxis, const OxGeVector3d& yAxis,
                                const OxGeVector3d& reference, double offset, std::uint8_t order);

    void draw(KivStreamQuarn& context) override;
    void releaseDimensions() override;
    void appendStaticDimData(OxDbObjectId entity, double scale, OxArray<OxDbDimData*>& records) override;
    void appendEditDimData(OxDbObjectId entity, double scale, OxArray<OxDbDimData*>& records) override;
    void updateDimensions(OxDbObjectId entity, double scale, OxArray<OxDbDimData*>& records) override;
    void setState(bool state) override;

    void setDrawLegs(bool on) { drawsLeg_[X] = drawsLeg_[Y] = drawsLeg_[N] = on; }

private:
    enum Axis { X, Y, N };
    static constexpr int axes = 3;

    struct Leg {
        OxGePoint3d start, end;
        OxGeVector3d side, normal;  // direction from the length to its dimension line, and normal of the dimension
    };
    struct Chain {
        Leg legs[axes];
    };
    static const Axis legOrders[6][axes];

    Vyre_GripDimensionsPosition(KivGrip* grip, KivValueHandlerPtr (&&handlers)[axes], const OxGePoint3d& origin,
                                const OxGeVector3d (&axis)[axes], const OxGeVector3d& reference, double offset,
                                std::int32_t order, bool isPlanar);
    // Returns the number of lengths. In a plane, the third axis isn't used.
    int count() const { return isPlanar_ ? 2 : 3; }
    int legOrder() const;
    // Returns the chain from the origin to `point`, with the sides on which new dimensions are placed.
    Chain chainTo(const OxGePoint3d& point, int order) const;
    std::unique_ptr<VyreEditDimensionLength> makeDimension(const Leg& leg, int axis, KivValueHandlerPtr handler) const;

    const OxGePoint3d origin_;
    const OxGeVector3d axis_[axes];
    const OxGePlane plane_;
    OxGeVector3d normal_;
    const OxGeVector3d reference_;
    const double offset_;
    const KivValueHandlerPtr handlers_[axes];
    std::unique_ptr<VyreEditDimensionLength> dimensions_[axes];  // only during a drag
    const std::int32_t order_;
    const bool isPlanar_;
    bool drawsLeg_[axes];
};
