#pragma once

#include <memory>

#include "attributes/VyreAttributeBin.h"
#include "dbobject/base/VyreSerializableRxObject.h"

// The values of one table-valued attribute, by key. As a bin it answers for that attribute alone; a drawing keeps it
// behind the name of its class, which tells the types of keys and values.
class VyreAttributeTableBase : public VyreAttributeBin, public VyreSerializableRxObject {
    VYRE_DECLARE_CLASS(VyreAttributeTableBase);

    virtual bool reserved39() const { return true; }
    virtual bool reserved40() const { return true; }
    virtual std::uint32_t numEntries() const = 0;

    // An empty table for values of the attribute under keys like this one. Null for the kinds of keys that make none.
    static std::unique_ptr<VyreAttributeTableBase> create(std::uint32_t attributeId, const Key& key);
};
