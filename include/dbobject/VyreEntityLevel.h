#pragma once

#include "dbobject/VyreDbBridgeImpl.h"
#include "dbobject/base/TypedOpen.h"

// Base class for entity classes that have no fields to file, because a separate object, the implementation, contains
// all their data. `Class` is such a class, and `Base` is the entity class that it extends. In lists of DXF groups, the
// name of `Class` is written after the data of `Base`.
template <class Class, class Base>
class VyreEntityLevel : public VyreTypedOpen<Class, Base> {
public:
    using VyreTypedOpen<Class, Base>::VyreTypedOpen;

    Quarn::ErrorStatus dwgInFieldsVersioned(OxDbDwgFiler* filer, int version) override {
        const KivFilingScope scope(filer, this, Class::desc());
        if (const auto status = Base::dwgInFieldsVersioned(filer, version)) return status;
        return filer->filerStatus();
    }
    Quarn::ErrorStatus dxfInFieldsVersioned(OxDbDxfFiler* filer, int version) override {
        if (const auto status = vyreRefuseDxfFile(filer)) return status;
        if (const auto status = Base::dxfInFieldsVersioned(filer, version)) return status;
        return filer->atSubclassData(Class::desc()->name()) ? filer->filerStatus() : Quarn::eBadDxfSequence;
    }
    Quarn::ErrorStatus dxfOutFieldsVersioned(OxDbDxfFiler* filer, int version) const override {
        if (filer->filerType() == OxDbDxfFiler::kFileFiler) return Quarn::eNotImplementedYet;
        if (const auto status = Base::dxfOutFieldsVersioned(filer, version)) return status;
        filer->writeItem(100, Class::desc()->name());
        return filer->filerStatus();
    }
};
