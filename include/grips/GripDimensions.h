#pragma once

#include "editor/KivGripDimensions.h"
#include "frame/base/ClassRegistration.h"
#include "geometry/OxGePlane.h"
#include "grips/VyreEditDimensionAngle.h"
#include "grips/VyreEditDimensionLength.h"

// These classes show dimensions for a grip, for example its distance from an origin:
//
//     grip->setDimensions(std::make_unique<Vyre_GripDimensionsPosition>(
//         grip, handlerX, handlerY, origin, xAxis, yAxis, OxGeVector3d::kZAxis, offset, 0));
//
// The user can type values into a dimension if it has a value handler. Otherwise the dimension is only shown.

using KivValueHandlerPtr = std::shared_ptr<KivValueHandler>;

// For a grip without dimensions.
class VyreGripDimensionsNone : public KivGripDimensions {
    VYRE_DECLARE_CLASS(VyreGripDimensionsNone);
    explicit VyreGripDimensionsNone(KivGrip* grip) : KivGripDimensions(grip) {}
    void setState(bool) override {}
};

// Shows the angle of an arc as a dimension. The angle is measured about the arc's centre, from the first point of the
// arc to the dragged point.
class VyreGripDimensionsAngle : public KivGripDimensions {
    VYRE_DECLARE_CLASS(VyreGripDimensionsAngle);

    enum Flag : std::uint16_t { kEditable = 1, kHasFocus = 2 };

    // `first` and `third` are the ends of the arc, and `arcPoint` is any point of the arc between them. While the grip
    // is dragged, the code that owns the grip must report each change of the arc by `setCurrentPoints` or
    // `setSweepAngle`.
    VyreGripDimensionsAngle(KivGrip* grip, KivValueHandlerPtr handler, const OxGePoint3d& first,
                            const OxGePoint3d& arcPoint, const OxGePoint3d& third, const OxGePoint3d& center,
                            const OxGeVector3d& normal, std::intptr_t baseArgument, double offset,
                            std::uint16_t baseFlags, std::uint16_t flags);
    // Use this constructor if the arc has a fixed centre and ends at the grip. The dimension then follows the dragged
    // grip automatically.
    VyreGripDimensionsAngle(KivGrip* grip, KivValueHandlerPtr handler, const OxGePoint3d& first,
                            const OxGePoint3d& arcPoint, const OxGePoint3d& center, const OxGeVector3d& normal,
                            std::intptr_t baseArgument, double offset, std::uint16_t baseFlags, std::uint16_t flags);

    void releaseDimensions() override { dimension_.reset(); }
    void appendStaticDimData(OxDbObjectId entity, double scale, OxArray<OxDbDimData*>& records) override;
    void appendEditDimData(OxDbObjectId entity, double scale, OxArray<OxDbDimData*>& records) override;
    void updateDimensions(OxDbObjectId entity, double scale, OxArray<OxDbDimData*>& records) override;
    void setState(bool state) override;

    // Sets the current arc. Does nothing if one of the first three points is equal to `center`. If the arc has no
    // length, `arcPoint` and `third` are replaced by `first`.
    virtual void setCurrentPoints(const OxGePoint3d& first, const OxGePoint3d& arcPoint, const OxGePoint3d& third,
                                  const OxGePoint3d& center);
    // Sets the current arc and computes its centre. The centre is left unchanged if it is fixed, or if there is no arc
    // through the three points.
    virtual void setCurrentPoints(const OxGePoint3d& first, const OxGePoint3d& arcPoint, const OxGePoint3d& third);
    virtual double offset() const { return offset_; }
    // Returns the offset that is used instead of `offset` if there is no room for the dimension inside the arc.
    virtual double alternativeOffset() const { return offset_; }
    virtual void setSweepAngle(double angle);

    // Settings of the dimension. VyreEditDimensionAngle.h describes them.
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
    // Places the dimension inside the arc, or outside if there is no room inside.
    void placeInside(VyreEditDimensionAngle& dimension, double radius) const;

    OxGeVector3d arcNormal_;
    const Arc initial_;
    Arc current_;
    const double offset_;
    const KivValueHandlerPtr handler_;
    std::unique_ptr<VyreEditDimensionAngle> dimension_;  // exists only during a drag
    const bool isCenterFixed_;
    const std::uint16_t editFlags_;
    std::optional<bool> sense_;
    bool isPlaneTested_ = false;
};

// Shows the position of a grip in a local coordinate system. The dimensions measure a chain of lengths that leads from
// the origin to the grip: along the x axis, along the y axis, and along a third axis N for the elevation.
class Vyre_GripDimensionsPosition : public KivGripDimensions {
    VYRE_DECLARE_CLASS(Vyre_GripDimensionsPosition);

    // `order` is the order of the lengths in the chain: 0 is X Y N, 1 is Y X N, 2 is X N Y, 3 is N X Y, 4 is Y N X and
    // 5 is N Y X. Other numbers are treated as 0. If the normal of a dimension points away from the vector `reference`,
    // the normal is reversed.
    Vyre_GripDimensionsPosition(KivGrip* grip, KivValueHandlerPtr handlerX, KivValueHandlerPtr handlerY,
                                KivValueHandlerPtr handlerZ, const OxGePoint3d& origin, const OxGeVector3d& xAxis,
                                const OxGeVector3d& yAxis, const OxGeVector3d& elevationAxis,
                                const OxGeVector3d& reference, double offset, std::int32_t order);
    // Use this constructor for a grip that moves in a plane. It shows only the lengths along X and Y. If `order` is 1,
    // Y comes before X.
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
        OxGeVector3d side, normal;  // `side` points from the measured length to its dimension line
    };
    struct Chain {
        Leg legs[axes];
    };
    static const Axis legOrders[6][axes];

    Vyre_GripDimensionsPosition(KivGrip* grip, KivValueHandlerPtr (&&handlers)[axes], const OxGePoint3d& origin,
                                const OxGeVector3d (&axis)[axes], const OxGeVector3d& reference, double offset,
                                std::int32_t order, bool isPlanar);
    // Returns the number of lengths in the chain: two if the grip moves in a plane, otherwise three.
    int count() const { return isPlanar_ ? 2 : 3; }
    int legOrder() const;
    // Returns the chain of lengths from the origin to `point`. Also chooses on which side of each length a new
    // dimension is placed.
    Chain chainTo(const OxGePoint3d& point, int order) const;
    std::unique_ptr<VyreEditDimensionLength> makeDimension(const Leg& leg, int axis, KivValueHandlerPtr handler) const;

    const OxGePoint3d origin_;
    const OxGeVector3d axis_[axes];
    const OxGePlane plane_;
    OxGeVector3d normal_;
    const OxGeVector3d reference_;
    const double offset_;
    const KivValueHandlerPtr handlers_[axes];
    std::unique_ptr<VyreEditDimensionLength> dimensions_[axes];  // exist only during a drag
    const std::int32_t order_;
    const bool isPlanar_;
    bool drawsLeg_[axes];
};
