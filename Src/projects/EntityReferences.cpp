#include "Utils/messages/DrawingFileNames.h"
#include "attributes/GeneralAttributes.h"
#include "database/OxDbDatabase.h"
#include "dbobject/VyreDbEntity.h"
#include "docmanagement/VyreStovraManager.h"
#include "frame/base/DrawingFileTime.h"
#include "frame/base/VyreBaseServices.h"
#include "frame/base/VyreDatabaseDataVyreBase.h"
#include "projects/DataShortcutCheckers.h"
#include "projects/PublishedValue.h"
#include "projects/ReferenceFingerprints.h"
#include "projects/VyreObjectAccess.h"
#include "projects/VyreProjectData.h"
#include "references/VyreDependentFile.h"

// Functions of entities for data references. A data reference is an entity that shows an object of another drawing,
// which is called its source.
//
// The reference's key stores the time at which the source drawing's file was last written when the data were copied.
// The reference is up to date as long as the file still has this time.

// --- published data of the source ---

VyreDataShortcutValue* callResolverForValue(const VyreDataShortcutKey& key, const VyreDbEntity* entity) {
    if (!DatabaseHooks::hasDatabaseResolverHook()) return nullptr;
    return DatabaseHooks::callDatabaseResolverHook(key, entity ? entity->getAtom(kGeneralName).name(true) : nullptr);
}

VyreDataShortcutValue* findPublishedValue(const VyreDataShortcutKey& key, const VyreDbEntity* entity,
                                          VyreDataShortcuts* shortcuts, bool create) {
    if (VyreDataShortcutValue* const value = callResolverForValue(key, entity)) return value;
    return shortcuts ? shortcuts->findValue(key, create) : nullptr;
}

static VyreDataShortcutValue* findPublishedValue(const VyreDbEntity& entity) {
    return findPublishedValue(*entity.dataShortcutKey(), &entity,
                              VyreDataShortcuts::getDataShortcuts(entity.databaseOrWorking()), false);
}

// --- keys ---

void VyreImpEnt::registerDataReference(bool remove) const {
    const OxDbObjectId id = dbObject() ? dbObject()->objectId() : OxDbObjectId();
    if (id.isNull() || !shortcutKey_) return;
    DrawingReferences* const references = DrawingReferences::of(id.database());
    if (!references) return;
    const bool isReference = !remove && isDataReference();
    if (const std::pair entry(shortcutKey_->handle, id); isReference)
        references->bySource.insert(entry);
    else
        references->bySource.erase(entry);
    if (skipsReferenceRegistration()) return;
    FileTimeCache::removeFileTime(id.value());  // stored for a former key or a former object with this id
    if (isReference) return references->project.setDataShortcutKey(id, *shortcutKey_);
    references->project.removeDataShortcutKey(id);
}

void VyreImpEnt::notifyObjectAccess() const {
    const OxDbObjectId id = dbObject() ? dbObject()->objectId() : OxDbObjectId();
    if (skipsReferenceRegistration() || !VyreDatabaseDataVyreBase::of(id.database())) return;
    if (!isDataReference())
        DatabaseHooks::callObjectAccessHook(id, true, {});
    else if (shortcutKey_)
        DatabaseHooks::callObjectAccessHook(id, false, shortcutKey_->getSourceFileName());
}

Quarn::ErrorStatus VyreImpEnt::onErase(bool erasing) {
    registerDataReference(erasing);
    if (erasing && isDataReference() && dbObject())
        if (DrawingReferences* const references = DrawingReferences::of(dbObject()->database()))
            references->project.referenceErased(dbObject()->objectId());
    return Quarn::eOk;
}

void VyreDbEntity::notifyDataReferenceChanged(bool removed) {
    const VyreDataShortcutKey* const key = dataShortcutKey();
    if (key && !objectId().isNull() && VyreDatabaseDataVyreBase::of(databaseOrWorking()))
        DatabaseHooks::callObjectAccessHook(objectId(), removed, key->getSourceFileName());
}

void VyreDbEntity::setDataShortcutKey(const VyreDataShortcutKey& key, bool markPending) {
    impForWrite()->setDataShortcutKey(key, markPending);
}

static bool nameSameSource(const VyreDataShortcutKey& a, const VyreDataShortcutKey& b) {
    // Compare local paths, because one of the paths may be a document path.
    return a.objectType == b.objectType && a.getShortcutFilePath().CompareNoCase(b.getShortcutFilePath()) == 0 &&
           a.handle == b.handle && a.sourceDrawing.CompareNoCase(b.sourceDrawing) == 0;
}

