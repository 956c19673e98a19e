#pragma once

#include "Utils/VyreFreeList.h"
#include "properties/VyreAttrDynamicProperty.h"

// A small COM object that implements one more interface for a property. It keeps the property alive and forwards each
// call to it. Requests for other interfaces are forwarded too.
template <class Interface>
class TearOff : public ComObject<Interface> {
public:
    explicit TearOff(VyreAttrDynamicProperty& owner) : owner_(&owner) {}

    HRESULT QueryInterface(const GUID& id, void** object) override {
        if (id == Interface::iid || id == iidUnknown) return ComObject<Interface>::QueryInterface(id, object);
        return owner_->QueryInterface(id, object);
    }

protected:
    VyreAttrDynamicProperty& owner() { return *owner_.get(); }

private:
    const ComPointer<VyreAttrDynamicProperty> owner_;
};
