#include "frame/TransactionAwareOpen.h"

#include "database/OxDbDatabase.h"
#include "database/OxDbObject.h"
#include "frame/base/VyreBaseServices.h"
#include "frame/base/VyreBaseTransactionReactor.h"

// Returns the drawing's current transaction. Returns null if it must not be used: if the use of transactions is
// switched off, if there is none, or if it is being ended or aborted.
static OxTransaction* usableTransaction(OxDbDatabase* drawing) {
    VyreBaseServices* const services = getVyreBaseServices();
    OxTransaction* const transaction = drawing->transactions().topTransaction();
    if (!services || !transaction || !services->getDrawingSwitch(drawing)) return nullptr;
    const VyreBaseTransactionReactor* const reactor = services->getDatabaseDataObject(drawing);
    return reactor && !reactor->isFinishing() ? transaction : nullptr;
}

TransactionAwareOpen::TransactionAwareOpen(OxDbObjectId id, OxDb::OpenMode mode, bool openErased) {
    if (id.isNull())
        status_ = Quarn::eNullObjectId;
    else if (!id.isValid())
        status_ = Quarn::eNoDatabase;
    else if (id.isErased() && !openErased)
        status_ = Quarn::eWasErased;
    if (status_) return;

    OxTransaction* const transaction = usableTransaction(id.database());
    if (transaction && !transaction->getObject(object_, id, mode, openErased)) return;
    direct_.emplace(id, mode, openErased);
    object_ = direct_->get();
    status_ = direct_->status();
}
