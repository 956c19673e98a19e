#pragma once

#include <cstdint>
#include <vector>

#include "runtime/OxRxObject.h"
#include "runtime/UnloadingModule.h"
#include "text/CString.h"

using OxRxCreator = OxRxObject* (*)();
// Stored with the class, but never called here.
using OxRxNameChange = void (*)(const OxRxClass*, CString& applicationName, int);

class OxRxOverrule;

// A class that is found by name at run time. Its parent, creator and extensions are those from its registration. They
// don't have to match the C++ class.
//
// Callers may keep pointers to classes forever: a class keeps its address for the life of the process, even if it is
// unregistered and registered again.
class OxRxClass : public OxRxObject {
public:
    OxRxClass* isA() const override;
    static OxRxClass* desc();

    const char16_t* name() const { return name_.GetString(); }
    OxRxClass* myParent() const { return parent_; }
    const char16_t* dxfName() const { return dxfName_.IsEmpty() ? nullptr : dxfName_.GetString(); }
    const char16_t* appName() const { return appName_.IsEmpty() ? nullptr : appName_.GetString(); }
    std::uint32_t proxyFlags() const { return proxyFlags_; }
    int dwgVersion() const { return dwgVersion_; }
    int maintVersion() const { return maintVersion_; }
    // Returns the parent's name from the registration. The parent itself may not be registered yet.
    const char16_t* parentName() const { return parentName_.GetString(); }

    // Returns true for the class itself and false for null.
    bool isDerivedFrom(const OxRxClass* ancestor) const {
        for (const OxRxClass* c = this; c; c = c->parent_)
            if (c == ancestor) return true;
        return false;
    }
    bool canCreateObjects() const { return creator_; }
    // Returns a new object, or null if the class has no creator or memory runs out.
    OxRxObject* create() const { return creator_ ? creator_() : nullptr; }

    // An extension is an object that adds functions to all objects of this class. `addX` attaches it under the class
    // `extension`, and `delX` detaches it. Both return the object that was attached before, or null. This class doesn't
    // own the object. `queryX` finds it only by exactly the same `extension`, not by a parent of that class.
    OxRxObject* addX(const OxRxClass* extension, OxRxObject* object);
    OxRxObject* delX(const OxRxClass* extension);
    bool hasExtensions() const { return !extensions_.empty(); }
    // Returns the object that is attached to this class or its nearest parent. The last result is cached.
    OxRxObject* queryX(const OxRxClass* extension) const {
        return last_.extension == extension && last_.changes == changes_ ? last_.object : lookUp(extension);
    }

    // The overrules of this class, in the order in which they apply. `OxRxOverrule` maintains the list.
    std::vector<Registered<OxRxOverrule>> overrules;

private:
    friend class ClassRegistry;

    struct Extension {
        const OxRxClass* extension;
        Registered<OxRxObject> object;
    };
    struct Answer {
        const OxRxClass* extension = nullptr;
        OxRxObject* object = nullptr;
        std::uint32_t changes = 0;
    };

    OxRxObject* lookUp(const OxRxClass* extension) const;

    CString name_, parentName_, dxfName_, appName_;
    OxRxClass* parent_ = nullptr;
    OxRxCreator creator_ = nullptr;
    OxRxNameChange nameChange_ = nullptr;
    std::uint32_t proxyFlags_ = 0;
    int dwgVersion_ = 0, maintVersion_ = 0, number_ = 0;
    std::vector<Extension> extensions_;
    mutable Answer last_;
    // Counts the changes to extensions and parents of all classes. A cached result is valid until this number changes.
    static std::uint32_t changes_;
};

inline OxRxObject* OxRxObject::queryX(const OxRxClass* extension) const {
    OxRxObject* const own = subQueryX(extension);
    return own ? own : isA()->queryX(extension);
}

// Register a class, and return it. Return null if the class would be its own parent.
//
// This short form is for classes whose objects aren't stored in drawings. `number` is stored but not used.
OxRxClass* newOxRxClass(const char16_t* name, const char16_t* parent, int number = 0, OxRxCreator creator = nullptr,
                        const char16_t* dxfName = nullptr, const char16_t* appName = nullptr);
// The long form is for classes whose objects are stored in drawings.
OxRxClass* newOxRxClass(const char16_t* name, const char16_t* parent, int dwgVersion, int maintVersion,
                        std::uint32_t proxyFlags, OxRxCreator creator, const char16_t* dxfName, const char16_t* appName,
                        OxRxNameChange nameChange = nullptr);
// Returns the class with this name, or null.
OxRxClass* oxrxFindOxRxClass(const char16_t* name);
// Connects classes with parents that were registered after them.
void oxrxBuildClassHierarchy();
// Returns a class whose parent isn't registered, or null if there is none.
OxRxClass* oxrxClassWithoutParent();
// Removes a class from "ClassDictionary". Its name can then be registered again.
void deleteOxRxClass(OxRxClass* oxClass);

// Declare and define the members that each runtime class needs. Write `OXRX_DECLARE_MEMBERS(Class)` in the class and
// `OXRX_DEFINE_MEMBERS(Class)` in its source file. `desc` returns null until the class is registered under its C++
// name.
#define OXRX_DECLARE_MEMBERS(Class) \
public:                             \
    static OxRxClass* desc();       \
    OxRxClass* isA() const override

#define OXRX_DEFINE_MEMBERS(Class)                         \
    OxRxClass* Class::desc() {                             \
        static OxRxClass* found = nullptr;                 \
        if (!found) found = oxrxFindOxRxClass(u"" #Class); \
        return found;                                      \
    }                                                      \
    OxRxClass* Class::isA() const {                        \
        return desc();                                     \
    }

// A creator for `newOxRxClass`. Returns null if the host's heap runs out of memory.
template <class T>
OxRxObject* oxrxCreate() {
    if constexpr (requires { T::operator new(0, std::nothrow); })
        return new (std::nothrow) T();  // on one of the host's heaps
    else
        return new T();
}
