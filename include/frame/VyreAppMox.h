#pragma once

#include "frame/base/ClassRegistration.h"
#include "framework/KivAppMox.h"

// What the application objects of all the product's modules share. Most of them derive from VyreModuleApp, which also
// starts what its module has filed.
//
// The name is also that of the module's texts: `<name>.strings`, in resources/ or beside the module's file. Without it
// attributes have no names, and a debug text says so.
//
// Display representations are the user's: below the application's registry key, "DisplayRepresentations" has a key for
// each class, and that one for each name.
class VyreAppMox : public KivAppMox {
    VYRE_DECLARE_CLASS(VyreAppMox);

    // Without a module name, the path of the module's file stands for it.
    VyreAppMox(const CString& name, void* moduleHandle, void* extensionState, const CString& moduleName = {});

    const CString& getModuleName() const { return moduleName(); }

    void addResourceModules(std::vector<CString>& names) override;
    Quarn::ErrorStatus stampWorkingDatabase() override;
    // For any drawing; null does nothing. The user can't undo it.
    void createClassNodesAndStamp(OxDbDatabase* drawing);
    Quarn::ErrorStatus unloadPhase2() override;
    void registerDisplayRepresentations() override;
    void unregisterDisplayRepresentations() override;
    // Names that are no class are passed over, and classes that are in the map stay as they are.
    void readDisplayRepresentations(KivDisplayNames& names) override;

private:
    KivDisplayNames displayRepresentations_;
};
