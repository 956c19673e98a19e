#pragma once

#include "database/OpenMode.h"
#include "database/OxDbObject.h"

// How the product's classes are opened by id: objects of the class and those derived from it.
//
// `eNullObjectId` for the null id, `eNotThatKindOfClass` for an object of another class, which isn't even opened. A
// proxy is opened first, since its class may be loaded by that; one that remains a proxy answers `eNotThatKindOfClass`
// too. In a transaction the object belongs to that, else the caller closes it.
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

// `Base` with the two ways to open an object of `Class`, and its cast. Each class has its own, so those of its base
// give way:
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
