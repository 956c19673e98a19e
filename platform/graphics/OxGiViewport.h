#pragma once

#include <cstdint>

#include "geometry/OxGeMatrix3d.h"
#include "geometry/OxGePoint2d.h"
#include "runtime/OxDbObjectId.h"

class OxGiContextualAttributes;

// The viewport that is being drawn. Eye coordinates have their origin at the camera's target, and their z axis points
// to the viewer.
class OxGiViewport {
public:
    virtual ~OxGiViewport() = default;

    virtual OxGeMatrix3d getModelToEyeTransform() const = 0;
    virtual OxGeMatrix3d getEyeToModelTransform() const = 0;
    virtual OxGeMatrix3d getWorldToEyeTransform() const = 0;
    virtual OxGeMatrix3d getEyeToWorldTransform() const = 0;

    virtual bool isPerspective() const = 0;
    virtual bool doPerspective(OxGePoint3d& point) const = 0;
    virtual bool doInversePerspective(OxGePoint3d& point) const = 0;
    // Sets `counts` to the number of pixels that a drawing unit covers at the point, horizontally and vertically. A
    // viewport without a size leaves `counts` unchanged, so callers must initialize it.
    virtual void getNumPixelsInUnitSquare(const OxGePoint3d& point, OxGePoint2d& counts,
                                          bool withPerspective = true) const = 0;

    virtual OxGePoint3d cameraLocation() const = 0;
    virtual OxGePoint3d cameraTarget() const = 0;
    virtual OxGeVector3d cameraUpVector() const = 0;
    // Points from the target to the camera.
    virtual OxGeVector3d viewDir() const = 0;

    // Both return the number of the viewport's record or entity, or 0 if the viewport isn't shown.
    virtual std::int16_t viewportId() const = 0;
    virtual std::int16_t windowId() const = 0;
    virtual void viewportCorners(OxGePoint2d& lowerLeft, OxGePoint2d& upperRight) const = 0;
    // These functions return false if nothing is clipped.
    virtual bool frontClipping(double& distance) const = 0;
    virtual bool backClipping(double& distance) const = 0;

    virtual double linetypeScaleMultiplier() const = 0;
    virtual double linetypeGenerationCriteria() const = 0;
    virtual bool layerVisible(OxDbObjectId layer) const = 0;
    virtual const OxGiContextualAttributes* contextualAttributes() const = 0;
};

// A viewport whose camera can be set. By default, it shows the world from above, and a unit is a pixel.
class OxGiView final : public OxGiViewport {
public:
    OxGePoint3d camera{0, 0, 1}, target;
    OxGeVector3d up = OxGeVector3d::kYAxis;
    double pixelsPerUnit = 1;
    std::int16_t number = 0;
    OxDbObjectId objectId;  // of the viewport's record or entity
    bool perspective = false;
    OxGePoint2d lowerLeft, upperRight{1000, 1000};
    // The transform of the drawable that is being drawn. `OxGiRecorder` sets it.
    OxGeMatrix3d modelToWorld;

    OxGeMatrix3d getModelToEyeTransform() const override { return getWorldToEyeTransform() * modelToWorld; }
    OxGeMatrix3d getEyeToModelTransform() const override { return modelToWorld.inverse() * getEyeToWorldTransform(); }
    OxGeMatrix3d getWorldToEyeTransform() const override { return getEyeToWorldTransform().inverse(); }
    OxGeMatrix3d getEyeToWorldTransform() const override;
    bool isPerspective() const override { return perspective; }
    bool doPerspective(OxGePoint3d&) const override { return false; }
    bool doInversePerspective(OxGePoint3d&) const override { return false; }
    void getNumPixelsInUnitSquare(const OxGePoint3d&, OxGePoint2d& counts, bool) const override {
        counts = {pixelsPerUnit, pixelsPerUnit};
    }
    OxGePoint3d cameraLocation() const override { return camera; }
    OxGePoint3d cameraTarget() const override { return target; }
    OxGeVector3d cameraUpVector() const override { return up; }
    OxGeVector3d viewDir() const override { return (camera - target).normal(); }
    std::int16_t viewportId() const override { return number; }
    std::int16_t windowId() const override { return number; }
    void viewportCorners(OxGePoint2d& low, OxGePoint2d& high) const override {
        low = lowerLeft;
        high = upperRight;
    }
    bool frontClipping(double&) const override { return false; }
    bool backClipping(double&) const override { return false; }
    double linetypeScaleMultiplier() const override { return 1; }
    double linetypeGenerationCriteria() const override { return 1; }
    bool layerVisible(OxDbObjectId) const override { return true; }
    const OxGiContextualAttributes* contextualAttributes() const override { return nullptr; }
};
