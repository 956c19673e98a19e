/*
 * Adds new objects to a drawing, or entities to its model space, and registers them with the top
 * transaction if there is one. Both paths reserve room in the transaction manager first, then add,
 * then join.
 */
#include "Utils/TransactionHelpers.h"

#include "database/OxDbBlockTableRecord.h"
#include "database/OxDbDatabase.h"
#include "database/OxDbEntity.h"
#include "database/OxTransactionManager.h"

using Quarn::ErrorStatus;

static ErrorStatus joinTransaction(OxDbObject* object, OxDbDatabase* drawing) {
    OxTransactionManager& transactions = drawing->transactions();
    return transactions.topTransaction() ? transactions.addNewlyCreatedObject(object) : Quarn::eOk;
}

ErrorStatus transAddToDatabase(OxDbObjectId& id, OxDbObject* object, OxDbDatabase* drawing) {
    if (!object || !drawing) return Quarn::eNullHandle;
    drawing->transactions().makeRoom();  // so that `joinTransaction` can't fail afterwards
    // Any status other than `eOk` is nonzero and ends the function before the object joins a
    // transaction.
    if (const ErrorStatus status = drawing->addOxDbObject(id, object)) return status;
    return joinTransaction(object, drawing);
}

ErrorStatus transAddToDatabase(OxDbObject* object, OxDbDatabase* drawing) {
    OxDbObjectId id;
    return transAddToDatabase(id, object, drawing);
}

ErrorStatus transAddToModelSpace(OxDbObjectId& id, OxDbEntity* entity, OxDbDatabase* drawing) {
    if (!entity || !drawing) return Quarn::eNullHandle;
    const SmartObject<OxDbBlockTableRecord> modelSpace(drawing->modelSpaceId(), OxDb::kForWrite);
    if (!modelSpace) return modelSpace.status();
    // Room must be made before appending; if joining failed later, the entity would be in model
    // space but unknown to the transaction.
    drawing->transactions().makeRoom();
    if (const ErrorStatus status = modelSpace->appendEntity(id, entity)) return status;
    return joinTransaction(entity, drawing);
}

ErrorStatus transAddToModelSpace(OxDbEntity* entity, OxDbDatabase* drawing) {
    OxDbObjectId id;
    return transAddToModelSpace(id, entity, drawing);
}
