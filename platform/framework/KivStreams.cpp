/*
 * Turns drawing calls either into output on the host's display or into a list of new host
 * entities. The base stream reduces curves to lines, arcs, circles or chords, gives these the
 * current properties and passes them to the virtual `drawEntity`. The display stream forwards to
 * the host's draw object, and the exploding stream copies or breaks up what it gets, applies the
 * current transform and appends the result to the caller's list. Pushed transforms affect whatever
 * is drawn until they are popped, so pushes and pops must pair up.
 */
#include "framework/KivStreams.h"

#include "database/OxDb2dPolyline.h"
#include "database/OxDbArc.h"
#include "database/OxDbLine.h"
#include "database/OxDbMText.h"
#include "database/OxDbPolyline.h"
#include "geometry/OxGeCircArc3d.h"
#include "geometry/OxGeCompositeCurve3d.h"
#include "graphics/OxGiRecorder.h"
#include "runtime/HostRuntime.h"

using Quarn::ErrorStatus;

OXRX_DEFINE_MEMBERS(KivStreamQuarn)
OXRX_DEFINE_MEMBERS(KivStreamOxGi)
OXRX_DEFINE_MEMBERS(KivStreamObjExplode)
OXRX_DEFINE_MEMBERS(KivStreamGS)

static const HostClasses classes{{u"KivStreamQuarn", u"OxRxObject"},
                                 {u"KivStreamOxGi", u"KivStreamQuarn"},
                                 {u"KivStreamObjExplode", u"KivStreamQuarn"},
                                 {u"KivStreamGS", u"KivStreamQuarn"}};

// --- KivStreamQuarn: common to all streams ---

OxGeMatrix3d KivStreamQuarn::currentTransform() const {
    return transforms_.empty() ? OxGeMatrix3d() : transforms_.back();
}

void KivStreamQuarn::pushTransform(const OxGeMatrix3d& matrix) {
    // Each entry is already the product of the matrices below it, so a pop restores the former
    // transform exactly. The new matrix is on the right and acts first: after pushing a move and
    // then a scale, points are scaled, then moved.
    transforms_.push_back(currentTransform() * matrix);
}

void KivStreamQuarn::popTransform() {
    // Popping an empty vector is undefined behaviour, so a pop without a push is ignored.
    if (!transforms_.empty()) transforms_.pop_back();
}

static void applyTraits(OxDbEntity& entity, const OxGiSubEntityTraits& traits) {
    entity.setEntityColor(traits.trueColor());
    entity.setLayer(traits.layerId());
    entity.setLinetype(traits.lineTypeId());
    entity.setLinetypeScale(traits.lineTypeScale());
    entity.setLineWeight(traits.lineWeight());
    entity.setMaterial(traits.materialId());
    entity.setTransparency(traits.transparency());
    OxDbObjectId style;
    // This call also fills `style`, so it must come before the id is set.
    entity.setPlotStyleNameType(traits.getPlotStyleNameId(style));
    entity.setPlotStyleNameId(style);
}

ErrorStatus KivStreamQuarn::drawPiece(OxDbEntity&& piece) {
    applyTraits(piece, properties());
    return drawEntity(piece);
}

ErrorStatus KivStreamQuarn::drawLine(const OxGePoint3d& start, const OxGePoint3d& end) {
    return drawPiece(OxDbLine(start, end));
}

