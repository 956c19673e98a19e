#pragma once

#include <memory>
#include <vector>

#include "database/OpenMode.h"
#include "runtime/FirstException.h"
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
    explicit OxTransaction(OxTransactionManager& manager, std::size_t firstObject, std::size_t undoPosition)
        : manager_(manager), firstObject_(firstObject), undoPosition_(undoPosition) {}
    [[nodiscard]] Quarn::ErrorStatus getObject(OxDbObject*& object, OxDbObjectId id, OxDb::OpenMode mode,
                                               bool openErased = false);

private:
    friend class OxTransactionManager;

    OxTransactionManager& manager_;
    const std::size_t firstObject_;   // of those that the manager holds
    const std::size_t undoPosition_;  // where aborting goes back to
};

// Transactions hold the objects that they hand out: these stay open until the outermost one ends, and callers never
// close them. Aborting undoes everything recorded since the start.
class OxTransactionManager : public OxRxObject {
public:
    OXRX_DECLARE_MEMBERS(OxTransactionManager);

    explicit OxTransactionManager(OxDbDatabase& drawing) : drawing_(drawing) {}

    OxTransaction* startTransaction();
    Quarn::ErrorStatus endTransaction();
    Quarn::ErrorStatus abortTransaction();
    // For scopes that end: whatever listeners throw, no more than `count` are active, as far as there is memory for it.
    void abortDownTo(int count) noexcept;
    int numActiveTransactions() const { return static_cast<int>(active_.size()); }
    // Null when none is active.
    OxTransaction* topTransaction() { return active_.empty() ? nullptr : active_.back().get(); }

    // The same id gives the same pointer; asked for write it upgrades a read.
    [[nodiscard]] Quarn::ErrorStatus getObject(OxDbObject*& object, OxDbObjectId id, OxDb::OpenMode mode,
                                               bool openErased = false);
    // An object just added to the drawing now belongs to the transaction.
    Quarn::ErrorStatus addNewlyCreatedObject(OxDbObject* object);
    // For one such object: then it can't fail for want of memory.
    void makeRoom();

    void addReactor(OxTransactionReactor* reactor) { reactors_.add(reactor); }
    void removeReactor(OxTransactionReactor* reactor) { reactors_.remove(reactor); }

    // The database tells that two objects have traded ids; then the reactors are to hear of it.
    void idsSwapped(const OxDbObject& first, const OxDbObject& second);
    void tellIdsSwapped(const OxDbObject& first, const OxDbObject& second);

private:
    using Notice = void (OxTransactionReactor::*)(int&, OxTransactionManager*);

    void notify(Notice notice);
    Quarn::ErrorStatus takeBackInnermost();
    void hold(OxDbObject& object);
    FirstException closeObjects();
    void cancelObjects(std::size_t first);

    OxDbDatabase& drawing_;
    std::vector<std::unique_ptr<OxTransaction>> active_;
    std::vector<OxDbObjectId> objects_;  // held open, in the order in which they came in
    bool committing_ = false;
    ReactorList<OxTransactionReactor> reactors_;
};

// A transaction that is aborted unless somebody has ended it, whatever is thrown meanwhile. Taking back its changes may
// need memory: without any it is still active, to be aborted later.
class TransactionScope {
public:
    explicit TransactionScope(OxTransactionManager& transactions)
        : transactions_(transactions), outer_(transactions.numActiveTransactions()) {
        transactions.startTransaction();
    }
    ~TransactionScope() { transactions_.abortDownTo(outer_); }
    TransactionScope(const TransactionScope&) = delete;
    TransactionScope& operator=(const TransactionScope&) = delete;

    Quarn::ErrorStatus end() { return transactions_.endTransaction(); }

private:
    OxTransactionManager& transactions_;
    const int outer_;  // those that go on behind it
};
