#pragma once

#include "database/ObjectHooks.h"
#include "database/OxDbChangeInformation.h"
#include "database/OxDbDatabase.h"
#include "database/OxDbObject.h"
#include "filers/DwgRecorder.h"
#include "runtime/ScopedValue.h"

// Data that an object needs only while it is open.
struct OpenRecord {
    ~OpenRecord() {
        for (OxDbChangeInformation* change : changes) delete change;
    }

    bool changesAsked = false;
    bool updatedForListener = false;  // `subClose` has changed the object again after a listener had changed it
    OxArray<OxDbChangeInformation*> changes;
    // Writes changes of single fields to an undo record, which is already in the undo log. When the log begins a new
    // piece (see `UndoLog::piece`), a new record is needed.
    std::unique_ptr<DwgRecorder> undoFiler;
    std::uint32_t undoFilerPiece = 0;
};

// Gives the host's own code access to the private members of objects. Modules don't include this file.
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
    // Ends an opening whose changes have been undone.
    static void cancel(OxDbObject& object) { object.cancel(); }
};

// Makes an object readable during a scope, even if it is closed or open in another mode.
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

// Notifies the reactors of the object's drawing. During the notification, the object can be opened for read.
template <class... Arguments>
void notifyReactors(OxDbObject& object,
                    void (OxDbDatabaseReactor::*notice)(const OxDbDatabase*, const OxDbObject*, Arguments...),
                    Arguments... arguments) {
    OxDbDatabase* drawing = object.database();
    if (drawing->objects().loader()) return;  // no notifications while a file is read
    const ScopedMark notifying(ObjectAccess::state(object).notifying);
    drawing->reactors().notify([&](OxDbDatabaseReactor& r) { (r.*notice)(drawing, &object, arguments...); });
}
