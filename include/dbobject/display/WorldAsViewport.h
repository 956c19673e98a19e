#pragma once

#include "graphics/OxGiDraw.h"

class OxDbEntity;
class OxGiDrawable;
class OxGiDrawableOverrule;

// Some graphics can only be drawn for a viewport. The classes below make it possible to draw them in a world draw,
// which is for all viewports together.

// A viewport that looks straight down on the world. It has no size in pixels.
class VyreMsGiViewport : public OxGiViewport {
public:
    // All four transforms are the default matrix, the identity, so model, world and eye
    // coordinates coincide: the point (3, 4, 5) has the same numbers in each. Model transforms
    // pushed on the geometry object don't show up here.
    OxGeMatrix3d getModelToEyeTransform() const override { return {}; }
    OxGeMatrix3d getEyeToModelTransform() const override { return {}; }
    OxGeMatrix3d getWorldToEyeTransform() const override { return {}; }
    OxGeMatrix3d getEyeToWorldTransform() const override { return {}; }
    bool isPerspective() const override { return false; }
    // Leaves the point as it is and returns false, in keeping with `isPerspective`. The inverse
    // does the same.
    bool doPerspective(OxGePoint3d&) const override { return false; }
    bool doInversePerspective(OxGePoint3d&) const override { return false; }
    // Doesn't write to the output point, so the caller keeps whatever value was in it. Code that
    // divides by the result must initialise it first and cope with that value.
    void getNumPixelsInUnitSquare(const OxGePoint3d&, OxGePoint2d&, bool) const override {}
    // Only the direction matters: from the target (0, 0, 0) to (0, 0, 1) is the Z axis, the same
    // as `viewDir`. Keep the three in agreement, and don't use the height 1 as a real distance.
    OxGePoint3d cameraLocation() const override { return {0, 0, 1}; }
    OxGePoint3d cameraTarget() const override { return {}; }
    OxGeVector3d cameraUpVector() const override { return OxGeVector3d::kZAxis; }
    OxGeVector3d viewDir() const override { return OxGeVector3d::kZAxis; }
    std::int16_t viewportId() const override { return 0; }
    std::int16_t windowId() const override { return 0; }
    void viewportCorners(OxGePoint2d&, OxGePoint2d&) const override {}
    // False means that there is no clipping plane. The distance isn't set, so it may be read only
    // after a result of true.
    bool frontClipping(double&) const override { return false; }
    bool backClipping(double&) const override { return false; }
    double linetypeScaleMultiplier() const override { return 1; }
    double linetypeGenerationCriteria() const override { return 1; }
    // One world draw serves all viewports, so a layer can't be ruled out here for a single one of
    // them.
    bool layerVisible(OxDbObjectId) const override { return true; }
    const OxGiContextualAttributes* contextualAttributes() const override { return nullptr; }
};

// Draws all geometry in the world draw. The only exception is geometry in screen or eye coordinates, which isn't drawn
// because it needs a real viewport.
class VyreMsGiViewportGeometry : public OxGiViewportGeometry {
public:
    explicit VyreMsGiViewportGeometry(OxGiWorldGeometry& world) : world_(world) {}

    OxGeMatrix3d getModelToWorldTransform() const override { return world_.getModelToWorldTransform(); }
    OxGeMatrix3d getWorldToModelTransform() const override { return world_.getWorldToModelTransform(); }
    // The transform goes onto the world geometry's own stack, not onto a copy. Each push therefore
    // needs its `popModelTransform`, or whatever is drawn later in the same world draw is
    // transformed as well.
    bool pushModelTransform(const OxGeMatrix3d& matrix) override { return world_.pushModelTransform(matrix); }
    bool pushModelTransform(const OxGeVector3d& normal) override { return world_.pushModelTransform(normal); }
    bool popModelTransform() override { return world_.popModelTransform(); }
    OxGeMatrix3d pushPositionTransform(OxGi::TransformBehavior behavior, const OxGePoint3d& offset) override {
        return world_.pushPositionTransform(behavior, offset);
    }
    OxGeMatrix3d pushScaleTransform(OxGi::TransformBehavior behavior, const OxGePoint3d& factors) override {
        return world_.pushScaleTransform(behavior, factors);
    }
    OxGeMatrix3d pushOrientationTransform(OxGi::TransformBehavior behavior) override {
        return world_.pushOrientationTransform(behavior);
    }

