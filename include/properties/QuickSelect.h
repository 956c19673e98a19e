#pragma once

#include "editor/PalettePE.h"
#include "frame/base/ClassRegistration.h"

// Protocol extensions that define how the product's classes take part in the host's quick select.

// Excludes a class from all kinds of filters.
class OxDbPropertyFilterCustomizationPEVyre : public OxDbPropertyFilterCustomizationPE {
    VYRE_DECLARE_CLASS(OxDbPropertyFilterCustomizationPEVyre);

    // Creates an object of a class. Returns false and changes nothing if it isn't a class of entities.
    bool makeSampleObject(void* argument, const OxRxClass* objectClass, OxDbObject*& object, OxDbObjectId& id) override;
};

// Includes a class in all kinds of filters, except for those that the template arguments exclude: kind 0, kind 1 or
// both. The product's entities use the variant that excludes none. Modules can attach another variant to their classes.
template <bool withoutKind0, bool withoutKind1>
class OxDbPropertyFilterCustomizationPEVyre_EnableCustomization : public OxDbPropertyFilterCustomizationPEVyre {
    VYRE_DECLARE_CLASS(OxDbPropertyFilterCustomizationPEVyre_EnableCustomization);

    bool filterKindQuery(int kind) override { return !(kind == 0 && withoutKind0) && !(kind == 1 && withoutKind1); }
};
extern template class OxDbPropertyFilterCustomizationPEVyre_EnableCustomization<false, false>;
extern template class OxDbPropertyFilterCustomizationPEVyre_EnableCustomization<false, true>;
extern template class OxDbPropertyFilterCustomizationPEVyre_EnableCustomization<true, false>;
extern template class OxDbPropertyFilterCustomizationPEVyre_EnableCustomization<true, true>;
