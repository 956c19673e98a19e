#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <utility>
#include <vector>

#include "runtime/FirstException.h"
#include "runtime/OxDbObjectId.h"

// One recorded change of a drawing.
class UndoRecord {
public:
    virtual ~UndoRecord() = default;
    // Restores the saved state and saves the present state instead, so that the next call reverses this one. If the
    // function has instead added another record to the log for the reversal, it returns false, and the log deletes the
    // record on which it was called.
    //
    // If the function throws, usually because memory runs out, the log reverses what has already been done, and calls
    // the function again at the next attempt.
    virtual bool exchange(OxDbDatabase& drawing) = 0;

private:
    friend class UndoLog;
    std::uint32_t keptAfter_ = 0;  // the last unrecorded change before the state was saved; see `noteUnrecorded`
};

// The changes of a drawing, in steps that are undone and redone as a whole.
//
// To undo or redo a step, the log replays it: it calls `exchange` for each record of the step, from the last one to the
// first. Everything that is recorded while a step is undone becomes the redo step, including changes that listeners
// make in response. A new change deletes all redo steps, unless an aborted transaction reverses that change.
//
// A record is exchanged completely or not at all, and so is a step: if undo throws halfway, the part that is already
// done is reversed at once. If memory runs out even for that, the step remains partly undone. The next undo then
// continues it, or a redo or the end of a step reverses it.
//
// The log is divided into pieces. A piece is a part of the log that may be reversed separately, for example by aborting
// a transaction.
class UndoLog {
public:
    explicit UndoLog(OxDbDatabase& drawing);
    ~UndoLog();
    UndoLog(const UndoLog&) = delete;
    UndoLog& operator=(const UndoLog&) = delete;

    void disable(bool disable) { disabled_ = disable; }
    bool isDisabled() const { return disabled_; }
    // Returns the log if a change must be recorded now, else null. `off` is true if recording is turned off for the
    // object.
    UndoLog* recording(bool off = false) {
        const bool asUsual = state_ == State::Idle || state_ == State::Notifying;
        const bool on = state_ == State::Replaying || (asUsual && !disabled_ && !off);
        return on ? this : nullptr;
    }

    // Returns true during undo, redo and aborts. Code that normally reacts to a change must then do nothing, because
    // its reactions have undo records of their own.
    bool isReplaying() const { return state_ != State::Idle; }
    // Returns true while undo records are being exchanged. `OxDbObject::erase` does nothing then: if other objects were
    // erased or restored along with an object, they have undo records of their own.
    bool erasesByRecords() const { return erasesByRecords_; }

    void add(std::unique_ptr<UndoRecord> record);
    // Deletes the record of an object's addition. The object has already been removed from the drawing and belongs to
    // the caller.
    void removeAddingRecord(OxDbObjectId id);
    // Reserves memory for one record until that record is added or the scope ends. Create an object of this class
    // before a change that can't be reversed, so that recording the change can't fail afterwards.
    class ReservedRecord {
    public:
        // `log` may be null if nothing is recorded.
        explicit ReservedRecord(UndoLog* log);
        ~ReservedRecord() { give(); }
        ReservedRecord(const ReservedRecord&) = delete;
        ReservedRecord& operator=(const ReservedRecord&) = delete;

        // Never fails.
        void add(std::unique_ptr<UndoRecord> record) {
            if (UndoLog* const log = give()) log->add(std::move(record));
        }

    private:
        UndoLog* give() {
            if (log_) --log_->places_;
            return std::exchange(log_, nullptr);
        }

        UndoLog* log_;
    };

    // Must be called for a permanent change that has no undo record. Returns the number of the change, counted from 1.
    // If undo later restores data from before this change, followers are notified: see
    // `ObjectHooks::Follower::outdated`.
    std::uint32_t noteUnrecorded() { return ++unrecorded_; }
    // Returns the number of the last unrecorded change that is contained in the state which is being restored. Outside
    // a replay, returns the number of the last unrecorded change.
    std::uint32_t replayedAfter() const { return replayedAfter_.value_or(unrecorded_); }

    void endStep();
    // Makes all changes so far permanent. Does nothing while a transaction is active.
    void forgetSteps();
    // Return false if there is nothing to undo or redo. Do nothing while a transaction is active.
    bool undo() { return replay(done_, undone_); }
    bool redo() { return replay(undone_, done_); }

