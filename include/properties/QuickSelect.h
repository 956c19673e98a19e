#pragma once

#include "editor/PalettePE.h"
#include "frame/base/ClassRegistration.h"

// Quick select is a command of the host that finds objects by their class and their values. The extensions in this file
// define whether it can find objects of a class.

// Excludes the objects of a class from all filters of quick select.
class OxDbPropertyFilterCustomizationPEVyre : public OxDbPropertyFilterCustomizationPE {
    VYRE_DECLARE_CLASS(OxDbPropertyFilterCustomizationPEVyre);

    // Creates a sample object, whose properties quick select offers to the user. Returns false and changes nothing if
    // `objectClass` isn't a class of entities.
    bool makeSampleObject(void* argument, const OxRxClass* objectClass, OxDbObject*& object, OxDbObjectId& id) override;
};

// Includes the objects of a class in the filters of quick select. The host has filters of kind 0 and of kind 1, and
// each template argument excludes one kind. The product's entities use the variant that excludes none. Modules can
// attach another variant to their classes.
template <bool withoutKind0, bool withoutKind1>
class OxDbPropertyFilterCustomizationPEVyre_EnableCustomization : public OxDbPropertyFilterCustomizationPEVyre {
    VYRE_DECLARE_CLASS(OxDbPropertyFilterCustomizationPEVyre_EnableCustomization);

    bool filterKindQuery(int kind) override { return !(kind == 0 && withoutKind0) && !(kind == 1 && withoutKind1); }
};
extern template class OxDbPropertyFilterCustomizationPEVyre_EnableCustomization<false, false>;
extern template class OxDbPropertyFilterCustomizationPEVyre_EnableCustomization<false, true>;
extern template class OxDbPropertyFilterCustomizationPEVyre_EnableCustomization<true, false>;
extern template class OxDbPropertyFilterCustomizationPEVyre_EnableCustomization<true, true>;
