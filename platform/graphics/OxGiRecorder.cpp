/*
 * Lets drawables draw as usual but stores their geometry calls as entries, which can be read back
 * as text. A drawable gets one of two contexts; both answer from the recorder's fields and return
 * the recorder itself as the geometry. Its calls end up in `record`, which adds the current traits
 * and the top of the transform stack. Nested drawables come back through `draw` and share the
 * traits, transforms, path and abort state with the outer one. `worldDraw()` clears and
 * `viewportDraw()` sets the flag for the presence of a viewport, so fetching a context also
 * changes the state.
 */
#include "graphics/OxGiRecorder.h"

#include <algorithm>
#include <cmath>
#include <cstdio>

#include "database/OpenMode.h"
#include "database/OxDbPolyline.h"
#include "geometry/OxDbExtents.h"
#include "graphics/OxGiDrawable.h"
#include "text/Encodings.h"

// --- the contexts ---

class OxGiRecorder::Context final : public OxGiContext {
public:
    explicit Context(const OxGiRecorder& sink) : sink_(sink) {}
    OxDbDatabase* database() const override { return sink_.database; }
    bool isPlotGeneration() const override { return sink_.isPlotting; }

private:
    // As this is a reference, a later change of `database` or `isPlotting` is seen by drawables
    // that already hold the context.
    const OxGiRecorder& sink_;
};

// The answers that both kinds of drawing share; `Base` is the interface to implement. The methods
// are const but return the recorder for modification, which compiles because `sink_` is a
// reference.
template <class Base>
class OxGiRecorder::Draw : public Base {
public:
    explicit Draw(OxGiRecorder& sink) : sink_(sink) {}
    OxGi::RegenType regenType() const override { return sink_.regenType; }
    bool regenAbort() const override { return sink_.regenAbort; }
    OxGiSubEntityTraits& subEntityTraits() const override { return sink_.traits; }
    OxGiGeometry& rawGeometry() const override { return sink_; }
    bool isDragging() const override { return sink_.isDragging; }
    // Constant, so it depends neither on the point nor on the zoom of `view`.
    double deviation(int, const OxGePoint3d&) const override { return 0.5; }
    std::uint32_t numberOfIsolines() const override { return 16; }
    OxGiContext* context() const override { return sink_.context_.get(); }

protected:
    OxGiRecorder& sink_;
};

class OxGiRecorder::WorldDraw final : public Draw<OxGiWorldDraw> {
public:
    using Draw::Draw;
    OxGiWorldGeometry& geometry() const override { return sink_; }
};

class OxGiRecorder::ViewportDraw final : public Draw<OxGiViewportDraw> {
public:
    using Draw::Draw;
    bool secondaryCall() const override { return false; }
    const OxGiViewport& viewport() const override { return sink_.view; }
    OxGiViewportGeometry& geometry() const override { return sink_; }
    std::uint32_t sequenceNumber() const override { return 0; }
    bool isValidId(std::uint32_t) const override { return true; }
    OxDbObjectId viewportObjectId() const override { return sink_.view.objectId; }
    // Contains database objects only, as `withReadable` doesn't add a drawable with a null id to
    // `path_`.
    OxArray<OxDbObjectId> drawablePath() const override {
        OxArray<OxDbObjectId> path;
        for (const OxDbObjectId id : sink_.path_) path.append(id);
        return path;
    }
};

// The contexts keep a reference to this recorder, so it must stay at its address. They only store
// the reference here and read nothing from it yet.
OxGiRecorder::OxGiRecorder()
    : context_(std::make_unique<Context>(*this)),
      worldDraw_(std::make_unique<WorldDraw>(*this)),
      viewportDraw_(std::make_unique<ViewportDraw>(*this)) {}
// Defaulted here because `std::unique_ptr` needs the complete context classes to delete them, and
// the header only declares them.
OxGiRecorder::~OxGiRecorder() = default;

// From now on there is no viewport: eye and device primitives are dropped, and
// `drawForAllViewports` doesn't fall back to `viewportDraw`. This lasts until `viewportDraw()` or
// `drawForViewport` is called.
OxGiWorldDraw& OxGiRecorder::worldDraw() {
    hasViewport_ = false;
    return *worldDraw_;
}

OxGiViewportDraw& OxGiRecorder::viewportDraw() {
    hasViewport_ = true;
    return *viewportDraw_;
}

// --- drawables ---

