#include "database/UndoLog.h"

#include <algorithm>
#include <utility>

#include "database/ObjectAccess.h"
#include "database/OxDbDatabase.h"
#include "database/OxTransactionManager.h"

UndoLog::UndoLog(OxDbDatabase& drawing) : drawing_(drawing) {}
UndoLog::~UndoLog() = default;

void UndoLog::add(std::unique_ptr<UndoRecord> record) {
    if (state_ == State::Idle && !undone_.records.empty()) undone_ = {};
    target_->records.push_back(std::move(record));
}

void UndoLog::endStep() {
    done_.end();
    beginPiece();
}

bool UndoLog::replay(Steps& from, Steps& to) {
    if (state_ != State::Idle || drawing_.transactions().numActiveTransactions()) return false;
    from.end();
    if (from.ends.empty()) return false;
    from.ends.pop_back();
    exchange(State::Replaying, from, from.lastEnd(), to);
    to.end();
    return true;
}

void UndoLog::rollBack(std::size_t position) {
    Steps& from = *target_;
    while (from.lastEnd() > position) from.ends.pop_back();
    Steps dropped;
    exchange(State::RollingBack, from, position, dropped);
}

void UndoLog::exchange(State state, Steps& from, std::size_t begin, Steps& to) {
    // Ends the replay whatever is thrown on the way.
    struct Replay {
        Replay(UndoLog& log, State state, Steps& to)
            : log(log), formerState(std::exchange(log.state_, state)), formerTarget(std::exchange(log.target_, &to)) {
            log.beginPiece();
        }
        ~Replay() {
            log.state_ = formerState;
            log.target_ = formerTarget;
            log.beginPiece();
        }
        UndoLog& log;
        const State formerState;
        Steps* const formerTarget;
    };
    {
        const Replay replay(*this, state, to);
        while (from.records.size() > begin) {
            // It takes its place among the redo records first, since its exchange may record more.
            const std::size_t at = to.records.size();
            to.records.push_back(std::move(from.records.back()));
            from.records.pop_back();
            UndoRecord* record = to.records[at].get();
            if (record && !record->exchange(drawing_)) to.records[at].reset();
        }
    }

    std::ranges::sort(touched_);
    const auto again = std::ranges::unique(touched_);
    touched_.erase(again.begin(), again.end());
    for (const OxDbObjectId id : std::exchange(touched_, {}))
        if (OxDbObject* object = ObjectStore::slotOf(id)->object)
            tellReactors(*object, &OxDbDatabaseReactor::objectModified);
}

void UndoLog::keep(std::unique_ptr<OxDbObject> object) {
    kept_.push_back(std::move(object));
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
