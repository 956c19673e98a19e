#include "database/OxDbObject.h"

#include "database/ObjectAccess.h"
#include "database/ObjectHooks.h"
#include "database/ObjectUndo.h"
#include "database/OxDbDatabase.h"
#include "database/OxDbNamedEntries.h"
#include "database/OxDbObjectOverrule.h"
#include "filers/DwgPlayer.h"
#include "filers/OxDbDxfFiler.h"
#include "filers/ResbufFiling.h"
#include "runtime/FirstException.h"
#include "runtime/HostRuntime.h"

OXRX_DEFINE_MEMBERS(OxDbObject)

static const HostClasses classes{{u"OxDbObject", u"OxGiDrawable"}};

OxDbObject::OxDbObject() = default;
OxDbObject::~OxDbObject() = default;

bool OxDbObject::isReadEnabled() const {
    return id_.isNull() || state_.readers || state_.notifying || isWriteEnabled();
}

bool OxDbObject::isWriteEnabled() const {
    return id_.isNull() || state_.writer || state_.beingRead || state_.undoing;
}

void OxDbObject::refuseReading() {
    throw OxDbAccessError(Quarn::eInvalidInput);
}

void OxDbObject::assertWriteEnabled(bool autoUndo, bool recordModified) {
    beginChange(recordModified);
    recordUndo(autoUndo);
}

void OxDbObject::beginChange(bool recordModified) {
    if (!isWriteEnabled()) throw OxDbAccessError(state_.readers ? Quarn::eHeldForRead : Quarn::eInvalidInput);
    // There are no notifications if the object is in no drawing, is being read, or is being changed by undo.
    if (!recordModified || !state_.writer || state_.beingRead || state_.undoing) return;
    if (database()->objects().loader()) return;  // reading a drawing doesn't count as a change
    if (!state_.modified) notifyReactors(*this, &OxDbDatabaseReactor::objectOpenedForModify);
    state_.modified = state_.graphicsModified = true;
    if (state_.notifying && state_.closing) ObjectAccess::opened(*this).updatedForListener = true;
}

void OxDbObject::sendModified() {
    const ScopedMark notifying(state_.notifying);
    FirstException thrown;
    for (const auto& follower : objectHooks().followers)
        if (follower.modified) thrown.during([&] { follower.modified(*this); });
    thrown.during([&] { notifyReactors(*this, &OxDbDatabaseReactor::objectModified); });
    thrown.leave();
}

void OxDbObject::sendErased() {
    if (database()->objects().loader()) return;
    const ScopedMark notifying(state_.notifying);
    FirstException thrown;
    for (const auto& follower : objectHooks().followers)
        if (follower.erased) thrown.during([&] { follower.erased(*this, state_.erased); });
    thrown.during([&] { notifyReactors(*this, &OxDbDatabaseReactor::objectErased, state_.erased); });
    thrown.leave();
}

// Ends an opening, even if an exception is thrown.
class OxDbObject::Closing {
public:
    Closing(OxDbObject& object, bool staysOpen) : object_(object), state_(object.state_) {
        state_.closing = true;
        state_.reallyClosing = !staysOpen;
    }
    ~Closing() {
        endOpening();
        if (!isLast()) return;
        state_.modified = state_.graphicsModified = state_.isNew = false;
        if (object_.opened_) object_.opened_.reset();
    }

    void endOpening() {
        if (!state_.closing) return;
        state_.closing = state_.reallyClosing = false;
        state_.endNewestOpening();
    }
    // Returns false if someone may still be changing the object: it is open for write, held by a transaction, or
    // notifying listeners.
    bool isLast() const { return !state_.writer && !state_.inTransaction && !state_.notifying; }

private:
    OxDbObject& object_;
    ObjectState& state_;
};

Quarn::ErrorStatus OxDbObject::runSubClose() {
    auto* overrule = nextOverrule<OxDbObjectOverrule>(*this);
    return overrule ? overrule->close(this) : subClose();
}

