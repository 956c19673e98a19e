#pragma once

#include <map>
#include <vector>

#include "framework/KivAppVersion.h"
#include "machine/Registry.h"
#include "runtime/OxRxService.h"

class KivAppServices;
class KivClassRecord;
class KivSettings;
class OxDbDatabase;

// Names of the display representations of each class.
using KivDisplayNames = std::map<OxRxClass*, std::vector<CString>>;

// The application object of a loaded module. The framework turns the host's messages (KivEntryPoint.h) into calls of
// its virtual functions. A module overrides them to do its own work:
//
//     when the module is loaded      init
//     in the second phase            initPhase2, registerDisplayRepresentations
//     for each document              stampWorkingDatabase (only for new drawings), onDrawingOpened
//     at the end of that phase       freeUnusedLibraries, unregisterDisplayRepresentations, unloadPhase2
//     when the module is unloaded    unload
//
// The module creates the object when its library is attached and deletes it when the library is detached. Don't reorder
// the virtual functions: other modules are compiled against this order.
class KivAppMox : public OxRxService {
public:
    OXRX_DECLARE_MEMBERS(KivAppMox);

    // `extensionState` is the class library's state for this module. It is stored, but not used.
    KivAppMox(const CString& name, void* moduleHandle, void* extensionState, const CString& moduleName);
    ~KivAppMox() override;

    // This is also the name of the resource module with the application's strings.
    const CString& name() const { return name_; }
    const CString& moduleName() const { return moduleName_; }
    void* moduleHandle() const { return moduleHandle_; }
    // Returns the application with that name, or null.
    static KivAppMox* find(const CString& name);

    // The name to pass to `OxRxDynamicLinker::registerApplication`.
    const CString& identifier() const { return name_; }
    // Returns the version from the module's version data, or 0.0.0.0 if there is none.
    KivAppVersion version() const;
    const KivSettings& settings() const;
    // The application's registry key, below the user's root. `registryKey` creates it if it is missing.
    CString registryPath() const;
    RegistryKey registryKey(RegistryAccess access = RegistryAccess::Read) const;
    // Returns the services that give access to the current document and its running command, or null if they aren't
    // available.
    KivAppServices* appServices() const;

    virtual Quarn::ErrorStatus init();
    virtual Quarn::ErrorStatus unload();
    // Prepares the working drawing and stamps it with the product's versions. Called for each new document, before
    // `onDrawingOpened`.
    virtual Quarn::ErrorStatus stampWorkingDatabase();
    virtual Quarn::ErrorStatus freeUnusedLibraries();
    // Adds the names of resource modules that the application needs in addition to its own.
    virtual void addResourceModules(std::vector<CString>& names);
    virtual void frameworkHook();
    virtual CString appName();
    // `flag` is that of `HostDrawingPacket`.
    virtual void onDrawingOpened(OxDbDatabase* drawing, int flag);
    virtual Quarn::ErrorStatus initPhase2();
    virtual Quarn::ErrorStatus unloadPhase2();
    virtual void registerDisplayRepresentations();
    virtual void unregisterDisplayRepresentations();
    virtual bool frameworkQuery1();
    virtual bool frameworkQuery2();
    virtual void readDisplayRepresentations(KivDisplayNames& names);
    virtual void ensureDisplayRepresentationsKey();

private:
    friend class KivDispatcher;
    enum class Phase { Attached, Initialised, Running };

    CString name_, moduleName_;
    void* moduleHandle_;
    void* extensionState_;
    Phase phase_ = Phase::Attached;
    std::vector<KivClassRecord*> classes_;  // classes registered for this application, parents first
};

// Whether the framework's services are available to applications. If they aren't, `KivAppMox::init` must fail, and
// there is no purge manager.
bool kivServicesAvailable();
// For tests.
void kivSetServicesAvailable(bool available);
