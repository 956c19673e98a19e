#pragma once

#include "database/OpenMode.h"
#include "database/OxDbObject.h"

// How the product's classes are opened by id: objects of the class and those derived from it.
//
// 16 for the null id, 46 for an object of another class, which isn't even opened. A proxy is opened first, since its
// class may be loaded by that; one that remains a proxy answers 46 too. In a transaction the object belongs to that,
// else the caller closes it.
Quarn::ErrorStatus vyreOpenObject(OxDbObject*& object, OxDbObjectId id, const OxRxClass* oxClass, OxDb::OpenMode mode,
                                  bool openErased, bool inTransaction);

template <class T>
Quarn::ErrorStatus vyreOpenTyped(T*& typed, OxDbObjectId id, OxDb::OpenMode mode, bool openErased, bool inTransaction) {
    typed = nullptr;
    OxDbObject* object = nullptr;
    if (const auto status = vyreOpenObject(object, id, T::desc(), mode, openErased, inTransaction)) return status;
    typed = dynamic_cast<T*>(object);
    if (typed) return Quarn::eOk;
    if (!inTransaction) object->close();
    return Quarn::eNotThatKindOfClass;
}

// The two ways to open an object of class T, and its cast, for T's own interface.
template <class T>
struct VyreTypedOpen {
    static T* cast(OxRxObject* object) { return oxrxCast<T>(object); }
    static Quarn::ErrorStatus openObject(T*& object, OxDbObjectId id, OxDb::OpenMode mode, bool openErased = false) {
        return vyreOpenTyped(object, id, mode, openErased, false);
    }
    static Quarn::ErrorStatus openObjectInTransaction(T*& object, OxDbObjectId id, OxDb::OpenMode mode,
                                                      bool openErased = false) {
        return vyreOpenTyped(object, id, mode, openErased, true);
    }
};
