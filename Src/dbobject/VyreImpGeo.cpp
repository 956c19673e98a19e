/*
 * Keeps the coordinate system of an entity, place_, together with an anchor that may control it.
 * Requests to move or turn the entity are wrapped in a small function and given to throughAnchor,
 * which opens the anchor; through then lets the anchor adjust the place, rejects an invalid result
 * and tells the entity. An anchor is taken over by setAnchor and given up by releaseAnchor, which
 * erases it if the entity owns it. Entities anchored to other objects are registered as followers
 * in the state of the drawing, so that they hear of changes.
 */
#include "dbobject/VyreImpGeo.h"

#include <algorithm>

#include "Utils/ModuleText.h"
#include "database/OxDbAuditInfo.h"
#include "database/OxDbLine.h"
#include "dbobject/VyreDbGeo.h"
#include "framework/KivDrawingState.h"
#include "framework/KivLookups.h"
#include "framework/KivPropertyWriter.h"
#include "host/OxDbHostApplicationServices.h"
#include "runtime/ScopedValue.h"

VYRE_DEFINE_CLASS(VyreImpGeo_kiv, VyreImpEnt, .creator = oxrxCreate<VyreImpGeo_kiv>, .module = vyreResourceModule)
VYRE_DEFINE_CLASS(VyreImpGeo, VyreImpGeo_kiv, .creator = oxrxCreate<VyreImpGeo>, .module = vyreResourceModule)

// --- moving and turning the entity ---

template <class Change>
Quarn::ErrorStatus VyreImpGeo_kiv::through(KivAnchor& anchor, Change&& change, OpenAnchor<VyreImpGeo_kiv>* scope) {
    // The former place is needed twice: to restore it if the result is invalid, and to tell the
    // entity where it came from.
    const KivCoordinateSystem former = place_;
    const auto status = change(anchor);
    // The anchor is applied even if the change reported an error, and its status is returned at
    // the end. updateFromAnchor relies on this call, because its change does nothing.
    anchor.apply(place_);
    if (!place_.isValid()) {
        // The entity keeps its former place and isn't told of a change. The caller gets
        // eInvalidInput in place of the status of the change.
        place_.setRaw(former.origin(), former.xAxis(), former.yAxis(), former.zAxis());
        return Quarn::eInvalidInput;
    }
    if (scope) scope->close();  // `ecsChanged` may remove the anchor
    auto* const entity = dynamic_cast<VyreDbGeo_kiv*>(dbObject());
    // The entity gets the former matrix, while place_ already has the new one, so it can work out
    // the difference.
    if (entity) entity->ecsChanged(former.matrix());
    return status;
}

template <class Change>
Quarn::ErrorStatus VyreImpGeo_kiv::throughAnchor(Change&& change) {
    OpenAnchor anchor(*this);
    // If no anchor can be opened, nothing is changed and the result is still eOk. setEcs can't
    // accept that and handles the case itself.
    return anchor ? through(*anchor, change, &anchor) : Quarn::eOk;
}

bool VyreImpGeo_kiv::isAnchorSuspended() const {
    OxDbDatabase* const drawing = anchorId().database();
    // The drawing of the anchor decides, or the working drawing if the anchor's id belongs to
    // none. An entity whose anchor has no id is never suspended.
    const KivDrawingState* const state = KivDrawingState::of(drawing ? drawing : oxdbWorkingDatabase());
    return !anchorId().isNull() && state && state->anchorsSuspended;
}

Quarn::ErrorStatus VyreImpGeo_kiv::setLocation(const OxGePoint3d& location, bool withoutUndo) {
    const auto change = [&](KivAnchor& anchor) { return anchor.setLocation(location, place_); };
    // The entity has a database object that isn't in a drawing yet. While anchors are suspended,
    // such an entity is placed through the shared default anchor, so its own anchor takes no part.
    const bool isNew = dbObject() && dbObject()->objectId().isNull();
    if (isNew && isAnchorSuspended()) return through(*KivAnchor::defaultAnchor(), change);
    // With withoutUndo set, the link to the owner is null while the change runs. Otherwise it is
    // set to the value it already has.
    const ScopedValue link(place_.ownerLink, withoutUndo ? nullptr : place_.ownerLink);
    return throughAnchor(change);
}

