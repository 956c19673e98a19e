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
    // `isFinal`: not while the entity is being dragged.
    virtual Quarn::ErrorStatus draw(KivStreamQuarn& stream, bool isFinal) = 0;

    // In the entity's own coordinates.
    OxGePoint3d point;
    // The display representation that shows it; whichever comes first takes an item without one.
    const OxRxClass* representation = nullptr;
    // The way to the entity that it is drawn for, when that lies in blocks.
    OxArray<OxDbObjectId> path;
    // Who draws it, while it does.
    const KivDbDispRep* drawnBy = nullptr;
};
