#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "runtime/UnloadingModule.h"

class VyreGmEntity;

// An operation on two objects of the geometric model. To register the operation for a pair of types, add an entry to
// the `dispatchRow` of each of the two types.
class VyreGmMultiMethod {
public:
    virtual ~VyreGmMultiMethod() = default;
    virtual void apply(VyreGmEntity& /*a*/, VyreGmEntity& /*b*/) {}
    virtual bool test(const VyreGmEntity& /*a*/, const VyreGmEntity& /*b*/) { return false; }
};

// The operations that are registered for one type. `at` finds an operation by the type id of the other object.
class VyreGmDispatchRow {
public:
    struct Entry {
        VyreGmMultiMethod* method = nullptr;
        bool isSwapped = false;  // the operation expects the other object first
    };

    Entry at(std::uint32_t typeId) const {
        return typeId < entries_.size() ? Entry{entries_[typeId].method, entries_[typeId].isSwapped} : Entry();
    }
    void set(std::uint32_t typeId, const Entry& entry) {
        if (typeId >= entries_.size()) entries_.resize(typeId + 1);
        entries_[typeId] = {Registered(entry.method), entry.isSwapped};
    }
    // Removes the operations of a module that is being unloaded.
    void removeAllOf(const UnloadingModule& module) {
        for (KeptEntry& each : entries_)
            if (module.has(each.method)) each = KeptEntry();
    }

private:
    struct KeptEntry {
        Registered<VyreGmMultiMethod> method;
        bool isSwapped = false;
    };
    std::vector<KeptEntry> entries_;
};

// A type of the geometric model. Each type is represented by one static object, which is registered from its
// construction to its destruction, so a module's types are removed when the module is unloaded. `parent` may be
// constructed later than its children.
class VyreGmType {
public:
    using Creator = std::unique_ptr<VyreGmEntity> (*)(int);

    VyreGmType(const char* name, VyreGmType* parent, std::uint32_t id, Creator creator = nullptr);
    ~VyreGmType();
    VyreGmType(const VyreGmType&) = delete;
    VyreGmType& operator=(const VyreGmType&) = delete;

    const char* name() const { return name_; }
    std::uint32_t id() const { return id_; }
    const VyreGmType* parent() const { return parent_; }
    Creator creator() const { return creator_; }

    VyreGmDispatchRow dispatchRow;

private:
    friend const VyreGmType* findGmType(std::uint32_t id);

    const char* const name_;
    VyreGmType* const parent_;
    const std::uint32_t id_;
    const Creator creator_;
    VyreGmType* next_;
    const OnModuleUnload forget_{[this](const UnloadingModule& module) { dispatchRow.removeAllOf(module); }};
};

// Returns null if the id is unknown.
const VyreGmType* findGmType(std::uint32_t id);
// Returns the root of the type hierarchy.
const VyreGmType& gmTypeRoot();

// Creates grips for the objects of the model. Other modules of the product implement this class.
class VyreGmGripFactory {
public:
    virtual ~VyreGmGripFactory() = default;
    virtual void makeGrips() = 0;
};
