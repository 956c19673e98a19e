#include "database/OpenMode.h"

#include "database/GuardedCall.h"
#include "database/ObjectAccess.h"
#include "database/ObjectHooks.h"
#include "database/ObjectStore.h"
#include "database/OxDbEntity.h"
#include "database/OxDbObjectOverrule.h"

namespace {

bool isOnLockedLayer(const OxDbObject& object) {
    const OxDbEntity* const entity = object.asEntity();
    return entity && entity->isOnLockedLayer();
}

// Returns why the object can't be opened in this mode, or `eOk`. The result depends on how the object is already open.
Quarn::ErrorStatus refusal(const OxDbObject& object, OxDb::OpenMode mode) {
    const ObjectState& state = ObjectAccess::state(object);
    if (state.undoing) return Quarn::eWasOpenForUndo;
    if (state.notifying) return mode == OxDb::kForWrite ? Quarn::eBusyNotifying : Quarn::eOk;
    if (state.writer || state.beingRead) return mode == OxDb::kForNotify ? Quarn::eOk : Quarn::eWasOpenForWrite;
    if (mode != OxDb::kForWrite) return Quarn::eOk;
    if (state.notifiers) return Quarn::eWasOpenForWrite;
    if (state.readers) return Quarn::eHeldForRead;
    return isOnLockedLayer(object) ? Quarn::eLayerLocked : Quarn::eOk;
}

// Changes an opening for read or notify into one for write. Fails if there is no such opening.
template <class Count>
Quarn::ErrorStatus upgrade(OxDbObject& object, Count ObjectOpening::*holders) {
    if (object.objectId().isNull()) return Quarn::eOk;
    ObjectState& state = ObjectAccess::state(object);
    if (!(state.*holders)) return state.writer ? Quarn::eWasOpenForWrite : Quarn::eInvalidInput;
    --(state.*holders);
    const Quarn::ErrorStatus status = refusal(object, OxDb::kForWrite);
    if (status)
        ++(state.*holders);
    else
        state.writer = true;
    return status;
}

// Gives write access even if the object is open for read or on a locked layer.
OxDb::AccessChange forceWrite(OxDbObject& object) {
    if (object.isWriteEnabled()) return OxDb::AccessChange::None;
    ObjectState& state = ObjectAccess::state(object);
    // If the object is only notifying listeners, its `subClose` has already run. So close it again after this change.
    const bool wasOpen = state.openers();
    state.writer = true;
    return wasOpen ? OxDb::AccessChange::AddedWriteAccess : OxDb::AccessChange::Opened;
}

void takeBack(OxDbObject& object, OxDb::AccessChange change) {
    ObjectState& state = ObjectAccess::state(object);
    if (change == OxDb::AccessChange::AddedWriteAccess) state.writer = false;
    if (change == OxDb::AccessChange::AddedReadAccess) state.endNewestOpening();
    if (change != OxDb::AccessChange::Opened) return;
    // Ignore exceptions of `subClose`, because this runs in destructors. The object is closed in any case.
    quietly([&] { object.close(); });
}

}  // namespace

ObjectHooks& objectHooks() {
    static ObjectHooks hooks;
    return hooks;
}

Quarn::ErrorStatus oxdbOpenObject(OxDbObject*& object, OxDbObjectId id, OxDb::OpenMode mode, bool openErased) {
    object = nullptr;
    if (id.isNull()) return Quarn::eNullObjectId;
    OxDbObject* found = ObjectStore::objectOf(id);
    if (!found) return Quarn::ePermanentlyErased;
    ObjectState& state = ObjectAccess::state(*found);
    if (state.erased && !openErased) return Quarn::eWasErased;
    if (const Quarn::ErrorStatus status = refusal(*found, mode)) return status;

    state.open(mode);
    // Reverses the opening if the object refuses it or throws an exception.
    struct Opening {
        ~Opening() {
            if (!done) state.endNewestOpening();
        }
        ObjectState& state;
        bool done = false;
    } opening{state};
    auto* overrule = nextOverrule<OxDbObjectOverrule>(*found);
    if (const auto status = overrule ? overrule->open(found, mode) : found->subOpen(mode)) return status;
    opening.done = true;
    object = found;
    return Quarn::eOk;
}

Quarn::ErrorStatus OxDbObject::upgradeOpen() {
    return upgrade(*this, &ObjectOpening::readers);
}

Quarn::ErrorStatus OxDbObject::downgradeOpen() {
    if (id_.isNull()) return Quarn::eOk;
    if (!state_.writer) return Quarn::eInvalidInput;
    state_.writer = false;
    ++state_.readers;
    return Quarn::eOk;
}

Quarn::ErrorStatus OxDbObject::upgradeFromNotify() {
    return upgrade(*this, &ObjectOpening::notifiers);
}

Quarn::ErrorStatus OxDbObject::downgradeToNotify() {
    // An object that is open for both write and notify was usually opened for write first. Its newest opening is then
    // already one for notify, so nothing has to change.
    if (id_.isNull() || state_.notifiers) return Quarn::eOk;
    if (!state_.writer) return Quarn::eInvalidInput;
    state_.writer = false;
    ++state_.notifiers;
    return Quarn::eOk;
}

namespace OxDb {

bool OpenedBase::isA(const OxDbObject& object, const OxRxClass* expected) {
    if (!expected || object.isKindOf(expected)) return true;
    status_ = isProxyClass(object.isA()) ? Quarn::eNotAllowedForThisProxy : Quarn::eWrongObjectType;
    return false;
}

void OpenedBase::close() {
    if (OxDbObject* object = std::exchange(object_, nullptr)) takeBack(*object, change_);
}

void OpenedBase::open(OxDbObjectId id, OpenMode mode, bool openErased, const OxRxClass* expected) {
    status_ = oxdbOpenObject(object_, id, mode, openErased);
    change_ = AccessChange::Opened;
    if (object_ && !isA(*object_, expected)) close();
}

SmartOpen::SmartOpen(OxDbObjectId id, OpenMode mode, bool openErased, const OxRxClass* expected) {
    OxDbObject* object = id.isNull() ? nullptr : ObjectStore::objectOf(id);
    if (!object || (object->isErased() && !openErased) || !ObjectAccess::state(*object).isOpen())
        open(id, mode, openErased, expected);
    else
        serve(*object, mode, expected);
}

SmartOpen::SmartOpen(OxDbObject* object, OpenMode mode, const OxRxClass* expected) {
    if (!object)
        status_ = Quarn::eNullObjectPointer;
    else if (!object->objectId().isNull() && !ObjectAccess::state(*object).isOpen())
        open(object->objectId(), mode, true, expected);
    else
        serve(*object, mode, expected);
}

void SmartOpen::serve(OxDbObject& object, OpenMode mode, const OxRxClass* expected) {
    if (!isA(object, expected)) return;
    if (mode == kForWrite && !object.isWriteEnabled() && isOnLockedLayer(object)) {
        status_ = Quarn::eLayerLocked;
        return;
    }
    status_ = Quarn::eOk;
    object_ = &object;
    if (mode == kForWrite) change_ = forceWrite(object);
    if (mode == kForRead && !object.isReadEnabled()) {
        ObjectAccess::state(object).open(kForRead);
        change_ = AccessChange::AddedReadAccess;
    }
}

}  // namespace OxDb

accessOxDbObjectForWrite::accessOxDbObjectForWrite(OxDbObject* object)
    : object_(object), change_(object ? forceWrite(*object) : OxDb::AccessChange::None) {}

void accessOxDbObjectForWrite::revert() {
    if (object_) takeBack(*object_, std::exchange(change_, OxDb::AccessChange::None));
}
