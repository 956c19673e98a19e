#include "frame/VyreWblockCleanup.h"

#include <map>
#include <memory>

#include "Utils/CommandState.h"
#include "database/ObjectStore.h"
#include "database/OxDbDatabase.h"
#include "dbobject/VyreDbEntity.h"
#include "docmanagement/base/StovraSlots.h"
#include "editor/KivDocument.h"
#include "frame/KivCvBaseApp.h"
#include "frame/VyreDataPurger.h"
#include "frame/base/DrawingFileTime.h"
#include "frame/base/VyreBaseServices.h"
#include "frame/base/VyreDatabaseDataVyreBase.h"
#include "frame/base/VyreUndoDisabler.h"
#include "projects/VyreDataShortcuts.h"
#include "projects/VyreObjectAccess.h"
#include "projects/base/DataReferenceScopes.h"
#include "properties/VyrePropertySetDefSpec.h"
#include "references/GlobalCaches.h"
#include "references/VyreDbReferencedTemplateHost.h"
#include "settings/classes/VyreDbClassNode.h"
#include "settings/tree/VyreDbTreeNode.h"

VYRE_DEFINE_CLASS(VyreWblockCleanup, OxRxEventReactor)

static std::unique_ptr<VyreWblockCleanup> only;

bool createWblockCleanup() {
    if (!only) only = std::make_unique<VyreWblockCleanup>();
    return true;
}

bool hasWblockCleanup() {
    return only != nullptr;
}

void destroyWblockCleanup() {
    only.reset();
}

VyreWblockCleanup::VyreWblockCleanup() {
    oxrxEvent()->addReactor(this);
}

VyreWblockCleanup::~VyreWblockCleanup() {
    oxrxEvent()->removeReactor(this);
}

VyreWblockCleanup& VyreWblockCleanup::instance() {
    createWblockCleanup();
    return *only;
}

OxDbDatabase* VyreWblockCleanup::getProcessingDatabase() {
    const VyreBaseServices* const services = getVyreBaseServices();
    return services ? services->getProcessingDatabase() : nullptr;
}

// --- reading ---

// Maps each drawing that is being read or attached to the one that was processed before it, because another drawing may
// be read before the first one is complete.
static std::map<OxDbDatabase*, OxDbDatabase*> formerDrawings;

static void beginProcessing(OxDbDatabase* drawing) {
    VyreBaseServices* const services = getVyreBaseServices();
    if (!services) return;
    formerDrawings[drawing] = services->getProcessingDatabase();
    services->setProcessingDatabase(drawing);
}

static void endProcessing(OxDbDatabase* drawing) {
    VyreBaseServices* const services = getVyreBaseServices();
    const auto former = formerDrawings.extract(drawing);
    if (services && former) services->setProcessingDatabase(former.mapped());
}

static void noteFileTime(OxDbDatabase* drawing, const char16_t* file) {
    if (DrawingFileTime* const time = DrawingFileTime::of(drawing)) time->note(file);
}

void VyreWblockCleanup::dwgFileOpened(OxDbDatabase* drawing, const char16_t* fileName) {
    noteFileTime(drawing, fileName);
    beginProcessing(drawing);
}

void VyreWblockCleanup::dwgFileOpenFailed(OxDbDatabase* drawing) {
    endProcessing(drawing);
}

// None of this is recorded for undo, because the user hasn't changed anything yet.
void VyreWblockCleanup::initialDwgFileOpenComplete(OxDbDatabase* drawing) {
    endProcessing(drawing);
    VyreBaseServices* const services = getVyreBaseServices();
    if (!services) return;
    const VyreUndoDisabler undoOff(drawing);
    VyreDatabaseDataVyreBase* const data = services->getDatabaseData(drawing);
    if (data && data->isFirstUseWaiting()) data->firstUseInit(drawing);
    services->upgradeDatabaseObjects(drawing);
    if (data && data->hasOlderObjects() && !data->hasNewerObjects())
        services->stampDatabase(drawing, getKivCvBaseApp()->moduleHandle());
}

// Opens and closes the product's entities. Closing them runs their pending updates.
static void loadProductObjects(OxDbDatabase& drawing) {
    OxArray<OxDbObjectId> entities;
    collectEntities(&drawing, entities, [](const OxDbObjectId& id) {
        return id.isKindOf(VyreDbEntity::desc()) || id.isKindOf(oxrxFindOxRxClass(u"VyreDbCogoPoint"));
    });
    for (const OxDbObjectId id : entities) const SmartObject<OxDbObject> entity(id);
    const SmartObject<VyreDbTreeNode> root(VyreDbTreeNode::getRootNode(&drawing, false));
    if (root) root->flushDescendantUpdates();
}

