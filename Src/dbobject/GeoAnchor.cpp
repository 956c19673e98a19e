#include "dbobject/GeoAnchor.h"

#include "database/GuardedCall.h"
#include "database/OxDbDatabase.h"
#include "editor/CommandLine.h"

// --- opening ---

KivAnchor* GeoAnchor::open() {
    if (state_ == State::ToBeCopied) copyFromOtherEntity();
    switch (state_) {
        case State::Free:
            return KivAnchor::defaultAnchor();
        case State::Held:
            return held_.get();
        case State::InDrawing:
            break;
        default:
            return nullptr;
    }
    OxDbObject* object = nullptr;
    auto status = oxdbOpenObject(object, id_, OxDb::kForRead);
    if (status == Quarn::eWasOpenForUndo) return opened_;
    if (status == Quarn::eWasOpenForWrite) {
        status = oxdbOpenObject(object, id_, OxDb::kForNotify);
        if (status) oxutPrintf(u"\nVyreImpGeo_kiv::openAnchor() %s", quarnErrorStatusText(status));
    }
    if (status) return nullptr;
    opened_ = dynamic_cast<KivAnchor*>(object);
    if (!opened_) object->close();
    return opened_;
}

void GeoAnchor::close() noexcept {
    if (state_ == State::InDrawing && opened_ && !opened_->isUndoing()) quietly([this] { opened_->close(); });
}

// --- adding and removing ---

void GeoAnchor::hold(std::unique_ptr<KivAnchor> anchor, State state) {
    letGo();
    held_ = std::move(anchor);
    state_ = state;
}

void GeoAnchor::letGo() {
    held_.reset();
    opened_ = nullptr;
    id_.setNull();
    state_ = State::Free;
}

void GeoAnchor::returnToCaller() {
    if (OxDbObject* const added = state_ == State::InDrawing ? ObjectStore::objectOf(id_) : nullptr)
        added->database()->removeNewObject(*added);
    static_cast<void>(held_.release());
    letGo();
}

void GeoAnchor::copyFromOtherEntity() {
    std::unique_ptr<KivAnchor> copy;
    // Copy the other entity's anchor even if it has been erased in the meantime, as happens when that entity gets a new
    // anchor.
    if (const SmartObject<OxDbObject> other(id_, OxDb::kForRead, true); other) copy.reset(kivMakeAnchor(*other));
    copy ? hold(std::move(copy)) : letGo();
}

void GeoAnchor::commit(OxDbObject& entity) {
    // The entity was created by exploding a block. Its anchor still refers to objects inside that block, because the
    // host hasn't replaced these references. So remove the anchor.
    if (state_ == State::SwitchedOff && entity.database()) letGo();
    if (state_ == State::ToBeCopied) copyFromOtherEntity();
    if (state_ != State::Held && state_ != State::Translated) return;
    OxDbDatabase* const drawing = entity.database();
    const auto* const toObjects = oxrxCast<KivObjectAnchor>(held_.get());
    if (!drawing || !held_ || (toObjects && toObjects->wouldMakeEntityFollowItself(entity))) return letGo();
    held_->setOwnerId(entity.objectId());
    OxDbObjectId id;
    if (drawing->addOxDbObject(id, held_.get())) return letGo();
    KivAnchor* const added = held_.release();
    id_ = id;
    state_ = State::InDrawing;
    added->close();
}

void GeoAnchor::copyFrom(const GeoAnchor& other) {
    letGo();
    if (other.held_) {
        if (std::unique_ptr<KivAnchor> copy(other.held_->makeAnchor()); copy) hold(std::move(copy), other.state_);
    } else if (other.state_ == State::ToBeCopied || (other.state_ == State::InDrawing && !other.id_.isErased())) {
        id_ = other.id_;
        state_ = State::ToBeCopied;
    }
}

// --- filing ---

// When an entity is copied, the copy must not own the anchor of the original. So the id is then filed as a pointer
// instead of an ownership.
void GeoAnchor::fileId(OxDbDwgFiler* filer, bool withoutAnchor) const {
    const OxDbObjectId id = withoutAnchor ? OxDbObjectId() : OxDbObjectId(id_);
    filer->filerType() == OxDbDwgFiler::kCopyFiler ? filer->writeHardPointerId(id) : filer->writeHardOwnershipId(id);
}

void GeoAnchor::readId(OxDbDwgFiler* filer) {
    const bool isCopy = filer->filerType() == OxDbDwgFiler::kCopyFiler;
    OxDbObjectId id;
    if (isCopy ? filer->readHardPointerId(id) : filer->readHardOwnershipId(id)) return;
    if (id.isNull() || state_ == State::SwitchedOff) return;
    id_ = id;
    state_ = isCopy ? State::ToBeCopied : State::InDrawing;
}

KivObjectAnchor* GeoAnchor::switchedOff() const {
    return state_ == State::SwitchedOff ? oxrxCast<KivObjectAnchor>(held_.get()) : nullptr;
}

void GeoAnchor::writeReferences(OxDbDwgFiler* filer) const {
    if (const KivObjectAnchor* const anchor = switchedOff())
        for (const auto& reference : anchor->references()) filer->writeHardPointerId(reference.first);
}

void GeoAnchor::readReferences(OxDbDwgFiler* filer) {
    KivObjectAnchor* const anchor = switchedOff();
    if (!anchor) return;
    KivReferencePairs references = anchor->references();
    for (auto& reference : references)
        if (filer->readHardPointerId(reference.first) || reference.first.isNull()) return letGo();
    anchor->clearReferences();
    for (const auto& [object, number] : references) anchor->addReference(object, number);
    state_ = State::Translated;
}
