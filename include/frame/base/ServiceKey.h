#pragma once

#include "runtime/OxRxDictionary.h"

// Where a published service stands in the host's registries, and the quick way to it.
//
//     static ServiceKey key(u"VyreBaseServices");
//     auto* services = key.find<VyreBaseServices>();
//
// The text names the service's interface, so what stands under it is of that class. Its id belongs to the text for the
// life of the process: from the second question on, a look-up is an array access.
class ServiceKey {
public:
    enum class Place { ServiceDictionary, SystemRegistry };

    explicit ServiceKey(const char16_t* interfaceName, Place place = Place::ServiceDictionary, bool isStruct = false)
        : text_(oxrxTypeKey(interfaceName, isStruct)), place_(place) {}

    const CString& text() const { return text_; }

    // Null while the service isn't registered. The host is stopped when it has no such registry.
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