Quarn::ErrorStatus VyreImpGeo_kiv::setDirection(const OxGeVector3d& direction) {
    // The anchor gets a vector of length 1: (0, 3, 4) becomes (0, 0.6, 0.8). setNormal does the
    // same.
    return throughAnchor([&](KivAnchor& anchor) { return anchor.setDirection(direction.normal(), place_); });
}
Quarn::ErrorStatus VyreImpGeo_kiv::setRotation(double angle) {
    return throughAnchor([&](KivAnchor& anchor) { return anchor.setRotation(angle, place_); });
}
Quarn::ErrorStatus VyreImpGeo_kiv::setNormal(const OxGeVector3d& normal) {
    return throughAnchor([&](KivAnchor& anchor) { return anchor.setNormal(normal.normal(), place_); });
}
Quarn::ErrorStatus VyreImpGeo_kiv::adjustAnchor1(double argument) {
    return throughAnchor([&](KivAnchor& anchor) { return anchor.adjust1(argument, place_); });
}
Quarn::ErrorStatus VyreImpGeo_kiv::adjustAnchor2(double argument) {
    return throughAnchor([&](KivAnchor& anchor) { return anchor.adjust2(argument, place_); });
}
Quarn::ErrorStatus VyreImpGeo_kiv::adjustAnchor3(double argument) {
    return throughAnchor([&](KivAnchor& anchor) { return anchor.adjust3(argument, place_); });
}

Quarn::ErrorStatus VyreImpGeo_kiv::setEcs(const OxGeMatrix3d& ecs) {
    const auto change = [&](KivAnchor& anchor) { return anchor.setEcs(ecs, place_); };
    OpenAnchor anchor(*this);
    if (anchor) return through(*anchor, change, &anchor);
    // Without an anchor, the matrix is stored directly, where throughAnchor would leave the place
    // unchanged.
    place_.setMatrix(ecs);
    return Quarn::eOk;
}

Quarn::ErrorStatus VyreImpGeo_kiv::transformBy(const OxGeMatrix3d& matrix) {
    const auto change = [&](KivAnchor& anchor) { return anchor.transformBy(matrix, place_); };
    const auto status = isAnchorSuspended() ? through(*KivAnchor::defaultAnchor(), change) : throughAnchor(change);
    // Moves and rotations have a scale of 1 and end here, as do factors that differ from 1 by no
    // more than the tolerance. A factor of 2 or 0.5 goes on to applyScaling.
    const bool isScaling = matrix.isScaledOrtho() && std::abs(matrix.scale() - 1) > OxGeContext::gTol.equalPoint();
    // An error from the move is returned first, so the sizes are scaled only if the entity has
    // been placed. KivScaling is also told whether the anchor's object takes part in the
    // operation.
    return status || !isScaling ? status : applyScaling(KivScaling(matrix, movesWithReference()));
}

// Returns whether the running operation also moves or copies the object that the entity is anchored to.
bool VyreImpGeo_kiv::movesWithReference() {
    const KivDrawingState* const state = KivDrawingState::of(database());
    const OpenAnchor anchor(*this);
    const auto* const toObjects = oxrxCast<KivObjectAnchor>(anchor.get());
    if (!state || !toObjects || toObjects->references().empty()) return false;
    // Only the first reference is looked up, even if the anchor refers to several objects.
    const OxDbObjectId reference = toObjects->references().front().first;
    return state->moved.contains(reference) || state->copied.contains(reference);
}

Quarn::ErrorStatus VyreImpGeo_kiv::applyScaling(const KivScaling& scaling) {
    if (const auto status = VyreImpEnt::applyScaling(scaling)) return status;
    return throughAnchor([&](KivAnchor& anchor) {
        // Only an anchor to objects has values to scale. For other anchors this step does nothing,
        // but through still applies the anchor to the place.
        if (auto* const toObjects = oxrxCast<KivObjectAnchor>(&anchor)) toObjects->scaleBy(scaling);
        return Quarn::eOk;
    });
}

void VyreImpGeo_kiv::updateFromAnchor(bool force) {
    if (!force && !place_.updatePending) return;
    // The flag is cleared before the work starts, so a nested call without force returns at once
    // instead of starting the update again.
    place_.updatePending = false;
    throughAnchor([](KivAnchor&) { return Quarn::eOk; });
}

void VyreImpGeo_kiv::setUpdatePending(bool pending) {
    assertWriteEnabled();
    place_.updatePending = pending;
}

// --- the anchor ---

