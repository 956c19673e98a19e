/*
 * Keeps an entity in step with the anchor that ties it to other objects. Two paths lead to
 * updateFromAnchor: subClose, after the entity itself was modified, and ownerModified, when it is
 * told of a change to another object. Both stand back during undo and for an erased entity.
 * Unerasing, swapping ids and copying can leave the anchor outdated or pointing at the wrong
 * object, so each of these requests an update, corrects the anchor or releases it.
 */
#include "dbobject/VyreDbGeo.h"

#include "Utils/ModuleText.h"
#include "database/OxDbIdMapping.h"
#include "editor/CommandLine.h"
#include "editor/KivDocument.h"
#include "framework/KivDrawingState.h"
#include "framework/KivSystemTools.h"

// Id of the string that users see as the name of the class.
constexpr std::int32_t placedEntityText = 20686;

VYRE_DEFINE_CLASS(VyreDbGeo_kiv, VyreDbEntity, .creator = oxrxCreate<VyreDbGeo_kiv>, .dxfName = u"VYRE_GEO_KIV",
                  .proxyFlags = VyreProxyFlags::entity, .module = vyreResourceModule, .displayNameId = placedEntityText)
VYRE_DEFINE_CLASS(VyreDbGeo, VyreDbGeo_kiv, .creator = oxrxCreate<VyreDbGeo>, .dxfName = u"VYRE_GEO",
                  .proxyFlags = VyreProxyFlags::entity, .module = vyreResourceModule)

Quarn::ErrorStatus VyreDbGeo_kiv::subClose() {
    const KivDrawingState* const state = KivDrawingState::of(database());
    // While the entity is being cloned, it still refers to the anchor of the original entity. Don't use this anchor
    // until the host has translated the clone's ids.
    if (!impForWrite() || isObjectIdsInFlux()) return VyreEntityLevel::subClose();
    // This comes before the test of anchorsOff, so the anchor is committed even while anchors are
    // off.
    if (!isErased() && !isUndoing()) impForWrite()->anchor().commit(*this);
    if (state && state->anchorsOff) return VyreEntityLevel::subClose();
    // The call is also made without a usable anchor. Its argument is then false, as it is if the
    // entity is only open for read or anchors are suspended.
    if (isModified() && !isUndoing() && !isErased() && isReallyClosing() &&
        impForRead()->anchor().state() < GeoAnchor::State::SwitchedOff)
        updateFromAnchor(isWriteEnabled() && !anchorId().isNull() && !(state && state->anchorsSuspended));
    return VyreEntityLevel::subClose();
}

Quarn::ErrorStatus VyreDbGeo_kiv::subErase(bool erasing) {
    if (const auto status = VyreEntityLevel::subErase(erasing)) return status;
    // ownerModified ignores erased entities, so changes made in the meantime were missed. Catch up
    // after unerasing.
    if (!erasing && !anchorId().isNull()) setUpdatePending(true);
    return Quarn::eOk;
}

Quarn::ErrorStatus VyreDbGeo_kiv::swapReferences(OxDbIdMapping& map) {
    if (const auto status = VyreEntityLevel::swapReferences(map)) return status;
    if (anchorId().isNull()) return Quarn::eOk;
    const SmartObject<KivAnchor> anchor(anchorId(), OxDb::kForWrite);
    if (!anchor && anchor.status() != Quarn::eNotThatKindOfClass) KivSystemTools::reportStatus(anchor.status());
    // The anchor belongs to the entity, so its owner must follow the entity's new id.
    if (anchor && anchor->ownerId() != objectId()) anchor->setOwnerId(objectId());
    auto* const toObjects = oxrxCast<KivObjectAnchor>(anchor.get());
    if (!toObjects) return Quarn::eOk;
    // The entity may have swapped its id with the object that it is anchored to. In this case, that object now has the
    // entity's former id.
    OxDbIdPair place{objectId(), {}};
    // For example, an entity with id A is anchored to B. After the swap the entity is B, so the
    // reference to B would mean the entity itself and is changed to A.
    if (map.compute(place)) toObjects->replaceReference(place.source, place.target);
    if (toObjects->wouldMakeEntityFollowItself(*this)) releaseAnchor();
    return Quarn::eOk;
}

static CString classAndHandle(const OxDbObject& object) {
    return CString(object.isA()->name()) + u" " + object.objectId().handle().text();
}

void VyreDbGeo_kiv::ownerModified(const OxDbObject& owner) {
    if (isErased()) return;
    const KivDrawingState* const state = KivDrawingState::of(owner.database());
    // Undo also restores the location of this entity, so don't compute it here.
    if (isUndoing() || owner.isUndoing() || (state && state->anchorsSuspended)) {
        if (kivPrintsDiagnostics)
            oxutPrintf(u"\nVyreDbGeo_kiv::ownerModified() THIS: %s OWNER: %s, ignoring message because undoing.",
                       classAndHandle(*this), classAndHandle(owner));
        return;
    }
    const accessOxDbObjectForWrite writing(this);
    updateFromAnchor(true);
}

static bool isExploding() {
    const KivDocument* const document = KivAppServices().currentDocument();
    return document && document->isCommandActive(u"EXPLODE");
}

// The clone stays owned by `made` until every step has succeeded, so an early return deletes it
// and leaves `copy` untouched.
Quarn::ErrorStatus VyreDbGeo_kiv::subGetTransformedCopy(const OxGeMatrix3d& matrix, OxDbEntity*& copy) const {
    std::unique_ptr<OxRxObject> made(clone());
    auto* const entity = dynamic_cast<VyreDbGeo_kiv*>(made.get());
    if (!entity) return Quarn::eCopyFailed;

    std::unique_ptr<KivObjectAnchor> anchor;
    // Only EXPLODE gives the copy an anchor of its own, and only if the original is anchored to
    // objects. Otherwise the copy ends up without one.
    if (isExploding() && !anchorId().isNull())
        if (const OpenAnchor own(*this); oxrxCast<KivObjectAnchor>(own.get())) {
            anchor.reset(static_cast<KivObjectAnchor*>(own->makeAnchor()));
            if (!anchor) return Quarn::eCopyFailed;
        }
    // Release the anchor taken over from the original before transforming, so that the
    // transformation acts on a free entity.
    entity->releaseAnchor();
    if (const auto status = entity->transformBy(matrix)) return status;
    if (anchor) {
        // A move or rotation has scale 1 and leaves the anchor's sizes alone; a uniform scale of 2
        // is passed on.
        if (matrix.isScaledOrtho() && std::abs(matrix.scale() - 1) > OxGeContext::gTol.equalPoint())
            anchor->scaleBy(KivScaling(matrix, true));
        // A negative determinant means that the matrix mirrors, for example -1 for a reflection in
        // one plane.
        if (matrix.det() < 0) anchor->mirrored(true, entity, matrix);
        entity->impForWrite()->anchor().hold(std::move(anchor), GeoAnchor::State::SwitchedOff);
    }
    static_cast<void>(made.release());
    copy = entity;
    return Quarn::eOk;
}

Quarn::ErrorStatus VyreDbGeo_kiv::subGetSnapPoints(OxDb::SnapMode mode, OxArray<OxGePoint3d>& points) const {
    if (mode != OxDb::kSnapInsertion) return VyreEntityLevel::subGetSnapPoints(mode, points);
    points.append(location());
    return Quarn::eOk;
}
