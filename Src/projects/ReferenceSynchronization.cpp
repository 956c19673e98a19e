#include "projects/ReferenceSynchronization.h"

#include <algorithm>
#include <deque>

#include "Utils/ModuleText.h"
#include "Utils/SystemVariables.h"
#include "Utils/messages/DrawingFileNames.h"
#include "Utils/messages/VyreEventLog.h"
#include "attributes/GeneralAttributes.h"
#include "database/OxDbDatabase.h"
#include "dbobject/VyreDbEntity.h"
#include "editor/CommandLine.h"
#include "frame/base/DrawingFileTime.h"
#include "frame/base/VyreDatabaseDataVyreBase.h"
#include "frame/base/VyreUndoDisabler.h"
#include "framework/KivSettings.h"
#include "host/OxDbHostApplicationServices.h"
#include "machine/Files.h"
#include "machine/Machine.h"
#include "machine/Registry.h"
#include "projects/DataShortcutCheckers.h"
#include "projects/PublishedValue.h"
#include "projects/ReferenceFingerprints.h"
#include "projects/VyreObjectAccess.h"
#include "projects/VyreProjectData.h"
#include "projects/VyreProjectStoreCol.h"
#include "projects/base/ObjectTypes.h"
#include "references/GlobalCaches.h"
#include "runtime/ScopedValue.h"
#include "utilities/VyreProgress.h"

// --- user settings, read once ---

namespace {

struct Switches {
    bool displaysLog = isOn(u"DRefDisplayMsg", false);
    bool usesAttachedSources = isOn(u"MinimizeOpenSrcDwg", true);
    bool skipsSynchronized = isOn(u"SkipSecondRead", true);

private:
    static bool isOn(const char16_t* name, bool otherwise) {
        const auto value = Machine::current().registry.number(HKEY_CURRENT_USER, u"Software\\Vantoro\\Quarnix", name);
        return value ? *value == 1 : otherwise;
    }
};
const Switches& switches() {
    static const Switches read;
    return read;
}

}  // namespace

std::uint32_t getFingerprintMode() {
    static const std::uint32_t mode = [] {
        const CString key = kivRegistryKey(vyreResourceModule) + u"\\VyrevBase130\\Performance";
        const auto value = Machine::current().registry.number(HKEY_CURRENT_USER, key, u"UseFingerPrint");
        return value && *value < 2 ? *value : 2;
    }();
    return mode;
}

