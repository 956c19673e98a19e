#include "frame/base/VyreDatabaseDataVyreBase.h"

#include <algorithm>
#include <mutex>
#include <utility>

#include "Utils/ModuleText.h"
#include "Utils/TransactionHelpers.h"
#include "database/OxDbDatabase.h"
#include "database/OxDbDictionary.h"
#include "database/OxDbObject.h"
#include "docmanagement/base/StovraSlots.h"
#include "filers/OxDbDwgFiler.h"
#include "frame/base/LODService.h"
#include "frame/base/VyreBaseServices.h"
#include "frame/base/VyreBaseTransactionReactor.h"
#include "framework/KivDrawingState.h"
#include "host/OxDbHostApplicationServices.h"
#include "runtime/UnloadingModule.h"
#include "text/CCriticalSection.h"

VYRE_DEFINE_CLASS(VyreDatabaseData, KivDatabaseData, .creator = oxrxCreate<VyreDatabaseData>,
                  .module = vyreResourceModule)
VYRE_DEFINE_CLASS(VyreDatabaseDataVyreBase, VyreDatabaseData, .creator = oxrxCreate<VyreDatabaseDataVyreBase>,
                  .module = vyreResourceModule)

VyreDatabaseDataVyreBase::VyreDatabaseDataVyreBase() : lodState_(getLODService() && getLODService()->isActive()) {}

VyreDatabaseDataVyreBase::~VyreDatabaseDataVyreBase() {
    VyreBaseServices* services = getVyreBaseServices();
    if (services && database() && services->getProcessingDatabase() == database())
        services->setProcessingDatabase(nullptr);
}

void VyreDatabaseDataVyreBase::initForDatabase(OxDbDatabase* drawing) {
    VyreDatabaseData::initForDatabase(drawing);
    if (drawing) transactionReactor_ = std::make_unique<VyreBaseTransactionReactor>(drawing);
}

VyreDatabaseDataVyreBase* VyreDatabaseDataVyreBase::of(OxDbDatabase* drawing) {
    VyreBaseServices* services = drawing ? getVyreBaseServices() : nullptr;
    return services ? services->getDatabaseData(drawing) : nullptr;
}

VyreNetworkData* VyreNetworkData::getNetworkData(OxDbDatabase* drawing) {
    auto* data = VyreDatabaseDataVyreBase::of(drawing ? drawing : oxdbWorkingDatabase());
    return data ? &data->networkData() : nullptr;
}

// --- ids with other numbers in the drawing's file ---

int VyreDatabaseDataVyreBase::addIdRemap(const std::uint32_t& oldId, const std::uint32_t& newId, const CString& name) {
    return fileIdMap_.add(oldId, newId, name);
}

std::uint32_t VyreDatabaseDataVyreBase::findIdRemap(std::uint32_t oldId) const {
    const FileIdMap::Filed* const found = fileIdMap_.find(oldId);
    const bool isSame = found && found->id == oldId && found->name.IsEmpty();  // an attribute whose id hasn't changed
    return found && !isSame ? found->id : 0;
}

int VyreDatabaseDataVyreBase::addIdRemapFor(OxDbDatabase* drawing, const std::uint32_t& oldId,
                                            const std::uint32_t& newId) {
    auto* data = of(drawing);
    return data ? data->addIdRemap(oldId, newId) : 0;
}

OxDbDatabase* VyreDatabaseDataVyreBase::findDrawingOf(const OxDbDwgFiler* filer) {
    if (OxDbDatabase* const own = filer->database()) return own;
    const VyreBaseServices* const services = getVyreBaseServices();
    OxDbDatabase* const drawing = services ? services->getProcessingDatabase() : nullptr;
    return drawing ? drawing : oxdbWorkingDatabase();
}

VyreDatabaseDataVyreBase* VyreDatabaseDataVyreBase::ofFileOf(const OxDbDwgFiler* filer) {
    return filer->filerType() == OxDbDwgFiler::kFileFiler ? of(findDrawingOf(filer)) : nullptr;
}

OxDbDatabase* VyreDatabaseDataVyreBase::findSourceOfClones(OxDbDatabase* drawing) {
    const auto* const data = of(drawing);
    return data ? data->clonesSource.database() : nullptr;
}

void VyreDatabaseDataVyreBase::recordIdRead(const OxDbDwgFiler* filer, std::uint32_t oldId, std::uint32_t newId) {
    if (auto* const data = ofFileOf(filer)) data->fileIdMap_.add(oldId, newId);
}

std::uint32_t VyreDatabaseDataVyreBase::numberInFile(const OxDbDwgFiler* filer, std::uint32_t id) {
    auto* const data = ofFileOf(filer);
    return data ? data->fileIdMap_.numberOf(id) : id;
}

std::uint32_t VyreDatabaseDataVyreBase::findIdRead(const OxDbDwgFiler* filer, std::uint32_t filed) {
    const auto* const data = ofFileOf(filer);
    const std::uint32_t id = data ? data->fileIdMap_.idOf(filed) : 0;
    return id ? id : filed;
}

// --- attributes that are set again after opening ---

int VyreDatabaseDataVyreBase::addToObjectIdList(OxDbObjectId object, std::uint32_t attributeId) {
    if (object.isNull()) return 0;
    KivULongList& ids = idLists_[object];
    if (attributeId && !ids.found(attributeId)) ids.add_tail(attributeId);
    return 1;
}

