#pragma once

#include "editor/KivEditDimension.h"
#include "frame/base/ClassRegistration.h"

// A dimension for an angle, in radians. The angle is measured about a centre, from a fixed first point to the dragged
// point. The user can also type the angle.
class VyreEditDimensionAngle : public KivEditDimension {
    VYRE_DECLARE_CLASS(VyreEditDimensionAngle);

    // Where the two extension lines of the dimension begin:
    //
    //     kOutward      at the distance `offset` from the measured points, away from the centre
    //     kInward       at the distance `offset` from the measured points, towards the centre
    //     kFromCenter   at the distance `offset` from the centre
    enum Placement : std::int32_t { kOutward = 0, kInward = 1, kFromCenter = 2 };

    // `second` is the dragged point. `arcPoint` is a point between `first` and `second` on the arc whose angle is
    // shown. A zero normal means the z axis.
    VyreEditDimensionAngle(const OxGePoint3d& first, const OxGePoint3d& arcPoint, const OxGePoint3d& second,
                           const OxGePoint3d& center, std::int32_t placement, const OxGeVector3d& normal, double offset,
                           std::shared_ptr<KivValueHandler> handler, const OxDbObjectId& owner, bool flag);
    explicit VyreEditDimensionAngle(bool flag = true);

    // Sets the values of the constructor again, so that the dimension can be used for another grip. Call `setSense` and
    // `setPlaneTest` afterwards. The limits are left unchanged. If `normal` points away from the vector `reference`,
    // the normal is reversed.
    void reset(const OxGePoint3d& first, const OxGePoint3d& arcPoint, const OxGePoint3d& second,
               const OxGePoint3d& center, std::int32_t placement, const OxGeVector3d& normal, double offset,
               std::shared_ptr<KivValueHandler> handler, const OxDbObjectId& owner, bool flag,
               const OxGeVector3d& reference = {});

    // Moves the dragged point to `point`. The centre becomes that of the arc through the first point, the arc point and
    // `point`. Does nothing if there is no such arc.
    void setMovingPoint(const OxGePoint3d& point) override;
    double signedValue(const OxGeVector3d& toInput, double value) const override;
    OxGeVector3d& displacementForValue(OxGeVector3d& displacement, double value) const override;
    OxDbDimData* createDimData() override;
    // Ignores the value 0.
    Quarn::ErrorStatus setEnteredValue(double value) override;
    void setLowerLimit(double value) override { lowerLimit_ = {radian, value}; }
    void setUpperLimit(double value) override { upperLimit_ = {radian, value}; }
    double measureFromEntry() const override;
    void updateDimension() override;
    bool showsValue(double typed) const override;

    // Does nothing if one of the first three points is equal to `center`.
    void setPoints(const OxGePoint3d& first, const OxGePoint3d& arcPoint, const OxGePoint3d& second,
                   const OxGePoint3d& center);
    // Sets the three points and computes the centre of the arc through them. Does nothing if there is no such arc.
    void setPoints(const OxGePoint3d& first, const OxGePoint3d& arcPoint, const OxGePoint3d& second);
    // Sets the direction in which the angle is measured. True means counter-clockwise about the normal.
    void setSense(bool sense);
    // Sets in which direction a typed angle is measured from the first point. True: towards the side on which the
    // dragged point is. False: in the direction that was set by `setSense`.
    void setPlaneTest(bool on) { isPlaneTested_ = on; }
    void setPlacement(std::int32_t placement, double offset) {
        placement_ = placement;
        offset_ = offset;
    }
    // Sets two display flags of the host's dimension.
    void setDisplayFlags(bool first, bool second);
    // This flag is stored, but not used.
    void setThirdFlag(int, bool on) { thirdFlag_ = on; }
    bool thirdFlag() const { return thirdFlag_; }
    void valueText(CString& text) const;

protected:
    // If this is set, the dimension shows and accepts the length of the arc instead of its angle.
    bool isArcLength_ = false;

private:
    static constexpr std::int32_t radian = 8;

    struct Points {
        OxGePoint3d center, first, arcPoint, second;
    };
    void place(OxDb3PointAngularDimension& dimension, const OxGePoint3d& elevationPoint);
    double radius() const { return current_.first.distanceTo(current_.center); }

    Points current_, initial_;
    double offset_ = 0;
    std::int32_t placement_ = kOutward;
    bool displayFlag1_ = false, displayFlag2_ = false, thirdFlag_ = true;
    bool sense_ = false, isPlaneTested_ = false;
};

// Returns the centre of the arc through three points, or nothing if two of them are equal or all are on one line.
std::optional<OxGePoint3d> arcCenter(const OxGePoint3d& first, const OxGePoint3d& second, const OxGePoint3d& third);
