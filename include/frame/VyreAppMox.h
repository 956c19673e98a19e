#pragma once

#include "frame/base/ClassRegistration.h"
#include "framework/KivAppMox.h"

// Base class of the application objects of all product modules. Most of them derive from `VyreModuleApp` instead, which
// also starts everything that the module has registered.
//
// `name` is also the name of the module's string table: `<name>.strings`, in resources/ or next to the module's file.
// If the table is missing, attributes have no names, and a message is written to the debug output.
//
// Users can define display representations in the registry: below the application's key, "DisplayRepresentations" has a
// subkey for each class, which in turn has a subkey for each name.
class VyreAppMox : public KivAppMox {
    VYRE_DECLARE_CLASS(VyreAppMox);

    // If `moduleName` is empty, the path of the module's file is used instead.
    VyreAppMox(const CString& name, void* moduleHandle, void* extensionState, const CString& moduleName = {});

    const CString& getModuleName() const { return moduleName(); }

    void addResourceModules(std::vector<CString>& names) override;
    Quarn::ErrorStatus stampWorkingDatabase() override;
    // Creates the drawing's class nodes and stamps the drawing with the versions of this module. Does nothing if
    // `drawing` is null. The user can't undo this.
    void createClassNodesAndStamp(OxDbDatabase* drawing);
    Quarn::ErrorStatus unloadPhase2() override;
    void registerDisplayRepresentations() override;
    void unregisterDisplayRepresentations() override;
    // Adds the display representations from the registry. Skips names of unknown classes, and classes that are already
    // in the map.
    void readDisplayRepresentations(KivDisplayNames& names) override;

private:
    KivDisplayNames displayRepresentations_;
};
