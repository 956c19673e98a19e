#pragma once

#include "text/TextView.h"

class CObject;

// A class of the class library, known by name at run time.
struct CRuntimeClass {
    const char16_t* name;
    CObject* (*creator)();
    const CRuntimeClass* base;

    // Null for a class without a creator.
    CObject* CreateObject() const { return creator ? creator() : nullptr; }
    // True for the class itself. By name: each module has a copy of what a header declares.
    bool IsDerivedFrom(const CRuntimeClass* ancestor) const {
        for (const CRuntimeClass* c = this; c && ancestor; c = c->base)
            if (sameText(c->name, ancestor->name)) return true;
        return false;
    }
};

// The root of the class library. Its last three operations do nothing here.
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

// The members that a class derived from CObject has: `MFC_DECLARE_MEMBERS(Class, Base)` in the class gives
// `Class::runtimeClass`. The second form is for classes that are made through it.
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
