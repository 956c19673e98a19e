/*
 * Creates and closes drawings, and adds objects to them or takes them out again. `addOxDbObject`
 * stores the object, marks it as new and open for write, records the addition for undo and then
 * notifies listeners. `release` reverses these steps and is shared by a failed addition and by
 * `removeNewObject`. The remaining functions look up names, handles and open objects.
 */
#include "database/OxDbDatabase.h"

#include "database/GuardedCall.h"
#include "database/ObjectUndo.h"
#include "database/OxTransactionManager.h"
#include "host/DrawingLife.h"
#include "runtime/HostRuntime.h"

OXRX_DEFINE_MEMBERS(OxDbDatabase)
OXRX_DEFINE_MEMBERS(OxDbDatabaseReactor)

static const HostClasses classes{{u"OxDbDatabase", u"OxRxObject"}, {u"OxDbDatabaseReactor", u"OxRxObject"}};

OxDbDatabase::OxDbDatabase(bool buildDefaultContents, bool)
    : transactions_(std::make_unique<OxTransactionManager>(*this)) {
    try {
        drawingMade(*this);
        if (buildDefaultContents) ::buildDefaultContents(*this);
    } catch (...) {
        // The destructor won't run, but listeners that know the drawing must be notified of its end.
        drawingClosing(*this);
        undoLog_.disable(true);
        throw;
    }
}

OxDbDatabase::~OxDbDatabase() {
    drawingClosing(*this);
    // Deletes the attached drawings while all members of this drawing still exist. Each of them
    // runs this destructor too.
    attached_.clear();
    undoLog_.disable(true);
}

Quarn::ErrorStatus OxDbDatabase::addOxDbObject(OxDbObjectId& id, OxDbObject* object) {
    id.setNull();
    if (!object) return Quarn::eInvalidInput;
    if (!object->objectId().isNull()) return Quarn::eAlreadyInDb;

    // From here on the object is in the store, so any exception below must lead to `release`.
    id = objects_.add(object);
    ObjectState& state = ObjectAccess::state(*object);
    state.writer = state.isNew = true;
    try {
        if (UndoLog* log = undoLog_.recording()) {
            log->add(std::make_unique<AddingRecord>(id, *log));
            state.savedInPiece = log->piece();  // undoing the addition also undoes all later changes of the object
        }
        if (objects_.loader()) return Quarn::eOk;  // no notifications while a file is read
        const ScopedMark notifying(state.notifying);
        ObjectAccess::sendAppended(*object, true);
        reactors_.notify([&](OxDbDatabaseReactor& r) { r.objectAppended(this, object); },
                         [&](OxDbDatabaseReactor& r) { r.objectUnAppended(this, object); });
        return Quarn::eOk;
    } catch (...) {
        release(*object);  // the object belongs to the caller again, as after a failure
        id.setNull();
        throw;
    }
}

// Removes the object even if listeners throw.
void OxDbDatabase::removeNewObject(OxDbObject& object) noexcept {
    if (!objects_.loader()) {  // no notifications while a file is read
        const ScopedMark notifying(ObjectAccess::state(object).notifying);
        // The reactors are told before `release`, while the object still has its id and its place
        // in the drawing.
        reactors_.notify([&](OxDbDatabaseReactor& r) { quietly([&] { r.objectUnAppended(this, &object); }); });
    }
    release(object);
}

void OxDb::RemoveNewObject::operator()(OxDbObject* object) const noexcept {
    // An object that never got into a drawing is only deleted.
    if (OxDbDatabase* const drawing = object->database()) drawing->removeNewObject(*object);
    delete object;
}

void OxDbDatabase::release(OxDbObject& object) noexcept {
    {
        const ScopedMark notifying(ObjectAccess::state(object).notifying);
        for (const auto& follower : objectHooks().followers)
            if (follower.appended) quietly([&] { follower.appended(object, false); });
    }
    // The object leaves the drawing, so undo must not find a record of its addition.
    if (UndoLog* const log = undoLog_.recording()) log->removeAddingRecord(object.objectId());
    ObjectAccess::endUndoFiler(object);
    // Resets only the `ObjectOpening` part of the state, not the rest.
    static_cast<ObjectOpening&>(ObjectAccess::state(object)) = {};
    // The slot remains without an object, so loops over the store, as in `openObjectCount`, must
    // check for null.
    objects_.put(object.objectId(), nullptr);
    // Comes last because the steps above need the id. With a null id, `addOxDbObject` accepts the
    // object again.
    ObjectAccess::id(object).setNull();
}

const char16_t* oxdbOriginalXrefFullPathFor(const OxDbDatabase* database) {
    // The result points into the drawing's own string, so it is valid only until the name changes
    // or the drawing is deleted.
    return database && database->isAttached_ ? database->originalFileName().GetString() : nullptr;
}

Quarn::ErrorStatus OxDbDatabase::getFilename(CString& name) const {
    name = fileName_;
    return name.IsEmpty() ? Quarn::eInvalidInput : Quarn::eOk;
}

Quarn::ErrorStatus OxDbDatabase::getOxDbObjectId(OxDbObjectId& id, bool, const OxDbHandle& handle) const {
    // The second parameter is ignored: an unknown handle fails, and no id is created for it.
    id = objects_.find(handle);
    return id.isNull() ? Quarn::eKeyNotFound : Quarn::eOk;
}

int openObjectCount(const OxDbDatabase* database) {
    int count = 0;
    const ObjectStore& objects = database->objects();
    for (std::size_t i = 0; i < objects.size(); ++i) {
        const OxDbObject* object = ObjectStore::slotOf(objects.idAt(i))->object;
        count += object && ObjectAccess::state(*object).isOpen();
    }
    return count;
}
