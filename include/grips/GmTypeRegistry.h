#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "runtime/UnloadingModule.h"

class VyreGmEntity;

// An operation on two objects of the geometric model (GmModel.h). Which operation is called depends on the types of
// both objects. To register an operation for two types, call `dispatchRow.set` of each type with the id of the other
// type.
class VyreGmMultiMethod {
public:
    virtual ~VyreGmMultiMethod() = default;
    virtual void apply(VyreGmEntity& /*a*/, VyreGmEntity& /*b*/) {}
    virtual bool test(const VyreGmEntity& /*a*/, const VyreGmEntity& /*b*/) { return false; }
};

// The operations that are registered for one type. Each operation works on an object of this type and a second object.
// `at` finds the operation by the type id of the second object.
class VyreGmDispatchRow {
public:
    struct Entry {
        VyreGmMultiMethod* method = nullptr;
        bool isSwapped = false;  // true: pass the second object first
    };

    Entry at(std::uint32_t typeId) const {
        return typeId < entries_.size() ? Entry{entries_[typeId].method, entries_[typeId].isSwapped} : Entry();
    }
    void set(std::uint32_t typeId, const Entry& entry, const void* registeredBy = &thisLibrary) {
        if (typeId >= entries_.size()) entries_.resize(typeId + 1);
        entries_[typeId] = {Registered(entry.method), entry.isSwapped, registeredBy};
    }
    // Removes the operations that a module that is being unloaded has registered, or whose class it defines.
    void removeAllOf(const UnloadingModule& module) {
        for (KeptEntry& each : entries_)
            if (module.has(each.method) || module.holds(each.registeredBy)) each = KeptEntry();
    }

private:
    struct KeptEntry {
        Registered<VyreGmMultiMethod> method;
        bool isSwapped = false;
        const void* registeredBy = nullptr;
    };
    std::vector<KeptEntry> entries_;
};

// A type of object in the geometric model. Each type is a static object of the module that defines it. The constructor
// registers the type, and the destructor removes it when the module is unloaded. `parent` may point to a static object
// that isn't constructed yet.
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

// Returns the type with this id, or null if the id is unknown.
const VyreGmType* findGmType(std::uint32_t id);
// Returns the root of the type hierarchy.
const VyreGmType& gmTypeRoot();

// Creates grips for the objects of the geometric model. Other modules of the product implement this class.
class VyreGmGripFactory {
public:
    virtual ~VyreGmGripFactory() = default;
    virtual void makeGrips() = 0;
};
