#include "dbobject/VyreDbEntity.h"

#include "Utils/CommandState.h"
#include "Utils/ModuleText.h"
#include "attributes/GeneralAttributes.h"
#include "attributes/ObjectAttributeBin.h"
#include "attributes/VyreAttributeBucket.h"
#include "database/OxDbBlockReference.h"
#include "database/OxDbDatabase.h"
#include "database/OxDbIdMapping.h"
#include "database/OxDbSymbolTable.h"
#include "dbobject/base/PartialUndo.h"
#include "dbobject/base/TypedOpen.h"
#include "docmanagement/base/StovraSlots.h"
#include "filers/DwgIdCollector.h"
#include "frame/base/VyreBaseServices.h"
#include "frame/base/VyreBaseTransactionReactor.h"
#include "frame/base/VyreDbChangeInformation.h"
#include "framework/KivDrawingState.h"
#include "framework/KivExplode.h"
#include "runtime/ScopedValue.h"
#include "settings/base/DrawingSettings.h"
#include "settings/base/SettingIds.h"
#include "settings/tree/VyreDbTreeNode.h"

VYRE_DEFINE_CLASS(VyreDbEntity, KivDbEntity, .creator = oxrxCreate<VyreDbEntity>, .dxfName = u"VYRE_ENTITY",
                  .proxyFlags = VyreProxyFlags::entity, .module = vyreResourceModule)
template class VyreVersionedFrame<VyreDbEntity, KivDbEntity>;

VyreDbEntity::VyreDbEntity(bool noImplementation) : VyreTypedOpen(true) {
    if (noImplementation) return;
    attach(new VyreImpEnt);
}

VyreDbEntity::~VyreDbEntity() = default;

OxDbDatabase* VyreDbEntity::databaseOrWorking() const {
    OxDbDatabase* const own = database();
    return own ? own : VyreAttributeBin::database();
}

CString VyreDbEntity::getBaseClassName() const {
    return VyreDbEntity::desc()->name();
}

// --- filing; the entity's data are filed by its implementation (VyreImpEnt), whose record comes first ---

Quarn::ErrorStatus VyreDbEntity::dwgInFields(OxDbDwgFiler* filer) {
    // A constructor may have requested an update because it has set default values. Cancel this update, because the
    // file's values now replace the default values.
    if (filer->filerType() == OxDbDwgFiler::kFileFiler) updateRequested_ = false;
    return VyreTypedOpen::dwgInFields(filer);
}

Quarn::ErrorStatus VyreDbEntity::dwgInFieldsVersioned(OxDbDwgFiler* filer, int) {
    return filer->filerStatus();
}
Quarn::ErrorStatus VyreDbEntity::dwgOutFieldsVersioned(OxDbDwgFiler* filer, int) const {
    return filer->filerStatus();
}
Quarn::ErrorStatus VyreDbEntity::dxfInFieldsVersioned(OxDbDxfFiler*, int) {
    return Quarn::eNotImplementedYet;
}
Quarn::ErrorStatus VyreDbEntity::dxfOutFieldsVersioned(OxDbDxfFiler* filer, int) const {
    return filer->filerStatus();
}

Quarn::ErrorStatus VyreDbEntity::applyPartialUndo(OxDbDwgFiler* filer, OxRxClass* recorder) {
    // If the class that wrote the undo record is a class of the product, the object that contains the entity's data
    // restores the field.
    if (!recorder || !recorder->isDerivedFrom(VyreDbEntity::desc()))
        return KivDbEntity::applyPartialUndo(filer, recorder);
    return impForWrite()->applyPartialUndo(filer, recorder);
}

void VyreDbEntity::recordUndoClass() {
    VyreDbChangeInformation::recordChange(this, VyreDbChangeInformation::kNothing, false, true);
    if (OxDbDwgFiler* const filer = getUndoFilerForPartialUndo(this)) filer->writeAddress(isA());
}

// --- drawing and exploding ---

void VyreDbEntity::subViewportDraw(OxGiViewportDraw* draw) {
    if (draw) setViewportKey(impForRead()->viewportKeyOf(*draw));
    KivDbEntity::subViewportDraw(draw);
}

Quarn::ErrorStatus VyreDbEntity::subExplode(OxArray<void*>& entities) const {
    OxDbDatabase* const drawing = databaseOrWorking();
    if (!KivExplodeContext::of(drawing)) return Quarn::eCannotExplodeEntity;
    const int former = entities.length();
    VyreBaseServices* const services = getVyreBaseServices();
    KivExplodeRequest request(entities);
    request.withRepresentations = !services || services->getDrawingSwitch(drawing);
    request.setSource(this);
    request.setTarget(this);
    // If the entity was drawn by its display representations, everything is already in its final position.
    if (!request.withRepresentations) request.setTransform(explodeTransform());
    const auto status = request.run();
    request.finish();
    if (request.withRepresentations) return status;
    // Besides `explodeTransform`, the entity can specify a further transformation for block references.
    for (int i = former; i < entities.length(); ++i)
        if (auto* const block = dynamic_cast<OxDbBlockReference*>(static_cast<OxDbEntity*>(entities[i])))
            block->transformBy(blockTransform());
    return status;
}