    bool circle(const OxGePoint3d& center, double radius, const OxGeVector3d& normal) override {
        return world_.circle(center, radius, normal);
    }
    bool circle(const OxGePoint3d& first, const OxGePoint3d& second, const OxGePoint3d& third) override {
        return world_.circle(first, second, third);
    }
    bool circularArc(const OxGePoint3d& start, const OxGePoint3d& point, const OxGePoint3d& end,
                     OxGi::ArcType type) override {
        return world_.circularArc(start, point, end, type);
    }
    bool circularArc(const OxGePoint3d& center, double radius, const OxGeVector3d& normal,
                     const OxGeVector3d& startVector, double sweep, OxGi::ArcType type) override {
        return world_.circularArc(center, radius, normal, startVector, sweep, type);
    }
    // Passes the marker on with the points, so that the line can still be told apart when it is
    // selected.
    bool polyline(std::uint32_t count, const OxGePoint3d* points, const OxGeVector3d* normal,
                  std::int64_t marker) override {
        return world_.polyline(count, points, normal, marker);
    }
    bool pline(const OxDbPolyline& line, std::uint32_t firstVertex, std::uint32_t segments) override {
        return world_.pline(line, firstVertex, segments);
    }
    // Draws the polygon as lines, so that it isn't filled. Returns false.
    bool polygon(std::uint32_t count, const OxGePoint3d* points) override;
    // Draws each point as a line of length 0.
    bool polypoint(std::uint32_t count, const OxGePoint3d* points, const OxGeVector3d* normals,
                   const std::int64_t* markers) override;
    bool worldLine(const OxGePoint3d points[2]) override;
    bool xline(const OxGePoint3d& first, const OxGePoint3d& second) override { return world_.xline(first, second); }
    bool ray(const OxGePoint3d& start, const OxGePoint3d& point) override { return world_.ray(start, point); }
    bool mesh(std::uint32_t rows, std::uint32_t columns, const OxGePoint3d* vertices) override {
        return world_.mesh(rows, columns, vertices);
    }
    bool shell(std::uint32_t vertexCount, const OxGePoint3d* vertices, std::uint32_t faceListSize,
               const std::int32_t* faceList) override {
        return world_.shell(vertexCount, vertices, faceListSize, faceList);
    }
    bool text(const OxGePoint3d& position, const OxGeVector3d& normal, const OxGeVector3d& direction, double height,
              double width, double oblique, const CString& message) override {
        return world_.text(position, normal, direction, height, width, oblique, message);
    }
    bool text(const OxGePoint3d& position, const OxGeVector3d& normal, const OxGeVector3d& direction,
              const CString& message, OxDbObjectId textStyle) override {
        return world_.text(position, normal, direction, message, textStyle);
    }
    bool image(const std::uint32_t* pixels, std::uint32_t width, std::uint32_t height, const OxGePoint3d& position,
               const OxGeVector3d& u, const OxGeVector3d& v) override {
        return world_.image(pixels, width, height, position, u, v);
    }
    // Like the transforms, the boundary acts on the world geometry itself, so it must be popped
    // before other graphics are drawn there.
    bool pushClipBoundary(std::uint32_t count, const OxGePoint3d* points) override {
        return world_.pushClipBoundary(count, points);
    }
    void popClipBoundary() override { world_.popClipBoundary(); }
    // Passes on only the drawable. A nested object thus isn't given this adapter, and the world
    // geometry decides how to draw it.
    bool draw(OxGiDrawable* drawable) override { return world_.draw(drawable); }

    // These four drop their points without reporting it. The result doesn't reveal this, because
    // `polygon` returns false too although it draws.
    bool polylineEye(std::uint32_t, const OxGePoint3d*) override { return false; }
    bool polygonEye(std::uint32_t, const OxGePoint3d*) override { return false; }
    bool polylineDc(std::uint32_t, const OxGePoint3d*) override { return false; }
    bool polygonDc(std::uint32_t, const OxGePoint3d*) override { return false; }

private:
    OxGiWorldGeometry& world_;
};

// A viewport draw whose graphics are drawn in a world draw instead. It must not outlive this world draw.
class VyreMsGiViewportDraw : public OxGiViewportDraw {
public:
    // Keeps references to the geometry and the traits and the pointer to the context, but not
    // `draw` itself. Nothing is copied or restored at the end, so trait changes outlast this
    // object.
    explicit VyreMsGiViewportDraw(OxGiWorldDraw& draw)
        : geometry_(draw.geometry()), traits_(draw.subEntityTraits()), context_(draw.context()) {}

    OxGi::RegenType regenType() const override { return OxGi::kStandardDisplay; }
    // Code that polls this in a long loop is never told to stop early.
    bool regenAbort() const override { return false; }
    OxGiSubEntityTraits& subEntityTraits() const override { return traits_; }
    OxGiGeometry& rawGeometry() const override { return geometry_; }
    bool isDragging() const override { return false; }
    // The same value for every kind of curve and every point, whatever the zoom. If it is used as
    // the largest gap between chord and arc, a circle of radius 10 gets about 10 segments: acos(1
    // - 0.5 / 10) is 18.2 degrees, so each segment spans 36.4.
    double deviation(int, const OxGePoint3d&) const override { return 0.5; }
    std::uint32_t numberOfIsolines() const override { return 16; }
    OxGiContext* context() const override { return context_; }
    bool secondaryCall() const override { return false; }
    const OxGiViewport& viewport() const override { return viewport_; }
    // The same object as `rawGeometry` returns, so calls through either one share one transform
    // stack.
    OxGiViewportGeometry& geometry() const override { return geometry_; }
    std::uint32_t sequenceNumber() const override { return 0; }
    bool isValidId(std::uint32_t) const override { return true; }
    // The null id, as there is no viewport record to open. Callers must check for it before they
    // look up settings of a viewport.
    OxDbObjectId viewportObjectId() const override { return {}; }
    OxArray<OxDbObjectId> drawablePath() const override { return {}; }

    // Sets the layer, the colour index and the linetype.
    void setTraitsFromEntity(const OxDbEntity& entity);

private:
    // Mutable because `geometry` and `rawGeometry` are const but must return a reference through
    // which the caller can draw.
    mutable VyreMsGiViewportGeometry geometry_;
    OxGiSubEntityTraits& traits_;
    OxGiContext* const context_;
    const VyreMsGiViewport viewport_;
};

// Draws a drawable's viewport graphics in a world draw. Call this in the function `worldDraw` of an overrule. Always
// returns true, because nothing is left to draw for each viewport.
bool drawViewportGraphicsInWorldDraw(OxGiDrawableOverrule& overrule, OxGiDrawable* drawable, OxGiWorldDraw& draw);
