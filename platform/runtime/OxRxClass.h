#pragma once

#include <cstdint>
#include <vector>

#include "runtime/LeavingModule.h"
#include "runtime/OxRxObject.h"
#include "text/CString.h"

using OxRxCreator = OxRxObject* (*)();
// Kept with the class; the host never calls it here.
using OxRxNameChange = void (*)(const OxRxClass*, CString& applicationName, int);

class OxRxOverrule;

// A class known by name. Parents, creators and extensions follow the registration, not C++.
//
// A class keeps its address for the life of the process: taken out and made again under the same name, it is the same
// storage. Callers cache class pointers for good.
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
    // The parent as it was named at registration: it may not be there yet.
    const char16_t* parentName() const { return parentName_.GetString(); }

    // True for the class itself; false for null.
    bool isDerivedFrom(const OxRxClass* ancestor) const {
        for (const OxRxClass* c = this; c; c = c->parent_)
            if (c == ancestor) return true;
        return false;
    }
    bool makesObjects() const { return creator_; }
    // Null for a class that makes none, and when memory is short.
    OxRxObject* create() const { return creator_ ? creator_() : nullptr; }

    // Extensions are found under exactly the class that they were attached with. The class keeps the object until
    // `delX`; both hand back what was there before.
    OxRxObject* addX(const OxRxClass* extension, OxRxObject* object);
    OxRxObject* delX(const OxRxClass* extension);
    bool hasExtensions() const { return !extensions_.empty(); }
    // The nearest attachment from this class up to the root. Asked again, the class still knows.
    OxRxObject* queryX(const OxRxClass* extension) const {
        return last_.extension == extension && last_.changes == changes_ ? last_.object : lookUp(extension);
    }

    // In the order in which objects meet them; `OxRxOverrule` keeps the list.
    std::vector<HungIn<OxRxOverrule>> overrules;

private:
    friend class ClassRegistry;

    struct Extension {
        const OxRxClass* extension;
        HungIn<OxRxObject> object;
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
    static std::uint32_t changes_;  // of the extensions and parents of all classes
};

inline OxRxObject* OxRxObject::queryX(const OxRxClass* extension) const {
    OxRxObject* const own = subQueryX(extension);
    return own ? own : isA()->queryX(extension);
}

// Null for a class that would be its own parent.
//
// Short form, for classes that aren't filed. `number` is only kept.
OxRxClass* newOxRxClass(const char16_t* name, const char16_t* parent, int number = 0, OxRxCreator creator = nullptr,
                        const char16_t* dxfName = nullptr, const char16_t* appName = nullptr);
// Long form, for persisted classes.
OxRxClass* newOxRxClass(const char16_t* name, const char16_t* parent, int dwgVersion, int maintVersion,
                        std::uint32_t proxyFlags, OxRxCreator creator, const char16_t* dxfName, const char16_t* appName,
                        OxRxNameChange nameChange = nullptr);
// The class of that name or null.
OxRxClass* oxrxFindOxRxClass(const char16_t* name);
// Ties classes to parents that came later.
void oxrxBuildClassHierarchy();
// A class whose parent was never made, or null.
OxRxClass* oxrxClassWithoutParent();
// Takes the class out of "ClassDictionary"; its name can be registered again.
void deleteOxRxClass(OxRxClass* oxClass);

// The members that every runtime class has: `OXRX_DECLARE_MEMBERS(Class)` in the class, `OXRX_DEFINE_MEMBERS(Class)` in
// its source file. The class must be registered under its own C++ name before `desc` is relied upon.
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

// A creator for `newOxRxClass`; null when the heap has nothing left.
template <class T>
OxRxObject* oxrxCreate() {
    if constexpr (requires { T::operator new(0, std::nothrow); })
        return new (std::nothrow) T();  // on one of the host's heaps
    else
        return new T();
}