namespace {

bool isPipeNetworkShortcut(const VyreDataShortcutKey& key) {
    const std::u16string_view type = key.objectType;
    const auto isSame = [type](std::u16string_view name) {
        return type.size() == name.size() && compareTextNoCase(type, name) == 0;
    };
    return isSame(u"VyreDbNetwork") || isSame(u"VyreDbPressurePipeNetwork");
}

// --- does a reference need an update? ---

// Returns whether a reference must copy the data of its source. `source` is set if the source had to be opened for
// this. Don't call this for references without the attribute: they are always updated.
bool mustUpdate(const VyreDbEntity& reference, VyreObjectAccess& access, OxDbObject*& source) {
    const std::uint32_t mode = getFingerprintMode();
    const bool hasChanged = reference.refreshDataReferenceStatus();
    if (mode == 0) return false;
    if (mode == 1) return hasChanged || !isSurfaceObject(&reference);
    if (!hasChanged) {
        std::int16_t networkMode = 0;
        return isPipeNetwork(&reference) && getSysVarInt16(u"PipeNetworkSyncMode", networkMode) && networkMode == 2;
    }
    access.openObject(source);
    const auto* const published = dynamic_cast<const VyreDbEntity*>(source);
    if (!published || !published->isKindOf(reference.isA())) {
        reference.setDataReferenceSourceMissing(true);
        return false;
    }
    const bool differs = !hasSourceData(reference) || compareReferenceFingerprints(&reference, published) != Quarn::eOk;
    return differs || (isPipeNetwork(&reference) && shouldSynchronizePipeNetwork(published, &reference));
}

// Call this if the reference already has the data of the published object. Corrects the key if it refers to another
// place. For example, a drawing that was moved to another folder may look for its sources in that folder. Returns
// whether the key has changed.
bool updateKeyFromPublished(VyreDataShortcutKey& key, const VyreDataShortcutValue& published) {
    const CString file = published.getSourceFileName();
    const bool isElsewhere = file.CompareNoCase(key.getSourceFileName()) != 0;
    if (isElsewhere) key.sourceDrawing = file;
    if (!isReplaced(key, published)) return isElsewhere;
    key.handle = published.handle();
    return true;
}

// Returns the time at which the published file was written when its data were copied. If the source is a reference in
// an attached drawing, that reference's key has this time.
FILETIME publishedTime(const VyreDataReferenceRecord& record, VyreObjectAccess& access) {
    if (record.attached.isNull()) return access.sourceTime();
    OxDbObject* source = nullptr;
    access.openObject(source);
    const auto* const attached = dynamic_cast<const VyreDbEntity*>(source);
    const VyreDataShortcutKey* const key = attached ? attached->dataShortcutKey() : nullptr;
    return key ? key->timeStamp : FILETIME();
}

// Updates a reference, which must be open for write. Returns the source if its data were copied, and null otherwise.
const VyreDbEntity* updateReference(VyreDbEntity& reference, const VyreDataReferenceRecord& record,
                                    VyreObjectAccess& access) {
    OxDbObject* source = nullptr;
    if (reference.hasDataReferenceAttribute() && !mustUpdate(reference, access, source)) {
        if (reference.impForRead()->referenceState().sourceMissing) return nullptr;
        if (source || reference.dataReferenceStatus() == 2) {
            reference.markDataReferenceSynchronized(publishedTime(record, access));
            if (VyreDataShortcutKey* const key = reference.impForRead()->referenceKey()) {
                updateKeyFromPublished(*key, *record.published);
                reference.setDataShortcutKey(*key, false);
                watchPublishedFile(reference, *record.published);
            }
        }
        return nullptr;
    }
    if (!source) access.openObject(source);
    auto* const published = dynamic_cast<VyreDbEntity*>(source);
    if (reference.updateFromDataReferenceSource(published)) {
        if (!record.attached.isNull()) reference.markDataReferenceSynchronized(publishedTime(record, access));
        return published;
    }
    reference.setDataReferenceSourceMissing(true);
    return nullptr;
}

// Returns whether the reference may have data that its source doesn't have, such as property sets that users have
// added. Other references must then copy their data from the source itself.
bool mayHaveOwnData(const VyreDbEntity& reference) {
    return !reference.extensionDictionary().isNull() || ResbufChain(reference.xData()).get();
}

// --- location of a reference's source ---

enum Reconciled : std::uint32_t { kKeyChanged = 1, kValueChanged = 2, kMasterFileChanged = 4 };

// Makes the key and the published value agree with the source object. If `source` is null, only the key is changed.
std::uint32_t reconcileReferenceWithSource(VyreDataShortcutKey& key, VyreDataShortcutValue& value,
                                           OxDbObjectId source) {
    std::uint32_t result = 0;
    if (!source.isNull()) {
        const CString drawing = source.database() ? source.database()->originalFileName() : CString();
        if (drawing.IsEmpty()) return 0;
        if (value.getSourceFileName().CompareNoCase(drawing) != 0) {
            value.setSourceFileName(drawing);
            key.sourceDrawing = value.getSourceFileName();
            result = kKeyChanged | kValueChanged;
        }
        if (source.handle() != value.handle()) {
            key.handle = source.handle();
            value.setHandle(source.handle());
            result = kKeyChanged | kValueChanged;
        }
    }
    if (!result && updateKeyFromPublished(key, value)) result = kKeyChanged;
    if (value.sourceDrawingMasterFileId >= 0 && value.sourceDrawingMasterFileId != key.masterFileId) {
        key.masterFileId = value.sourceDrawingMasterFileId;
        if (!result) result = kMasterFileChanged;
    }
    return result;
}

// --- log for users who have switched it on ---

class RunLog {
public:
    // The log is written even if an exception ends the update.
    ~RunLog() try {
        if (text_.IsEmpty()) return;
        text_ += u"====================================\r\n";
        // "Updating data references"
        VyreEventLog::logObjectEvent(VyreEventLogEntry::information, vyreText(21047), text_);
    } catch (...) {
        return;
    }
    void addSource(const CString& path) {
        if (switches().displaysLog) add(u"\r\n  <== " + path + u"\r\n");
    }
    void addReference(const VyreDataShortcutValue& value, const CString& note = {}) {
        if (!switches().displaysLog) return;
        add(u"\t" + CString(getObjectTypeFolderName(value.objectType())) + u" : " + value.objectName() + note +
            u"\r\n");
    }

private:
    void add(const CString& line) {
        text_ += line;
        oxutPrintf(u"%s\n", line);
    }

