#include "database/UndoLog.h"

#include <algorithm>
#include <optional>
#include <utility>

#include "database/GuardedCall.h"
#include "database/ObjectHooks.h"
#include "database/ObjectUndo.h"
#include "database/OxDbDatabase.h"
#include "database/OxTransactionManager.h"
#include "runtime/MakeRoom.h"
#include "runtime/ScopedValue.h"

UndoLog::UndoLog(OxDbDatabase& drawing) : drawing_(drawing) {}
UndoLog::~UndoLog() = default;

void UndoLog::add(std::unique_ptr<UndoRecord> record) {
    makeRoom();
    record->keptAfter_ = unrecorded_;
    target_->records.push_back(std::move(record));
}

void UndoLog::removeAddingRecord(OxDbObjectId id) {
    auto& records = target_->records;
    const auto found = std::find_if(records.rbegin(), records.rend(), [&](const auto& record) {
        const auto* const adding = dynamic_cast<const AddingRecord*>(record.get());
        return adding && adding->isOf(id);
    });
    if (found != records.rend()) records.erase(std::next(found).base());
}

// Reserves memory for one more record, in addition to the reserved places.
void UndoLog::makeRoom() {
    makeRoomFor(target_->records, places_ + 1);
}

UndoLog::ReservedRecord::ReservedRecord(UndoLog* log) : log_(log) {
    if (!log) return;
    log->makeRoom();
    ++log->places_;
}

bool UndoLog::dropRedoIfChanged() {
    if (done_.records.size() == undoneFrom_) return false;
    if (undoneFrom_ > done_.lastEnd()) done_.ends.push_back(undoneFrom_);
    undone_ = {};
    return true;
}

void UndoLog::endStep() {
    if (state_ == State::Idle) {
        reverseRest();
        if (dropRedoIfChanged())
            done_.end();
        else if (undone_.isOpen())  // a step that was only partly undone because memory ran out
            quietly([this] { redo(); });
    }
    beginPiece();
}

void UndoLog::forgetSteps() {
    if (state_ != State::Idle || drawing_.transactions().numActiveTransactions()) return;
    reverseRest();
    done_ = {};
    undone_ = {};
    undoneFrom_ = 0;
    beginPiece();
}

bool UndoLog::replay(Steps& from, Steps& to) {
    if (state_ != State::Idle || drawing_.transactions().numActiveTransactions()) return false;
    reverseRest();
    dropRedoIfChanged();
    from.end();
    if (from.ends.empty()) return false;
    makeRoomFor(to.ends);  // reserved now, because the end of the step must not fail after the exchange
    from.ends.pop_back();
    FirstException thrown = exchange(State::Replaying, from, from.lastEnd(), to);
    if (from.isOpen()) static_cast<void>(exchange(State::Replaying, to, to.lastEnd(), from));
    // After a successful replay, the whole step is in `to`. After a failed one that was reversed, it is in `from`
    // again.
    if (!from.isOpen())
        to.end();
    else if (!to.isOpen())
        from.end();
    undoneFrom_ = done_.records.size();
    thrown.leave();
    return true;
}

void UndoLog::rollBack(std::size_t position) {
    Steps& from = *target_;
    while (from.lastEnd() > position) from.ends.pop_back();
    Steps dropped;
    exchange(State::RollingBack, from, position, dropped).leave();
}

void UndoLog::takeBack(std::size_t position) noexcept {
    quietly([&] { rollBack(position); });
    if (state_ == State::Idle) rest_ = {position, this->position()};
}

// Tries again to reverse changes for which there wasn't enough memory: see `together`. Does nothing if other changes
// have followed.
void UndoLog::reverseRest() {
    const Range rest = std::exchange(rest_, {});
    if (rest.begin < rest.end && position() == rest.end) takeBack(rest.begin);
}

// Objects that are created on demand aren't recorded, even if they take the name of an erased object. When undo
// restores the erased object, two objects claim the name, and one of them must be erased.
void UndoLog::restoreLostEntries(std::size_t begin) {
    const ScopedValue settling(erasesByRecords_, false);
    for (std::size_t i = begin; i < unsettled_.size(); ++i) {  // settling an object may add others to the list
        OxDbObject* const object = ObjectStore::objectOf(unsettled_[i]);
        if (!object || object->isErased()) continue;
        OxDbObject* const owner = ObjectStore::objectOf(object->ownerId());
        if (!owner || owner->restoreEntryOf(*object, false)) continue;
        const accessOxDbObjectForWrite writing(object);
        static_cast<void>(object->erase());
    }
    unsettled_.resize(begin);
}