Quarn::ErrorStatus OxDbObject::close() {
    if (!state_.openers()) return Quarn::eOk;
    if (state_.closing) {  // `subClose` has opened the object again
        state_.endNewestOpening();
        return Quarn::eOk;
    }
    if (state_.inTransaction && state_.openers() == 1) {
        const ScopedMark closing(state_.closing);
        runSubClose();
        return Quarn::eOk;
    }

    Closing closing(*this, state_.openers() > 1 || state_.inTransaction || state_.notifying);
    const Quarn::ErrorStatus status = runSubClose();
    closing.endOpening();
    if (!state_.modified || !closing.isLast()) return status;
    sendModified();
    // The listeners that were notified first don't know the updated values yet. Notify them only once more, because a
    // listener may change the object each time. Objects that change in response to this second notification aren't
    // notified twice themselves. Otherwise, each object in a chain of followers would double the number of calls.
    static bool isSecond = false;
    if (isSecond || !opened_ || !opened_->updatedForListener) return status;
    const ScopedMark second(isSecond);
    sendModified();
    return status;
}

void OxDbObject::cancel() {
    Closing closing(*this, false);
    subCancel();
}

Quarn::ErrorStatus OxDbObject::erase(bool erasing) {
    if (id_.isNull()) return Quarn::eNoDatabase;
    if (!isWriteEnabled()) return Quarn::eInvalidInput;
    if (state_.erased == erasing || database()->undoLog().erasesByRecords()) return Quarn::eOk;
    if (!erasing && OxDbNamedEntries::hasLostItsName(*this)) return Quarn::eDuplicateKey;
    // The record is added only if `subErase` succeeds, and after all records that `subErase` adds.
    UndoLog* const log = undoRecording();
    auto record = log ? std::make_unique<ErasingRecord>(id_, state_.erased) : nullptr;
    UndoLog::ReservedRecord place(log);
    auto* overrule = nextOverrule<OxDbObjectOverrule>(*this);
    if (const auto status = overrule ? overrule->erase(this, erasing) : subErase(erasing)) return status;
    state_.erased = erasing;
    place.add(std::move(record));
    sendErased();
    return Quarn::eOk;
}

Quarn::ErrorStatus OxDbObject::setOwnerId(OxDbObjectId owner) {
    change(&ObjectAccess::owner, owner);
    return Quarn::eOk;
}

Quarn::ErrorStatus OxDbObject::copyFrom(const OxRxObject* other) {
    const auto* source = oxrxCast<OxDbObject>(other);
    if (!source || !source->isKindOf(isA())) return Quarn::eWrongObjectType;
    assertWriteEnabled();
    DwgRecord fields;
    DwgRecorder out(fields, OxDbDwgFiler::kCopyFiler, source->database());
    if (const auto status = source->dwgOutFields(&out)) return status;
    const ScopedMark beingRead(state_.beingRead);
    DwgPlayer in(fields, OxDbDwgFiler::kCopyFiler, database());
    return dwgInFields(&in);
}

namespace {

// Flags that say which optional fields follow the owner in a record. Usually there are none.
enum BaseField : std::uint8_t { ExtensionDictionary = 1, ExtendedData = 2 };

}  // namespace

Quarn::ErrorStatus OxDbObject::dwgOutFields(OxDbDwgFiler* filer) const {
    std::uint8_t fields = xData_ ? ExtendedData : 0;
    // A copy gets neither the owner nor the extension dictionary of its source.
    if (filer->filerType() != OxDbDwgFiler::kCopyFiler) {
        filer->writeSoftPointerId(owner_);
        if (!extensionDictionary_.isNull()) fields |= ExtensionDictionary;
    }
    Quarn::ErrorStatus status = filer->writeUInt8(fields);
    if (fields & ExtensionDictionary) status = filer->writeHardOwnershipId(extensionDictionary_);
    if (fields & ExtendedData) status = writeResbuf(filer, xData_.get());
    return status;
}

Quarn::ErrorStatus OxDbObject::dwgInFields(OxDbDwgFiler* filer) {
    if (filer->filerType() != OxDbDwgFiler::kCopyFiler) {
        filer->readSoftPointerId(owner_);
        extensionDictionary_.setNull();
    }
    std::uint8_t fields = 0;
    Quarn::ErrorStatus status = filer->readUInt8(fields);
    if (status) return status;
    if (fields & ExtensionDictionary) status = filer->readHardOwnershipId(extensionDictionary_);
    if (fields & ExtendedData || xData_) {
        ResbufChain groups;
        if (fields & ExtendedData) status = readResbuf(filer, groups);
        xData_.reset(groups.release());
    }
    return status;
}

Quarn::ErrorStatus OxDbObject::dxfInFields(OxDbDxfFiler* filer) {
    return filer->filerStatus();
}

Quarn::ErrorStatus OxDbObject::dxfOutFields(OxDbDxfFiler* filer) const {
    return filer->filerStatus();
}
