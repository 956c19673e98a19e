#include "database/ObjectUndo.h"

#include "database/GuardedCall.h"
#include "database/OxDbDatabase.h"
#include "filers/DwgPlayer.h"
#include "filers/DwgRecorder.h"

void ObjectUndoRecord::touch() const {
    id_.database()->undoLog().touch(id_);
}

void stopWithoutMemory(Quarn::ErrorStatus status) {
    if (status == Quarn::eOutOfMemory) throw std::bad_alloc();
}

DwgRecord undoFieldsOf(const OxDbObject& object) {
    DwgRecord fields;
    DwgRecorder filer(fields, OxDbDwgFiler::kUndoFiler, object.database());
    stopWithoutMemory(object.dwgOutFields(&filer));
    stopWithoutMemory(filer.filerStatus());
    return fields;
}

WholeObjectRecord::WholeObjectRecord(const OxDbObject& object)
    : ObjectUndoRecord(object.objectId()), fields_(undoFieldsOf(object)) {}

bool WholeObjectRecord::exchange(OxDbDatabase& drawing) {
    OxDbObject* changed = object();
    if (!changed) return true;
    ObjectState& state = ObjectAccess::state(*changed);
    const ScopedMark undoing(state.undoing), beingRead(state.beingRead);
    // First, since an object that was read in part is put right by it.
    if (UndoLog* const log = drawing.undoLog().recording()) log->add(std::make_unique<WholeObjectRecord>(*changed));
    DwgPlayer filer(fields_, OxDbDwgFiler::kUndoFiler, &drawing);
    stopWithoutMemory(guardedCall([&] { return changed->dwgInFields(&filer); }));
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
    stopWithoutMemory(changed->applyPartialUndo(&filer, static_cast<OxRxClass*>(recorder)));
    ObjectAccess::endUndoFiler(*changed);
    touch();
    return false;
}

bool AddingRecord::exchange(OxDbDatabase& drawing) {
    OxDbObject* const added = object();
    if (!added && !removed_) return true;
    if (added) log_.tell([&] { tellReactors(*added, &OxDbDatabaseReactor::objectUnAppended); });
    changePlaces({id_}, [&] {
        if (OxDbObject* const leaving = object()) {
            // Whoever still holds it open may go on with the pointer, but it is in no drawing any more.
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
    if (!added) log_.tell([&] { tellReactors(*object(), &OxDbDatabaseReactor::objectReAppended); });
    return true;
}

bool ErasingRecord::exchange(OxDbDatabase& drawing) {
    OxDbObject* changed = object();
    if (!changed) return true;
    ObjectState& state = ObjectAccess::state(*changed);
    if (state.erased == wasErased_) return true;  // by a change that wasn't recorded
    // Who comes back takes its place at once: what is replayed next may give that to another.
    if (OxDbObject* const owner = state.erased ? ObjectStore::objectOf(changed->ownerId()) : nullptr)
        owner->settle(*changed, true);
    // Its record comes behind those of that: the way back is the other way round.
    auto record = std::make_unique<ErasingRecord>(id_, state.erased);
    UndoLog::Place place(drawing.undoLog().recording());
    {
        // What it answers can't keep the former state from coming back.
        const ScopedMark undoing(state.undoing);
        changed->subErase(wasErased_);
    }
    state.erased = wasErased_;
    place.add(std::move(record));
    drawing.undoLog().tell([&] { ObjectAccess::sendErased(*changed); });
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
        // The whole object as saved before this record can't stand for changes after it.
        state_.savedInPiece = 0;
    }
    return opened.undoFiler.get();
}

void OxDbObject::endUndoFiler() {
    if (opened_) opened_->undoFiler.reset();
}
