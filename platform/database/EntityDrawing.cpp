// Contains the drawing functions of all host entities. Curves draw their pieces.
#include "database/OxDbBlockReference.h"
#include "database/OxDbBlockTableRecord.h"
#include "database/OxDbDatabase.h"
#include "database/OxDbDimension.h"
#include "database/OxDbMText.h"
#include "database/OxDbPolyline.h"
#include "graphics/OxGiDraw.h"

std::uint32_t OxDbEntity::subSetAttributes(OxGiSubEntityTraits* traits) {
    traits->setLayer(layerId());
    traits->setTrueColor(entityColor());
    traits->setLineType(linetypeId());
    traits->setLineTypeScale(linetypeScale());
    traits->setLineWeight(lineWeight());
    traits->setMaterial(materialId());
    traits->setPlotStyleName(plotStyleNameType(), plotStyleNameId());
    traits->setTransparency(transparency());
    return 0;
}

namespace {

// Draws pieces of a curve. Connected straight pieces and splines are joined to a single polyline.
class PieceDrawing {
public:
    explicit PieceDrawing(OxGiGeometry& geometry) : geometry_(geometry) {}

    // Returns false once a geometry call has returned true, which is the request to stop.
    // `subWorldDraw` hands this result back to `eachPiece`.
    bool draw(const CurvePiece& piece) {
        std::visit([&](const auto& p) { add(p); }, piece);
        return !isAborted_;
    }
    // Sends the collected points as one polyline and empties the list, so the next piece starts a
    // new one. After an abort the points are dropped without being drawn.
    void finish() {
        if (points_.size() > 1 && !isAborted_)
            isAborted_ = geometry_.polyline(static_cast<std::uint32_t>(points_.size()), points_.data());
        points_.clear();
    }

private:
    void begin(const OxGePoint3d& start) {
        // A piece that starts where the last one ended continues the polyline. Lines from (0,0) to
        // (1,0) and from (1,0) to (1,1) give the three points (0,0), (1,0), (1,1). If the second
        // line started at (2,0), the first would be sent on its own as two points.
        if (!points_.empty() && points_.back() != start) finish();
        if (points_.empty()) points_.push_back(start);
    }
    void add(const OxGeLinearEnt3d& line) {
        begin(startOf(line));
        points_.push_back(endOf(line));
    }
    void add(const CubicPiece& curve) {
        constexpr int steps = 16;
        begin(curve.points[0]);
        // Starts at 1 because `begin` has already supplied the point at parameter 0. The last step
        // evaluates parameter 1 exactly, so a following piece can connect to the curve's end.
        for (int i = 1; i <= steps; ++i) points_.push_back(curve.evalPoint(double(i) / steps));
    }
    void add(const OxGeCircArc3d& arc) {
        // The collected points go out first, which keeps the pieces in their order along the
        // curve. This call may itself be aborted, hence the test that follows.
        finish();
        if (isAborted_) return;
        // A bounded arc is given by the vector from the centre to its start and by the angle it
        // sweeps. Without bounds there is no start or end, so a circle is drawn.
        if (arc.isBounded())
            isAborted_ = geometry_.circularArc(arc.centre(), arc.radius(), arc.normal(),
                                               arc.startPoint() - arc.centre(), arc.endAngle() - arc.startAngle());
        else
            isAborted_ = geometry_.circle(arc.centre(), arc.radius(), arc.normal());
    }

    OxGiGeometry& geometry_;
    std::vector<OxGePoint3d> points_;
    bool isAborted_ = false;
};

}  // namespace

bool OxDbCurve::subWorldDraw(OxGiWorldDraw* draw) {
    PieceDrawing pieces(draw->geometry());
    eachPiece([&](const CurvePiece& piece) { return pieces.draw(piece); });
    // The last connected run is still waiting in `points_`, since only a gap or an arc sends it
    // earlier.
    pieces.finish();
    return true;
}

bool OxDbPolyline::subWorldDraw(OxGiWorldDraw* draw) {
    draw->geometry().pline(*this);
    return true;
}

bool OxDbPoint::subWorldDraw(OxGiWorldDraw* draw) {
    draw->geometry().polypoint(1, &position());
    return true;
}

bool OxDbMText::subWorldDraw(OxGiWorldDraw* draw) {
    // The text runs along the X axis turned about Z by the rotation, so a quarter turn makes it
    // run along Y.
    const OxGeVector3d direction = OxGeVector3d(OxGeVector3d::kXAxis).rotateBy(rotation(), OxGeVector3d::kZAxis);
    draw->geometry().text(location(), OxGeVector3d::kZAxis, direction, textHeight(), 1, 0, contents());
    return true;
}

bool OxDbBlockReference::subWorldDraw(OxGiWorldDraw* draw) {
    const SmartObject<OxDbBlockTableRecord> block(blockTableRecord());
    if (!block) return true;
    // For a block with an attached drawing, the entities come from that drawing's model space
    // instead of from the block's own record.
    const OxDbDatabase* const attached = block->xrefDatabase();
    const SmartObject<OxDbBlockTableRecord> shown(attached ? attached->modelSpaceId() : block->objectId());
    if (!shown) return true;
    OxGiWorldGeometry& geometry = draw->geometry();
    geometry.pushModelTransform(blockTransform());
    // An entity that returns true ends the loop by `break`, not `return`, so that the pushed
    // transform is still popped.
    for (const OxDbObjectId id : shown->entities())
        if (geometry.draw(ObjectStore::objectOf(id))) break;
    geometry.popModelTransform();
    return true;
}

static void drawMeasurement(OxGiGeometry& geometry, const OxDbDimension& dimension, const OxGePoint3d& place) {
    CString text = dimension.dimensionText();
    // A dimension without a text of its own shows the measured value with four decimals, such as
    // 2.5000 for 2.5.
    if (text.IsEmpty()) text.Format(u"%.4f", dimension.measurement());
    geometry.text(place, dimension.normal(), OxGeVector3d::kXAxis, 1, 1, 0, text);
}

// Draws the dimension line between two extension lines, parallel to the measured distance.
bool OxDbAlignedDimension::subWorldDraw(OxGiWorldDraw* draw) {
    const OxGePoint3d &first = xLine1Point(), &second = xLine2Point();
    const OxGeVector3d along = (second - first).normal(), toLine = dimLinePoint() - first;
    // Removes the part of `toLine` that runs along the measured distance, leaving the
    // perpendicular part. With points (0,0) and (4,0) and a line point (1,3), the offset is (0,3).
    // The polyline is then (0,0), (0,3), (4,3), (4,0), and the text is placed at (2,3).
    const OxGeVector3d offset = toLine - along * toLine.dotProduct(along);
    const OxGePoint3d line[] = {first, first + offset, second + offset, second};
    if (!draw->geometry().polyline(4, line, &normal()))
        drawMeasurement(draw->geometry(), *this, first + offset + (second - first) / 2);
    return true;
}

bool OxDb3PointAngularDimension::subWorldDraw(OxGiWorldDraw* draw) {
    const OxGePoint3d& center = centerPoint();
    const double radius = center.distanceTo(arcPoint());
    // Moves a point along its ray from the centre onto the circle through `arcPoint`. With centre
    // (0,0) and arc point (0,2), the point (5,0) becomes (2,0). The arc is then drawn from one
    // such point through `arcPoint` to the other.
    const auto onLine = [&](const OxGePoint3d& point) { return center + (point - center).normal() * radius; };
    if (!draw->geometry().circularArc(onLine(xLine1Point()), arcPoint(), onLine(xLine2Point())))
        drawMeasurement(draw->geometry(), *this, arcPoint());
    return true;
}
