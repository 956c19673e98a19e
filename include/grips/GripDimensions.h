#pragma once

#include "editor/KivGripDimensions.h"
#include "frame/base/ClassRegistration.h"
#include "geometry/OxGePlane.h"
#include "grips/VyreEditDimensionAngle.h"
#include "grips/VyreEditDimensionLength.h"

// Which dimensions a product grip shows:
//
//     grip->setDimensions(std::make_unique<Vyre_GripDimensionsPosition>(
//         grip, handlerX, handlerY, origin, xAxis, yAxis, OxGeVector3d::kZAxis, offset, 0));
//
// With a value handler the user may type into a dimension, without one it's only shown.

using KivValueHandlerPtr = std::shared_ptr<KivValueHandler>;

// None at all.
class VyreGripDimensionsNone : public KivGripDimensions {
    VYRE_DECLARE_CLASS(VyreGripDimensionsNone);
    explicit VyreGripDimensionsNone(KivGrip* grip) : KivGripDimensions(grip) {}
    void setState(bool) override {}
};

// The angle of an arc from its first point to the dragged one, about its centre.
class VyreGripDimensionsAngle : public KivGripDimensions {
    VYRE_DECLARE_CLASS(VyreGripDimensionsAngle);

    enum Flag : std::uint16_t { kEditable = 1, kHasFocus = 2 };

    // Whoever owns the grip says where the arc is while the grip moves: by `setCurrentPoints` or `setSweepAngle`.
    VyreGripDimensionsAngle(KivGrip* grip, KivValueHandlerPtr handler, const OxGePoint3d& first,
                            const OxGePoint3d& arcPoint, const OxGePoint3d& third, const OxGePoint3d& center,
                            const OxGeVector3d& normal, std::intptr_t baseArgument, double offset,
                            std::uint16_t baseFlags, std::uint16_t flags);
    // About a fixed centre; the third point is the grip itself.
    VyreGripDimensionsAngle(KivGrip* grip, KivValueHandlerPtr handler, const OxGePoint3d& first,
                            const OxGePoint3d& arcPoint, const OxGePoint3d& center, const OxGeVector3d& normal,
                            std::intptr_t baseArgument, double offset, std::uint16_t baseFlags, std::uint16_t flags);

    void releaseDimensions() override { dimension_.reset(); }
    void appendStaticDimData(OxDbObjectId entity, double scale, OxArray<OxDbDimData*>& records) override;
    void appendEditDimData(OxDbObjectId entity, double scale, OxArray<OxDbDimData*>& records) override;
    void updateDimensions(OxDbObjectId entity, double scale, OxArray<OxDbDimData*>& records) override;
    void setState(bool state) override;

    // Ignored when a point lies on the centre. An arc without a sweep becomes its first point.
    virtual void setCurrentPoints(const OxGePoint3d& first, const OxGePoint3d& arcPoint, const OxGePoint3d& third,
                                  const OxGePoint3d& center);
    // The centre follows, unless it's fixed or there is no arc through the three.
    virtual void setCurrentPoints(const OxGePoint3d& first, const OxGePoint3d& arcPoint, const OxGePoint3d& third);
    virtual double offset() const { return offset_; }
    // Where the arc is too small for a dimension inside of it.
    virtual double alternativeOffset() const { return offset_; }
    virtual void setSweepAngle(double angle);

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
    // Inside of the arc, where there is room.
    void placeInside(VyreEditDimensionAngle& dimension, double radius) const;

    OxGeVector3d arcNormal_;
    const Arc initial_;
    Arc current_;
    const double offset_;
    const KivValueHandlerPtr handler_;
    std::unique_ptr<VyreEditDimensionAngle> dimension_;  // while the grip is dragged
    const bool isCenterFixed_;
    const std::uint16_t editFlags_;
    std::optional<bool> sense_;
    bool isPlaneTested_ = false;
};

// Where the grip lies in a frame of its own: the way from the frame's origin along its X and Y axes, and along a third
// one for the elevation, as a chain of lengths.
class Vyre_GripDimensionsPosition : public KivGripDimensions {
    VYRE_DECLARE_CLASS(Vyre_GripDimensionsPosition);

    // The order of the chain: X Y N, Y X N, X N Y, N X Y, Y N X or N Y X, from 0 to 5; any other number is 0. The
    // dimensions face the reference vector's side.
    Vyre_GripDimensionsPosition(KivGrip* grip, KivValueHandlerPtr handlerX, KivValueHandlerPtr handlerY,
                                KivValueHandlerPtr handlerZ, const OxGePoint3d& origin, const OxGeVector3d& xAxis,
                                const OxGeVector3d& yAxis, const OxGeVector3d& elevationAxis,
                                const OxGeVector3d& reference, double offset, std::int32_t order);
    // On a plane. Order 1 takes Y first.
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
        OxGeVector3d side, normal;  // of its dimension
    };
    struct Chain {
        Leg legs[axes];
    };
    static const Axis legOrders[6][axes];

    Vyre_GripDimensionsPosition(KivGrip* grip, KivValueHandlerPtr (&&handlers)[axes], const OxGePoint3d& origin,
                                const OxGeVector3d (&axis)[axes], const OxGeVector3d& reference, double offset,
                                std::int32_t order, bool isPlanar);
    // On a plane the third axis has no part in it.
    int count() const { return isPlanar_ ? 2 : 3; }
    int keptOrder() const;
    // With the sides that new dimensions are made for.
    Chain chainTo(const OxGePoint3d& point, int order) const;
    std::unique_ptr<VyreEditDimensionLength> makeDimension(const Leg& leg, int axis, KivValueHandlerPtr handler) const;

    const OxGePoint3d origin_;
    const OxGeVector3d axis_[axes];
    const OxGePlane plane_;
    OxGeVector3d normal_;
    const OxGeVector3d reference_;
    const double offset_;
    const KivValueHandlerPtr handlers_[axes];
    std::unique_ptr<VyreEditDimensionLength> dimensions_[axes];  // while the grip is dragged
    const std::int32_t order_;
    const bool isPlanar_;
    bool drawsLeg_[axes];
};