Quarn::ErrorStatus VyreImpGeo_kiv::setAnchor(KivAnchor* anchor) {
    // The entity takes ownership only when it holds the anchor further down. If an error is
    // returned by one of the checks, the anchor still belongs to the caller.
    if (!anchor) return Quarn::eNullEntityPointer;
    if (anchor_.holds(anchor)) return Quarn::eOk;
    // An anchor that is already in a drawing, or the default anchor that entities share, can't
    // become the property of this entity.
    if (!anchor->objectId().isNull() || anchor == KivAnchor::defaultAnchor()) return Quarn::eInvalidInput;
    const auto* const toObjects = oxrxCast<KivObjectAnchor>(anchor);
    // An entity that followed itself would start a new update with each of its own changes.
    if (toObjects && dbObject() && toObjects->wouldMakeEntityFollowItself(*dbObject())) return Quarn::eInvalidInput;
    // The former anchor is released only after all the checks, so a refused anchor leaves the
    // present one in place.
    releaseAnchor();
    anchor_.hold(std::unique_ptr<KivAnchor>(anchor));
    // The place still comes from the former anchor. It is brought up to date by the next
    // updateFromAnchor.
    place_.updatePending = true;
    // Add the anchor to the drawing now, so that it belongs to the running transaction. If the entity is being cloned,
    // wait until the host has translated its ids.
    if (database() && !dbObject()->isObjectIdsInFlux()) anchor_.finishOrReturn([&] { anchor_.commit(*dbObject()); });
    return Quarn::eOk;
}

Quarn::ErrorStatus VyreImpGeo_kiv::attachAnchor(KivAnchor* anchor) {
    KivDrawingState* const state = KivDrawingState::of(database());
    // Followers are registered in the drawing's state, so without one the call fails before the
    // present anchor is touched.
    if (!state) return Quarn::eInvalidInput;
    if (const auto status = setAnchor(anchor)) return status;
    const auto* const toObjects = oxrxCast<KivObjectAnchor>(anchor);
    // An anchor without references has nothing to follow. The place is then left pending, as
    // setAnchor marked it.
    if (!toObjects || toObjects->references().empty()) return Quarn::eOk;
    anchor_.finishOrReturn([&] {
        collectReferences(toObjects->references());
        state->followers.registerReferences(dbObject()->objectId(), toObjects->referredObjects());
        // Forced, so that the place is computed now. This also clears the pending flag that
        // setAnchor set.
        updateFromAnchor(true);
    });
    return Quarn::eOk;
}

void VyreImpGeo_kiv::releaseAnchor() {
    assertWriteEnabled();
    if (anchor_.state() == GeoAnchor::State::InDrawing && dbObject()) {
        const SmartObject<KivAnchor> own(anchor_.id(), OxDb::kForWrite);
        // The anchor is erased only if this entity is its owner. An anchor with another owner
        // stays in the drawing, and the entity just lets go of it.
        if (own && own->ownerId() == dbObject()->objectId()) own->erase();
    }
    anchor_.letGo();
}

Quarn::ErrorStatus VyreImpGeo_kiv::referencesChanged(const KivReferenceNotice& notice) {
    if (anchor_.state() == GeoAnchor::State::SwitchedOff) return Quarn::eOk;
    // In this state the notice isn't passed on, neither to the anchor nor to the base class.
    if (anchor_.state() == GeoAnchor::State::Translated) return Quarn::eNotImplementedYet;
    const OpenAnchor anchor(*this);
    // There are three cases. An open anchor gets the notice, unless it is undoing, when it is left
    // alone. If no anchor can be opened, there is nothing left to follow with, so the entity is
    // removed from the followers. The base class gets the notice in each case.
    if (anchor && !anchor->isUndoing())
        anchor->notify(notice);
    else if (KivDrawingState* const state = anchor ? nullptr : KivDrawingState::of(database()))
        state->followers.unregister(dbObject()->objectId());
    return VyreImpEnt::referencesChanged(notice);
}

// --- checks ---