ErrorStatus KivStreamQuarn::drawCurve(const OxGeCurve3d& curve) {
    // Parts may be composite themselves, hence the recursion. The first error ends the drawing,
    // but the parts before it stay drawn.
    if (const auto* parts = dynamic_cast<const OxGeCompositeCurve3d*>(&curve)) {
        for (const OxGeCurve3d* part : parts->curves())
            if (const ErrorStatus status = drawCurve(*part)) return status;
        return Quarn::eOk;
    }
    double lower = 0, upper = 0;
    curve.getInterval(lower, upper);
    // An unbounded curve, such as an infinite line, has no end points to evaluate below.
    if (!std::isfinite(lower) || !std::isfinite(upper)) return Quarn::eInvalidInput;
    if (dynamic_cast<const OxGeLinearEnt3d*>(&curve)) return drawLine(curve.evalPoint(lower), curve.evalPoint(upper));
    if (const auto* arc = dynamic_cast<const OxGeCircArc3d*>(&curve)) {
        if (!arc->isBounded()) return drawPiece(OxDbCircle(arc->centre(), arc->normal(), arc->radius()));
        // The curve counts its angles from its reference vector, the entity from the perpendicular
        // vector of the normal. `start` is the angle between the two: if it is 90° and the
        // interval runs from 0° to 45°, the entity runs from 90° to 135°.
        const double start = arc->normal().perpVector().angleTo(arc->refVec(), arc->normal());
        return drawPiece(OxDbArc(arc->centre(), arc->normal(), arc->radius(), start + lower, start + upper));
    }
    // Any other curve becomes 64 chords through 65 points at equal parameter steps. For an
    // interval from 0 to 2, point 16 is at 0.5.
    constexpr int steps = 64;
    OxDb3dPolyline chords;
    for (int i = 0; i <= steps; ++i) chords.appendVertex(curve.evalPoint(lower + (upper - lower) * i / steps));
    return drawPiece(std::move(chords));
}

ErrorStatus KivStreamQuarn::drawDrawable(OxGiDrawable& drawable) {
    const auto* const entity = dynamic_cast<const OxDbEntity*>(&drawable);
    return entity ? drawEntity(*entity) : Quarn::eNotApplicable;
}

// --- KivStreamOxGi: drawing through the host ---

OxGeMatrix3d KivStreamOxGi::currentTransform() const {
    // With a draw object, the host keeps the only stack of transforms and the one in the base
    // class stays unused.
    return draw_ ? draw_->rawGeometry().getModelToWorldTransform() : KivStreamQuarn::currentTransform();
}

void KivStreamOxGi::pushTransform(const OxGeMatrix3d& matrix) {
    if (!draw_) return KivStreamQuarn::pushTransform(matrix);
    draw_->rawGeometry().pushModelTransform(matrix);
}

void KivStreamOxGi::popTransform() {
    if (!draw_) return KivStreamQuarn::popTransform();
    draw_->rawGeometry().popModelTransform();
}

// Draws directly through the host, so that no entity has to be created for a line.
ErrorStatus KivStreamOxGi::drawLine(const OxGePoint3d& start, const OxGePoint3d& end) {
    if (!draw_) return Quarn::eInvalidContext;
    const OxGePoint3d points[] = {start, end};
    // A true result from the host counts as an error, so `drawCurve` stops at it.
    return draw_->rawGeometry().polyline(2, points) ? Quarn::eNotApplicable : Quarn::eOk;
}

ErrorStatus KivStreamOxGi::drawDrawable(OxGiDrawable& drawable) {
    if (!draw_) return Quarn::eInvalidContext;
    return draw_->rawGeometry().draw(&drawable) ? Quarn::eNotApplicable : Quarn::eOk;
}

ErrorStatus KivStreamOxGi::drawEntity(const OxDbEntity& entity) {
    return drawDrawable(const_cast<OxDbEntity&>(entity));
}

// --- KivStreamObjExplode: drawing into host entities ---

ErrorStatus KivStreamObjExplode::drawEntity(const OxDbEntity& entity) {
    // `keep` remembers only the first error, but returns the result of this call.
    return keep(add(entity));
}

ErrorStatus KivStreamObjExplode::drawDrawable(OxGiDrawable& drawable) {
    return keep(addPieces(drawable));
}

void KivStreamObjExplode::append(std::unique_ptr<OxDbEntity> piece) {
    // Growing the list can throw, so the piece is released only once the list holds it.
    entities_->append(piece.get());
    static_cast<void>(piece.release());
}