template <class Call>
void OxGiRecorder::withReadable(OxGiDrawable& drawable, Call&& draw) {
    // An abort applies until the outermost drawable is finished.
    struct Depth {
        explicit Depth(OxGiRecorder& sink) : sink(sink) { ++sink.depth_; }
        // Decrements first, then keeps the abort only if an outer drawable remains. For an abort
        // at depth 2, the inner end leaves depth 1 and the flag set; the outer end leaves depth 0
        // and clears it.
        ~Depth() { sink.isAborted_ = --sink.depth_ && sink.isAborted_; }
        OxGiRecorder& sink;
    } const depth(*this);
    // Drawings may have blocks that are nested too deeply for the stack.
    constexpr int deepest = 500;
    // The 501st level is skipped. The depth also counts drawables without an id, whose recursion
    // the search in `path_` can't find.
    if (depth_ > deepest) return;
    const OxDbObjectId id = drawable.id();
    // A drawable that isn't in the database has nothing to open and no id to recognise it by.
    if (id.isNull()) return draw();
    // The block contains a reference to itself.
    if (std::ranges::find(path_, id) != path_.end()) return;
    // Keeps the object open until `draw` has returned. If it can't be opened, it is skipped
    // without an error.
    const SmartObject<OxDbObject> open(id);
    if (!open) return;
    // The path has just the chain of objects being drawn, not all that were drawn. So a block may
    // be referenced twice side by side, but not within itself.
    path_.push_back(id);
    draw();
    path_.pop_back();
}

bool OxGiRecorder::drawForAllViewports(OxGiDrawable& drawable) {
    // Stays true if `withReadable` skips the drawable, so that the caller doesn't try to draw it
    // for each viewport.
    bool isWhole = true;
    withReadable(drawable, [&] {
        drawable.setAttributes(&traits);
        // Uses the member, not `worldDraw()`, which would clear `hasViewport_` and so disable the
        // fallback below.
        isWhole = drawable.worldDraw(worldDraw_.get());
        // If the drawable isn't finished and there is a viewport, it is drawn for that one right
        // away and counts as done. Without a viewport, false is returned.
        if (isWhole || !hasViewport_) return;
        drawable.viewportDraw(viewportDraw_.get());
        isWhole = true;
    });
    return isWhole;
}

void OxGiRecorder::drawForViewport(OxGiDrawable& drawable) {
    hasViewport_ = true;
    withReadable(drawable, [&] {
        drawable.setAttributes(&traits);
        drawable.viewportDraw(viewportDraw_.get());
    });
}

// Draws a nested drawable. The result tells the outer drawable whether to stop: `depth_` is still
// at least 1 after the nested one ends, so an abort within it is still set here.
bool OxGiRecorder::draw(OxGiDrawable* drawable) {
    if (!drawable) return false;
    // Recorded before the nested drawable sets its attributes, so the entry has the outer traits.
    // It is there even if the drawable is then skipped.
    if (isRecording) record({.kind = "draw", .text = drawable->isA()->name(), .isPrimitive = false});
    // The nested drawable changes the shared `traits`. Without the copy, its colour would apply to
    // what the outer one draws next.
    const OxGiTraits outer = traits;
    if (!drawForAllViewports(*drawable) && drawForMissingViewport) drawForMissingViewport(*drawable);
    traits = outer;
    return regenAbort || isAborted_;
}

// --- transforms ---

OxGeMatrix3d OxGiRecorder::push(std::string_view kind, const OxGeMatrix3d& matrix) {
    record({.kind = kind, .isPrimitive = false});
    transforms_.push_back(transforms_.back() * matrix);
    view.modelToWorld = transforms_.back();
    return matrix;
}

bool OxGiRecorder::pushModelTransform(const OxGeMatrix3d& matrix) {
    push("pushModelTransform", matrix);
    return true;
}

bool OxGiRecorder::pushModelTransform(const OxGeVector3d& normal) {
    return pushModelTransform(OxGeMatrix3d::planeToWorld(normal));
}

bool OxGiRecorder::popModelTransform() {
    // The first matrix is the identity and must stay, because `record` and the getters read
    // `transforms_.back()` without a check.
    if (transforms_.size() == 1) return false;
    transforms_.pop_back();
    view.modelToWorld = transforms_.back();
    // Recorded after the removal, so a pop has the outer transform, just as the push that it
    // belongs to.
    record({.kind = "popModelTransform", .isPrimitive = false});
    return true;
}

