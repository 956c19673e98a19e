/*
 * Lets drawing code meant for a viewport send its output to a world draw. The geometry adapter
 * turns polygons, points and lines into polylines, and drawViewportGraphicsInWorldDraw runs an
 * overrule's viewport drawing on it.
 */
#include "dbobject/display/WorldAsViewport.h"

#include "database/OxDbEntity.h"
#include "graphics/OxGiDrawableOverrule.h"

bool VyreMsGiViewportGeometry::polygon(std::uint32_t count, const OxGePoint3d* points) {
    if (!count || !points) return false;
    world_.polyline(count, points);
    const OxGePoint3d closing[] = {points[count - 1], points[0]};
    // The polyline stays open, so the edge from the last point back to the first is drawn
    // separately.
    world_.polyline(2, closing);
    return false;
}

bool VyreMsGiViewportGeometry::polypoint(std::uint32_t count, const OxGePoint3d* points, const OxGeVector3d* normals,
                                         const std::int64_t* markers) {
    for (std::uint32_t i = 0; i < count; ++i) {
        // A point becomes a line of zero length. The first true result stops the loop and is
        // passed on.
        const OxGePoint3d line[] = {points[i], points[i]};
        if (world_.polyline(2, line, normals ? normals + i : nullptr, markers ? markers[i] : OxGi::kNoMarker))
            return true;
    }
    return false;
}

bool VyreMsGiViewportGeometry::worldLine(const OxGePoint3d points[2]) {
    const OxGeMatrix3d toModel = getWorldToModelTransform();
    const OxGePoint3d line[] = {toModel * points[0], toModel * points[1]};
    return world_.polyline(2, line);
}

void VyreMsGiViewportDraw::setTraitsFromEntity(const OxDbEntity& entity) {
    traits_.setLayer(entity.layerId());
    traits_.setColor(entity.colorIndex());
    traits_.setLineType(entity.linetypeId());
}

bool drawViewportGraphicsInWorldDraw(OxGiDrawableOverrule& overrule, OxGiDrawable* drawable, OxGiWorldDraw& draw) {
    if (draw.regenAbort()) return true;
    VyreMsGiViewportDraw viewportDraw(draw);
    // The qualified name bypasses virtual dispatch, so an override in a derived class is not
    // entered.
    overrule.OxGiDrawableOverrule::viewportDraw(drawable, &viewportDraw);
    return true;
}
