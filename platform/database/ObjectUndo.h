#pragma once

#include <initializer_list>
#include <utility>

#include "database/GuardedCall.h"
#include "database/ObjectAccess.h"
#include "database/ObjectStore.h"
#include "database/UndoLog.h"
#include "filers/DwgRecord.h"

// The undo records of what happens to one object.

// All fields of an object for a record. Throws where they can't all be kept.
DwgRecord undoFieldsOf(const OxDbObject& object);
// Throws for want of memory. What else a class has to say about its fields can't keep the former state from coming
// back, as far as it is there.
void stopWithoutMemory(Quarn::ErrorStatus status);

class ObjectUndoRecord : public UndoRecord {
public:
    explicit ObjectUndoRecord(OxDbObjectId id) : id_(id) {}

protected:
    OxDbObject* object() const { return ObjectStore::slotOf(id_)->object; }
    // The object's listeners hear of it after the replay.
    void touch() const;

    const OxDbObjectId id_;
};

// All fields of the object, as they were before the change.
class WholeObjectRecord final : public ObjectUndoRecord {
public:
    explicit WholeObjectRecord(const OxDbObject& object);
    bool exchange(OxDbDatabase& drawing) override;

private:
    DwgRecord fields_;
};

// What the object's class wrote about a change of its own, headed by the class.
class SingleFieldsRecord final : public ObjectUndoRecord {
public:
    using ObjectUndoRecord::ObjectUndoRecord;
    bool exchange(OxDbDatabase& drawing) override;

    DwgRecord fields;
};

// The object was added, or its adding was undone: then the record keeps it.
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

// Whether the object was erased before the change.
class ErasingRecord final : public ObjectUndoRecord {
public:
    ErasingRecord(OxDbObjectId id, bool wasErased) : ObjectUndoRecord(id), wasErased_(wasErased) {}
    bool exchange(OxDbDatabase& drawing) override;

private:
    const bool wasErased_;
};

// A member that the base keeps: owner, extension dictionary, extended data.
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

// Objects leave the places with these ids and others come there, whole or not at all: who follows them needs memory
// when one comes, and `agree` may refuse. `trade` does the one and, called again, takes it back. Where an object has
// none to trade with, it comes or goes.
template <class Trade, class Agree = Quarn::ErrorStatus (*)()>
Quarn::ErrorStatus changePlaces(
    std::initializer_list<OxDbObjectId> places, Trade&& trade, Agree&& agree = [] { return Quarn::eOk; }) {
    const auto tell = [&](bool come) {
        for (const OxDbObjectId id : places)
            if (OxDbObject* const object = ObjectStore::slotOf(id)->object) ObjectAccess::sendAppended(*object, come);
    };
    const auto changeOver = [&] {
        quietly([&] { tell(false); });  // nobody keeps one from leaving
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
