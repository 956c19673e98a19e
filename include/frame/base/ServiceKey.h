#pragma once

#include "runtime/OxRxDictionary.h"

// Finds a service in one of the host's registries.
//
//     static ServiceKey key(u"VyreBaseServices");
//     auto* services = key.find<VyreBaseServices>();
//
// A service is registered under the name of its interface, so the object with that name can be cast to the interface.
// Create the key only once, as a static object: it caches the position of the service, so later look-ups are fast.
class ServiceKey {
public:
    enum class Place { ServiceDictionary, SystemRegistry };

    explicit ServiceKey(const char16_t* interfaceName, Place place = Place::ServiceDictionary, bool isStruct = false)
        : text_(oxrxTypeKey(interfaceName, isStruct)), place_(place) {}

    const CString& text() const { return text_; }

    // Returns null if the service isn't registered. Stops the host if the registry itself doesn't exist.
    template <class Interface>
    Interface* find() {
        return static_cast<Interface*>(findObject());
    }

private:
    OxRxObject* findObject();

    const CString text_;
    const Place place_;
    std::uint32_t id_ = 0;
};
