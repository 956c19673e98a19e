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
    // Trades the kept state with the present one, so that the same record then takes back the undo, and so on. False:
    // the change back has been recorded by itself, and this record is done with. When it throws, mostly for want of
    // memory, what it has recorded so far is taken back, and it is exchanged again at the next try.
    virtual bool exchange(OxDbDatabase& drawing) = 0;

private:
    friend class UndoLog;
    std::uint32_t keptAfter_ = 0;  // the last change without a record that came before its state was kept
};

// The changes of a drawing, in steps that are undone and redone as a whole.
//
// Whatever is recorded while a step is undone becomes its redo, also what listeners write when they hear of it. A new
// change drops the redo steps, unless it is taken back by an aborted transaction.
//
// Each record is exchanged whole or not at all, and so is a step: what an undo that throws half-way has done is taken
// back at once. Where there is no memory for that, the step is open on both sides until the next undo goes on with it,
// or a redo or the end of a step takes it back.
class UndoLog {
public:
    explicit UndoLog(OxDbDatabase& drawing);
    ~UndoLog();
    UndoLog(const UndoLog&) = delete;
    UndoLog& operator=(const UndoLog&) = delete;

    void disable(bool disable) { disabled_ = disable; }
    bool isDisabled() const { return disabled_; }
    // Where a change goes; null while nothing is recorded. `off`: the object's own switch.
    UndoLog* recording(bool off = false) {
        const bool asUsual = state_ == State::Idle || state_ == State::Notifying;
        const bool on = state_ == State::Replaying || (asUsual && !disabled_ && !off);
        return on ? this : nullptr;
    }

    // While changes are taken back or brought back: whatever follows from them comes by records of its own.
    bool isReplaying() const { return state_ != State::Idle; }
    // While objects are erased and come back by their records alone: what goes along with them has records of its own.
    bool erasesByRecords() const { return erasesByRecords_; }

    void add(std::unique_ptr<UndoRecord> record);
    // Forgets that the object was added: it is out again, and belongs to somebody else.
    void forgetAdding(OxDbObjectId id);
    // Keeps room for one record, whatever else is added meanwhile: for a change that can't be taken back once it's
    // done.
    class Place {
    public:
        // Null: nothing is recorded.
        explicit Place(UndoLog* log);
        ~Place() { give(); }
        Place(const Place&) = delete;
        Place& operator=(const Place&) = delete;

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

    // Something has changed for good without a record; the answer is the number of that change, from 1 on. Whoever gets
    // data from before it again is told (ObjectHooks::Follower::outdated).
    std::uint32_t noteUnrecorded() { return ++unrecorded_; }
    // The last such change that came before the record which is being exchanged. Without one, the last of all.
    std::uint32_t replayedAfter() const { return replayedAfter_.value_or(unrecorded_); }

    void endStep();
    // Whether there was a step. Nothing happens while a transaction is active.
    bool undo() { return replay(done_, undone_); }
    bool redo() { return replay(undone_, done_); }

    // For transactions: a place in the log, and the way back to it without a redo.
    std::size_t position() const { return target_->records.size(); }
    void rollBack(std::size_t position);
    // Changes that belong together: when one throws, those before it are taken back, as far as they are recorded. Where
    // there is no memory for that, it happens at the step's end.
    void together(auto&& changes) {
        beginPiece();
        togetherInPiece(changes);
    }
    // The same where each of them has a record of its own in any case: no object is saved whole again for their sake.
    // So what listeners write meanwhile to one that is saved already isn't taken back with them.
    void togetherInPiece(auto&& changes) {
        const std::size_t start = position();
        try {
            changes();
        } catch (...) {
            takeBack(start);
            throw;
        }
    }
    // Rises whenever something begins that may be taken back by itself: a whole object is saved once for each.
    std::uint32_t piece() const { return piece_; }
    void beginPiece() { ++piece_; }

    // Tells listeners of a replayed change. It is done, whatever they throw: that comes to the caller at the step's
    // end.
    void tell(auto&& notice) { thrown_.during(notice); }
    // An object that was replayed and needs its notice afterwards. A record touches two at most.
    void touch(OxDbObjectId id) { touched_.push_back({id, replayedAfter()}); }
    // An object is about to lose its entry to another. While changes are replayed it may get that back: its owner
    // settles it when all of them are done (OxDbObject::settle), as a part of the step.
    void settle(OxDbObjectId id) {
        if (isExchanging(state_)) unsettled_.push_back(id);
    }
    // Keeps an object that is out of the drawing, but that a caller may still close.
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
    void takeBackRest();
    bool replay(Steps& from, Steps& to);
    // Whether there is a new change. It drops the redo, and what has broken off stays as it is, a step by itself.
    bool hasNewChange();
    static bool isExchanging(State state) { return state == State::Replaying || state == State::RollingBack; }
    void settleAll(std::size_t begin);
    // Exchanges the records from `begin` on, last first, into `to`. Answers what was thrown; that of a listener only
    // when all of them are done.
    [[nodiscard]] FirstException exchange(State state, Steps& from, std::size_t begin, Steps& to);
    void exchangeLast(Steps& from, Steps& to);
    void tellOutdated(const std::vector<Touched>& touched);

    OxDbDatabase& drawing_;
    std::vector<std::unique_ptr<OxDbObject>> kept_;
    Steps done_, undone_;
    Range rest_;                  // of changes that belong together, and couldn't be taken back yet
    std::size_t undoneFrom_ = 0;  // how many records were left when a step was last undone or redone
    Steps* target_ = &done_;
    State state_ = State::Idle;
    bool disabled_ = false;
    bool erasesByRecords_ = false;
    std::size_t places_ = 0;  // kept for records to come
    FirstException thrown_;
    std::uint32_t piece_ = 1;
    std::uint32_t unrecorded_ = 0;
    std::optional<std::uint32_t> replayedAfter_;
    std::vector<Touched> touched_;
    std::vector<OxDbObjectId> unsettled_;
};
