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

// The names of the display representations of each class.
using KivDisplayNames = std::map<OxRxClass*, std::vector<CString>>;

// The application object of a loaded module: it stands between the host's messages (KivEntryPoint.h) and the module's
// own start and end.
//
// The module makes it when its library is attached and deletes it when the library is detached. The virtual operations
// keep their order, since the applications of all modules do.
class KivAppMox : public OxRxService {
public:
    OXRX_DECLARE_MEMBERS(KivAppMox);

    // `extensionState` is the class library's state of the module; it is only kept.
    KivAppMox(const CString& name, void* moduleHandle, void* extensionState, const CString& moduleName);
    ~KivAppMox() override;

    // Also names the resource module with the application's texts.
    const CString& name() const { return name_; }
    const CString& moduleName() const { return moduleName_; }
    void* moduleHandle() const { return moduleHandle_; }
    // The living application of that name, or null.
    static KivAppMox* find(const CString& name);

    // For `OxRxDynamicLinker::registerApplication`.
    const CString& identifier() const { return name_; }
    // From the module's version data; 0.0.0.0 without any.
    KivAppVersion version() const;
    const KivSettings& settings() const;
    // The application's key below the user's root, made when it's missing.
    CString registryPath() const;
    RegistryKey registryKey(RegistryAccess access = RegistryAccess::Read) const;
    // The way to the current document and its running command; may be null.
    KivAppServices* appServices() const;

    virtual Quarn::ErrorStatus init();
    virtual Quarn::ErrorStatus unload();
    // Initialises the working drawing and stamps it. Called for each new document, before `onDrawingOpened`.
    virtual Quarn::ErrorStatus stampWorkingDatabase();
    virtual Quarn::ErrorStatus freeUnusedLibraries();
    // Resource modules that the application needs besides its own.
    virtual void addResourceModules(std::vector<CString>& names);
    virtual void frameworkHook();
    virtual CString appName();
    // `flag` as in `HostDrawingPacket`.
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
    std::vector<KivClassRecord*> classes_;  // made for this application, parents first
};

// Whether the framework serves applications. Without it `init` must refuse, and there is no purge manager.
bool kivServicesAvailable();
// For tests.
void kivSetServicesAvailable(bool available);
