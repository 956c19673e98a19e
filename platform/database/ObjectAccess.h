#pragma once

#include "database/ObjectHooks.h"
#include "database/OxDbChangeInformation.h"
#include "database/OxDbDatabase.h"
#include "database/OxDbObject.h"
#include "filers/DwgRecorder.h"
#include "runtime/ScopedValue.h"

// What belongs to one opening of an object.
struct OpenRecord {
    ~OpenRecord() {
        for (OxDbChangeInformation* change : changes) delete change;
    }

    bool changesAsked = false;
    OxArray<OxDbChangeInformation*> changes;
    // Writes the object's single-field undo record, which lies in the log while that is in the same piece.
    std::unique_ptr<DwgRecorder> undoFiler;
    std::uint32_t undoFilerPiece = 0;
};

// The database's own way to an object's private side. Only the database and the filers include it.
class ObjectAccess {
public:
    static ObjectState& state(const OxDbObject& object) { return const_cast<OxDbObject&>(object).state_; }
    static OxDbObjectId& id(OxDbObject& object) { return object.id_; }
    static OpenRecord& opened(OxDbObject& object) {
        if (!object.opened_) object.opened_ = std::make_unique<OpenRecord>();
        return *object.opened_;
    }
    static const OpenRecord* openedOrNull(const OxDbObject& object) { return object.opened_.get(); }
    static OxDbObjectId& owner(OxDbObject& object) { return object.owner_; }
    static OxDbObjectId& extensionDictionary(OxDbObject& object) { return object.extensionDictionary_; }
    static std::unique_ptr<resbuf, ResbufFree>& xData(OxDbObject& object) { return object.xData_; }

    static void endUndoFiler(OxDbObject& object) { object.endUndoFiler(); }
    static UndoLog* undoRecording(const OxDbObject& object) { return object.undoRecording(); }
    static void sendErased(OxDbObject& object) { object.sendErased(); }
    static void sendAppended(OxDbObject& object, bool appending) {
        const ScopedMark notifying(state(object).notifying);
        for (const auto& follower : objectHooks().followers)
            if (follower.appended) follower.appended(object, appending);
    }
    // Ends an opening whose changes have been taken back.
    static void cancel(OxDbObject& object) { object.cancel(); }
};

// Lets an object's writer run whoever has the object open, and in whichever mode.
class ScopedReadAccess {
public:
    explicit ScopedReadAccess(const OxDbObject& object)
        : state_(ObjectAccess::state(object)), isNeeded_(!object.isReadEnabled()) {
        state_.readers += isNeeded_;
    }
    ~ScopedReadAccess() { state_.readers -= isNeeded_; }
    ScopedReadAccess(const ScopedReadAccess&) = delete;
    ScopedReadAccess& operator=(const ScopedReadAccess&) = delete;

private:
    ObjectState& state_;
    const bool isNeeded_;
};

// Sends a notice of an object to its drawing's reactors. Meanwhile the object can be opened for read.
template <class... Arguments>
void tellReactors(OxDbObject& object,
                  void (OxDbDatabaseReactor::*notice)(const OxDbDatabase*, const OxDbObject*, Arguments...),
                  Arguments... arguments) {
    OxDbDatabase* drawing = object.database();
    if (drawing->objects().loader()) return;  // nobody is told while a file is read
    const ScopedMark notifying(ObjectAccess::state(object).notifying);
    drawing->reactors().notify([&](OxDbDatabaseReactor& r) { (r.*notice)(drawing, &object, arguments...); });
}