ErrorStatus KivStreamObjExplode::add(const OxDbEntity& entity) {
    if (!entities_) return Quarn::eInvalidContext;
    OxDbEntity* copy = nullptr;
    if (const ErrorStatus status = entity.getTransformedCopy(currentTransform(), copy)) return status;
    append(std::unique_ptr<OxDbEntity>(copy));
    return Quarn::eOk;
}

namespace {

// Returns a host entity that looks like the recorded primitive, or null if there is no such entity.
std::unique_ptr<OxDbEntity> entityOf(const OxGiRecorder::Entry& drawn) {
    const std::vector<OxGePoint3d>& points = drawn.points;
    // A single point is a centre, with the normal and radius given separately. Otherwise circles
    // and arcs are defined by three points.
    const bool isByCenter = points.size() == 1;
    const std::string_view kind = drawn.kind;
    if (kind == "text") {
        auto text = std::make_unique<OxDbMText>();
        text->setLocation(points[0]);
        text->setContents(drawn.text);
        if (!drawn.numbers.empty()) text->setTextHeight(drawn.numbers[0]);
        // A direction along the y axis gives 90°.
        text->setRotation(OxGeVector3d::kXAxis.angleTo(drawn.vectors[1], OxGeVector3d::kZAxis));
        return text;
    }
    if (kind == "pline") {
        auto line = std::make_unique<OxDbPolyline>();
        const OxGeVector3d& normal = drawn.vectors[0];
        // The vertices are stored as 2D points in the plane of the normal, with the height kept as
        // the elevation.
        const OxGeMatrix3d toPlane = OxGeMatrix3d::worldToPlane(normal);
        line->setNormal(normal);
        // A closed polyline is recorded with its first vertex repeated at the end.
        const bool isClosed = points.size() > 2 && points.front().isEqualTo(points.back());
        line->setClosed(isClosed);
        // `isClosed` counts as 1 and drops the repeated vertex: 5 recorded points of a rectangle
        // give 4 vertices. Each vertex has three numbers, so vertex 2 uses numbers 6 to 8.
        for (std::size_t i = 0; i < points.size() - isClosed; ++i) {
            const OxGePoint3d point = toPlane * points[i];
            const double* const shape = &drawn.numbers[3 * i];
            line->setElevation(point.z);
            line->addVertexAt(static_cast<unsigned int>(i), {point.x, point.y}, shape[0], shape[1], shape[2]);
        }
        return line;
    }
    if (kind == "circle" && isByCenter)
        return std::make_unique<OxDbCircle>(points[0], drawn.vectors[0], drawn.numbers[0]);
    if (kind == "circularArc" && isByCenter) {
        // Arcs run counterclockwise about their normal, so a negative sweep needs the opposite
        // normal: -90° about z becomes 90° about -z. The start angle must then be measured about
        // the new normal.
        const OxGeVector3d normal = drawn.numbers[1] < 0 ? -drawn.vectors[0] : drawn.vectors[0];
        const double start = normal.perpVector().angleTo(drawn.vectors[1], normal);
        return std::make_unique<OxDbArc>(points[0], normal, drawn.numbers[0], start,
                                         start + std::abs(drawn.numbers[1]));
    }
    if (kind == "circle" || kind == "circularArc") {
        const OxGeCircArc3d arc(points[0], points[1], points[2]);
        // Three points on one line define no circle.
        if (arc.normal().isZeroLength()) return nullptr;
        if (kind == "circle") return std::make_unique<OxDbCircle>(arc.centre(), arc.normal(), arc.radius());
        const double start = arc.normal().perpVector().angleTo(arc.refVec(), arc.normal());
        return std::make_unique<OxDbArc>(arc.centre(), arc.normal(), arc.radius(), start + arc.startAngle(),
                                         start + arc.endAngle());
    }
    if (kind == "polypoint" && isByCenter) return std::make_unique<OxDbPoint>(points[0]);
    const bool isLine = kind == "polyline" || kind == "worldLine" || kind == "polygon";
    if (!isLine || points.size() < 2) return nullptr;
    if (points.size() == 2) return std::make_unique<OxDbLine>(points[0], points[1]);
    auto chain = std::make_unique<OxDb3dPolyline>();
    for (const OxGePoint3d& point : points) chain->appendVertex(point);
    chain->setClosed(kind == "polygon");
    return chain;
}

// Transforms the piece. If the matrix would turn a curve into another kind of curve, such as an arc into an ellipse,
// the curve is replaced by a polyline that approximates it.
ErrorStatus place(std::unique_ptr<OxDbEntity>& piece, const OxGeMatrix3d& matrix) {
    // If this fails for a curve, the code below reads the curve in its old position and applies
    // the matrix to each point itself.
    const ErrorStatus status = piece->transformBy(matrix);
    const auto* const curve = dynamic_cast<const OxDbCurve*>(piece.get());
    if (!status || !curve) return status;
    auto chords = std::make_unique<OxDb3dPolyline>();
    // Each part adds only its start or the points before its end, because the next part starts
    // there. A line followed by an arc gives 1 + 64 vertices, and the end point added after the
    // loop makes 66.
    curve->eachPiece([&](const CurvePiece& part) {
        const auto* const arc = std::get_if<OxGeCircArc3d>(&part);
        const int steps = arc ? 64 : 1;
        for (int i = 0; i < steps; ++i)
            chords->appendVertex(matrix *
                                 (arc ? arc->evalPoint(std::lerp(arc->startAngle(), arc->endAngle(), double(i) / steps))
                                      : startOf(part)));
        return true;
    });
    OxGePoint3d end;
    if (const ErrorStatus unmeasured = curve->getEndPoint(end)) return unmeasured;
    if (const ErrorStatus unmoved = chords->appendVertex(matrix * end)) return unmoved;
    // The properties must be copied before `piece` is replaced, as that deletes the old curve.
    OxGiTraits traits;
    piece->setAttributes(&traits);
    applyTraits(*chords, traits);
    piece = std::move(chords);
    return Quarn::eOk;
}

}  // namespace

