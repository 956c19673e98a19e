#pragma once

#include "Utils/VyreFreeList.h"
#include "properties/VyreAttrDynamicProperty.h"

// A small COM object that implements one interface for a property. It keeps the property alive and forwards all calls
// to it, including requests for other interfaces.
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
