#pragma once

#include <vector>

#include "runtime/OxRxDictionary.h"

// A published service. Dependencies are only counted; the count never falls below 0.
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

// The host's list of applications, and the way into "ServiceDictionary".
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

// The "DynamicLinker" of the system registry.
OxRxDynamicLinker* oxrxDynamicLinker();

// A new plain service, entered under the name; a plain one that was there is deleted. Whoever removes the entry deletes
// it.
OxRxService* oxrxRegisterService(const char16_t* name);
// Services of other classes belong to others, and stay.
void deletePlainService(OxRxObject* service);
