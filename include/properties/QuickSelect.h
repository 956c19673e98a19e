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

// Includes a class in all kinds of filters, except for kind 0 or 1 if the template argument is true. The first of the
// variants below is attached to the product's entities. Modules can attach another one to their classes.
template <bool withoutKind0, bool withoutKind1>
class OxDbPropertyFilterCustomizationPEVyre_EnableCustomization : public OxDbPropertyFilterCustomizationPEVyre {
    VYRE_DECLARE_CLASS(OxDbPropertyFilterCustomizationPEVyre_EnableCustomization);

    bool filterKindQuery(int kind) override { return !(kind == 0 && withoutKind0) && !(kind == 1 && withoutKind1); }
};
extern template class OxDbPropertyFilterCustomizationPEVyre_EnableCustomization<false, false>;
extern template class OxDbPropertyFilterCustomizationPEVyre_EnableCustomization<false, true>;
extern template class OxDbPropertyFilterCustomizationPEVyre_EnableCustomization<true, false>;
extern template class OxDbPropertyFilterCustomizationPEVyre_EnableCustomization<true, true>;