// On the screen, a unit is a pixel.
OxGeMatrix3d OxGiRecorder::pushPositionTransform(OxGi::TransformBehavior behavior, const OxGePoint3d& offset) {
    // With 4 pixels per unit, an offset of 8 pixels becomes 2 units.
    const double unit = behavior == OxGi::kScreenPosition ? 1 / view.pixelsPerUnit : 1;
    return push("pushPositionTransform", OxGeMatrix3d().setToTranslation((offset - OxGePoint3d::kOrigin) * unit));
}

OxGeMatrix3d OxGiRecorder::pushScaleTransform(OxGi::TransformBehavior behavior, const OxGePoint3d& factors) {
    const double unit = behavior == OxGi::kScreenPosition ? 1 / view.pixelsPerUnit : 1;
    return push("pushScaleTransform",
                OxGeMatrix3d().setToScaling(factors.x * unit, factors.y * unit, factors.z * unit));
}

OxGeMatrix3d OxGiRecorder::pushOrientationTransform(OxGi::TransformBehavior behavior) {
    OxGeMatrix3d matrix;
    // Without its translation, the matrix turns the geometry to face the viewer but doesn't move
    // it. For other behaviours the identity is pushed, so that the caller's pop still has a match.
    if (behavior == OxGi::kScreenPosition) matrix = view.getEyeToWorldTransform().setTranslation(OxGeVector3d());
    return push("pushOrientationTransform", matrix);
}

// --- primitives ---

bool OxGiRecorder::record(Entry entry) {
    // Returns before the countdown, so `abortAt` has no effect while nothing is recorded.
    if (!isRecording) return false;
    entry.traits = traits;
    entry.modelToWorld = transforms_.back();
    // Read before the move, as `entry` shouldn't be used after it.
    const bool isPrimitive = entry.isPrimitive;
    entries.push_back(std::move(entry));
    // Only primitives count. After `abortAt(2)`, the first one leaves 1 and returns false; the
    // second leaves 0 and returns true, but is still stored. At 0 the countdown is off.
    const bool isAborted = isPrimitive && primitivesToAbort_ > 0 && --primitivesToAbort_ == 0;
    // The abort lasts only within a drawable. For a primitive that is drawn directly into the
    // recorder, `depth_` is 0, so just that one call returns true.
    isAborted_ = isAborted_ || (isAborted && depth_);
    return isAborted || (isPrimitive && isAborted_);
}

// A null pointer gives an empty list, whatever the count is.
static std::vector<OxGePoint3d> listOf(std::uint32_t count, const OxGePoint3d* points) {
    return points ? std::vector(points, points + count) : std::vector<OxGePoint3d>();
}

