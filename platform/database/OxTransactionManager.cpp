/*
 * Runs nested transactions over one list of held objects and the undo log of the drawing. Each
 * transaction remembers where the list and the log stood when it started, so an abort rolls back
 * and cancels only what came later. Ending an inner transaction leaves its objects in the list
 * until the outermost one closes them. Reactors are told about these steps and may throw, so
 * `FirstException` holds an exception back until the remaining steps are done.
 */
#include "database/OxTransactionManager.h"

#include "database/GuardedCall.h"
#include "database/ObjectAccess.h"
#include "database/OxDbDatabase.h"
#include "database/UndoLog.h"
#include "runtime/HostRuntime.h"
#include "runtime/MakeRoom.h"

OXRX_DEFINE_MEMBERS(OxTransactionReactor)
OXRX_DEFINE_MEMBERS(OxTransactionManager)

static const HostClasses classes{{u"OxTransactionReactor", u"OxRxObject"}, {u"OxTransactionManager", u"OxRxObject"}};

Quarn::ErrorStatus OxTransaction::getObject(OxDbObject*& object, OxDbObjectId id, OxDb::OpenMode mode,
                                            bool openErased) {
    return manager_.getObject(object, id, mode, openErased);
}

// Notifies all reactors, even if one of them throws.
void OxTransactionManager::notify(Notice notice) {
    // Read once, so that all reactors get the same number even if one of them starts or ends a
    // transaction.
    int count = numActiveTransactions();
    FirstException thrown;
    reactors_.notify([&](OxTransactionReactor& r) { thrown.during([&] { (r.*notice)(count, this); }); });
    thrown.leave();
}

OxTransaction* OxTransactionManager::startTransaction() {
    const int outer = numActiveTransactions();
    try {
        notify(&OxTransactionReactor::transactionAboutToStart);
        UndoLog& log = drawing_.undoLog();
        log.beginPiece();
        // The size of the list and the log position mark where an abort of this transaction has to
        // stop.
        active_.push_back(std::make_unique<OxTransaction>(*this, objects_.size(), log.position()));
        notify(&OxTransactionReactor::transactionStarted);
    } catch (...) {
        // If `transactionStarted` threw, the new transaction is already active and has to be
        // aborted. If something threw earlier, there is nothing to undo, but reactors may have
        // heard `transactionAboutToStart`, so they still get the closing notice.
        if (numActiveTransactions() > outer)
            abortDownTo(outer);
        else
            quietly([this] { notify(&OxTransactionReactor::transactionAborted); });
        throw;
    }
    return topTransaction();
}

Quarn::ErrorStatus OxTransactionManager::endTransaction() {
    // While the outermost transaction closes its objects, they can't end it a second time.
    if (active_.size() <= committing_) return Quarn::eNoActiveTransactions;
    if (active_.size() == 1) notify(&OxTransactionReactor::endCalledOnOutermostTransaction);
    notify(&OxTransactionReactor::transactionAboutToEnd);
    FirstException thrown;
    // An inner transaction skips this, because an outer one can still abort and must then cancel
    // these objects too.
    if (active_.size() == 1) thrown = closeObjects();
    // The transaction ends even if closing an object threw. That exception leaves only after the
    // reactors have been told.
    active_.pop_back();
    thrown.during([this] { notify(&OxTransactionReactor::transactionEnded); });
    thrown.leave();
    return Quarn::eOk;
}

Quarn::ErrorStatus OxTransactionManager::abortTransaction() {
    if (active_.size() <= committing_) return Quarn::eNoActiveTransactions;
    const int count = numActiveTransactions();
    FirstException thrown;  // exceptions of listeners don't stop the abort
    thrown.during([this] { notify(&OxTransactionReactor::transactionAboutToAbort); });
    thrown.during([this] { undoInnermost(); });
    // The count is unchanged if the rollback was incomplete. The transaction is then still active,
    // and reporting it as aborted would be wrong.
    if (numActiveTransactions() < count) thrown.during([this] { notify(&OxTransactionReactor::transactionAborted); });
    thrown.leave();
    return Quarn::eOk;
}

void OxTransactionManager::abortDownTo(int count) noexcept {
    // Stops above a transaction that is being committed, since `abortTransaction` would refuse it.
    for (int left = numActiveTransactions(); left > count && left > committing_; --left) {
        quietly([this] { abortTransaction(); });
        // The first attempt may have freed some memory.
        if (numActiveTransactions() == left) quietly([this] { abortTransaction(); });
        // Gives up after two failed attempts, which leaves the transaction active but prevents an
        // endless loop.
        if (numActiveTransactions() == left) return;
    }
}

Quarn::ErrorStatus OxTransactionManager::undoInnermost() {
    const std::size_t start = active_.back()->undoPosition_;
    FirstException thrown;
    thrown.during([&] { drawing_.undoLog().rollBack(start); });
    // If all changes are reversed, only a listener has thrown. The transaction then still has to be ended.
    if (drawing_.undoLog().position() > start) thrown.leave();
    cancelObjects(active_.back()->firstObject_);
    active_.pop_back();
    thrown.leave();
    return Quarn::eOk;
}

