#pragma once

#include <functional>
#include <initializer_list>
#include <string>
#include <string_view>
#include <vector>

#include "graphics/OxGiDraw.h"

// Records everything that is drawn into it. As there is no screen, the host of this layer draws into recorders. Tests
// use them to check what is drawn:
//
//     OxGiRecorder drawn;
//     entity.worldDraw(&drawn.worldDraw());
//     EXPECT_EQ(drawn.toText(), "circle (1, 2, 0) 5 color 3\n");
class OxGiRecorder final : public OxGiWorldGeometry, public OxGiViewportGeometry {
public:
    // One recorded call. Points, numbers and vectors are in the order of its arguments.
    struct Entry {
        std::string_view kind;  // name of the called function
        std::vector<OxGePoint3d> points = {};
        std::vector<double> numbers = {};
        std::vector<OxGeVector3d> vectors = {};
        std::int64_t marker = OxGi::kNoMarker;
        CString text = {};
        bool isPrimitive = true;  // false for a push, a pop, and the start of a nested drawable
        OxGiTraits traits = {};
        OxGeMatrix3d modelToWorld = {};

        std::vector<OxGePoint3d> worldPoints() const;
        std::string toText() const;
    };

    OxGiRecorder();
    ~OxGiRecorder() override;
    OxGiRecorder(const OxGiRecorder&) = delete;
    OxGiRecorder& operator=(const OxGiRecorder&) = delete;

    // --- what drawables can ask for ---
    OxGi::RegenType regenType = OxGi::kStandardDisplay;
    bool regenAbort = false, isDragging = false, isPlotting = false;
    OxDbDatabase* database = nullptr;
    OxGiView view;
    OxGiTraits traits;

    // The objects to pass to drawables. The second one draws for `view`.
    OxGiWorldDraw& worldDraw();
    OxGiViewportDraw& viewportDraw();
    // Sets the drawable's attributes and draws it for all viewports at once. A database object is open for read
    // meanwhile. Returns false if the drawable must be drawn for each viewport, as the product's entities must. Then
    // nothing is recorded until `drawForViewport` is called.
    bool drawForAllViewports(OxGiDrawable& drawable);
    // Draws the drawable for `view`, with everything that is nested in it.
    void drawForViewport(OxGiDrawable& drawable);
    // Called for each nested drawable that must be drawn for a viewport while there is none.
    std::function<void(OxGiDrawable&)> drawForMissingViewport;

    // --- what was drawn ---
    // If this is false, nothing is recorded, so that benchmarks can measure the drawing itself.
    bool isRecording = true;
    std::vector<Entry> entries;
    // Returns the entries without pushes, pops and the starts of nested drawables.
    std::vector<Entry> primitives() const;
    // Returns one line for each primitive. Numbers have at most 6 decimals.
    std::string toText() const;
    void clear() { entries.clear(); }
    // Simulates that the user aborts drawing: the n-th primitive from now returns true.
    void abortAt(int n) { primitivesToAbort_ = n; }

    // --- OxGiGeometry ---
    OxGeMatrix3d getModelToWorldTransform() const override { return transforms_.back(); }
    OxGeMatrix3d getWorldToModelTransform() const override { return transforms_.back().inverse(); }
    bool pushModelTransform(const OxGeMatrix3d& matrix) override;
    bool pushModelTransform(const OxGeVector3d& normal) override;
    bool popModelTransform() override;
    OxGeMatrix3d pushPositionTransform(OxGi::TransformBehavior behavior, const OxGePoint3d& offset) override;
    OxGeMatrix3d pushScaleTransform(OxGi::TransformBehavior behavior, const OxGePoint3d& factors) override;
    OxGeMatrix3d pushOrientationTransform(OxGi::TransformBehavior behavior) override;
    bool circle(const OxGePoint3d& center, double radius, const OxGeVector3d& normal) override;
    bool circle(const OxGePoint3d& first, const OxGePoint3d& second, const OxGePoint3d& third) override;
    bool circularArc(const OxGePoint3d& start, const OxGePoint3d& point, const OxGePoint3d& end,
                     OxGi::ArcType type) override;
    bool circularArc(const OxGePoint3d& center, double radius, const OxGeVector3d& normal,
                     const OxGeVector3d& startVector, double sweep, OxGi::ArcType type) override;
    bool polyline(std::uint32_t count, const OxGePoint3d* points, const OxGeVector3d* normal = nullptr,
                  std::int64_t marker = OxGi::kNoMarker) override;
    bool pline(const OxDbPolyline& line, std::uint32_t firstVertex, std::uint32_t segments) override;
    bool polygon(std::uint32_t count, const OxGePoint3d* points) override;
    bool polypoint(std::uint32_t count, const OxGePoint3d* points, const OxGeVector3d* normals,
                   const std::int64_t* markers) override;
    bool worldLine(const OxGePoint3d points[2]) override;
    bool xline(const OxGePoint3d& first, const OxGePoint3d& second) override;
    bool ray(const OxGePoint3d& start, const OxGePoint3d& point) override;
    bool mesh(std::uint32_t rows, std::uint32_t columns, const OxGePoint3d* vertices) override;
    bool shell(std::uint32_t vertexCount, const OxGePoint3d* vertices, std::uint32_t faceListSize,
               const std::int32_t* faceList) override;
    bool text(const OxGePoint3d& position, const OxGeVector3d& normal, const OxGeVector3d& direction, double height,
              double width, double oblique, const CString& message) override;
    bool text(const OxGePoint3d& position, const OxGeVector3d& normal, const OxGeVector3d& direction,
              const CString& message, OxDbObjectId textStyle) override;
    bool image(const std::uint32_t* pixels, std::uint32_t width, std::uint32_t height, const OxGePoint3d& position,
               const OxGeVector3d& u, const OxGeVector3d& v) override;
    bool pushClipBoundary(std::uint32_t count, const OxGePoint3d* points) override;
    void popClipBoundary() override;
    bool draw(OxGiDrawable* drawable) override;
    void setExtents(const OxDbExtents& extents) override;
    // These functions draw nothing if there is no viewport.
    bool polylineEye(std::uint32_t count, const OxGePoint3d* points) override;
    bool polygonEye(std::uint32_t count, const OxGePoint3d* points) override;
    bool polylineDc(std::uint32_t count, const OxGePoint3d* points) override;
    bool polygonDc(std::uint32_t count, const OxGePoint3d* points) override;

private:
    class Context;
    template <class Base>
    class Draw;
    class WorldDraw;
    class ViewportDraw;

    // Adds the traits and the transform to the entry, and stores it. Returns whether drawing was aborted.
    bool record(Entry entry);
    bool recordForView(std::string_view kind, std::uint32_t count, const OxGePoint3d* points);
    OxGeMatrix3d push(std::string_view kind, const OxGeMatrix3d& matrix);
    // Opens the drawable for read and calls `draw`. Does nothing if the drawable is already being drawn.
    template <class Call>
    void withReadable(OxGiDrawable& drawable, Call&& draw);

    std::vector<OxGeMatrix3d> transforms_{OxGeMatrix3d()};
    std::vector<OxDbObjectId> path_;  // database objects that are being drawn, the outermost first
    int primitivesToAbort_ = 0;
    int depth_ = 0;  // number of drawables that are being drawn within each other
    bool isAborted_ = false;
    bool hasViewport_ = false;
    std::unique_ptr<Context> context_;
    std::unique_ptr<WorldDraw> worldDraw_;
    std::unique_ptr<ViewportDraw> viewportDraw_;
};