void UndoLog::exchangeLast(Steps& from, Steps& to) {
    const ScopedMark exchanging(erasesByRecords_);
    makeRoomFor(touched_, 2);
    // The record must be in front of all records that listeners add.
    const std::size_t at = to.records.size();
    ReservedRecord place(this);
    std::unique_ptr<UndoRecord>& record = from.records.back();
    const ScopedValue replayed(replayedAfter_, record ? record->keptAfter_ : unrecorded_);
    try {
        if (record && (record->exchange(drawing_) || to.records.size() == at)) {
            record->keptAfter_ = unrecorded_;
            to.records.insert(to.records.begin() + static_cast<std::ptrdiff_t>(at), std::move(record));
        }
    } catch (...) {
        // Reverse the changes that were recorded before the exchange failed. If there isn't enough memory for that
        // either, their records remain in `to`, and are exchanged before any other step is replayed.
        Steps dropped;
        const ScopedValue state(state_, State::RollingBack);
        const ScopedValue target(target_, &dropped);
        quietly([&] {
            for (; to.records.size() > at; to.records.pop_back()) {
                makeRoomFor(touched_, 2);
                to.records.back()->exchange(drawing_);
            }
        });
        throw;
    }
    from.records.pop_back();
}

void UndoLog::tellOutdated(const std::vector<Touched>& touched) {
    for (const Touched& each : touched) {
        if (each.keptAfter == unrecorded_) continue;
        for (const auto& follower : objectHooks().followers)
            if (OxDbObject* const object = ObjectStore::objectOf(each.id); object && follower.outdated)
                notify([&] { follower.outdated(*object, each.keptAfter); });
    }
}

// Keeps one item for each object: the one with the oldest data.
template <class Touched>
static std::vector<Touched> onceForEachObject(std::vector<Touched> touched) {
    const auto comesBefore = [](const Touched& a, const Touched& b) {
        return a.id == b.id ? a.keptAfter < b.keptAfter : a.id < b.id;
    };
    // Most steps change objects in the order of their ids, and undo goes through them backwards.
    if (!touched.empty() && comesBefore(touched.back(), touched.front())) std::ranges::reverse(touched);
    if (!std::ranges::is_sorted(touched, comesBefore)) std::ranges::sort(touched, comesBefore);
    const auto again = std::ranges::unique(touched, {}, &Touched::id);
    touched.erase(again.begin(), again.end());
    return touched;
}

FirstException UndoLog::exchange(State state, Steps& from, std::size_t begin, Steps& to) {
    // Sets the state for the replay, and restores it even if an exception is thrown.
    struct Replay {
        Replay(UndoLog& log, State state, Steps& to) : log(log), state(log.state_, state), target(log.target_, &to) {
            log.beginPiece();
        }
        ~Replay() { log.beginPiece(); }
        UndoLog& log;
        const ScopedValue<State> state;
        const ScopedValue<Steps*> target;
    };
    // This may be a nested call: a listener may abort a transaction of its own while a step is replayed.
    const std::size_t firstUnsettled = isExchanging(state_) ? unsettled_.size() : 0;
    std::optional<Replay> replay(std::in_place, *this, state, to);
    thrown_.during([&] {
        while (from.records.size() > begin) exchangeLast(from, to);
        restoreLostEntries(firstUnsettled);
    });
    // All records have been exchanged, but some objects aren't settled yet. An empty record makes the next attempt
    // continue with them.
    if (from.records.size() == begin && unsettled_.size() > firstUnsettled) from.records.emplace_back();

    if (state == State::Replaying) {
        state_ = State::Notifying;
        beginPiece();
    } else {
        replay.reset();
    }
    const std::vector<Touched> touched = onceForEachObject(std::exchange(touched_, {}));
    tellOutdated(touched);  // followers must know this before other listeners use the objects
    for (const Touched& each : touched) {
        if (OxDbObject* object = ObjectStore::slotOf(each.id)->object)
            notify([&] { notifyReactors(*object, &OxDbDatabaseReactor::objectModified); });
        for (const auto& follower : objectHooks().followers)
            if (OxDbObject* object = follower.restored ? ObjectStore::objectOf(each.id) : nullptr)
                notify([&] { follower.restored(*object); });
    }
    return std::exchange(thrown_, {});
}

void UndoLog::keep(std::unique_ptr<OxDbObject> object) {
    try {
        kept_.push_back(std::move(object));
    } catch (const std::bad_alloc&) {
        static_cast<void>(object.release());  // a memory leak does less harm than a caller who closes a deleted object
    }
}

void undoMark(OxDbDatabase* database) {
    database->undoLog().endStep();
}

bool undo(OxDbDatabase* database) {
    return database->undoLog().undo();
}

bool redo(OxDbDatabase* database) {
    return database->undoLog().redo();
}