int VyreDatabaseDataVyreBase::addToObjectIdListFor(OxDbObjectId object, std::uint32_t attributeId) {
    auto* data = of(object.database());
    return data ? data->addToObjectIdList(object, attributeId) : 0;
}

// --- objects to upgrade after opening ---

int VyreDatabaseDataVyreBase::registerUpgradeObject(OxDbObjectId object) {
    if (object.isNull()) return 0;
    upgradeIds_.insert(object);
    return 1;
}

// --- first use of a drawing ---

namespace {

// While callbacks are running, they may add and remove callbacks. A removed one is replaced by null, so that the
// positions of the others don't change. An added one is called from the next time on.
struct FirstUseCallbacks {
    CCriticalSection lock;
    std::vector<VyreDatabaseDataVyreBase::FirstUseCallback> all;
    int walks = 0;
} callbacks;

const OnModuleUnload forget([](const UnloadingModule& module) {
    std::erase_if(callbacks.all, [&](const auto callback) { return module.has(callback); });
});

}  // namespace

Quarn::ErrorStatus VyreDatabaseDataVyreBase::addFirstUseCallback(FirstUseCallback callback) {
    const std::scoped_lock lock(callbacks.lock);
    callbacks.all.push_back(callback);
    return Quarn::eOk;
}

Quarn::ErrorStatus VyreDatabaseDataVyreBase::removeFirstUseCallback(FirstUseCallback callback) {
    const std::scoped_lock lock(callbacks.lock);
    const auto found = callback ? std::ranges::find(callbacks.all, callback) : callbacks.all.end();
    if (found == callbacks.all.end()) return Quarn::eInvalidInput;
    if (callbacks.walks)
        *found = nullptr;
    else
        callbacks.all.erase(found);
    return Quarn::eOk;
}

Quarn::ErrorStatus VyreDatabaseDataVyreBase::runFirstUseCallbacks(OxDbDatabase* drawing) {
    const std::scoped_lock lock(callbacks.lock);
    Quarn::ErrorStatus status = Quarn::eOk;
    ++callbacks.walks;
    try {
        for (std::size_t i = 0, count = callbacks.all.size(); i < count; ++i)
            if (const auto callback = callbacks.all[i]; callback && callback(drawing)) status = Quarn::eUnknownFailure;
    } catch (...) {
        // An exception ends the loop, but isn't treated as a failure.
    }
    if (--callbacks.walks == 0) std::erase(callbacks.all, nullptr);
    return status;
}

Quarn::ErrorStatus VyreDatabaseDataVyreBase::initDatabaseDataFor(OxDbDatabase* drawing) {
    auto* data = of(drawing);
    return data ? data->firstUseInit(drawing) : Quarn::eInvalidInput;
}

// --- class versions found while reading ---

void VyreDatabaseDataVyreBase::setHighestObjectVersion(OxDbDatabase* drawing, std::int16_t version) {
    if (auto* data = of(drawing)) data->highestVersion_ = std::max(data->highestVersion_, version);
}

void VyreDatabaseDataVyreBase::setHasOlderObjects(OxDbDatabase* drawing) {
    if (auto* data = of(drawing)) data->olderObjects_ = true;
}

void VyreDatabaseDataVyreBase::setHasNewerObjects(OxDbDatabase* drawing) {
    if (auto* data = of(drawing)) data->newerObjects_ = true;
}

void VyreDatabaseDataVyreBase::setAuditedRead(OxDbAuditInfo* audit, OxDbDatabase* drawing) {
    auto* data = audit ? of(drawing) : nullptr;
    if (!data || data->auditing) return;
    data->auditing = true;
    if (auto* state = KivDrawingState::of(drawing)) state->noteAudited();
}

// --- pointers that other modules store for objects ---

void VyreDatabaseDataVyreBase::setObjectAnnotation(void* annotation, const OxDbObject* object) {
    if (annotation && object && !object->objectId().isNull())
        objectAnnotations_.emplace(object->objectId(), annotation);
}

void* VyreDatabaseDataVyreBase::getObjectAnnotation(const OxDbObject* object) const {
    const auto found = object ? objectAnnotations_.find(object->objectId()) : objectAnnotations_.end();
    return found == objectAnnotations_.end() ? nullptr : found->second;
}

void VyreDatabaseDataVyreBase::removeObjectAnnotation(const OxDbObject* object) {
    if (object) objectAnnotations_.erase(object->objectId());
}

// --- plain values ---

OxDbObjectId VyreDatabaseDataVyreBase::getScratchDictionary() {
    // The dictionary may have been removed by undo or by an aborted transaction.
    const bool isThere = !scratchDictionaryId_.isNull() && !scratchDictionaryId_.isErased();
    if (isThere || !database()) return scratchDictionaryId_;
    NewObject dictionary(std::make_unique<OxDbDictionary>());
    if (!transAddToDatabase(scratchDictionaryId_, dictionary.get(), database())) dictionary.keep();
    return scratchDictionaryId_;
}

bool VyreDatabaseDataVyreBase::clearSaveNames(OxDbDatabase* drawing) {
    auto* data = of(drawing);
    if (!data) return false;
    data->sourceFileName.Empty();
    data->saveFileName.Empty();
    return true;
}
