#pragma once

#include "editor/KivEditDimension.h"
#include "frame/base/ClassRegistration.h"

// The length from a fixed point to the dragged one, which the user may type.
//
// People see lengths without a sign. A typed value goes to the side of the start on which the grip lies; a negative one
// goes to the other side.
class VyreEditDimensionLength : public KivEditDimension {
    VYRE_DECLARE_CLASS(VyreEditDimensionLength);

    // The dimension line lies to the left of the way from start to end, or to its right when flipped. The offset is
    // that of the extension lines from the two points.
    VyreEditDimensionLength(const OxGePoint3d& start, const OxGePoint3d& end, bool isFlipped,
                            const OxGeVector3d& normal, double offset, std::shared_ptr<KivValueHandler> handler,
                            const OxDbObjectId& owner, bool flag);
    // The dimension line stays on the side that the direction points to.
    VyreEditDimensionLength(const OxGePoint3d& start, const OxGePoint3d& end, const OxGeVector3d& offsetDirection,
                            const OxGeVector3d& normal, double offset, std::shared_ptr<KivValueHandler> handler,
                            const OxDbObjectId& owner, bool flag);
    explicit VyreEditDimensionLength(bool flag = true);

    // As a new one. With a reference vector the normal points to its side.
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
    // The length counts along this way, and is negative against it. A zero vector is ignored.
    void setConstraintDirection(const OxGeVector3d& direction);
    bool constraintDirection(OxGeVector3d& direction) const override;
    // Taken only when it is perpendicular to the dimension and its normal. The host's dimension is refreshed in any
    // case, but for a zero vector.
    void setOffsetDirection(const OxGeVector3d& direction);
    // Two settings of the host's dimension.
    void setDisplayFlags(bool first, bool second);
    void setSideFlipped(bool isFlipped) { isFlipped_ = isFlipped; }
    bool isSideFlipped() const { return isFlipped_; }
    void flipSide();

private:
    void begin(const OxGePoint3d& start, const OxGePoint3d& end, const OxGeVector3d& offsetDirection,
               const OxGeVector3d& normal, double offset, const OxGeVector3d& reference = {});
    void chooseSide();
    void place(OxDbAlignedDimension& dimension);

    struct Points {
        OxGePoint3d start, end;
    };
    Points current_, initial_;
    // To the dimension line; the initial one is zero when the flipped flag decides.
    OxGeVector3d offsetDirection_ = OxGeVector3d::kYAxis, initialOffsetDirection_;
    OxGeVector3d direction_ = OxGeVector3d::kXAxis;
    std::optional<OxGeVector3d> constraintDirection_;
    double offset_ = 0;
    bool isFlipped_ = false, displayFlag1_ = false, displayFlag2_ = false;
};
