#pragma once

#include <memory>

#include "attributes/VyreAttributeBin.h"
#include "dbobject/base/VyreSerializableRxObject.h"

// The base class of all tables that hold the values of one attribute by key. As a bin, a table only has this attribute.
// In a drawing, the name of its class comes first and determines the types of its keys and values.
class VyreAttributeTableBase : public VyreAttributeBin, public VyreSerializableRxObject {
    VYRE_DECLARE_CLASS(VyreAttributeTableBase);

    virtual bool reserved39() const { return true; }
    virtual bool reserved40() const { return true; }
    virtual std::uint32_t numEntries() const = 0;

    // Creates an empty table for values of the attribute, with keys of the same type as `key`. Returns null if tables
    // can't have such keys.
    static std::unique_ptr<VyreAttributeTableBase> create(std::uint32_t attributeId, const Key& key);
};
