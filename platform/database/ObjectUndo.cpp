#include "database/ObjectUndo.h"

#include "database/GuardedCall.h"
#include "database/OxDbDatabase.h"
#include "filers/DwgPlayer.h"
#include "filers/DwgRecorder.h"

void ObjectUndoRecord::touch() const {
    id_.database()->undoLog().touch(id_);
}

void throwIfOutOfMemory(Quarn::ErrorStatus status) {
    if (status == Quarn::eOutOfMemory) throw std::bad_alloc();
}

DwgRecord undoFieldsOf(const OxDbObject& object) {
    DwgRecord fields;
    DwgRecorder filer(fields, OxDbDwgFiler::kUndoFiler, object.database());
    throwIfOutOfMemory(object.dwgOutFields(&filer));
    throwIfOutOfMemory(filer.filerStatus());
    return fields;
}

WholeObjectRecord::WholeObjectRecord(const OxDbObject& object)
    : ObjectUndoRecord(object.objectId()), fields_(undoFieldsOf(object)) {}

bool WholeObjectRecord::exchange(OxDbDatabase& drawing) {
    OxDbObject* changed = object();
    if (!changed) return true;
    ObjectState& state = ObjectAccess::state(*changed);
    const ScopedMark undoing(state.undoing), beingRead(state.beingRead);
    // Save the current fields first. If reading the former fields fails halfway, this record restores the object.
    if (UndoLog* const log = drawing.undoLog().recording()) log->add(std::make_unique<WholeObjectRecord>(*changed));
    DwgPlayer filer(fields_, OxDbDwgFiler::kUndoFiler, &drawing);
    throwIfOutOfMemory(guardedCall([&] { return changed->dwgInFields(&filer); }));
    touch();
    return false;
}

bool SingleFieldsRecord::exchange(OxDbDatabase& drawing) {
    OxDbObject* changed = object();
    if (!changed) return true;
    DwgPlayer filer(fields, OxDbDwgFiler::kUndoFiler, &drawing);
    void* recorder = nullptr;
    if (filer.readAddress(recorder)) return false;

    ObjectState& state = ObjectAccess::state(*changed);
    const ScopedMark undoing(state.undoing);
    ObjectAccess::endUndoFiler(*changed);
    throwIfOutOfMemory(changed->applyPartialUndo(&filer, static_cast<OxRxClass*>(recorder)));
    ObjectAccess::endUndoFiler(*changed);
    touch();
    return false;
}

bool AddingRecord::exchange(OxDbDatabase& drawing) {
    OxDbObject* const added = object();
    if (!added && !removed_) return true;
    if (added) log_.notify([&] { notifyReactors(*added, &OxDbDatabaseReactor::objectUnAppended); });
    replaceObjects({id_}, [&] {
        if (OxDbObject* const leaving = object()) {
            // A caller who has the object open may still use the pointer, although the object is in no drawing any
            // more.
            ObjectOpening& opening = ObjectAccess::state(*leaving);
            isHeld_ = isHeld_ || opening.openers() > opening.inTransaction;
            opening = {};
            drawing.objects().put(id_, nullptr);
            removed_.reset(leaving);
            ObjectAccess::id(*leaving).setNull();
        } else {
            drawing.objects().put(id_, removed_.release());
        }
    });
    if (!added) log_.notify([&] { notifyReactors(*object(), &OxDbDatabaseReactor::objectReAppended); });
    return true;
}

bool ErasingRecord::exchange(OxDbDatabase& drawing) {
    OxDbObject* changed = object();
    if (!changed) return true;
    ObjectState& state = ObjectAccess::state(*changed);
    if (state.erased == wasErased_) return true;  // already done by a change that wasn't recorded
    // Restore the object's entry immediately, because a record that is replayed later may give the entry to another
    // object.
    if (OxDbObject* const owner = state.erased ? ObjectStore::objectOf(changed->ownerId()) : nullptr)
        owner->restoreEntryOf(*changed, true);
    // `subErase` may add records. This record must come after them, because records are replayed in reverse order.
    auto record = std::make_unique<ErasingRecord>(id_, state.erased);
    UndoLog::ReservedRecord place(drawing.undoLog().recording());
    {
        // Ignore the status. Undo restores the former state even if the class refuses.
        const ScopedMark undoing(state.undoing);
        changed->subErase(wasErased_);
    }
    state.erased = wasErased_;
    place.add(std::move(record));
    drawing.undoLog().notify([&] { ObjectAccess::sendErased(*changed); });
    return false;
}

UndoLog* OxDbObject::undoRecording() const {
    return id_.isNull() || state_.beingRead ? nullptr : database()->undoLog().recording(state_.undoOff);
}

void OxDbObject::recordUndo(bool whole) {
    UndoLog* log = undoRecording();
    if (!log) return;
    if (!whole)
        endUndoFiler();
    else if (state_.savedInPiece != log->piece()) {
        log->add(std::make_unique<WholeObjectRecord>(*this));
        state_.savedInPiece = log->piece();
    }
}

OxDbDwgFiler* OxDbObject::undoFiler() {
    UndoLog* log = undoRecording();
    if (!log) return nullptr;
    OpenRecord& opened = ObjectAccess::opened(*this);
    if (!opened.undoFiler || opened.undoFilerPiece != log->piece()) {
        auto record = std::make_unique<SingleFieldsRecord>(id_);
        auto filer = std::make_unique<DwgRecorder>(record->fields, OxDbDwgFiler::kUndoFiler, database());
        log->add(std::move(record));
        opened.undoFiler = std::move(filer);
        opened.undoFilerPiece = log->piece();
        // Changes that follow this record need a new copy of the whole object, because the earlier copy is older than
        // the record.
        state_.savedInPiece = 0;
    }
    return opened.undoFiler.get();
}

void OxDbObject::endUndoFiler() {
    if (opened_) opened_->undoFiler.reset();
}
