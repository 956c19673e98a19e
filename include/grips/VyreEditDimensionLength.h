#pragma once

#include "editor/KivEditDimension.h"
#include "frame/base/ClassRegistration.h"

// A dimension for the length from a start point to the dragged point. The user can type values into it.
//
// Lengths are shown without a sign. A typed length moves the dragged point, but keeps it on its present side of the
// start point. A negative length moves it to the other side.
class VyreEditDimensionLength : public KivEditDimension {
    VYRE_DECLARE_CLASS(VyreEditDimensionLength);

    // The dimension line is to the left of the direction from `start` to `end`, or to the right if `isFlipped` is set.
    // `offset` is the distance between the points and the extension lines.
    VyreEditDimensionLength(const OxGePoint3d& start, const OxGePoint3d& end, bool isFlipped,
                            const OxGeVector3d& normal, double offset, std::shared_ptr<KivValueHandler> handler,
                            const OxDbObjectId& owner, bool flag);
    // The dimension line always stays on the side to which `offsetDirection` points.
    VyreEditDimensionLength(const OxGePoint3d& start, const OxGePoint3d& end, const OxGeVector3d& offsetDirection,
                            const OxGeVector3d& normal, double offset, std::shared_ptr<KivValueHandler> handler,
                            const OxDbObjectId& owner, bool flag);
    explicit VyreEditDimensionLength(bool flag = true);

    // Set all values as the constructors do, so that the dimension can be used for another grip. If the normal points
    // away from `reference`, it is reversed.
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
    // Sets the direction in which the length is measured. In the opposite direction, the length is negative. Ignores a
    // zero vector.
    void setConstraintDirection(const OxGeVector3d& direction);
    bool constraintDirection(OxGeVector3d& direction) const override;
    // Sets the direction from the points to the dimension line. The direction is ignored unless it is perpendicular to
    // the measured line and to the normal.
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
    // The direction from the points to the dimension line. The initial direction is zero if `isFlipped_` decides on
    // which side the line is.
    OxGeVector3d offsetDirection_ = OxGeVector3d::kYAxis, initialOffsetDirection_;
    OxGeVector3d direction_ = OxGeVector3d::kXAxis;
    std::optional<OxGeVector3d> constraintDirection_;
    double offset_ = 0;
    bool isFlipped_ = false, displayFlag1_ = false, displayFlag2_ = false;
};
