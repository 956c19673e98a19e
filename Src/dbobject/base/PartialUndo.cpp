/*
 * Supplies the undo filer for a partial undo. It returns null for a null object, and for a
 * transaction-resident object whose transaction is about to abort, so callers must expect null.
 */
#include "dbobject/base/PartialUndo.h"

#include "database/OxDbObject.h"
#include "frame/base/VyreBaseServices.h"
#include "frame/base/VyreBaseTransactionReactor.h"

static bool isAborting(const OxDbObject& object) {
    VyreBaseServices* const services = object.isTransactionResident() ? getVyreBaseServices() : nullptr;
    const auto* const transactions = services ? services->getDatabaseDataObject(object.database()) : nullptr;
    return transactions && transactions->state() == VyreBaseTransactionReactor::State::AboutToAbort;
}

OxDbDwgFiler* getUndoFilerForPartialUndo(OxDbObject* object) {
    return object && !isAborting(*object) ? object->undoFiler() : nullptr;
}