    CString text_;
};

// --- all references of a drawing ---

class ReferenceRun {
public:
    ReferenceRun(OxDbDatabase& drawing, OxDbDatabase* host, DrawingReferences& references, VyreDataShortcuts& shortcuts)
        : drawing_(drawing),
          host_(host),
          references_(references),
          shortcuts_(shortcuts),
          referencesOfHost_(host ? DrawingReferences::of(host) : &references) {}

    std::int64_t collect();
    void synchronize(std::int64_t count);

private:
    void synchronize(const VyreDataReferenceMap& groups);
    bool isCurrent(OxDbObjectId reference, const VyreDataShortcutValue& published);
    FILETIME lastWrite(const CString& file);
    void synchronize(const VyreDataReferenceRecord& record, VyreObjectAccess& access, RunLog& log);
    void finishUpdate(const VyreDataReferenceRecord& record, VyreDbEntity& reference, const VyreDbEntity& source);
    static void reportFailure(const VyreDataReferenceRecord& record, RunLog& log);

    OxDbDatabase& drawing_;
    OxDbDatabase* const host_;
    DrawingReferences& references_;
    VyreDataShortcuts& shortcuts_;
    const std::shared_ptr<const void> held_ = shortcuts_.hold();  // hooks may reload the shortcuts
    std::deque<VyreDataShortcutValue> valuesFromHook_;            // values returned by the application's hook
    DrawingReferences* const referencesOfHost_;                   // references of `host_` if set, else of `drawing_`
    VyreDataReferenceMap ordinary_, pipeNetworks_;
    std::map<CString, FILETIME> lastWrites_;  // by file; 0 if the file doesn't exist
    const std::shared_ptr<const void> attachedBlocks_ = VyreObjectAccess::shareAttachedBlocks();
};

std::int64_t ReferenceRun::collect() {
    std::int64_t count = 0;
    // References with the same source usually follow each other.
    VyreDataReferenceMap::value_type *lastOrdinary = nullptr, *lastNetwork = nullptr;
    for (const auto& [id, key] : references_.project.references()) {
        if (id.isErased()) continue;  // the reference was removed by undo
        const VyreDataShortcutValue* const told = DatabaseHooks::hasDatabaseResolverHook()
                                                      ? callResolverForValue(key, SmartObject<VyreDbEntity>(id).get())
                                                      : nullptr;
        VyreDataShortcutValue* const published =
            told ? &valuesFromHook_.emplace_back(*told) : shortcuts_.findValue(key, true);
        if (!published) continue;
        ++count;
        CString drawing = published->getSourceFileName();
        OxDbHandle source = published->handle();
        OxDbObjectId attached;
        const bool isPipeNetwork = isPipeNetworkShortcut(key);
        if (!isPipeNetwork && switches().usesAttachedSources && referencesOfHost_)
            attached = referencesOfHost_->attached.find(key, *published);
        if (attached == id || (!attached.isNull() && !isCurrent(attached, *published))) attached.setNull();
        if (!attached.isNull()) {
            drawing =
                VyreDataShortcuts::resolveDrawingPath(VyreFilename(getDatabaseSourcePath(attached.database()))).text();
            source = attached.handle();
        }
        auto*& group = isPipeNetwork ? lastNetwork : lastOrdinary;
        if (!group || group->first != drawing)
            group = &*(isPipeNetwork ? pipeNetworks_ : ordinary_).try_emplace(drawing).first;
        group->second.push_back({key.objectType, published, source, id, attached});
    }
    return count;
}

void ReferenceRun::synchronize(std::int64_t count) {
    {
        const VyreProgressTask task(vyreText(21047), count);  // "Updating data references"
        synchronize(ordinary_);
        synchronize(pipeNetworks_);
    }
    if (!host_) references_.attached.clear();
    collectReferenceStatistics(ordinary_, pipeNetworks_);
}

// Returns whether a reference is synchronised and still has the data of the published object. Returns false if the
// source was missing or changed when it was last checked, even if the file is now the same as before: the reference's
// status must then be updated.
bool ReferenceRun::isCurrent(OxDbObjectId id, const VyreDataShortcutValue& published) {
    const SmartObject<VyreDbEntity> reference(id);
    const VyreDataShortcutKey* const key = reference ? reference->dataShortcutKey() : nullptr;
    if (!key || !key->isSynchronized || isReplaced(*key, published)) return false;
    const CString file = published.getSourceFileName();
    if (file.CompareNoCase(key->getSourceFileName()) != 0) return false;  // a file that was moved has the same time
    const VyreImpEnt::ReferenceState& state = reference->impForRead()->referenceState();
    return !state.sourceMissing && state.status <= 1 && key->timeStamp == lastWrite(file);
}

FILETIME ReferenceRun::lastWrite(const CString& file) {
    const auto [known, isNew] = lastWrites_.try_emplace(file);
    if (isNew)
        if (const auto info = fileInfo(file)) known->second = info->lastWrite;
    return known->second;
}

void ReferenceRun::synchronize(const VyreDataReferenceMap& groups) {
    RunLog log;
    log.addSource(getDatabaseSourcePath(&drawing_));
    for (const auto& [path, records] : groups) {
        const auto isCurrent = [this](const auto& record) { return this->isCurrent(record.entity, *record.published); };
        if (switches().skipsSynchronized && std::ranges::all_of(records, isCurrent)) {
            VyreProgress::setProgressTaskStatus(VyreProgress::position() + static_cast<std::int64_t>(records.size()));
            continue;
        }
        VyreObjectAccess access(path, records[0].source);
        if (&groups == &pipeNetworks_) access.setUseXRefDb(false);
        log.addSource(path);
        for (const VyreDataReferenceRecord& record : records) {
            access.setSourceDrawing(record.attached.database());
            access.setSourceObject(record.source);
            log.addReference(*record.published);
            synchronize(record, access, log);
            access.closeObject();
            VyreProgress::incProgressTaskStatus();
        }
    }
}

// Returns whether a reference needs no update. Such a reference isn't opened for write.
static bool isUpToDate(const VyreDbEntity& reference, const VyreDataShortcutValue& published,
                       VyreObjectAccess& access) {
    if (!reference.hasDataReferenceAttribute()) return false;
    OxDbObject* source = nullptr;
    if (mustUpdate(reference, access, source) || reference.dataReferenceStatus() != 1) return false;
    reference.setDataReferenceSourceMissing(false);
    if (VyreDataShortcutKey* const key = reference.impForRead()->referenceKey()) {
        key->isSynchronized = true;
        if (updateKeyFromPublished(*key, published)) reference.impForRead()->registerDataReference(false);
        watchPublishedFile(reference, published);
    }
    return true;
}

void ReferenceRun::synchronize(const VyreDataReferenceRecord& record, VyreObjectAccess& access, RunLog& log) {
    const SmartObject<VyreDbEntity> reference(record.entity);
    if (!reference) return reportFailure(record, log);
    if (isUpToDate(*reference, *record.published, access)) return;
    const accessOxDbObjectForWrite writing(reference.get());  // works even on a locked layer
    reference->setDataReferenceSourceMissing(false);
    if (const VyreDbEntity* const source = updateReference(*reference, record, access))
        finishUpdate(record, *reference, *source);

    VyreDataShortcutKey* const key = reference->impForRead()->referenceKey();
    if (!key || reference->impForRead()->referenceState().sourceMissing) return;
    if (reference->hasDataReferenceAttribute()) key->isSynchronized = true;
    if (key->masterFileId > 0)
        references_.project.referenceSynchronized(record.entity, key->masterFileId, key->version);
}

void ReferenceRun::finishUpdate(const VyreDataReferenceRecord& record, VyreDbEntity& reference,
                                const VyreDbEntity& source) {
    // The attached drawing now has newer data than its file and is never saved, so the time of its file no longer
    // applies.
    if (DrawingFileTime* const file = host_ ? DrawingFileTime::of(&drawing_) : nullptr) file->lastWrite = {};
    VyreDataShortcutKey* const key = reference.impForRead()->referenceKey();
    if (!key) return;

    const bool isFromReference = source.isDataReference();
    bool isFromMemo = false;
    OxDbObjectId sourceId = isFromReference ? OxDbObjectId() : source.objectId();
    if (!isPipeNetworkShortcut(*key)) {
        isFromMemo = referencesOfHost_ && !referencesOfHost_->attached.find(*key, *record.published).isNull();
        if (host_ && referencesOfHost_ && switches().usesAttachedSources && !mayHaveOwnData(reference))
            referencesOfHost_->attached.remember(*key, *record.published, record.entity);
        if (isFromMemo) sourceId.setNull();
    }
    const std::uint32_t changed = reconcileReferenceWithSource(*key, *record.published, sourceId);
    if (changed) {
        const auto registered = references_.project.references().find(record.entity);
        const VyreDataShortcutKey former =
            registered == references_.project.references().end() ? *key : registered->second;
        DatabaseHooks::callReferenceHook(former, changed & kKeyChanged ? key : nullptr,
                                         changed & kValueChanged ? record.published : nullptr);
        DatabaseHooks::callObjectAccessHook(record.entity, true, {});
        DatabaseHooks::callObjectAccessHook(record.entity, false, record.published->getSourceFileName());
        reference.impForRead()->registerDataReference(false);
    }
    key->isSynchronized = true;
    watchPublishedFile(reference, *record.published);
    if (isFromReference && !isFromMemo && !reference.hasDataReferenceAttribute())
        if (VyreDataShortcutValue* const value = findPublishedValue(*key, &reference, &shortcuts_, true))
            value->setObjectType({});
}

void ReferenceRun::reportFailure(const VyreDataReferenceRecord& record, RunLog& log) {
    const VyreDataShortcutValue& value = *record.published;
    log.addReference(value, u" <" + vyreText(20711) + u">");  // "Error"
    // "%1!s! %2!s! couldn't be updated from %3!s!."
    VyreEventLog::logObjectEvent(VyreEventLogEntry::warning, getObjectTypeFolderName(value.objectType()),
                                 vyreFormattedText(20700, value.objectType(), value.objectName(), value.sourceFile()));
}

// Corrects the sources of references if the host has opened a temporary copy of the drawing. Their relative paths start
// at the folder of the original file.
void resolveRelativeSources(const CString& file, VyreProjectData& project) {
    const VyreFilename folder = VyreFilename(file).folder();
    for (const auto& [id, registered] : std::map(project.references())) {
        const SmartObject<VyreDbEntity> reference(id);
        VyreDataShortcutKey* const key = reference ? reference->impForRead()->referenceKey() : nullptr;
        if (!key || key->relativeDrawing.IsEmpty()) continue;
        const auto source = VyreFilename::absolute(VyreFilename(std::exchange(key->relativeDrawing, {})), folder);
        if (!source) continue;
        key->sourceDrawing = source->text();
        reference->impForRead()->registerDataReference(false);
    }
}

}  // namespace