Quarn::ErrorStatus VyreImpGeo_kiv::repair(int& repaired, bool strict) {
    if (const auto status = VyreImpEnt::repair(repaired, strict)) return status;
    auto* const entity = dynamic_cast<VyreDbGeo_kiv*>(dbObject());
    if (!entity) return Quarn::eInvalidFix;
    // The check is a function of its own so that the anchor is closed again before releaseAnchor
    // opens it for writing.
    const auto isBroken = [&] {
        const OpenAnchor anchor(*this);
        const auto* const toObjects = oxrxCast<KivObjectAnchor>(anchor.get());
        if (!toObjects) return false;
        const KivReferencePairs& references = toObjects->references();
        // A strict check also rejects an anchor that refers to nothing, and ids that don't lead to
        // an entity. Otherwise only a null id counts as broken.
        if (strict && references.empty()) return true;
        return std::ranges::any_of(references, [&](const auto& reference) {
            return strict ? kivValidateId(reference.first, OxDbEntity::desc()) != Quarn::eOk : reference.first.isNull();
        });
    };
    if (!isBroken()) return Quarn::eOk;
    // releaseAnchor asserts write access, so the entity must be opened for writing first. This is
    // left until a repair is really needed.
    const accessOxDbObjectForWrite writing(entity);
    releaseAnchor();
    ++repaired;
    return Quarn::eOk;
}

// Audits the anchor. Registers the entity again as a follower of the objects that it is anchored to, so that it is
// notified when these objects change. If this fails, the anchor is removed.
Quarn::ErrorStatus VyreImpGeo_kiv::audit(OxDbAuditInfo* info) {
    if (const auto status = VyreImpEnt::audit(info)) return status;
    auto* const entity = dynamic_cast<VyreDbGeo_kiv*>(dbObject());
    if (!entity || !info) return Quarn::eOk;
    std::vector<OxDbObjectId> followed;
    {
        // The block closes the anchor before the entity is registered and the anchor is possibly
        // released.
        const OpenAnchor anchor(*this);
        if (!anchor || anchor.get() == KivAnchor::defaultAnchor()) return Quarn::eOk;
        // The anchor is opened for writing only if errors are to be fixed and it is in a drawing.
        const bool fixes = info->fixErrors() && !anchor->objectId().isNull();
        const SmartObject<KivAnchor> checked(anchor.get(), fixes ? OxDb::kForWrite : OxDb::kForRead);
        if (checked) checked->audit(info);
        if (const auto* const toObjects = oxrxCast<KivObjectAnchor>(anchor.get()))
            followed = toObjects->referredObjects();
    }
    // Objects that can't be opened as entities are left out. If none remains, there is nothing to
    // register and the anchor is kept.
    std::erase_if(followed, [](OxDbObjectId id) { return !SmartObject<OxDbEntity>(id); });
    KivDrawingState* const state = KivDrawingState::of(database());
    if (followed.empty() || !state) return Quarn::eOk;
    auto status = state->followers.registerReferences(entity->objectId(), followed);
    // Registration can succeed and the entity still end up following itself through other objects.
    // Both failures are handled alike below.
    if (!status && state->followers.wouldFollowItself(entity->objectId(), followed)) status = Quarn::eInvalidInput;
    if (!status) return Quarn::eOk;
    // String 20462 is "%1!s!: the object can't be anchored to the object it refers to."
    info->printError(entity, vyreFormattedText(20462, entity->classNameText(entity->isA())),
                     quarnErrorStatusText(status), {});
    info->errorsFound(1);
    // The error is counted as found in either case, but the anchor is removed only if the audit
    // may fix errors.
    if (!info->fixErrors()) return Quarn::eOk;
    const accessOxDbObjectForWrite writing(entity);
    releaseAnchor();
    info->errorsFixed(1);
    return Quarn::eOk;
}

void VyreImpGeo_kiv::list(KivPropertyWriter& writer) const {
    VyreImpEnt::list(writer);
    writer.writePoint(vyreText(21043), location());  // "Location"
    writer.writeReal(vyreText(21045), rotation());   // "Rotation"
    writer.writeVector(vyreText(21044), normal());   // "Normal"
    if (const OpenAnchor anchor(*this); anchor) anchor->list(writer);
}

OxDbLine* VyreImpGeo_kiv::normalLine() const {
    // The line runs from the location to the tip of the normal. It is allocated here and isn't
    // added to a drawing, so the caller owns it.
    return new OxDbLine(location(), location() + normal());
}

// --- copying and filing ---

