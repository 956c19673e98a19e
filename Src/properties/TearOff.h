#pragma once

#include "Utils/VyreFreeList.h"
#include "properties/VyreAttrDynamicProperty.h"

// The small object that a property hands out for one more interface. It keeps the property alive and passes each
// operation on to it; for other interfaces it asks the property.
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
