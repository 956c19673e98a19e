/*
 * Narrows a list of ids to those that nothing in the drawing needs. The header and each object
 * that doesn't count as erased write their fields to an id collector, and ids found there as hard
 * references are dropped from the list, while the rest keep their order.
 */
#include <unordered_set>

#include "database/ErasedOwners.h"
#include "database/ObjectAccess.h"
#include "database/OxDbDatabase.h"
#include "filers/DwgIdCollector.h"

void OxDbDatabase::purge(OxArray<OxDbObjectId>& ids, OxDbObjectId without) {
    std::unordered_set<OxDbObjectId> inUse;
    DwgIdCollector filed(OxDbDwgFiler::kPurgeFiler, this);
    // Objects that the drawing's header refers to, such as layer "0".
    FieldWriter header(&filed);
    header_.fields(header);
    inUse.insert(filed.hardPointerIds.begin(), filed.hardPointerIds.end());

    ErasedOwners erased(*this, without);
    for (std::size_t i = 0; i < objects_.size(); ++i) {
        const OxDbObjectId id = objects_.idAt(i);
        const OxDbObject* object = ObjectStore::objectOf(id);
        if (!object || erased.isErased(id)) continue;
        filed.clear();
        const ScopedReadAccess access(*object);
        object->dwgOutFields(&filed);
        inUse.insert(filed.hardPointerIds.begin(), filed.hardPointerIds.end());
        // Being owned by its actual owner doesn't count as use. A hard ownership id counts if its
        // target names a different owner.
        for (const OxDbObjectId& owned : filed.hardOwnershipIds) {
            const OxDbObject* target = ObjectStore::objectOf(owned);
            if (target && target->ownerId() != id) inUse.insert(owned);
        }
    }

    OxArray<OxDbObjectId> unused;
    for (const OxDbObjectId& id : ids)
        if (!inUse.contains(id)) unused.append(id);
    ids = std::move(unused);
}