// Closes all objects, even if one of them throws. Returns the first exception.
FirstException OxTransactionManager::closeObjects() {
    // While the mark is set, the outermost transaction can't be ended or aborted by the objects
    // that it closes.
    const ScopedMark committing(committing_);
    FirstException thrown;
    // Closing an object may add others to the list.
    for (std::size_t i = 0; i < objects_.size(); ++i) {
        // The id is looked up by index in each pass, because a growing list may move its elements.
        // The slot holds no object if the object is gone.
        OxDbObject* object = ObjectStore::slotOf(objects_[i])->object;
        // The flag is cleared before `close`, so the object no longer counts as held while it
        // closes, and a second entry for it would be skipped.
        if (!object || !std::exchange(ObjectAccess::state(*object).inTransaction, false)) continue;
        thrown.during([&] { object->close(); });
    }
    objects_.clear();
    return thrown;
}

void OxTransactionManager::cancelObjects(std::size_t first) {
    // Works backwards and stops at `first`. With five objects and `first` at 3, it cancels those
    // at 4 and 3, and the first three stay with the outer transactions.
    while (objects_.size() > first) {
        OxDbObject* object = ObjectStore::slotOf(objects_.back())->object;
        // Removed before the cancel, so that code called from there doesn't find the id in the
        // list again.
        objects_.pop_back();
        if (object && std::exchange(ObjectAccess::state(*object).inTransaction, false))
            quietly([&] { ObjectAccess::cancel(*object); });
    }
}

void OxTransactionManager::hold(OxDbObject& object) {
    // This may throw, so it comes before the object's state changes. The index stored below stays
    // valid, because entries are removed only from the end or all at once.
    objects_.push_back(object.objectId());
    ObjectState& state = ObjectAccess::state(object);
    state.inTransaction = true;
    state.heldAt = static_cast<std::uint32_t>(objects_.size() - 1);
}

Quarn::ErrorStatus OxTransactionManager::getObject(OxDbObject*& object, OxDbObjectId id, OxDb::OpenMode mode,
                                                   bool openErased) {
    object = nullptr;
    if (active_.empty()) return Quarn::eNoActiveTransactions;
    const ObjectStore::Slot* slot = ObjectStore::slotOf(id);
    OxDbObject* held = slot ? slot->object : nullptr;
    // An object that isn't held yet is opened normally and then added to the list. One that is
    // already held skips this and only has its access adjusted below.
    if (!held || !held->isTransactionResident()) {
        const Quarn::ErrorStatus status = oxdbOpenObject(object, id, mode, openErased);
        try {
            if (object) hold(*object);
        } catch (...) {
            // The object is open but not in the list, so no transaction would close it. The caller
            // gets null instead of a pointer to a closed object.
            std::exchange(object, nullptr)->close();
            throw;
        }
        return status;
    }

    // A held object isn't opened again, so the test for erased objects has to be made here.
    if (held->isErased() && !openErased) return Quarn::eWasErased;
    ObjectState& state = ObjectAccess::state(*held);
    Quarn::ErrorStatus status = Quarn::eOk;
    // Without readers, the object is open for notification, which needs the other upgrade.
    if (mode == OxDb::kForWrite && !held->isWriteEnabled())
        status = state.readers ? held->upgradeOpen() : held->upgradeFromNotify();
    // Turns one notification access into a read access. The comma keeps both counter changes under
    // the condition.
    if (mode == OxDb::kForRead && !held->isReadEnabled()) --state.notifiers, ++state.readers;
    if (!status) object = held;
    return status;
}

Quarn::ErrorStatus OxTransactionManager::addNewlyCreatedObject(OxDbObject* object) {
    if (!object) return Quarn::eInvalidInput;
    if (object->objectId().isNull()) return Quarn::eNoDatabase;
    if (active_.empty()) return Quarn::eNoActiveTransactions;
    // An object that is already held isn't added twice, as a second entry would overwrite its
    // `heldAt`.
    if (!object->isTransactionResident()) hold(*object);
    return Quarn::eOk;
}

void OxTransactionManager::makeRoom() {
    makeRoomFor(objects_);
}

void OxTransactionManager::idsSwapped(const OxDbObject& first, const OxDbObject& second) {
    // The list stores ids, so the entry of a held object must follow its new id. Otherwise,
    // closing or cancelling would reach the other object. This has to run after the swap, because
    // it reads the ids from the objects.
    for (const OxDbObject* const object : {&first, &second})
        if (object->isTransactionResident()) objects_[ObjectAccess::state(*object).heldAt] = object->objectId();
}

void OxTransactionManager::notifyIdsSwapped(const OxDbObject& first, const OxDbObject& second) {
    // Only informs the reactors; `idsSwapped` is what corrects the list.
    reactors_.notify([&](OxTransactionReactor& r) { r.objectIdSwapped(&first, &second, this); });
}
