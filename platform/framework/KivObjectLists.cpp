/*
 * Collects a drawing's objects by class from its object store, using only their ids, and opens
 * objects one at a time just to find their names. The combined function takes the ids first and
 * then adds one name for each, so both lists share their indexes.
 */
#include "framework/KivObjectLists.h"

#include "database/ErasedOwners.h"
#include "database/OxDbDatabase.h"
#include "database/OxDbDictionary.h"
#include "database/OxDbSymbolTable.h"
#include "host/OxDbHostApplicationServices.h"

using Quarn::ErrorStatus;

std::vector<OxDbObjectId> kivObjectsOfClass(const OxDbDatabase* drawing, const OxRxClass* oxClass) {
    std::vector<OxDbObjectId> found;
    if (!drawing || !oxClass) return found;
    const ObjectStore& objects = drawing->objects();
    ErasedOwners erased(*drawing);
    for (std::size_t i = 0; i < objects.size(); ++i) {
        const OxDbObjectId id = objects.idAt(i);
        if (id.isKindOf(oxClass) && !isProxyClass(id.objectClass()) && !erased.isErased(id)) found.push_back(id);
    }
    return found;
}

CString kivObjectName(OxDbObjectId id) {
    const SmartObject<OxDbObject> object(id);
    // An empty name still gets an entry in `kivNamedObjects`, which keeps names and ids parallel.
    if (!object) return {};
    if (const auto* record = oxrxCast<OxDbSymbolTableRecord>(object.get())) return record->getName();
    CString name;
    if (const SmartObject<OxDbDictionary> owner(object->ownerId()); owner) owner->nameAt(id, name);
    return name;
}

ErrorStatus kivNamedObjects(const OxRxClass* oxClass, std::vector<CString>& names, std::vector<OxDbObjectId>& ids, bool,
                            const OxDbDatabase* drawing) {
    // Cleared before the drawing is checked, so `eNoDatabase` leaves no former entries behind.
    names.clear();
    ids.clear();
    if (!drawing) drawing = oxdbWorkingDatabase();
    if (!drawing) return Quarn::eNoDatabase;
    ids = kivObjectsOfClass(drawing, oxClass);
    for (const OxDbObjectId id : ids) names.push_back(kivObjectName(id));
    return Quarn::eOk;
}