ErrorStatus KivStreamObjExplode::addPieces(OxGiDrawable& drawable) {
    if (!entities_) return Quarn::eInvalidContext;
    const auto* const entity = dynamic_cast<const OxDbEntity*>(&drawable);
    // The entity that the stream was created for isn't exploded here, as this stream collects its
    // pieces. Its primitives are recorded instead.
    if (entity && entity != this->entity()) {
        OxArray<void*> parts;
        // Deletes the parts that weren't taken, on every way out of this block.
        const RemainingPieces untaken{parts};
        // An entity that can't be exploded is added whole.
        if (entity->explode(parts)) return add(*entity);
        ErrorStatus status = Quarn::eOk;
        // The loop goes on after an error so that each remaining part is taken and deleted. If the
        // second of three parts fails, the first stays in the caller's list and the other two are
        // deleted.
        for (void*& part : parts) {
            std::unique_ptr<OxDbEntity> piece(static_cast<OxDbEntity*>(std::exchange(part, nullptr)));
            if (!status) status = place(piece, currentTransform());
            if (!status) append(std::move(piece));
        }
        return status;
    }
    OxGiRecorder drawn;
    drawn.database = database();
    drawn.viewportDraw();
    // The recorder includes this matrix in `modelToWorld` of each entry, so `place` below must not
    // apply the current transform again.
    drawn.pushModelTransform(currentTransform());
    drawn.drawForAllViewports(drawable);
    for (const OxGiRecorder::Entry& entry : drawn.primitives()) {
        std::unique_ptr<OxDbEntity> piece = entityOf(entry);
        if (!piece) continue;
        // This must precede `place`, which hands the properties on if it replaces the piece by a
        // polyline.
        applyTraits(*piece, entry.traits);
        if (const ErrorStatus status = place(piece, entry.modelToWorld)) return status;
        append(std::move(piece));
    }
    return Quarn::eOk;
}
