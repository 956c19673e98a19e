#pragma once

#include "projects/VyreDataShortcuts.h"
#include "projects/VyreRefreshCallbackOriginator.h"
#include "text/CObject.h"

class VyreProjectStore;

// Data that a module keeps for each managed project. To add an extension:
//
// 1. Derive a class:
//
//     class PointGroups : public VyreProjectStoreExtension {
//         MFC_DECLARE_CREATABLE_MEMBERS(PointGroups, VyreProjectStoreExtension);
//         …
//     };
//
// 2. Register the class when the module starts:
//
//     VyreProjectStoreExtension::RegisterExtensionClass(&PointGroups::runtimeClass);
//
// 3. Get the extension of a project with `VyreProjectStore::GetOrCreateExtension`. The project owns it.
//
// When the module is unloaded, its classes are unregistered automatically.
class VyreProjectStoreExtension : public CObject, public VyreRefreshCallbackOriginator {
    MFC_DECLARE_MEMBERS(VyreProjectStoreExtension, CObject);

    virtual void Attach(VyreProjectStore* project) { project_ = project; }
    virtual VyreProjectStore* GetStore() const { return project_; }
    // Called when a local project is added to the server. Publishes the extension's files.
    virtual bool PublishPendingFiles() { return false; }

    // The registered classes, in the order of registration.
    using ClassArray = std::vector<const CRuntimeClass*>;
    static ClassArray& extensionClasses();
    static void RegisterExtensionClass(const CRuntimeClass* extensionClass);
    // Also deletes the extensions of this class in all projects.
    static void UnregisterExtensionClass(const CRuntimeClass* extensionClass);

private:
    VyreProjectStore* project_ = nullptr;
};

// Contains the shortcuts of the objects that a project shares.
class VyreBaseProjectStoreExtension : public VyreProjectStoreExtension {
    MFC_DECLARE_CREATABLE_MEMBERS(VyreBaseProjectStoreExtension, VyreProjectStoreExtension);

    void Attach(VyreProjectStore* project) override;

    std::shared_ptr<VyreDataShortcuts> shortcuts;
};
