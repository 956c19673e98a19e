#include "database/ObjectUndo.h"

#include "database/OxDbDatabase.h"
#include "filers/DwgPlayer.h"
#include "filers/DwgRecorder.h"

void ObjectUndoRecord::touch() const {
    id_.database()->undoLog().touch(id_);
}

WholeObjectRecord::WholeObjectRecord(const OxDbObject& object) : ObjectUndoRecord(object.objectId()) {
    DwgRecorder filer(fields_, OxDbDwgFiler::kUndoFiler, object.database());
    object.dwgOutFields(&filer);
}

bool WholeObjectRecord::exchange(OxDbDatabase& drawing) {
    OxDbObject* changed = object();
    if (!changed) return true;
    ObjectState& state = ObjectAccess::state(*changed);
    const ScopedMark undoing(state.undoing), beingRead(state.beingRead);

    WholeObjectRecord present(*changed);
    DwgPlayer filer(fields_, OxDbDwgFiler::kUndoFiler, &drawing);
    changed->dwgInFields(&filer);
    fields_.swap(present.fields_);
    touch();
    return true;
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
    changed->applyPartialUndo(&filer, static_cast<OxRxClass*>(recorder));
    ObjectAccess::endUndoFiler(*changed);
    touch();
    return false;
}

bool AddingRecord::exchange(OxDbDatabase& drawing) {
    ObjectStore& store = drawing.objects();
    if (OxDbObject* added = object()) {
        ObjectState& state = ObjectAccess::state(*added);
        {
            const ScopedMark notifying(state.notifying);
            drawing.reactors().notify([&](OxDbDatabaseReactor& r) { r.objectUnAppended(&drawing, added); });
        }
        if (std::exchange(state.inTransaction, false)) state.endNewestOpening();
        store.put(id_, nullptr);
        removed_.reset(added);
        ObjectAccess::id(*added).setNull();
    } else if (removed_) {
        added = removed_.release();
        store.put(id_, added);
        const ScopedMark notifying(ObjectAccess::state(*added).notifying);
        drawing.reactors().notify([&](OxDbDatabaseReactor& r) { r.objectReAppended(&drawing, added); });
    }
    return true;
}

bool ErasingRecord::exchange(OxDbDatabase&) {
    OxDbObject* changed = object();
    if (!changed) return true;
    ObjectState& state = ObjectAccess::state(*changed);
    {
        // What it answers can't keep the former state from coming back.
        const ScopedMark undoing(state.undoing);
        changed->subErase(!state.erased);
        state.erased = !state.erased;
    }
    ObjectAccess::sendErased(*changed);
    return true;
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
        opened.undoFiler = std::make_unique<DwgRecorder>(record->fields, OxDbDwgFiler::kUndoFiler, database());
        opened.undoFilerPiece = log->piece();
        log->add(std::move(record));
        // The whole object as saved before this record can't stand for changes after it.
        state_.savedInPiece = 0;
    }
    return opened.undoFiler.get();
}

void OxDbObject::endUndoFiler() {
    if (opened_) opened_->undoFiler.reset();
}