void VyreImpEnt::setDataShortcutKey(const VyreDataShortcutKey& key, bool markPending) {
    recordPartialUndo(Field::DataShortcutKey);
    VyreDataShortcutKey changed = key;
    changed.convertToStovraPath();
    auto* const entity = dynamic_cast<VyreDbEntity*>(dbObject());
    // Keep the time stamp of the data that this entity has. The new key may be a copy of another reference's key.
    const bool hasItsData = shortcutKey_ && nameSameSource(*shortcutKey_, changed);
    if (!shortcutKey_) shortcutKey_ = std::make_unique<VyreDataShortcutKey>();
    changed.timeStamp = shortcutKey_->timeStamp;
    changed.isSynchronized = shortcutKey_->isSynchronized;
    *shortcutKey_ = changed;  // keep the key's address, because other code has pointers to it
    if (!hasItsData) markSourceDataOutdated();
    if (markPending) reference_.updatePending = true;
    if (entity) entity->applyPendingDataReferenceUpdate();
    setSourceDrawingPath(shortcutKey_->getSourceFileName());
    registerDataReference(false);
    notifyObjectAccess();
}

// --- status ---

constexpr std::uint8_t upToDate = 1, fileChanged = 2, changed = 3;

static std::uint8_t statusOf(const VyreDbEntity& entity) {
    const VyreDataShortcutKey* const key = entity.dataShortcutKey();
    if (!key || (key->shortcutFile.IsEmpty() && key->objectType.IsEmpty())) return changed;
    const VyreDataShortcutValue* const value = findPublishedValue(entity);
    if (!value) return upToDate;

    VyreObjectAccess access(*key, *value);
    if (!isReplaced(*key, *value) && !access.isSourceOutOfDate()) return upToDate;
    if (!hasSourceData(entity)) return changed;
    if (isPipeNetwork(&entity)) access.setUseXRefDb(false);
    return hasPublishedObjectChanged(entity, *value, access.sourceDrawing()) ? changed : fileChanged;
}

std::uint32_t VyreDbEntity::dataReferenceStatus() const {
    if (!isDataReference()) return upToDate;
    std::uint8_t& status = impForRead()->referenceState().status;
    if (!status) status = statusOf(*this);
    return status;
}

bool VyreDbEntity::refreshDataReferenceStatus() const {
    impForRead()->referenceState().status = 0;
    return dataReferenceStatus() == changed;
}

void VyreDbEntity::markDataReferenceSynchronized(FILETIME sourceTime) const {
    VyreImpEnt::ReferenceState& state = impForRead()->referenceState();
    if (VyreDataShortcutKey* const key = impForRead()->referenceKey()) {
        key->timeStamp = sourceTime;
        key->isSynchronized = true;
    }
    state.status = upToDate;
    state.sourceMissing = false;
}

bool VyreDbEntity::isDataReferenceSourceMissing() const {
    if (!isDataReference()) return false;
    const VyreDataShortcutKey* const key = dataShortcutKey();
    return impForRead()->referenceState().sourceMissing || (key && !VyreFilename(key->getSourceFileName()).exists());
}

void watchPublishedFile(const VyreDbEntity& reference, const VyreDataShortcutValue& published) {
    if (!reference.objectId().isNull())
        FileTimeCache::recordFileTime(reference.objectId().value(), published.getSourceFileName(),
                                      reference.dataShortcutKey()->timeStamp, reference.dataReferenceStatus());
}

// --- copying data from the source ---

bool VyreImpEnt::updateFromDataReferenceSource(OxDbObject* source) {
    reference_.updatePending = false;
    const bool isAllowed = source && std::exchange(reference_.updateAllowed, false);
    // Record the key for undo, because it stores the age of the data.
    const bool isUnrecorded = isAllowed && !recordPartialUndo(Field::DataShortcutKey) && database();
    if (isUnrecorded) reference_.unrecordedUpdate = database()->undoLog().noteUnrecorded();
    reference_.sourceMissing = !isAllowed || !copyDataFromSource(*source) || !copyPropertySetsFrom(*source);
    // If undo is off only for this entity, copying the property sets has still created undo records. Note the update
    // again, so that these records count as older than the update.
    if (isUnrecorded) reference_.unrecordedUpdate = database()->undoLog().noteUnrecorded();
    return !reference_.sourceMissing;
}

bool VyreDbEntity::updateFromDataReferenceSource(VyreDbEntity* source) {
    if (!source || source == this || !source->isKindOf(isA())) return false;
    if (!impForWrite()->updateFromDataReferenceSource(source)) return false;
    if (std::uint64_t fingerprint = 0; !getSourceFingerprint(*source, fingerprint) && fingerprint)
        setReferenceFingerprintEntry(this, 0, fingerprint);
    const DrawingFileTime* const file = DrawingFileTime::of(source->VyreDbEntity::database());
    // A reference that isn't in a drawing yet can't copy the source's property sets. In this case, leave the time
    // empty, so that the next update copies them.
    const bool hasAll = database() || source->extensionDictionary().isNull();
    markDataReferenceSynchronized(file && hasAll ? file->lastWrite : FILETIME());
    return true;
}