void VyreDataShortcuts::synchronizeReferences(OxDbDatabase* drawing, OxDbDatabase* host, const char16_t* path) {
    if (!drawing) drawing = oxdbWorkingDatabase();
    DatabaseHooks::callWorkingDatabaseHook(oxdbWorkingDatabase());
    DrawingReferences* const references = DrawingReferences::of(drawing);
    VyreDataShortcuts* const shortcuts = references ? getDataShortcuts(drawing) : nullptr;
    if (!shortcuts) return;
    const VyreUndoDisabler undoOff(drawing);
    const ScopedValue singleReadAttempt(VyreProjectStoreCol::remainingReadAttempts,
                                        VyreProjectStoreCol::ReadAttempts::One);
    if (const CString file = getDatabaseFileName(drawing); file.Find(u".ac$") >= 0)
        resolveRelativeSources(path ? CString(path) : getDatabaseSourceFileName(drawing), references->project);
    references->project.synchronizationStarts();
    references->project.synchronizationRuns();
    // Finding the unit of a drawing without references may create its set-up variables.
    if (!references->project.references().empty()) references->followUnit();

    ReferenceRun run(*drawing, host, *references, *shortcuts);
    const std::int64_t count = run.collect();
    if (!count) return;
    const auto drawingCacheHold = getGlobalCache<VyreDatabaseGlobalCache>();
    run.synchronize(count);
}
