#pragma once

#include <initializer_list>
#include <utility>

#include "database/GuardedCall.h"
#include "database/ObjectAccess.h"
#include "database/ObjectStore.h"
#include "database/UndoLog.h"
#include "filers/DwgRecord.h"

// Undo records for changes of a single object.

// Returns all fields of an object for an undo record. Throws if they can't all be stored.
DwgRecord undoFieldsOf(const OxDbObject& object);
// Throws `std::bad_alloc` if the status is `eOutOfMemory`. Ignores other failures that a class reports about its
// fields, so that undo restores as much of the former state as possible.
void throwIfOutOfMemory(Quarn::ErrorStatus status);

class ObjectUndoRecord : public UndoRecord {
public:
    explicit ObjectUndoRecord(OxDbObjectId id) : id_(id) {}

protected:
    OxDbObject* object() const { return ObjectStore::slotOf(id_)->object; }
    // Makes the undo log notify the object's listeners after the replay.
    void touch() const;

    const OxDbObjectId id_;
};

// All fields of an object, as they were before a change.
class WholeObjectRecord final : public ObjectUndoRecord {
public:
    explicit WholeObjectRecord(const OxDbObject& object);
    bool exchange(OxDbDatabase& drawing) override;

private:
    DwgRecord fields_;
};

// Single fields that the object's class recorded before it changed them. The record begins with that class.
class SingleFieldsRecord final : public ObjectUndoRecord {
public:
    using ObjectUndoRecord::ObjectUndoRecord;
    bool exchange(OxDbDatabase& drawing) override;

    DwgRecord fields;
};

// The addition of an object to the drawing. While the addition is undone, the record owns the object.
class AddingRecord final : public ObjectUndoRecord {
public:
    AddingRecord(OxDbObjectId id, UndoLog& log) : ObjectUndoRecord(id), log_(log) {}
    ~AddingRecord() override {
        if (isHeld_ && removed_) log_.keep(std::move(removed_));
    }
    bool isOf(OxDbObjectId id) const { return id == id_; }
    bool exchange(OxDbDatabase& drawing) override;

private:
    UndoLog& log_;
    std::unique_ptr<OxDbObject> removed_;
    bool isHeld_ = false;
};

// The erased state of an object before a change.
class ErasingRecord final : public ObjectUndoRecord {
public:
    ErasingRecord(OxDbObjectId id, bool wasErased) : ObjectUndoRecord(id), wasErased_(wasErased) {}
    bool exchange(OxDbDatabase& drawing) override;

private:
    const bool wasErased_;
};

// A member of `OxDbObject` before a change: the owner, the extension dictionary or the extended data.
template <class T>
class MemberRecord final : public ObjectUndoRecord {
public:
    using Member = T& (*)(OxDbObject&);

    MemberRecord(OxDbObjectId id, Member member, T value)
        : ObjectUndoRecord(id), member_(member), value_(std::move(value)) {}
    void swapWith(OxDbObject& object) { std::swap(member_(object), value_); }
    bool exchange(OxDbDatabase&) override {
        if (OxDbObject* changed = object()) {
            swapWith(*changed);
            touch();
        }
        return true;
    }

private:
    const Member member_;
    T value_;
};

// Changes which objects the ids in `places` lead to, either completely or not at all.
//
// `trade` makes the change: it swaps objects, or adds or removes one. A second call must reverse the first one. The
// followers (ObjectHooks.h) are notified of the removal of the former objects before the change, and of the addition of
// the new objects after it. If a follower throws when an object is added, usually because memory runs out, or if
// `agree` returns a failure, the change is reversed.
template <class Trade, class Agree = Quarn::ErrorStatus (*)()>
Quarn::ErrorStatus replaceObjects(
    std::initializer_list<OxDbObjectId> places, Trade&& trade, Agree&& agree = [] { return Quarn::eOk; }) {
    const auto tell = [&](bool come) {
        for (const OxDbObjectId id : places)
            if (OxDbObject* const object = ObjectStore::slotOf(id)->object) ObjectAccess::sendAppended(*object, come);
    };
    const auto changeOver = [&] {
        quietly([&] { tell(false); });  // a follower can't prevent a removal
        trade();
        tell(true);
    };
    Quarn::ErrorStatus status = Quarn::eOk;
    try {
        changeOver();
        status = agree();
    } catch (...) {
        quietly(changeOver);
        throw;
    }
    if (status) quietly(changeOver);
    return status;
}

template <class T>
void OxDbObject::change(T& (*member)(OxDbObject&), T value) {
    beginChange(true);
    UndoLog* const log = undoRecording();
    if (!log) return std::swap(member(*this), value);
    auto made = std::make_unique<MemberRecord<T>>(id_, member, std::move(value));
    MemberRecord<T>& record = *made;
    log->add(std::move(made));
    record.swapWith(*this);
}
