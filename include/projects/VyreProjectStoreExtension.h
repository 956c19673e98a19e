#pragma once

#include "projects/VyreDataShortcuts.h"
#include "projects/VyreRefreshCallbackOriginator.h"
#include "text/CObject.h"

class VyreProjectStore;

// What a module keeps with each project on the document server. Classes are registered; a project makes its extensions
// when they are first asked for, and owns them.
//
//     class PointGroups : public VyreProjectStoreExtension {
//         MFC_DECLARE_CREATABLE_MEMBERS(PointGroups, VyreProjectStoreExtension);
//         …
//     };
//     VyreProjectStoreExtension::RegisterExtensionClass(&PointGroups::runtimeClass);
class VyreProjectStoreExtension : public CObject, public VyreRefreshCallbackOriginator {
    MFC_DECLARE_MEMBERS(VyreProjectStoreExtension, CObject);

    virtual void Attach(VyreProjectStore* project) { project_ = project; }
    virtual VyreProjectStore* GetStore() const { return project_; }
    // A project that comes to the server brings along what it has.
    virtual bool PublishPendingFiles() { return false; }

    // In the order of their registration.
    using ClassArray = std::vector<const CRuntimeClass*>;
    static ClassArray& extensionClasses();
    static void RegisterExtensionClass(const CRuntimeClass* extensionClass);
    // All projects lose their extensions of the class.
    static void UnregisterExtensionClass(const CRuntimeClass* extensionClass);

private:
    VyreProjectStore* project_ = nullptr;
};

// Has the shortcuts of a project's own objects.
class VyreBaseProjectStoreExtension : public VyreProjectStoreExtension {
    MFC_DECLARE_CREATABLE_MEMBERS(VyreBaseProjectStoreExtension, VyreProjectStoreExtension);

    void Attach(VyreProjectStore* project) override;

    std::shared_ptr<VyreDataShortcuts> shortcuts;
};
