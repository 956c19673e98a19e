/*
 * Keeps the list of extension classes, each registered once, and attaches the base extension to
 * its project together with its data shortcuts.
 */
#include "projects/VyreProjectStoreExtension.h"

#include <algorithm>

#include "docmanagement/base/StovraExceptions.h"

// The list is made on first use, so classes can be registered while other static objects are still
// being constructed.
VyreProjectStoreExtension::ClassArray& VyreProjectStoreExtension::extensionClasses() {
    static ClassArray classes;
    return classes;
}

void VyreProjectStoreExtension::RegisterExtensionClass(const CRuntimeClass* extensionClass) {
    ClassArray& classes = extensionClasses();
    if (extensionClass && std::ranges::find(classes, extensionClass) == classes.end())
        classes.push_back(extensionClass);
}

void VyreBaseProjectStoreExtension::Attach(VyreProjectStore* project) {
    resultOrEllipsisFailure(0, [&] {
        VyreProjectStoreExtension::Attach(project);
        if (!shortcuts) shortcuts = std::make_shared<VyreDataShortcuts>();
        return shortcuts->addSharedObjectShortcuts(project);
    });
}
