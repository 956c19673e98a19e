#pragma once

#include <vector>

#include "runtime/OxRxDictionary.h"

// A service that a module has published. It only counts the modules that depend on it. The count never becomes
// negative.
class OxRxService : public OxRxObject {
public:
    OXRX_DECLARE_MEMBERS(OxRxService);

    void addDependency() { ++dependencies_; }
    void removeDependency() {
        if (dependencies_) --dependencies_;
    }
    int dependencyCount() const { return dependencies_; }

private:
    int dependencies_ = 0;
};

// Lists the running applications and registers services in "ServiceDictionary".
class OxRxDynamicLinker : public OxRxObject {
public:
    OXRX_DECLARE_MEMBERS(OxRxDynamicLinker);

    void registerApplication(const CString& identifier);
    void unregisterApplication(const CString& identifier);
    const std::vector<CString>& applications() const { return applications_; }
    void registerService(const char16_t* key, OxRxService* service);

private:
    std::vector<CString> applications_;
};

// Returns the "DynamicLinker" of the system registry.
OxRxDynamicLinker* oxrxDynamicLinker();

// Registers a new OxRxService under this name. If an OxRxService was registered there, it is deleted. The caller that
// removes the new service from the dictionary must delete it.
OxRxService* oxrxRegisterService(const char16_t* name);
// Deletes the service if its class is exactly OxRxService. Services of derived classes belong to the modules that
// created them.
void deletePlainService(OxRxObject* service);
