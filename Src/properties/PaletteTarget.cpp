/*
 * Finds and opens the drawing object behind the COM object that the palette passes. The
 * constructor tries an object id first, then the path of a subentity, and last a wrapper around a
 * pointer. `open` may then swap the object for the one that its protocols name, so the other
 * methods answer for that object. If none of this leads to an object, nothing is put into
 * `opened_`.
 */
#include "properties/PaletteTarget.h"

#include "attributes/ObjectAttributeBin.h"
#include "editor/PaletteObjects.h"
#include "settings/base/VyreBaseProtocols.h"

// Asks a COM object for an interface. This function runs for each value that the palette shows. So it doesn't use
// `ComPointer::query`, which would first add a reference to `object`.
template <class Interface>
static ComPointer<Interface> query(IUnknown* object) {
    ComPointer<Interface> answer;
    object->QueryInterface(Interface::iid, answer.out());
    return answer;
}

PaletteTarget::PaletteTarget(IUnknown* paletteObject) {
    if (!paletteObject) return;
    if (const auto whole = query<IPaletteObjectId>(paletteObject)) {
        OxDbObjectId id;
        whole->getObjectId(&id);
        if (id.isValid()) {
            open(id);
            return;
        }
    } else if (const auto part = query<IPaletteSubentity>(paletteObject)) {
        OxDbFullSubentPath path;
        part->getPath(&path);
        if (!path.objectIds.isEmpty() && path.objectIds[0].isValid()) {
            open(path.objectIds[0]);
            if (VyreBaseProtocols* const asking = protocols()) asking->getTableKeyFromSubentPath(object(), path, key_);
            return;
        }
    }
    // Also reached if the id or the path turned out to be invalid, not only if both interfaces are
    // missing.
    const auto wrapper = query<IPaletteObjectPointer>(paletteObject);
    OxDbObject* object = nullptr;
    if (!wrapper || wrapper->takeObject(&object) < 0) return;
    wrapper->giveObject(object);
    opened_.emplace(object);
}

void PaletteTarget::open(OxDbObjectId id) {
    // `protocols` looks at the opened object, so this one must be opened before another can be
    // named.
    opened_.emplace(id);
    VyreBaseProtocols* const asking = protocols();
    const OxDbObjectId shown = asking ? asking->getPaletteObjectId(object()) : id;
    if (shown != id && shown.isValid()) opened_.emplace(shown);
}

IVyreAttributeBin* PaletteTarget::attributes() const {
    return vyreGetAttributeBin(object());
}
VyreBaseProtocols* PaletteTarget::protocols() const {
    return VyreBaseProtocols::of(object());
}