    // For transactions. `position` is the current end of the log. `rollBack` reverses all changes after a position and
    // creates no redo step.
    std::size_t position() const { return target_->records.size(); }
    void rollBack(std::size_t position);
    // Calls `changes`, which makes changes that belong together. If it throws, the changes that it has already made are
    // reversed, as far as they were recorded. If there isn't enough memory to reverse them at once, they are reversed
    // at the end of the undo step or before the next undo.
    void together(auto&& changes) {
        beginPiece();
        applyTogetherInPiece(changes);
    }
    // Does the same without beginning a new piece, so that objects aren't saved as a whole again. Use this only if each
    // change has an undo record of its own. Changes that listeners make to an object which is already saved in this
    // piece aren't reversed.
    void applyTogetherInPiece(auto&& changes) {
        const std::size_t start = position();
        try {
            changes();
        } catch (...) {
            takeBack(start);
            throw;
        }
    }
    // Returns the number of the current piece. An object is saved as a whole only once in each piece.
    std::uint32_t piece() const { return piece_; }
    void beginPiece() { ++piece_; }

    // Notifies listeners of a change that has been replayed. Exceptions can't stop the replay. The first one is thrown
    // again at its end.
    void notify(auto&& notice) { thrown_.during(notice); }
    // Marks an object that the replay has changed, so that its listeners are notified afterwards. A record may mark at
    // most two objects.
    void touch(OxDbObjectId id) { touched_.push_back({id, replayedAfter()}); }
    // Must be called before an object loses its entry in its owner's list to another object. During a replay, the
    // object may get its entry back: its owner decides this in `OxDbObject::restoreEntryOf` after all records of the
    // step have been exchanged.
    void noteLostEntry(OxDbObjectId id) {
        if (isExchanging(state_)) unsettled_.push_back(id);
    }
    // Keeps an object that was removed from the drawing, because a caller may still have it open.
    void keep(std::unique_ptr<OxDbObject> object);

private:
    struct Steps {
        std::vector<std::unique_ptr<UndoRecord>> records;
        std::vector<std::size_t> ends;

        void end() {
            if (isOpen()) ends.push_back(records.size());
        }
        bool isOpen() const { return records.size() > lastEnd(); }
        std::size_t lastEnd() const { return ends.empty() ? 0 : ends.back(); }
    };
    struct Range {
        std::size_t begin = 0, end = 0;
    };
    struct Touched {
        OxDbObjectId id;
        std::uint32_t keptAfter = 0;
    };
    enum class State { Idle, Replaying, Notifying, RollingBack };

    void makeRoom();
    void takeBack(std::size_t position) noexcept;
    void reverseRest();
    bool replay(Steps& from, Steps& to);
    // Returns whether there is a change since the last undo or redo. If so, deletes the redo steps. If a step was only
    // partly undone, the rest of it becomes a step of its own.
    bool dropRedoIfChanged();
    static bool isExchanging(State state) { return state == State::Replaying || state == State::RollingBack; }
    void restoreLostEntries(std::size_t begin);
    // Exchanges the records from the last one back to `begin`, and moves them to `to`. Returns the first exception. An
    // exception of a listener doesn't stop this.
    [[nodiscard]] FirstException exchange(State state, Steps& from, std::size_t begin, Steps& to);
    void exchangeLast(Steps& from, Steps& to);
    void tellOutdated(const std::vector<Touched>& touched);

    OxDbDatabase& drawing_;
    std::vector<std::unique_ptr<OxDbObject>> kept_;
    Steps done_, undone_;
    Range rest_;                  // changes that belong together and couldn't be reversed yet
    std::size_t undoneFrom_ = 0;  // number of records left after the last undo or redo
    Steps* target_ = &done_;
    State state_ = State::Idle;
    bool disabled_ = false;
    bool erasesByRecords_ = false;
    std::size_t places_ = 0;  // reserved for records to come
    FirstException thrown_;
    std::uint32_t piece_ = 1;
    std::uint32_t unrecorded_ = 0;
    std::optional<std::uint32_t> replayedAfter_;
    std::vector<Touched> touched_;
    std::vector<OxDbObjectId> unsettled_;
};
