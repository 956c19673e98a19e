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
// What a placed transform counts from: the model, or the view on the screen.
enum TransformBehavior { kWorldPosition = 0, kScreenPosition = 1 };

}  // namespace OxGi

// Where drawables send their primitives.
//
// A primitive answers true when drawing was aborted: the caller then stops. Points are in the coordinates of the model
// transform, which is a stack: what is pushed comes before what was there. The sink takes what it needs during the
// call, so temporary entities may be drawn and destroyed at once.
class OxGiGeometry {
public:
    virtual ~OxGiGeometry() = default;

    // --- transforms ---
    virtual OxGeMatrix3d getModelToWorldTransform() const = 0;
    virtual OxGeMatrix3d getWorldToModelTransform() const = 0;
    virtual bool pushModelTransform(const OxGeMatrix3d& matrix) = 0;
    virtual bool pushModelTransform(const OxGeVector3d& normal) = 0;
    virtual bool popModelTransform() = 0;
    // Each answers the matrix that was pushed.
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
    // From a vertex on; 0 segments are all of them.
    virtual bool pline(const OxDbPolyline& line, std::uint32_t firstVertex = 0, std::uint32_t segments = 0) = 0;
    virtual bool polygon(std::uint32_t count, const OxGePoint3d* points) = 0;
    virtual bool polypoint(std::uint32_t count, const OxGePoint3d* points, const OxGeVector3d* normals = nullptr,
                           const std::int64_t* markers = nullptr) = 0;
    // In world coordinates, whatever the model transform is.
    virtual bool worldLine(const OxGePoint3d points[2]) = 0;
    virtual bool xline(const OxGePoint3d& first, const OxGePoint3d& second) = 0;
    virtual bool ray(const OxGePoint3d& start, const OxGePoint3d& point) = 0;
    // Rows of vertices, `columns` in each.
    virtual bool mesh(std::uint32_t rows, std::uint32_t columns, const OxGePoint3d* vertices) = 0;
    // A face is its number of vertices, negative for a hole, and their indices.
    virtual bool shell(std::uint32_t vertexCount, const OxGePoint3d* vertices, std::uint32_t faceListSize,
                       const std::int32_t* faceList) = 0;
    virtual bool text(const OxGePoint3d& position, const OxGeVector3d& normal, const OxGeVector3d& direction,
                      double height, double width, double oblique, const CString& message) = 0;
    // In the size of a text style.
    virtual bool text(const OxGePoint3d& position, const OxGeVector3d& normal, const OxGeVector3d& direction,
                      const CString& message, OxDbObjectId textStyle) = 0;
    // Rows of 32-bit pixels, shown on the parallelogram of `u` and `v`.
    virtual bool image(const std::uint32_t* pixels, std::uint32_t width, std::uint32_t height,
                       const OxGePoint3d& position, const OxGeVector3d& u, const OxGeVector3d& v) = 0;

    virtual bool pushClipBoundary(std::uint32_t count, const OxGePoint3d* points) = 0;
    virtual void popClipBoundary() = 0;

    // A drawable within this one: it is offered a world draw, then, where there is a viewport, a viewport draw. The
    // traits are afterwards as they were.
    virtual bool draw(OxGiDrawable* drawable) = 0;
};

class OxGiWorldGeometry : public virtual OxGiGeometry {
public:
    virtual void setExtents(const OxDbExtents& extents) = 0;
};

// The further forms take points as the viewer sees them: eye coordinates, or those of the display.
class OxGiViewportGeometry : public virtual OxGiGeometry {
public:
    virtual bool polylineEye(std::uint32_t count, const OxGePoint3d* points) = 0;
    virtual bool polygonEye(std::uint32_t count, const OxGePoint3d* points) = 0;
    virtual bool polylineDc(std::uint32_t count, const OxGePoint3d* points) = 0;
    virtual bool polygonDc(std::uint32_t count, const OxGePoint3d* points) = 0;
};
