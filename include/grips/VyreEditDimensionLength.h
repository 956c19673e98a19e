#pragma once

#include "editor/KivEditDimension.h"
#include "frame/base/ClassRegistration.h"

// A dimension for the length from a start point to the dragged point.
//
// The user can also type the length. The dragged point then moves to this distance from the start point, and stays on
// the same side of it. If the typed length is negative, the dragged point moves to the opposite side. Lengths are
// always shown without a sign.
class VyreEditDimensionLength : public KivEditDimension {
    VYRE_DECLARE_CLASS(VyreEditDimensionLength);

    // Looking from `start` to `end`, the dimension line is on the left, or on the right if `isFlipped` is set. `offset`
    // is the distance between the measured points and the extension lines.
    VyreEditDimensionLength(const OxGePoint3d& start, const OxGePoint3d& end, bool isFlipped,
                            const OxGeVector3d& normal, double offset, std::shared_ptr<KivValueHandler> handler,
                            const OxDbObjectId& owner, bool flag);
    // The dimension line is always on the side to which `offsetDirection` points.
    VyreEditDimensionLength(const OxGePoint3d& start, const OxGePoint3d& end, const OxGeVector3d& offsetDirection,
                            const OxGeVector3d& normal, double offset, std::shared_ptr<KivValueHandler> handler,
                            const OxDbObjectId& owner, bool flag);
    explicit VyreEditDimensionLength(bool flag = true);

    // Set the values of the constructors again, so that the dimension can be used for another grip. The limits and the
    // display flags are left unchanged. If `normal` points away from the vector `reference`, the normal is reversed.
    void reset(const OxGePoint3d& start, const OxGePoint3d& end, bool isFlipped, const OxGeVector3d& normal,
               double offset, std::shared_ptr<KivValueHandler> handler, const OxDbObjectId& owner, bool flag,
               const OxGeVector3d& reference = {});
    void reset(const OxGePoint3d& start, const OxGePoint3d& end, const OxGeVector3d& offsetDirection,
               const OxGeVector3d& normal, double offset, std::shared_ptr<KivValueHandler> handler,
               const OxDbObjectId& owner, bool flag, const OxGeVector3d& reference = {});

    void setMovingPoint(const OxGePoint3d& point) override;
    double signedValue(const OxGeVector3d& toInput, double value) const override;
    OxGeVector3d& displacementForValue(OxGeVector3d& displacement, double value) const override;
    OxDbDimData* createDimData() override;
    void updateDimension() override;

    void setPoints(const OxGePoint3d& start, const OxGePoint3d& end, bool update);
    // Sets the direction in which the length is measured. If the dragged point is in the opposite direction,
    // `measuredValue` is negative. Ignores a zero vector.
    void setConstraintDirection(const OxGeVector3d& direction);
    bool constraintDirection(OxGeVector3d& direction) const override;
    // Sets the direction from the measured points to the dimension line. The direction is ignored unless it is
    // perpendicular to the measured line and to the normal.
    void setOffsetDirection(const OxGeVector3d& direction);
    // Sets two display flags of the host's dimension.
    void setDisplayFlags(bool first, bool second);
    void setSideFlipped(bool isFlipped) { isFlipped_ = isFlipped; }
    bool isSideFlipped() const { return isFlipped_; }
    void flipSide();

private:
    void begin(const OxGePoint3d& start, const OxGePoint3d& end, const OxGeVector3d& offsetDirection,
               const OxGeVector3d& normal, double offset, const OxGeVector3d& reference = {});
    void chooseSide();
    void place(OxDbAlignedDimension& dimension);
    const OxGeVector3d& measuringDirection() const { return constraintDirection_ ? *constraintDirection_ : direction_; }

    struct Points {
        OxGePoint3d start, end;
    };
    Points current_, initial_;
    // The direction from the measured points to the dimension line. `initialOffsetDirection_` is the direction that the
    // caller has passed, or zero if `isFlipped_` defines the side of the dimension line.
    OxGeVector3d offsetDirection_ = OxGeVector3d::kYAxis, initialOffsetDirection_;
    OxGeVector3d direction_ = OxGeVector3d::kXAxis;
    std::optional<OxGeVector3d> constraintDirection_;
    double offset_ = 0;
    bool isFlipped_ = false, displayFlag1_ = false, displayFlag2_ = false;
};
