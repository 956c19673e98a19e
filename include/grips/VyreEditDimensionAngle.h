#pragma once

#include "editor/KivEditDimension.h"
#include "frame/base/ClassRegistration.h"

// The angle about a centre from a first point to the dragged one, in radians. The user may type it.
class VyreEditDimensionAngle : public KivEditDimension {
    VYRE_DECLARE_CLASS(VyreEditDimensionAngle);

    // Where the extension lines begin: `offset` outside of the points, inside of them, or that far from the centre.
    enum Placement : std::int32_t { kOutward = 0, kInward = 1, kFromCenter = 2 };

    // The dimension's arc goes through the arc point. A zero normal is the Z axis.
    VyreEditDimensionAngle(const OxGePoint3d& first, const OxGePoint3d& arcPoint, const OxGePoint3d& second,
                           const OxGePoint3d& center, std::int32_t placement, const OxGeVector3d& normal, double offset,
                           std::shared_ptr<KivValueHandler> handler, const OxDbObjectId& owner, bool flag);
    explicit VyreEditDimensionAngle(bool flag = true);

    // As a new one. With a reference vector the normal points to its side.
    void reset(const OxGePoint3d& first, const OxGePoint3d& arcPoint, const OxGePoint3d& second,
               const OxGePoint3d& center, std::int32_t placement, const OxGeVector3d& normal, double offset,
               std::shared_ptr<KivValueHandler> handler, const OxDbObjectId& owner, bool flag,
               const OxGeVector3d& reference = {});

    // The centre follows, so that all three points stay on an arc. Points without one are ignored.
    void setMovingPoint(const OxGePoint3d& point) override;
    double signedValue(const OxGeVector3d& toInput, double value) const override;
    OxGeVector3d& displacementForValue(OxGeVector3d& displacement, double value) const override;
    OxDbDimData* createDimData() override;
    // Ignores 0.
    Quarn::ErrorStatus setEnteredValue(double value) override;
    void setLowerLimit(double value) override { lowerLimit_ = {radian, value}; }
    void setUpperLimit(double value) override { upperLimit_ = {radian, value}; }
    double measureFromEntry() const override;
    void updateDimension() override;
    bool showsValue(double typed) const override;

    // Ignored when a point lies on the centre.
    void setPoints(const OxGePoint3d& first, const OxGePoint3d& arcPoint, const OxGePoint3d& second,
                   const OxGePoint3d& center);
    // Ignored when there is no arc through the three.
    void setPoints(const OxGePoint3d& first, const OxGePoint3d& arcPoint, const OxGePoint3d& second);
    // The way in which the angle counts; true for counter-clockwise about the normal.
    void setSense(bool sense);
    // Lets the dragged point's side of the first one decide on the sign of typed values.
    void setPlaneTest(bool on) { isPlaneTested_ = on; }
    void setPlacement(std::int32_t placement, double offset) {
        placement_ = placement;
        offset_ = offset;
    }
    // Two settings of the host's dimension.
    void setDisplayFlags(bool first, bool second);
    // Only kept.
    void setThirdFlag(int, bool on) { thirdFlag_ = on; }
    bool thirdFlag() const { return thirdFlag_; }
    void valueText(CString& text) const;

protected:
    // Shows and takes the arc's length in place of its angle.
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

// The centre of the arc through three points; none when two are the same, or all lie in one line.
std::optional<OxGePoint3d> arcCenter(const OxGePoint3d& first, const OxGePoint3d& second, const OxGePoint3d& third);
