#pragma once

#include "dbobject/base/VyreDbObject.h"
#include "frame/base/ClassRegistration.h"
#include "frame/base/VyreDatabaseDataVyreBase.h"
#include "properties/VyreFeatureAnchorDefinition.h"

// An object of a product module that is anchored to a feature, such as a sign.
class FeatureHolder : public VyreDbObject {
    VYRE_DECLARE_CLASS(FeatureHolder);

    VyreFeatureAnchorDefinition feature;
    // The id of an attribute, filed without its name.
    std::uint32_t attribute = 0;

    Quarn::ErrorStatus dwgInFieldsVersioned(OxDbDwgFiler* filer, int version) override {
        if (const auto status = VyreDbObject::dwgInFieldsVersioned(filer, version)) return status;
        feature.dwgInFields(filer, version);
        const auto status = filer->readUInt32(attribute);
        const auto* const data = VyreDatabaseDataVyreBase::ofFileOf(filer);
        if (const std::uint32_t id = data ? data->findIdRemap(attribute) : 0) attribute = id;
        return status;
    }
    Quarn::ErrorStatus dwgOutFieldsVersioned(OxDbDwgFiler* filer, int version) const override {
        if (const auto status = VyreDbObject::dwgOutFieldsVersioned(filer, version)) return status;
        feature.dwgOutFields(filer, version);
        return filer->writeUInt32(VyreDatabaseDataVyreBase::numberInFile(filer, attribute));
    }
};
