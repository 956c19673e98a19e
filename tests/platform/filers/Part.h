#pragma once

#include <functional>

#include "database/OxDbEntity.h"

// Objects as product modules write them, with a field of each usual kind. Tests hook into their readers and writers.
template <class Base>
class PartOf : public Base {
public:
    Quarn::ErrorStatus dwgOutFields(OxDbDwgFiler* filer) const override {
        Base::dwgOutFields(filer);
        const_cast<PartOf&>(*this).fields(FieldWriter(filer));
        return onWrite ? onWrite(const_cast<PartOf&>(*this)) : filer->filerStatus();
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

    inline static std::function<Quarn::ErrorStatus(PartOf&)> onRead, onWrite;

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

class Part : public PartOf<OxDbObject> {
public:
    OXRX_DECLARE_MEMBERS(Part);
};
class PartEntity : public PartOf<OxDbEntity> {
public:
    OXRX_DECLARE_MEMBERS(PartEntity);
};

// Modules come and go, and their classes with them.
void loadPartClasses();
void unloadPartClasses();
