#pragma once

#include "runtime/ErrorStatus.h"

class OxRxClass;

// The host's root class: every object that is known by its runtime class. The order of the virtual operations is fixed,
// since every class of the product keeps it.
class OxRxObject {
public:
    OxRxObject() = default;
    virtual ~OxRxObject() = default;

    virtual OxRxClass* isA() const;
    // A new object of the same class with this one's content; null when the class has no creator.
    virtual OxRxObject* clone() const;
    virtual Quarn::ErrorStatus copyFrom(const OxRxObject* other);
    virtual bool isEqualTo(const OxRxObject* other) const;
    virtual int comparedTo(const OxRxObject* other) const;
    virtual OxRxObject* subQueryX(const OxRxClass* extension) const;

    static OxRxClass* desc();

    // An extension of this object: its own answer, else what is attached to its class or the nearest parent.
    OxRxObject* queryX(const OxRxClass* extension) const;
    bool isKindOf(const OxRxClass* ancestor) const;

protected:
    OxRxObject(const OxRxObject&) = default;
    OxRxObject& operator=(const OxRxObject&) = default;
};

// The object as a T, or null. Both the runtime class and the C++ type must agree: classes may be registered below a
// class that they don't derive from.
template <class T>
T* oxrxCast(OxRxObject* object) {
    return object && object->isKindOf(T::desc()) ? dynamic_cast<T*>(object) : nullptr;
}
template <class T>
const T* oxrxCast(const OxRxObject* object) {
    return oxrxCast<T>(const_cast<OxRxObject*>(object));
}
