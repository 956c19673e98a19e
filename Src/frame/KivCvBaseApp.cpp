/*
 * Drives the life of the module. The first phase runs the startup steps, and the second creates
 * the base services and registers the protocol extensions, the dynamic properties and the purger.
 * The two unload methods take this down again and call the base class last. In between, the
 * application object prepares drawings that are opened, releases cached data on request and looks
 * up shared numbers. Extensions and properties are added and removed by the application's name, so
 * the name must stay the same throughout.
 */
#include "frame/KivCvBaseApp.h"

#include "Utils/EditorClassIds.h"
#include "assoc/VyreDbAssocManager.h"
#include "dbobject/base/VyreProtocolExtensionManager.h"
#include "docmanagement/base/StovraSlots.h"
#include "frame/StartupSteps.h"
#include "frame/VyreDataPurger.h"
#include "frame/base/VyreBaseServices.h"
#include "frame/base/VyreDatabaseDataVyreBase.h"
#include "frame/base/VyreServiceImp.h"
#include "host/OxDbHostApplicationServices.h"
#include "machine/Machine.h"
#include "palette/ComBase.h"
#include "projects/DataShortcutCheckers.h"
#include "projects/VyreDataShortcuts.h"
#include "projects/base/DataReferenceScopes.h"
#include "properties/ComWrappers.h"
#include "properties/VyreDynamicPropertiesManager.h"
#include "references/GlobalCaches.h"
#include "resources/KivResMgr.h"

VYRE_DEFINE_CLASS(KivCvBaseApp, VyreAppMox)

const char16_t* getKivCvBaseAppName() {
    // The application object is used without a check, so the library must be attached when this is
    // called.
    return getKivCvBaseApp()->name();
}

Quarn::ErrorStatus KivCvBaseApp::init() {
    return runStartupSteps();
}

Quarn::ErrorStatus KivCvBaseApp::unload() {
    // The steps are undone while the base class is still loaded, because some of them use the
    // application object.
    undoStartupSteps();
    return VyreAppMox::unload();
}

Quarn::ErrorStatus KivCvBaseApp::initPhase2() {
    if (const auto status = VyreAppMox::initPhase2()) return status;
    VyreServiceImpIniter::createServices();
    VyreBaseServices* services = getVyreBaseServices();
    if (!services) return Quarn::eInvalidContext;
    // Balanced by `removeDependency` in `unloadPhase2`.
    services->addDependency();
    VyreProtocolExtensionManager::addExtensions(name());
    VyreDynamicPropertiesManager::addPropertiesForApp(name());
    return addPurger();
}

Quarn::ErrorStatus KivCvBaseApp::addPurger() {
    // A purger that already exists is kept, so a repeated call doesn't add a second one to the
    // manager.
    if (purger_) return Quarn::eOk;
    purger_ = std::make_unique<VyreDataPurger>();
    KivPurgeManager* const manager = kivPurgeManager();
    // The manager gets a plain pointer and `purger_` stays the owner. Having no manager doesn't
    // count as a failure.
    return manager ? manager->add(purger_.get()) : Quarn::eOk;
}

void KivCvBaseApp::removePurger() {
    // The purger must leave the manager before it is destroyed, or the manager would keep a
    // dangling pointer.
    if (KivPurgeManager* const manager = kivPurgeManager(); purger_ && manager) manager->remove(purger_.get());
    purger_.reset();
}

// Also called if `initPhase2` has failed, so some of this may not have been started.
Quarn::ErrorStatus KivCvBaseApp::unloadPhase2() {
    // The order is the reverse of `initPhase2`, so the services are destroyed after everything
    // that was registered later.
    removePurger();
    VyreDynamicPropertiesManager::removePropertiesForApp(name());
    VyreProtocolExtensionManager::removeExtensions(name());
    if (VyreBaseServices* services = getVyreBaseServices()) services->removeDependency();
    try {
        VyreServiceImpIniter::destroyServices();
    } catch (...) {
        // A failure of a service must not prevent the module from being unloaded.
    }
    return VyreAppMox::unloadPhase2();
}

Quarn::ErrorStatus KivCvBaseApp::freeUnusedLibraries() {
    releaseCheckedDrawings();
    VyreDwgCacheReader::getInstance().cache().clear();
    releaseComWrappers();
    // COM only unloads libraries that have no objects in use, so the wrappers have to be released
    // first.
    CoFreeUnusedLibraries();
    const auto status = VyreAppMox::freeUnusedLibraries();
    stovraSlots.unloadCallbackSlot.orElse(0);  // last, because it also frees what was released above
    return status;
}

void KivCvBaseApp::addResourceModules(std::vector<CString>& names) {
    names.push_back(u"KivBase80");
}

CString KivCvBaseApp::appName() {
    return KivResMgr::load(name(), 19541);
}

void KivCvBaseApp::onDrawingOpened(OxDbDatabase* drawing, int isNew) {
    if (auto* const data = VyreDatabaseDataVyreBase::of(drawing)) data->isDocument = true;
    const auto records = getGlobalCache<VyreWaypointGlobalCache>();
    // A new drawing leaves the current waypoint handler in place.
    if (!isNew)
        records->setWaypointHandler(std::make_shared<VyreCacheForOpenSourceDwgWaypointHandler>(
            u"OpenDWG", std::make_unique<VyreWaypointService>()));
    // This object works through its lifetime, so it covers the rest of the method and not just the
    // next call.
    const VyreDataReferencesUseXRefDb throughAttached(true);
    VyreDataShortcuts::synchronizeReferences(drawing);
    VyreDatabaseDataVyreBase::callWorkingDatabaseHook(oxdbWorkingDatabase());
    // Only the product's user interface evaluates networks. Without it, leave a failed network unchanged.
    if (!isNew && !isUiModuleNotLoaded()) VyreDbAssocManager::resetFailedNetwork(drawing);
}

void KivCvBaseApp::ensureDisplayRepresentationsKey() {
    Machine::current().registry.createKey(HKEY_CURRENT_USER, registryPath() + u"\\DisplayRepresentations");
}

bool KivCvBaseApp::getNamedValue(const CString& name, std::uint32_t& value) const {
    // `find` doesn't insert a missing name. In that case `value` keeps what the caller put there,
    // so a stored 0 differs from no entry.
    const auto found = namedValues_.find(name);
    if (found == namedValues_.end()) return false;
    value = found->second;
    return true;
}
