#pragma once

#include "database/OpenMode.h"
#include "runtime/ReactorList.h"

class OxTransactionManager;

// Each with the number of active transactions and the manager.
class OxTransactionReactor : public OxRxObject {
public:
    OXRX_DECLARE_MEMBERS(OxTransactionReactor);

    virtual void transactionAboutToStart(int&, OxTransactionManager*) {}
    virtual void transactionStarted(int&, OxTransactionManager*) {}
    virtual void transactionAboutToEnd(int&, OxTransactionManager*) {}
    // Of the outermost: nothing is open or active any more.
    virtual void transactionEnded(int&, OxTransactionManager*) {}
    virtual void transactionAboutToAbort(int&, OxTransactionManager*) {}
    virtual void transactionAborted(int&, OxTransactionManager*) {}
    virtual void endCalledOnOutermostTransaction(int&, OxTransactionManager*) {}
    virtual void objectIdSwapped(const OxDbObject*, const OxDbObject*, OxTransactionManager*) {}
};

// One of the nested transactions of a drawing.
class OxTransaction {
public:
    explicit OxTransaction(OxTransactionManager& manager) : manager_(manager) {}
    Quarn::ErrorStatus getObject(OxDbObject*& object, OxDbObjectId id, OxDb::OpenMode mode, bool openErased = false);

private:
    OxTransactionManager& manager_;
};

// Transactions hold the objects that they hand out: these stay open until the outermost one ends, and callers never
// close them. Aborting undoes everything recorded since the start.
class OxTransactionManager : public OxRxObject {
public:
    OXRX_DECLARE_MEMBERS(OxTransactionManager);

    explicit OxTransactionManager(OxDbDatabase* database);
    ~OxTransactionManager() override;

    OxTransaction* startTransaction();
    Quarn::ErrorStatus endTransaction();
    Quarn::ErrorStatus abortTransaction();
    int numActiveTransactions() const;
    OxTransaction* topTransaction();

    // The same id gives the same pointer; asked for write it upgrades a read.
    [[nodiscard]] Quarn::ErrorStatus getObject(OxDbObject*& object, OxDbObjectId id, OxDb::OpenMode mode,
                                               bool openErased = false);
    // An object just added to the drawing now belongs to the transaction.
    Quarn::ErrorStatus addNewlyCreatedObject(OxDbObject* object);

    void addReactor(OxTransactionReactor* reactor) { reactors_.add(reactor); }
    void removeReactor(OxTransactionReactor* reactor) { reactors_.remove(reactor); }

private:
    OxDbDatabase* const database_;
    ReactorList<OxTransactionReactor> reactors_;
};