// --- erasing ---

std::int32_t VyreDbEntity::confirmDeleteHook(OxDbObject* object) {
    return stovraDeleteHook.orElse(0, object);
}

Quarn::ErrorStatus VyreDbEntity::swapReferences(OxDbIdMapping& map) {
    if (const auto status = KivDbEntity::swapReferences(map)) return status;
    OxDbIdPair place{objectId(), {}};
    map.compute(place);
    DwgIdCollector filed;
    dwgOutFields(&filed);
    for (const auto* const ids : {&filed.hardOwnershipIds, &filed.softOwnershipIds})
        for (const OxDbObjectId id : *ids) {
            const SmartObject<OxDbObject> owned(id);
            if (!owned || owned->ownerId() != place.target) continue;
            const accessOxDbObjectForWrite writing(owned.get());  // works even on a locked layer
            owned->setOwnerId(objectId());
        }
    return Quarn::eOk;
}

Quarn::ErrorStatus VyreDbEntity::subErase(bool erasing) {
    if (const auto status = KivDbEntity::subErase(erasing)) return status;
    VyreDbTreeNode::childErased(getParentId());
    const bool isReference = isDataReference();
    if (erasing && !isReference && checksDocumentManagementOnErase() && warnIfDocumentManagedSource())
        return Quarn::eNotApplicable;
    if (!impForWrite()) return Quarn::eOk;
    if (const auto status = impForWrite()->onErase(erasing)) return status;
    erasing ? unsubscribeFromDrawingSettings() : subscribeToDrawingSettings();
    if (isReference) notifyDataReferenceChanged(erasing);
    return Quarn::eOk;
}

Quarn::ErrorStatus VyreDbEntity::eraseOnLockedLayer() {
    // The entity may only be open for notify. Its layer can't be read then, so also open the entity for read.
    const OxDbObjectId id = SmartObject<VyreDbEntity>(this)->layerId();
    if (id.isNull()) return Quarn::eOk;
    if (!id.isKindOf(OxDbLayerTableRecord::desc())) return Quarn::eNotThatKindOfClass;
    const SmartObject<OxDbLayerTableRecord> layer(id, OxDb::kForWrite);
    if (!layer) return layer.status();
    struct Unlocked {
        explicit Unlocked(OxDbLayerTableRecord& layer) : layer(layer) { layer.setIsLocked(false); }
        ~Unlocked() { layer.setIsLocked(true); }
        OxDbLayerTableRecord& layer;
    } const unlocked(*layer);
    const accessOxDbObjectForWrite access(this);
    return erase();
}

// --- updates when the entity is closed ---

void VyreDbEntity::markModified() {
    KivDbEntity::markModified();
    if (updateRequested_) return;
    updateRequested_ = true;
    OxDbDatabase* const drawing = objectId().database();
    const UndoLog* const log = drawing ? drawing->undoLog().recording() : nullptr;
    requestedAt_ = log ? log->position() : 0;
}

Quarn::ErrorStatus VyreDbEntity::subClose() {
    const auto status = KivDbEntity::subClose();
    if (isNewObject() && impForWrite() && impForWrite()->attributes())
        // Attributes that were set before the entity was added to the drawing don't belong to the drawing yet.
        impForWrite()->attributes()->enterDrawing(database());
    if (!status && updateRequested_) {
        // If the entity was changed while it was open, it always needs the update: some of the changes may remain.
        if (!isModified()) cancelReversedUpdate();
        runPendingUpdate();
    }
    return status;
}

// Cancels the pending update if undo or an aborted transaction has reversed the change that requested it. Earlier
// changes and changes without an undo record remain, so they still need the update.
void VyreDbEntity::cancelReversedUpdate() {
    const UndoLog& log = objectId().database()->undoLog();
    if (!log.isReplaying() && requestedAt_ > log.position()) updateRequested_ = false;
}

// Called if the transaction that held the entity is aborted.
Quarn::ErrorStatus VyreDbEntity::subCancel() {
    cancelReversedUpdate();
    return KivDbEntity::subCancel();
}

// Returns whether to postpone the update of an entity. This is the case if the running operation will close the entity
// once more.
static bool mustPostponeUpdate(OxDbDatabase* drawing) {
    if (const KivDrawingState* const state = KivDrawingState::of(drawing)) {
        if (state->updatesOff) return true;
        static constexpr const char16_t* pasting[] = {u"PASTECLIP"};
        if (state->cloning && !state->anchorsOff && isCurrentCommandIn(pasting)) return true;
    }
    return false;
}

