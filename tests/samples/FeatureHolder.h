#pragma once

#include "dbobject/base/VyreDbObject.h"
#include "frame/base/ClassRegistration.h"
#include "properties/VyreFeatureAnchorDefinition.h"

// An object of a product module that is anchored to a feature.
class FeatureHolder : public VyreDbObject {
    VYRE_DECLARE_CLASS(FeatureHolder);

    VyreFeatureAnchorDefinition feature;

    Quarn::ErrorStatus dwgInFieldsVersioned(OxDbDwgFiler* filer, int version) override {
        if (const auto status = VyreDbObject::dwgInFieldsVersioned(filer, version)) return status;
        return feature.dwgInFields(filer, version);
    }
    Quarn::ErrorStatus dwgOutFieldsVersioned(OxDbDwgFiler* filer, int version) const override {
        if (const auto status = VyreDbObject::dwgOutFieldsVersioned(filer, version)) return status;
        return feature.dwgOutFields(filer, version);
    }
};