bool OxGiRecorder::circle(const OxGePoint3d& center, double radius, const OxGeVector3d& normal) {
    return record({.kind = "circle", .points = {center}, .numbers = {radius}, .vectors = {normal}});
}
bool OxGiRecorder::circle(const OxGePoint3d& first, const OxGePoint3d& second, const OxGePoint3d& third) {
    return record({.kind = "circle", .points = {first, second, third}});
}
bool OxGiRecorder::circularArc(const OxGePoint3d& start, const OxGePoint3d& point, const OxGePoint3d& end,
                               OxGi::ArcType) {
    return record({.kind = "circularArc", .points = {start, point, end}});
}
bool OxGiRecorder::circularArc(const OxGePoint3d& center, double radius, const OxGeVector3d& normal,
                               const OxGeVector3d& startVector, double sweep, OxGi::ArcType) {
    return record(
        {.kind = "circularArc", .points = {center}, .numbers = {radius, sweep}, .vectors = {normal, startVector}});
}
bool OxGiRecorder::polyline(std::uint32_t count, const OxGePoint3d* points, const OxGeVector3d* normal,
                            std::int64_t marker) {
    // `record` checks this too, but only after the points would have been copied.
    if (!isRecording) return false;
    Entry entry{.kind = "polyline", .points = listOf(count, points), .marker = marker};
    if (normal) entry.vectors = {*normal};
    return record(std::move(entry));
}
// The entry has three numbers for each vertex: bulge, start width and end width.
bool OxGiRecorder::pline(const OxDbPolyline& line, std::uint32_t firstVertex, std::uint32_t segments) {
    if (!isRecording) return false;
    Entry entry{.kind = "pline", .vectors = {line.normal()}};
    const std::uint32_t count = line.numVerts();
    // The number of segments: 4 vertices have 3, or 4 if the line is closed.
    const std::uint32_t all = count ? count - 1 + line.isClosed() : 0;
    // `last` is the index of the end vertex. Zero segments, or more than remain, mean up to the
    // end. Comparing with the remaining number avoids an overflow of the sum, and `std::min` keeps
    // the unsigned difference from wrapping. With 4 vertices in an open line, first vertex 1 and 1
    // segment, 1 < 3 - 1 gives 2, so vertices 1 and 2 are recorded.
    const std::uint32_t last = segments && segments < all - std::min(firstVertex, all) ? firstVertex + segments : all;
    // For a closed line with 4 vertices, `i` reaches 4 and the modulo repeats vertex 0 as the end.
    // The test of `count` prevents a modulo by zero.
    for (std::uint32_t i = firstVertex; i <= last && count; ++i) {
        OxGePoint3d point;
        double bulge = 0, start = 0, end = 0;
        line.getPointAt(i % count, point);
        line.getBulgeAt(i % count, bulge);
        line.getWidthsAt(i % count, start, end);
        entry.points.push_back(point);
        entry.numbers.insert(entry.numbers.end(), {bulge, start, end});
    }
    return record(std::move(entry));
}
bool OxGiRecorder::polygon(std::uint32_t count, const OxGePoint3d* points) {
    if (!isRecording) return false;
    return record({.kind = "polygon", .points = listOf(count, points)});
}
bool OxGiRecorder::polypoint(std::uint32_t count, const OxGePoint3d* points, const OxGeVector3d* normals,
                             const std::int64_t* markers) {
    Entry entry{.kind = "polypoint", .points = listOf(count, points)};
    if (normals) entry.vectors.assign(normals, normals + count);
    // An entry has room for one marker, so those of the other points are lost.
    if (markers && count) entry.marker = markers[0];
    return record(std::move(entry));
}
bool OxGiRecorder::worldLine(const OxGePoint3d points[2]) {
    // The points are in world coordinates already. The identity is on the stack just while
    // `record` copies the top, and `view.modelToWorld` isn't touched.
    transforms_.push_back(OxGeMatrix3d());
    const bool isAborted = record({.kind = "worldLine", .points = listOf(2, points)});
    transforms_.pop_back();
    return isAborted;
}
bool OxGiRecorder::xline(const OxGePoint3d& first, const OxGePoint3d& second) {
    return record({.kind = "xline", .points = {first, second}});
}
bool OxGiRecorder::ray(const OxGePoint3d& start, const OxGePoint3d& point) {
    return record({.kind = "ray", .points = {start, point}});
}
// The vertices are one flat list; the two numbers tell how to split it into rows.
bool OxGiRecorder::mesh(std::uint32_t rows, std::uint32_t columns, const OxGePoint3d* vertices) {
    return record(
        {.kind = "mesh", .points = listOf(rows * columns, vertices), .numbers = {double(rows), double(columns)}});
}
bool OxGiRecorder::shell(std::uint32_t vertexCount, const OxGePoint3d* vertices, std::uint32_t faceListSize,
                         const std::int32_t* faceList) {
    // The face list is kept unchanged, in its order; a double holds each 32-bit integer exactly.
    return record({.kind = "shell",
                   .points = listOf(vertexCount, vertices),
                   .numbers = std::vector<double>(faceList, faceList + faceListSize)});
}
bool OxGiRecorder::text(const OxGePoint3d& position, const OxGeVector3d& normal, const OxGeVector3d& direction,
                        double height, double width, double oblique, const CString& message) {
    return record({.kind = "text",
                   .points = {position},
                   .numbers = {height, width, oblique},
                   .vectors = {normal, direction},
                   .text = message});
}
bool OxGiRecorder::text(const OxGePoint3d& position, const OxGeVector3d& normal, const OxGeVector3d& direction,
                        const CString& message, OxDbObjectId) {
    return record({.kind = "text", .points = {position}, .vectors = {normal, direction}, .text = message});
}
// The pixels are ignored; only the size and the placement are recorded.
bool OxGiRecorder::image(const std::uint32_t*, std::uint32_t width, std::uint32_t height, const OxGePoint3d& position,
                         const OxGeVector3d& u, const OxGeVector3d& v) {
    return record(
        {.kind = "image", .points = {position}, .numbers = {double(width), double(height)}, .vectors = {u, v}});
}
// The boundary is only noted: later primitives are recorded whole, even outside it. The result is
// true even after an abort.
bool OxGiRecorder::pushClipBoundary(std::uint32_t count, const OxGePoint3d* points) {
    record({.kind = "pushClipBoundary", .points = listOf(count, points), .isPrimitive = false});
    return true;
}
void OxGiRecorder::popClipBoundary() {
    record({.kind = "popClipBoundary", .isPrimitive = false});
}
void OxGiRecorder::setExtents(const OxDbExtents& extents) {
    record({.kind = "setExtents", .points = {extents.minPoint(), extents.maxPoint()}, .isPrimitive = false});
}

