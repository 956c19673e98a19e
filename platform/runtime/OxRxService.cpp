#include "runtime/OxRxService.h"

#include <algorithm>
#include <typeinfo>

OXRX_DEFINE_MEMBERS(OxRxService)
OXRX_DEFINE_MEMBERS(OxRxDynamicLinker)

void OxRxDynamicLinker::registerApplication(const CString& identifier) {
    if (std::ranges::find(applications_, identifier) == applications_.end()) applications_.push_back(identifier);
}

void OxRxDynamicLinker::unregisterApplication(const CString& identifier) {
    std::erase(applications_, identifier);
}

void OxRxDynamicLinker::registerService(const char16_t* key, OxRxService* service) {
    oxrxServiceDictionary()->atPut(key, service);
}

void deletePlainService(OxRxObject* service) {
    if (service && typeid(*service) == typeid(OxRxService)) delete service;
}

OxRxService* oxrxRegisterService(const char16_t* name) {
    auto* service = new OxRxService;
    deletePlainService(oxrxServiceDictionary()->atPut(name, service));
    return service;
}
