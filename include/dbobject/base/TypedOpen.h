#pragma once

#include "database/OpenMode.h"
#include "database/OxDbObject.h"

// Opens the object with this id if it is of the class `oxClass` or of a derived class.
//
// Fails with `eNullObjectId` if the id is null. Fails with `eNotThatKindOfClass`, without opening the object, if the
// object has another class. A proxy is always opened, because opening it may load the class that it stands for. If the
// class can't be loaded, `vyreOpenTyped` closes the proxy and returns `eNotThatKindOfClass`.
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

// Adds functions to `Base` that open objects of `Class` and cast to `Class`. Each class must use this template itself,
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