// If a transaction of the drawing is ending, returns an object that can call functions after the transaction has ended.
// Otherwise, returns null.
static VyreBaseTransactionReactor* finishingTransactions(OxDbDatabase* drawing) {
    const OxTransactionManager* const manager = drawing ? drawing->transactionManager() : nullptr;
    if (!manager || !manager->numActiveTransactions()) return nullptr;
    VyreBaseServices* const services = getVyreBaseServices();
    auto* const transactions = services ? services->getDatabaseDataObject(drawing) : nullptr;
    return transactions && transactions->isFinishing() ? transactions : nullptr;
}

void VyreDbEntity::runPendingUpdate() {
    if (!updateRequested_ || updateRunning_ || isErased() || mustPostponeUpdate(database())) return;
    if (auto* const transactions = finishingTransactions(database())) {
        // If the transaction is being aborted, the change that requested the update is reversed, so no update is
        // needed. If the outermost transaction is ending, run the update after its end.
        if (transactions->isOutermostEnding())
            transactions->runAfterEnd([id = objectId()] {
                if (const SmartObject<VyreDbEntity> entity(id); entity) entity->runPendingUpdate();
            });
        return;
    }
    const ScopedMark running(updateRunning_);
    const accessOxDbObjectForWrite access(this);  // the entity may only be open for read
    updateImplementation();
    updateRequested_ = false;
}

// --- links to other objects ---

OxDbObjectId VyreDbEntity::getLinkedObjectId() const {
    assertReadEnabled();
    return {};
}

Quarn::ErrorStatus VyreDbEntity::setLinkedObjectId(OxDbObjectId) {
    assertWriteEnabled();
    return Quarn::eInvalidInput;
}

bool VyreDbEntity::hasParentEntity() const {
    assertReadEnabled();
    return impForRead()->hasParentEntity();
}

OxDbObjectId VyreDbEntity::parentEntityId() const {
    return hasParentEntity() ? impForRead()->parentEntityId() : OxDbObjectId();
}

static constexpr std::uint32_t drawingSettings[] = {kSettingsDrawingScale, kSettingsDrawingUnit,
                                                    kSettingsScaleOnInsert};

template <class Call>
static void withDrawingSettings(const VyreDbEntity& entity, Call&& call) {
    if (entity.objectId().isNull()) return;
    // A class may have its own settings for displaying values. If these contain no scale or unit, the drawing's scale
    // or unit is used. So watch both.
    const OxDbObjectId common = getAmbientSettingsNodeId(entity.database()), own = entity.getDrawingSettings();
    for (const OxDbObjectId node : {common, own == common ? OxDbObjectId() : own}) {
        if (node.isNull() || node.database() != entity.database()) continue;
        const SmartObject<OxDbObject> opened(node);
        if (IVyreAttributeBin* const settings = vyreGetAttributeBin(opened.get()))
            for (const std::uint32_t id : drawingSettings) call(*settings, id);
    }
}

void VyreDbEntity::subscribeToDrawingSettings() {
    withDrawingSettings(*this, [&](IVyreAttributeBin& settings, auto id) { settings.addWatcher(id, objectId()); });
}

void VyreDbEntity::unsubscribeFromDrawingSettings() {
    withDrawingSettings(*this, [&](IVyreAttributeBin& settings, auto id) { settings.removeWatcher(id, objectId()); });
}

// --- functions that only call the object that contains the entity's data ---

Quarn::ErrorStatus VyreDbEntity::copyProjectDataFrom(VyreDbEntity* other) {
    if (!other || !other->impForWrite()) return Quarn::eCopyFailed;
    return impForWrite()->copyProjectDataFrom(*other->impForWrite());
}

bool VyreDbEntity::computeFingerprint(std::int32_t property, std::uint64_t& fingerprint) const {
    assertReadEnabled();
    return impForRead()->computeFingerprint(property, fingerprint);
}

std::int64_t VyreDbEntity::viewportKey(const KivStreamQuarn* stream) const {
    return impForRead()->viewportKey(stream);
}

Quarn::ErrorStatus VyreDbEntity::getStyleIds(OxArray<OxDbObjectId>& ids, void* first, void* second,
                                             const OxRxClass* style, const VyreAtom& key) const {
    return impForRead()->getReferencedStyleIds(ids, first, second, style, key);
}

Quarn::ErrorStatus VyreDbEntity::getOffset(std::uint32_t id, OxGeVector3d& offset, bool& flag) const {
    return impForRead()->getOffset(id, offset, flag);
}

Quarn::ErrorStatus VyreDbEntity::setOffset(std::uint32_t id, const OxGeVector3d& offset, bool flag) {
    return impForWrite()->setOffset(id, offset, flag);
}

Quarn::ErrorStatus VyreDbEntity::applyDataSourceMapping(OxDbObjectId mapping) {
    assertWriteEnabled();
    return impForWrite()->applyDataSourceMapping(mapping);
}

void VyreDbEntity::commandEndedUpdate(const std::uint64_t& context, std::uint64_t value) {
    impForWrite()->commandEndedUpdate(context, value);
}
