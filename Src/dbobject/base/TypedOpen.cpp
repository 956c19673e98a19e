/*
 * Opens an object by id, directly or through the transaction manager of its drawing, after
 * checking its class.
 */
#include "dbobject/base/TypedOpen.h"

#include "database/OxDbDatabase.h"
#include "database/OxTransactionManager.h"

Quarn::ErrorStatus vyreOpenObject(OxDbObject*& object, OxDbObjectId id, const OxRxClass* oxClass, OxDb::OpenMode mode,
                                  bool openErased, bool inTransaction) {
    object = nullptr;
    if (id.isNull()) return Quarn::eNullObjectId;
    const OxRxClass* const actual = id.objectClass();
    // Checked before opening. A proxy passes, because its class says nothing about the original,
    // and so does an unknown class.
    if (actual && !isProxyClass(actual) && !actual->isDerivedFrom(oxClass)) return Quarn::eNotThatKindOfClass;
    if (!inTransaction) return oxdbOpenObject(object, id, mode, openErased);
    OxTransactionManager* const transactions = id.database() ? id.database()->transactionManager() : nullptr;
    return transactions ? transactions->getObject(object, id, mode, openErased) : Quarn::eInvalidInput;
}