Quarn::ErrorStatus VyreImpGeo_kiv::copyFrom(const OxRxObject* other) {
    // Copying onto itself must stop here, because releaseAnchor below would give up the anchor
    // that is then copied.
    if (other == this) return Quarn::eOk;
    VyreImpEnt::copyFrom(other);
    const auto* const source = dynamic_cast<const VyreImpGeo_kiv*>(other);
    if (!source) return Quarn::eInvalidInput;
    const KivCoordinateSystem& place = source->place_;
    place_.setRaw(place.origin(), place.xAxis(), place.yAxis(), place.zAxis());
    // If both entities have the same anchor, the source is a backup of this entity. In this case, keep the anchor.
    if (!anchorId().isNull() && anchorId() == source->anchorId()) return Quarn::eOk;
    // Gives up the present anchor first, and erases it if this entity owns it, so that it isn't
    // left in the drawing without a user.
    releaseAnchor();
    anchor_.copyFrom(source->anchor_);
    return Quarn::eOk;
}

Quarn::ErrorStatus VyreImpGeo_kiv::dwgOutFieldsVersioned(OxDbDwgFiler* filer, int version) const {
    if (const auto status = VyreImpEnt::dwgOutFieldsVersioned(filer, version)) return status;
    // The origin, the three axes and then the anchor must be written in the order in which
    // dwgInFieldsVersioned reads them.
    filer->writePoint3d(place_.origin());
    for (const OxGeVector3d& axis : {place_.xAxis(), place_.yAxis(), place_.zAxis()}) filer->writeVector3d(axis);
    const KivDrawingState* const state = KivDrawingState::of(database());
    // Matters only for deep clones: the followers know whether a clone of this entity loses its
    // anchor, and fileId is told the answer.
    const bool staysBehind = filer->filerType() == OxDbDwgFiler::kDeepCloneFiler && state && dbObject() &&
                             state->followers.losesAnchorInClones(dbObject()->objectId());
    anchor_.fileId(filer, staysBehind);
    // References are written only while ids are translated. The reading side has the same
    // condition, and the two must stay alike or the filer gets out of step.
    if (filer->filerType() == OxDbDwgFiler::kIdXlateFiler) anchor_.writeReferences(filer);
    return filer->filerStatus();
}

Quarn::ErrorStatus VyreImpGeo_kiv::dwgInFieldsVersioned(OxDbDwgFiler* filer, int version) {
    const KivFilingScope scope(filer, this, VyreImpGeo_kiv::desc());
    if (const auto status = VyreImpEnt::dwgInFieldsVersioned(filer, version)) return status;
    // The anchor is let go but not erased, unlike in releaseAnchor, because the id read below
    // replaces it. An anchor that is switched off keeps that state.
    if (anchor_.state() != GeoAnchor::State::SwitchedOff) anchor_.letGo();

    OxGePoint3d origin;
    OxGeVector3d axes[3];
    filer->readPoint3d(origin);
    for (OxGeVector3d& axis : axes) filer->readVector3d(axis);
    // Checked before the values are used, so a failed read leaves the former place untouched.
    if (const auto status = filer->filerStatus()) return status;
    // One axis of zero length is enough to replace all three, since a mixture of read and standard
    // axes might not form a usable system. The origin is kept.
    if (std::ranges::any_of(axes, [](const OxGeVector3d& axis) { return axis.isZeroLength(); })) {
        axes[0] = OxGeVector3d::kXAxis;
        axes[1] = OxGeVector3d::kYAxis;
        axes[2] = OxGeVector3d::kZAxis;
    }
    place_.setRaw(origin, axes[0], axes[1], axes[2]);

    anchor_.readId(filer);
    if (filer->filerType() == OxDbDwgFiler::kIdXlateFiler) anchor_.readReferences(filer);
    return filer->filerStatus();
}

Quarn::ErrorStatus VyreImpGeo::dwgInFieldsVersioned(OxDbDwgFiler* filer, int version) {
    const KivFilingScope scope(filer, this, VyreImpGeo::desc());
    return VyreImpGeo_kiv::dwgInFieldsVersioned(filer, version);
}

Quarn::ErrorStatus VyreImpGeo::dxfInFieldsVersioned(OxDbDxfFiler* filer, int version) {
    // Only DXF files are refused. Other DXF filers continue to the base class, and
    // dxfOutFieldsVersioned makes the same distinction.
    if (const auto status = vyreRefuseDxfFile(filer)) return status;
    return VyreImpGeo_kiv::dxfInFieldsVersioned(filer, version);
}

Quarn::ErrorStatus VyreImpGeo::dxfOutFieldsVersioned(OxDbDxfFiler* filer, int version) const {
    if (filer->filerType() == OxDbDxfFiler::kFileFiler) return Quarn::eNotImplementedYet;
    return VyreImpGeo_kiv::dxfOutFieldsVersioned(filer, version);
}