// Copies the data of the published object. The key is changed after that, so that undo also restores the former key.
static void updateFromPublished(VyreDbEntity& entity) {
    const VyreDataShortcutValue* const value = findPublishedValue(entity);
    if (!value) return;
    entity.setDataReferenceUpdatePending(false);
    if (DrawingReferences* const references = entity.database() ? DrawingReferences::of(entity.database()) : nullptr)
        references->followUnit();
    VyreObjectAccess access(*entity.dataShortcutKey(), *value);
    OxDbObject* source = nullptr;
    access.openObject(source);
    const bool isUpdated = entity.updateFromDataReferenceSource(dynamic_cast<VyreDbEntity*>(source));
    VyreDataShortcutKey& key = *entity.impForRead()->referenceKey();
    if (key.getSourceFileName().CompareNoCase(value->getSourceFileName()) != 0)
        entity.impForWrite()->setSourceDrawingPath(value->sourceFile());
    if (isUpdated) key.handle = value->handle();
    entity.impForRead()->registerDataReference(false);
    isUpdated ? watchPublishedFile(entity, *value) : entity.setDataReferenceSourceMissing(true);
}

bool VyreDbEntity::applyPendingDataReferenceUpdate() {
    VyreDataShortcutKey* const key = isDataReference() ? impForRead()->referenceKey() : nullptr;
    if (!key) return false;
    if (!impForRead()->referenceState().updatePending) return key->isSynchronized;
    {
        const accessOxDbObjectForWrite writing(this);  // the caller may have the entity open already
        updateFromPublished(*this);
    }
    if (key->isSynchronized && !objectId().isNull())
        DatabaseHooks::callObjectAccessHook(objectId(), false, key->getSourceFileName());
    return key->isSynchronized;
}

// --- dependent files ---

namespace {

struct ReferenceId {
    explicit ReferenceId(const VyreDataShortcutKey& key) {
        const CString path = key.getShortcutFilePath(), drawing = splitShortcutPath(path).drawing;
        source = drawing.IsEmpty() ? path : drawing;
        text = u"Q7RREFIDV2:DATASHORTCUT_SRC:" + makeNameHash(source);
    }
    CString source, text;
};

}  // namespace

bool VyreDbEntity::getDependentFiles(std::vector<VyreDependentFile>& files, bool useRelativePath) const {
    const VyreDataShortcutKey* const key = isDataReference() ? dataShortcutKey() : nullptr;
    if (!key) return false;
    const CString relative = useRelativePath ? impForRead()->getStoredSourceDrawingPath() : CString();
    const bool isRelative = !relative.IsEmpty() && relative != u".";
    constexpr std::int32_t pathMode = 2;
    VyreDependentFile file(isRelative ? relative : key->getSourceFileName(), pathMode);
    file.addFlags(VyreDependentFile::kSourceOfReference);
    const ReferenceId id(*key);
    file.referenceId = id.text;
    file.extraText = id.source;
    addDependentFile(files, file);
    return true;
}

bool VyreDbEntity::retargetByHandleList(const VyreFileRetarget& record) {
    if (!isDataReference()) return false;
    const CString handles = u";" + record.text + u";", own = VyreDependentFile::getHandleString(objectId());
    return handles.Find(u";" + own + u";") >= 0 && retargetDataReferenceSource(record.path);
}

bool VyreDbEntity::retargetByReferenceId(const VyreFileRetarget& record) {
    const VyreDataShortcutKey* const key = isDataReference() ? dataShortcutKey() : nullptr;
    return key && ReferenceId(*key).text.CompareNoCase(record.text) == 0 && retargetDataReferenceSource(record.path);
}

bool VyreDbEntity::retargetDataReferenceSource(const CString& path) {
    CString file;
    if (!dataShortcutKey() || !database() || database()->getFilename(file)) return false;
    const VyreFilename target(path), present(dataShortcutKey()->getSourceFileName());
    const auto fromDrawing = VyreFilename::absolute(present, VyreFilename(file).folder());
    if (target.isSamePath(present) || (fromDrawing && target.isSamePath(*fromDrawing))) return false;
    VyreDataShortcutKey key = *dataShortcutKey();
    key.sourceDrawing = path;
    key.relativeDrawing.Empty();
    // If the object was never published, its shortcut path contains the source drawing, so change that too.
    if (const auto [drawing, name] = splitShortcutPath(key.shortcutFile); !drawing.IsEmpty())
        key.shortcutFile = path + u":" + name;
    impForWrite()->setDataShortcutKey(key, false);
    return true;
}

// --- published objects ---

bool VyreDbEntity::warnIfDocumentManagedSource() {
    VyreStovraManager* const manager = VyreStovraManager::getInstance();
    const VyreDataShortcutKey* key = nullptr;
    VyreDataShortcutValue* value = nullptr;
    if (!manager || !manager->isLoggedIn(false)) return false;
    if (!VyreDataShortcuts::findShortcutOfObject(this, key, value, false)) return false;
    if (VyreStovraManager::getStovraPath(key->shortcutFile).form() != VyreFilename::Form::Document) return false;
    VyreBaseServices* const services = getVyreBaseServices();
    if (services && services->getTaskDialogHook())
        services->getTaskDialogHook()(u"/VyreUiTaskDialogContent;component/TaskDialogs.xaml", u"Stovra.DeleteObject",
                                      nullptr, nullptr, true);
    return true;
}
