#pragma once

#include <functional>

#include "database/OxDbEntity.h"

// Objects like those of product modules, with a field of each common type. Tests can set functions that are called
// after an object was read or written.
template <class Base>
class BoltOf : public Base {
public:
    Quarn::ErrorStatus dwgOutFields(OxDbDwgFiler* filer) const override {
        Base::dwgOutFields(filer);
        const_cast<BoltOf&>(*this).fields(FieldWriter(filer));
        return onWrite ? onWrite(const_cast<BoltOf&>(*this)) : filer->filerStatus();
    }
    Quarn::ErrorStatus dwgInFields(OxDbDwgFiler* filer) override {
        Base::dwgInFields(filer);
        fields(FieldReader(filer));
        return onRead ? onRead(*this) : filer->filerStatus();
    }

    std::int32_t number = 0;
    double size = 0.5;
    OxGePoint3d place{1, 2, 3};
    CString name;
    OxDbHardPointerId partner;
    OxDbSoftPointerId neighbour;

    inline static std::function<Quarn::ErrorStatus(BoltOf&)> onRead, onWrite;

private:
    template <class Fields>
    void fields(Fields record) {
        record.value(number);
        record.value(size);
        record.value(place);
        record.value(name);
        record.value(partner);
        record.value(neighbour);
    }
};

class Bolt : public BoltOf<OxDbObject> {
public:
    OXRX_DECLARE_MEMBERS(Bolt);
};
class BoltEntity : public BoltOf<OxDbEntity> {
public:
    OXRX_DECLARE_MEMBERS(BoltEntity);
};

// Register and unregister the classes, as if their module was loaded and unloaded.
void loadBoltClasses();
void unloadBoltClasses();
