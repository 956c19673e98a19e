#include "properties/PaletteTarget.h"

#include "attributes/ObjectAttributeBin.h"
#include "editor/PaletteObjects.h"
#include "settings/base/VyreBaseProtocols.h"

PaletteTarget::PaletteTarget(IUnknown* paletteObject) {
    if (!paletteObject) return;
    const ComPointer<IUnknown> asked(paletteObject);
    OxDbFullSubentPath path;
    if (const auto whole = asked.query<IPaletteObjectId>(IPaletteObjectId::iid)) {
        OxDbObjectId id;
        whole->getObjectId(&id);
        if (id.isValid()) {
            open(id);
            return;
        }
    } else if (const auto part = asked.query<IPaletteSubentity>(IPaletteSubentity::iid)) {
        part->getPath(&path);
        if (!path.objectIds.isEmpty() && path.objectIds[0].isValid()) {
            open(path.objectIds[0]);
            if (VyreBaseProtocols* const asking = protocols()) asking->getTableKeyFromSubentPath(object(), path, key_);
            return;
        }
    }
    const auto wrapper = asked.query<IPaletteObjectPointer>(IPaletteObjectPointer::iid);
    OxDbObject* object = nullptr;
    if (!wrapper || wrapper->takeObject(&object) < 0) return;
    wrapper->giveObject(object);
    opened_.emplace(object);
}

void PaletteTarget::open(OxDbObjectId id) {
    opened_.emplace(id);
    VyreBaseProtocols* const asking = protocols();
    const OxDbObjectId shown = asking ? asking->getPaletteObjectId(object()) : OxDbObjectId();
    if (shown.isValid() && shown != id) opened_.emplace(shown);
}

IVyreAttributeBin* PaletteTarget::attributes() const {
    return vyreGetAttributeBin(object());
}
VyreBaseProtocols* PaletteTarget::protocols() const {
    return VyreBaseProtocols::of(object());
}
