#pragma once

#include <cstdint>

#include "geometry/OxGeMatrix3d.h"
#include "runtime/OxDbObjectId.h"
#include "text/CString.h"

class OxDbExtents;
class OxDbPolyline;
class OxGiDrawable;

namespace OxGi {

enum ArcType { kArcSimple = 0, kArcSector = 1, kArcChord = 2 };
// What the arguments of a pushed transform refer to: the units and axes of the model, or the pixels and axes of the
// screen.
enum TransformBehavior { kWorldPosition = 0, kScreenPosition = 1 };

}  // namespace OxGi

// Receives the primitives that drawables draw.
//
// Each primitive returns true if drawing was aborted. The caller must then stop. Points are in model coordinates. The
// model transforms form a stack, and the matrix that was pushed last is applied to a point first. No pointer is kept
// after a call, so temporary entities can be drawn and then deleted.
class OxGiGeometry {
public:
    virtual ~OxGiGeometry() = default;

    // --- transforms ---
    virtual OxGeMatrix3d getModelToWorldTransform() const = 0;
    virtual OxGeMatrix3d getWorldToModelTransform() const = 0;
    virtual bool pushModelTransform(const OxGeMatrix3d& matrix) = 0;
    virtual bool pushModelTransform(const OxGeVector3d& normal) = 0;
    virtual bool popModelTransform() = 0;
    // These functions return the matrix that they have pushed.
    virtual OxGeMatrix3d pushPositionTransform(OxGi::TransformBehavior behavior, const OxGePoint3d& offset) = 0;
    virtual OxGeMatrix3d pushScaleTransform(OxGi::TransformBehavior behavior, const OxGePoint3d& factors) = 0;
    virtual OxGeMatrix3d pushOrientationTransform(OxGi::TransformBehavior behavior) = 0;

    // --- primitives ---
    virtual bool circle(const OxGePoint3d& center, double radius, const OxGeVector3d& normal) = 0;
    virtual bool circle(const OxGePoint3d& first, const OxGePoint3d& second, const OxGePoint3d& third) = 0;
    virtual bool circularArc(const OxGePoint3d& start, const OxGePoint3d& point, const OxGePoint3d& end,
                             OxGi::ArcType type = OxGi::kArcSimple) = 0;
    virtual bool circularArc(const OxGePoint3d& center, double radius, const OxGeVector3d& normal,
                             const OxGeVector3d& startVector, double sweep, OxGi::ArcType type = OxGi::kArcSimple) = 0;
    virtual bool polyline(std::uint32_t count, const OxGePoint3d* points, const OxGeVector3d* normal = nullptr,
                          std::int64_t marker = -1) = 0;
    // Draws part of a polyline, beginning at a vertex. If `segments` is 0, all remaining segments are drawn.
    virtual bool pline(const OxDbPolyline& line, std::uint32_t firstVertex = 0, std::uint32_t segments = 0) = 0;
    virtual bool polygon(std::uint32_t count, const OxGePoint3d* points) = 0;
    virtual bool polypoint(std::uint32_t count, const OxGePoint3d* points, const OxGeVector3d* normals = nullptr,
                           const std::int64_t* markers = nullptr) = 0;
    // The points of a world line are in world coordinates, whatever the model transform is.
    virtual bool worldLine(const OxGePoint3d points[2]) = 0;
    virtual bool xline(const OxGePoint3d& first, const OxGePoint3d& second) = 0;
    virtual bool ray(const OxGePoint3d& start, const OxGePoint3d& point) = 0;
    // `columns` is the number of vertices in each row.
    virtual bool mesh(std::uint32_t rows, std::uint32_t columns, const OxGePoint3d* vertices) = 0;
    // Each face is stored as its number of vertices, followed by their indices. The number is negative for a hole.
    virtual bool shell(std::uint32_t vertexCount, const OxGePoint3d* vertices, std::uint32_t faceListSize,
                       const std::int32_t* faceList) = 0;
    virtual bool text(const OxGePoint3d& position, const OxGeVector3d& normal, const OxGeVector3d& direction,
                      double height, double width, double oblique, const CString& message) = 0;
    // Uses the size of a text style.
    virtual bool text(const OxGePoint3d& position, const OxGeVector3d& normal, const OxGeVector3d& direction,
                      const CString& message, OxDbObjectId textStyle) = 0;
    // Shows rows of 32-bit pixels on the parallelogram that `u` and `v` span.
    virtual bool image(const std::uint32_t* pixels, std::uint32_t width, std::uint32_t height,
                       const OxGePoint3d& position, const OxGeVector3d& u, const OxGeVector3d& v) = 0;

    virtual bool pushClipBoundary(std::uint32_t count, const OxGePoint3d* points) = 0;
    virtual void popClipBoundary() = 0;

    // Draws a drawable within the current one: first for all viewports at once and then, if that doesn't draw
    // everything, for the current viewport, if there is one. The traits are restored afterwards.
    virtual bool draw(OxGiDrawable* drawable) = 0;
};

class OxGiWorldGeometry : public virtual OxGiGeometry {
public:
    virtual void setExtents(const OxDbExtents& extents) = 0;
};

// The additional functions take points as the viewer sees them: in eye coordinates (`…Eye`) or in display coordinates
// (`…Dc`).
class OxGiViewportGeometry : public virtual OxGiGeometry {
public:
    virtual bool polylineEye(std::uint32_t count, const OxGePoint3d* points) = 0;
    virtual bool polygonEye(std::uint32_t count, const OxGePoint3d* points) = 0;
    virtual bool polylineDc(std::uint32_t count, const OxGePoint3d* points) = 0;
    virtual bool polygonDc(std::uint32_t count, const OxGePoint3d* points) = 0;
};
