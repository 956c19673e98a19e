#pragma once

#include "database/OxDbFullSubentPath.h"
#include "geometry/OxGePoint3d.h"
#include "runtime/ErrorStatus.h"

class KivDbDispRep;
class KivStreamQuarn;

// Something that is drawn with an entity but isn't part of its shape, such as a mark at one of its points. The entity
// owns its items (`KivDbEntity::addGraphicsItem`); they aren't filed.
class KivGraphicsItem {
public:
    virtual ~KivGraphicsItem() = default;

    virtual bool acceptsStream(const OxRxClass* /*stream*/) const { return true; }
    virtual bool isSameAs(const KivGraphicsItem& other) const = 0;
    // `isFinal` is false while the entity is being dragged.
    virtual Quarn::ErrorStatus draw(KivStreamQuarn& stream, bool isFinal) = 0;

    // In the entity's own coordinates.
    OxGePoint3d point;
    // The class of the display representation that the item belongs to. If this is null, the first representation that
    // draws the item sets it.
    const OxRxClass* representation = nullptr;
    // If the entity is inside blocks: the path from the outermost block to the entity, as in
    // `OxGiViewportDraw::drawablePath`.
    OxArray<OxDbObjectId> path;
    // The representation that is drawing the item now, or null.
    const KivDbDispRep* drawnBy = nullptr;
};
