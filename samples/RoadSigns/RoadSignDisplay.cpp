/*
 * Draws a sign in plan view in two parts. The line and the arrow are drawn directly in the sign's
 * own coordinates, while the text goes through a level-of-detail manager with one child for each
 * quarter turn. For each viewport, the manager picks the child that fits the view's rotation. When
 * the sign's position, board height or text changes, the manager takes over the new content and
 * invalidates what was drawn.
 */
#include "RoadSignDisplay.h"

#include <numbers>

#include "RoadSignsApp.h"
#include "VyreDbRoadSign.h"
#include "dbobject/display/Glyphs.h"
#include "dbobject/display/ViewOrientation.h"
#include "dbobject/display/WideLines.h"

VYRE_DEFINE_CLASS(RoadSignDisplay, VyreDbDispRep, .creator = oxrxCreate<RoadSignDisplay>,
                  .dxfName = u"ROAD_SIGN_DISPLAY", .module = roadSignsModule)

bool RoadSignDisplay::draw(const KivDbEntity& entity, KivStreamQuarn& stream) {
    const auto* const sign = dynamic_cast<const VyreDbRoadSign*>(&entity);
    OxGiViewportDraw* const draw = stream.viewportDraw();
    // A view from below fails this test too, since its direction is opposite to the z axis.
    if (!sign || !draw || !stream.viewDirection().isCodirectionalTo(OxGeVector3d::kZAxis))
        return VyreDbDispRep::draw(entity, stream);

    OxGeMatrix3d place;
    sign->getEcs(place);
    stream.pushTransform(place);
    stream.properties().setColor(sign->signColor());
    stream.properties().setLineWeight(60);
    // The line is centred on the sign's origin: a width of 3 runs from -1.5 to 1.5.
    const double right = sign->getDouble(kBoardWidth) / 2;
    const OxGePoint3d edge[] = {{-right, 0, 0}, {right, 0, 0}};
    drawWidePolyline(draw, 2, edge, vyreUnitsPerPixel(draw, {}));
    VyreArrowGlyph arrow({}, OxGeVector3d::kYAxis, ArrowShape::kClosedHead, ArrowShape::kTip);
    arrow.setBaseColorIndex(sign->signColor());
    arrow.drawWithTraits(draw);
    // Captions compute their position in world coordinates, so the sign's transform must be
    // removed before they are drawn.
    stream.popTransform();

    sign->captions().draw(*sign, stream);
    return true;
}

namespace {

// Draws the text for one direction: 0 to 3 quarter turns give 0, 90, 180 or 270 degrees, so with 1
// the text runs along the y axis.
class Caption : public VyreLODChildDrawable {
public:
    Caption(const RoadSignCaptions::Content& content, std::uint32_t quarterTurns, VyreLODManagerDrawable* manager)
        : VyreLODChildDrawable(manager), content_(content), angle_(quarterTurns * std::numbers::pi / 2) {}

protected:
    bool subWorldDraw(OxGiWorldDraw* draw) override {
        const OxGeVector3d along = OxGeVector3d(OxGeVector3d::kXAxis).rotateBy(angle_, OxGeVector3d::kZAxis);
        draw->geometry().text(content_.position, OxGeVector3d::kZAxis, along, content_.height, 1, 0, content_.text);
        return true;
    }

private:
    // As a reference, this gives an existing child the manager's new content without creating the
    // child again.
    const RoadSignCaptions::Content& content_;  // belongs to the manager
    const double angle_;
};

}  // namespace

VyreLODChildDrawable* RoadSignCaptions::createChild(std::uint32_t quarterTurns, const OxDbObject*,
                                                    VyreLODManagerDrawable* manager) {
    return new Caption(content_, quarterTurns, manager);
}

void RoadSignCaptions::draw(const VyreDbRoadSign& sign, KivStreamQuarn& stream) {
    OxGeMatrix3d place;
    sign.getEcs(place);
    Content content{place * OxGePoint3d::kOrigin, sign.getDouble(kBoardHeight) / 2, sign.getString(kSignText)};
    if (content != content_) {
        // Children read `content_` when they draw, so it must be replaced before they are
        // invalidated.
        content_ = std::move(content);
        invalidateAll();
    }

    OxGeVector3d view, up, x;
    getViewVectors(&stream, view, up, x);
    const double turn = OxGeVector3d::kXAxis.angleTo(x, OxGeVector3d::kZAxis);
    // Rounds to the nearest quarter turn: 80 degrees is 0.89 quarters and gives 1. 350 degrees
    // rounds up to 4, which the remainder turns into 0.
    const auto quarterTurns = static_cast<std::uint32_t>(std::lround(turn / (std::numbers::pi / 2))) % 4;
    setOwner(&sign);
    prepareViewport(stream, false);
    VyreLODViewportContainer& shown = *getViewportContainer(stream.viewportNumber(), true);
    VyreLODChildDrawable* const caption = getChild(quarterTurns, false, false, false, true);
    // The viewport is changed and invalidated only if it needs another child, so turning the view
    // slightly within the same quarter keeps what is shown.
    if (!shown.contains(caption)) {
        shown.clear();
        shown.add(caption);
        shown.invalidate();
    }
    // The manager draws nothing for a copy that is being dragged, or for an export, which has no viewport.
    const bool isStored = !sign.objectId().isNull() && stream.viewportNumber();
    stream.drawDrawable(isStored ? static_cast<VyreLODDrawable&>(*this) : shown);
}
