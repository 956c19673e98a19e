#pragma once

#include <memory>
#include <vector>

#include "database/OpenMode.h"
#include "runtime/FirstException.h"
#include "runtime/ReactorList.h"

class OxTransactionManager;

// Is notified of transactions. The first argument is the number of active transactions.
class OxTransactionReactor : public OxRxObject {
public:
    OXRX_DECLARE_MEMBERS(OxTransactionReactor);

    virtual void transactionAboutToStart(int&, OxTransactionManager*) {}
    virtual void transactionStarted(int&, OxTransactionManager*) {}
    virtual void transactionAboutToEnd(int&, OxTransactionManager*) {}
    // After the outermost transaction has ended, its objects are closed and no transaction is active.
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
    const std::size_t firstObject_;   // its first object in the manager's list
    const std::size_t undoPosition_;  // end of the undo log when it started
};

// Manages the nested transactions of a drawing. An object that is opened through a transaction remains open until the
// outermost transaction ends; callers must not close it. Aborting a transaction undoes all changes since its start.
class OxTransactionManager : public OxRxObject {
public:
    OXRX_DECLARE_MEMBERS(OxTransactionManager);

    explicit OxTransactionManager(OxDbDatabase& drawing) : drawing_(drawing) {}

    OxTransaction* startTransaction();
    Quarn::ErrorStatus endTransaction();
    Quarn::ErrorStatus abortTransaction();
    // Aborts transactions until no more than `count` are active. Scope objects call this at their end. Exceptions of
    // listeners are ignored. If memory runs out, more transactions may remain active.
    void abortDownTo(int count) noexcept;
    int numActiveTransactions() const { return static_cast<int>(active_.size()); }
    // Returns null if no transaction is active.
    OxTransaction* topTransaction() { return active_.empty() ? nullptr : active_.back().get(); }

    // Opens an object, or returns it again if a transaction already holds it. Requesting write access upgrades an
    // object that is open for read.
    [[nodiscard]] Quarn::ErrorStatus getObject(OxDbObject*& object, OxDbObjectId id, OxDb::OpenMode mode,
                                               bool openErased = false);
    // Makes the transaction responsible for closing an object that was just added to the drawing.
    Quarn::ErrorStatus addNewlyCreatedObject(OxDbObject* object);
    // Reserves memory for one more object, so that the next `addNewlyCreatedObject` can't fail because of memory.
    void makeRoom();

    void addReactor(OxTransactionReactor* reactor) { reactors_.add(reactor); }
    void removeReactor(OxTransactionReactor* reactor) { reactors_.remove(reactor); }

    // For the database, after two objects have swapped ids: `idsSwapped` updates the list of open objects, and
    // `notifyIdsSwapped` notifies the reactors.
    void idsSwapped(const OxDbObject& first, const OxDbObject& second);
    void notifyIdsSwapped(const OxDbObject& first, const OxDbObject& second);

private:
    using Notice = void (OxTransactionReactor::*)(int&, OxTransactionManager*);

    void notify(Notice notice);
    Quarn::ErrorStatus undoInnermost();
    void hold(OxDbObject& object);
    FirstException closeObjects();
    void cancelObjects(std::size_t first);

    OxDbDatabase& drawing_;
    std::vector<std::unique_ptr<OxTransaction>> active_;
    std::vector<OxDbObjectId> objects_;  // all open objects, in the order in which they were opened
    bool committing_ = false;
    ReactorList<OxTransactionReactor> reactors_;
};

// Starts a transaction, and aborts it at the end of the scope unless `end` was called. Aborting may need memory. If
// there is none, the transaction remains active and has to be aborted later.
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
    const int outer_;  // number of transactions that were already active
};