void VyreWblockCleanup::beginAttach(OxDbDatabase* to, const char16_t* path, OxDbDatabase* from) {
    VyreBaseServices* const services = getVyreBaseServices();
    if (!services || isDrawingUpkeepSuppressed() || VyreDbTreeNode::getRootNode(from, false).isNull()) return;
    const VyreUndoDisabler undoOff(from);
    {
        struct Processing {
            explicit Processing(OxDbDatabase* drawing) : drawing(drawing) { beginProcessing(drawing); }
            ~Processing() { endProcessing(drawing); }
            OxDbDatabase* const drawing;
        } const processing(from);
        loadProductObjects(*from);
        VyreDatabaseDataVyreBase::initDatabaseDataFor(from);
        const VyreDataReferencesUseXRefDb throughAttached(true);
        VyreDataShortcuts::synchronizeReferences(from, to, path);
    }
    services->upgradeDatabaseObjects(from);
}

// Source drawings are kept in memory while the user works on drawings that show their objects. If no document is open
// any more, close them too: the host treats them as open drawings, and modules can't be unloaded before all drawings
// are closed.
void VyreWblockCleanup::drawingClosing(OxDbDatabase* drawing) {
    VyreObjectAccess::closeAllIn(drawing);
    for (auto& [reading, former] : formerDrawings)
        if (former == drawing) former = nullptr;  // a destroyed drawing must not be restored
    const auto* const data = VyreDatabaseDataVyreBase::of(drawing);
    if ((data && data->isDocument) || KivDocumentManager::only().documents().empty())
        VyreDwgCacheReader::getInstance().cache().clear();
}

// --- saving ---

static bool hasExtension(const CString& fileName, std::u16string_view extension) {
    return fileName.Right(static_cast<int>(extension.size())).CompareNoCase(extension) == 0;
}

static bool isAutomaticSave(const CString& fileName) {
    return hasExtension(fileName, u".sv$");
}

int recordSaveNames(OxDbDatabase* drawing, const CString& fileName) {
    auto* const data = VyreDatabaseDataVyreBase::of(drawing);
    if (!data) return 0;
    data->saveFileName = fileName;
    if (isAutomaticSave(fileName)) data->autoSaveFileName = fileName;
    CString source;
    if (drawing->getFilename(source) || hasExtension(source, u".dwt")) return isAutomaticSave(fileName);
    data->sourceFileName = source;
    return 1;
}

bool VyreWblockCleanup::hasProxies(const OxDbDatabase& drawing, const std::function<bool(OxDbObjectId)>& counts) {
    const ObjectStore& objects = drawing.objects();
    for (std::size_t i = 0; i < objects.size(); ++i)
        if (const OxDbObjectId id = objects.idAt(i); isProxyClass(id.objectClass()) && counts(id)) return true;
    return false;
}

void VyreWblockCleanup::beginSave(OxDbDatabase* drawing, const char16_t* targetName) {
    // Saving must neither create an undo step nor delete the redo steps.
    const VyreUndoDisabler undoOff(drawing);
    VyreDbClassNode::prepareForSave(drawing);
    static constexpr const char16_t* saves[] = {u"SAVEAS", u"QSAVE"};
    if (VyreBaseServices* const services = getVyreBaseServices()) services->setSaving(drawing, true);
    if (DrawingFileTime* const file = DrawingFileTime::of(drawing)) file->saveTarget = targetName;
    if (auto* const data = VyreDatabaseDataVyreBase::of(drawing))
        data->fileIdMap().setKeepsOldNumbers(
            hasProxies(*drawing, [](OxDbObjectId id) { return !id.isEffectivelyErased(); }));
    const bool isUserSave = isCurrentCommandIn(saves) || isAutomaticSave(targetName);
    leaveUnusedPathsOutOfFile(drawing, isUserSave);
    if (isUserSave) recordSaveNames(drawing, targetName);
    OxDbObjectId templates;
    VyreDbReferencedTemplateHost::getHostId(templates, drawing, 0, false);
    if (const SmartObject<VyreDbReferencedTemplateHost> host(templates, OxDb::kForWrite); host)
        host->createStyleInfoHost(true);
}

static void endSave(OxDbDatabase* drawing) {
    if (VyreBaseServices* const services = getVyreBaseServices()) services->setSaving(drawing, false);
    if (DrawingFileTime* const file = DrawingFileTime::of(drawing)) file->saveTarget.Empty();
}

void VyreWblockCleanup::saveComplete(OxDbDatabase* drawing, const char16_t* actualName) {
    endSave(drawing);
    if (!isAutomaticSave(actualName)) noteFileTime(drawing, actualName);
}

void VyreWblockCleanup::abortSave(OxDbDatabase* drawing) {
    endSave(drawing);
}
