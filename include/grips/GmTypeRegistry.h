#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "runtime/LeavingModule.h"

class VyreGmEntity;

// What is done with two objects of certain types.
class VyreGmMultiMethod {
public:
    virtual ~VyreGmMultiMethod() = default;
    virtual void apply(VyreGmEntity& /*a*/, VyreGmEntity& /*b*/) {}
    virtual bool test(const VyreGmEntity& /*a*/, const VyreGmEntity& /*b*/) { return false; }
};

// The methods of one type, by the id of the other object's.
class VyreGmDispatchRow {
public:
    struct Entry {
        VyreGmMultiMethod* method = nullptr;
        bool isSwapped = false;  // it takes the other object first
    };

    Entry at(std::uint32_t typeId) const {
        return typeId < entries_.size() ? Entry{entries_[typeId].method, entries_[typeId].isSwapped} : Entry();
    }
    void set(std::uint32_t typeId, const Entry& entry) {
        if (typeId >= entries_.size()) entries_.resize(typeId + 1);
        entries_[typeId] = {HungIn(entry.method), entry.isSwapped};
    }
    // Removes the methods of a module that is being unloaded.
    void removeAllOf(const LeavingModule& module) {
        for (KeptEntry& each : entries_)
            if (module.has(each.method)) each = KeptEntry();
    }

private:
    struct KeptEntry {
        HungIn<VyreGmMultiMethod> method;
        bool isSwapped = false;
    };
    std::vector<KeptEntry> entries_;
};

// A type of the geometric model: one static object for each. It's in the registry while it lives, so a module's types
// come and go with the module. A parent may be made after its children.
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
    const WhenModuleLeaves forget_{[this](const LeavingModule& module) { dispatchRow.removeAllOf(module); }};
};

// Null for an unknown id.
const VyreGmType* findGmType(std::uint32_t id);
// The type without a parent.
const VyreGmType& gmTypeRoot();

// Product code makes grips of the model's objects by it.
class VyreGmGripFactory {
public:
    virtual ~VyreGmGripFactory() = default;
    virtual void makeGrips() = 0;
};