// These points aren't in model coordinates, so no model transform applies.
bool OxGiRecorder::recordForView(std::string_view kind, std::uint32_t count, const OxGePoint3d* points) {
    // Such a call isn't counted by `abortAt` either.
    if (!hasViewport_) return false;
    transforms_.push_back(OxGeMatrix3d());
    const bool isAborted = record({.kind = kind, .points = listOf(count, points)});
    transforms_.pop_back();
    return isAborted;
}
bool OxGiRecorder::polylineEye(std::uint32_t count, const OxGePoint3d* points) {
    return recordForView("polylineEye", count, points);
}
bool OxGiRecorder::polygonEye(std::uint32_t count, const OxGePoint3d* points) {
    return recordForView("polygonEye", count, points);
}
bool OxGiRecorder::polylineDc(std::uint32_t count, const OxGePoint3d* points) {
    return recordForView("polylineDc", count, points);
}
bool OxGiRecorder::polygonDc(std::uint32_t count, const OxGePoint3d* points) {
    return recordForView("polygonDc", count, points);
}

// --- what was drawn ---

std::vector<OxGePoint3d> OxGiRecorder::Entry::worldPoints() const {
    std::vector<OxGePoint3d> result;
    for (const OxGePoint3d& point : points) result.push_back(modelToWorld * point);
    return result;
}

static std::string textOf(double number) {
    // The largest double has 309 digits before the point, so with sign, point and 6 decimals it
    // fits.
    char buffer[400];
    std::snprintf(buffer, sizeof buffer, "%.6f", number);
    std::string text = buffer;
    // The point stops the removal, so "10.000000" becomes "10." and then "10", not "1". "2.500000"
    // becomes "2.5".
    text.erase(text.find_last_not_of('0') + 1);
    if (text.back() == '.') text.pop_back();
    // A tiny negative number such as -0.0000001 is rounded to "-0.000000" and would end up as
    // "-0".
    return text == "-0" ? "0" : text;
}

static std::string textOf(double x, double y, double z) {
    return " (" + textOf(x) + ", " + textOf(y) + ", " + textOf(z) + ")";
}

// Points are written in model coordinates, without the transform; use `worldPoints` to check where
// they end up. What is usual is left out: vectors along the z axis, a missing marker and the
// colour by layer.
std::string OxGiRecorder::Entry::toText() const {
    std::string line(kind);
    for (const OxGePoint3d& p : points) line += textOf(p.x, p.y, p.z);
    for (const double number : numbers) line += ' ' + textOf(number);
    if (!text.IsEmpty()) line += " \"" + utf8Of(text) + '"';
    for (const OxGeVector3d& v : vectors)
        if (v != OxGeVector3d::kZAxis) line += " along" + textOf(v.x, v.y, v.z);
    // A marker that was passed with the primitive takes precedence over the one in the traits.
    const std::int64_t selected = marker == OxGi::kNoMarker ? traits.selectionMarker() : marker;
    if (selected != OxGi::kNoMarker) line += " marker " + std::to_string(selected);
    const OxCmEntityColor color = traits.trueColor();
    if (color.colorMethod() == OxCmEntityColor::kByColor)
        line += " color " + std::to_string(color.red()) + ',' + std::to_string(color.green()) + ',' +
                std::to_string(color.blue());
    else if (color.colorMethod() != OxCmEntityColor::kByLayer)
        line += " color " + std::to_string(color.colorIndex());
    return line;
}

std::vector<OxGiRecorder::Entry> OxGiRecorder::primitives() const {
    std::vector<Entry> result;
    std::ranges::copy_if(entries, std::back_inserter(result), &Entry::isPrimitive);
    return result;
}

std::string OxGiRecorder::toText() const {
    std::string lines;
    for (const Entry& entry : entries)
        if (entry.isPrimitive) lines += entry.toText() + '\n';
    return lines;
}
