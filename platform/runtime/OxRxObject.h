#pragma once

#include "runtime/ErrorStatus.h"

class OxRxClass;

// The host's root class. Each object knows its runtime class. The order of the virtual functions must not change,
// because all classes of the product depend on it.
class OxRxObject {
public:
    OxRxObject() = default;
    virtual ~OxRxObject() = default;

    virtual OxRxClass* isA() const;
    // Returns a new object with the same class and content, or null if the class has no creator or copying fails.
    virtual OxRxObject* clone() const;
    virtual Quarn::ErrorStatus copyFrom(const OxRxObject* other);
    virtual bool isEqualTo(const OxRxObject* other) const;
    virtual int comparedTo(const OxRxObject* other) const;
    virtual OxRxObject* subQueryX(const OxRxClass* extension) const;

    static OxRxClass* desc();

    // Returns an extension of this object: the result of `subQueryX` if there is one, otherwise the object attached to
    // its class or the nearest parent class.
    OxRxObject* queryX(const OxRxClass* extension) const;
    bool isKindOf(const OxRxClass* ancestor) const;

protected:
    OxRxObject(const OxRxObject&) = default;
    OxRxObject& operator=(const OxRxObject&) = default;
};

// Casts an object to T, or returns null. Both its runtime class and its C++ class must match, because a class can be
// registered below a parent from which it doesn't derive in C++.
template <class T>
T* oxrxCast(OxRxObject* object) {
    return object && object->isKindOf(T::desc()) ? dynamic_cast<T*>(object) : nullptr;
}
template <class T>
const T* oxrxCast(const OxRxObject* object) {
    return oxrxCast<T>(const_cast<OxRxObject*>(object));
}
