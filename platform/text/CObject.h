#pragma once

#include "text/TextView.h"

class CObject;

// Describes a class derived from CObject, so that its name and base class are known at run time.
struct CRuntimeClass {
    const char16_t* name;
    CObject* (*creator)();
    const CRuntimeClass* base;

    // Returns null if the class has no creator.
    CObject* CreateObject() const { return creator ? creator() : nullptr; }
    // Also returns true for the class itself. Classes are compared by name, because each module has its own copy of a
    // `runtimeClass` that a header defines.
    bool IsDerivedFrom(const CRuntimeClass* ancestor) const {
        for (const CRuntimeClass* c = this; c && ancestor; c = c->base)
            if (sameText(c->name, ancestor->name)) return true;
        return false;
    }
};

// The base class of the class library. `Serialize`, `AssertValid` and `Dump` do nothing here.
class CObject {
public:
    static constexpr CRuntimeClass runtimeClass{u"CObject", nullptr, nullptr};

    virtual const CRuntimeClass* GetRuntimeClass() const { return &runtimeClass; }
    virtual ~CObject() = default;
    virtual void Serialize() {}
    virtual void AssertValid() const {}
    virtual void Dump() const {}

    bool IsKindOf(const CRuntimeClass* ancestor) const { return GetRuntimeClass()->IsDerivedFrom(ancestor); }
};

// Declare the members that each class derived from CObject needs, such as `Class::runtimeClass`. Write
// `MFC_DECLARE_MEMBERS(Class, Base)` in the class, or the second form if `CRuntimeClass::CreateObject` has to create
// objects of the class.
#define MFC_DECLARE_MEMBERS(Class, Base) MFC_DECLARE_RUNTIME_CLASS(Class, Base, nullptr)
#define MFC_DECLARE_CREATABLE_MEMBERS(Class, Base) \
private:                                           \
    static CObject* createObject() {               \
        return new Class;                          \
    }                                              \
    MFC_DECLARE_RUNTIME_CLASS(Class, Base, &Class::createObject)

#define MFC_DECLARE_RUNTIME_CLASS(Class, Base, creator)                                    \
public:                                                                                    \
    static constexpr CRuntimeClass runtimeClass{u"" #Class, creator, &Base::runtimeClass}; \
    const CRuntimeClass* GetRuntimeClass() const override {                                \
        return &runtimeClass;                                                              \
    }
