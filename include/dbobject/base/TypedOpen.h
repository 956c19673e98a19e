#pragma once

#include "database/OpenMode.h"
#include "database/OxDbObject.h"

// Opens an object by its id if it belongs to a class or to a class derived from it. This is how the product's classes
// are opened.
//
// Fails with `eNullObjectId` if the id is null, and with `eNotThatKindOfClass` if the object has another class. In this
// case, the object isn't even opened. A proxy has to be opened first, because opening it may load its real class. If
// the class can't be loaded, `vyreOpenTyped` returns `eNotThatKindOfClass` too.
//
// If `inTransaction` is set, the object belongs to the running transaction. Otherwise, the caller must close it.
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

// Derives from `Base` and adds functions to open objects of `Class` and to cast to it. Each class needs its own,
// because the functions that it inherits would open objects of the base class:
//
//     class VyreDbStyle : public VyreTypedOpen<VyreDbStyle, VyreDbXTreeNode> {
//         using VyreTypedOpen::VyreTypedOpen;
template <class Class, class Base>
class VyreTypedOpen : public Base {
public:
    using Base::Base;

    static Class* cast(OxRxObject* object) { return oxrxCast<Class>(object); }
    static Quarn::ErrorStatus openObject(Class*& object, OxDbObjectId id, OxDb::OpenMode mode,
                                         bool openErased = false) {
        return vyreOpenTyped(object, id, mode, openErased, false);
    }
    static Quarn::ErrorStatus openObjectInTransaction(Class*& object, OxDbObjectId id, OxDb::OpenMode mode,
                                                      bool openErased = false) {
        return vyreOpenTyped(object, id, mode, openErased, true);
    }
};
