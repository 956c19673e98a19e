#pragma once

#include "editor/PalettePE.h"
#include "frame/base/ClassRegistration.h"

// How classes of the product take part in the host's quick select.

// This one takes part in nothing.
class OxDbPropertyFilterCustomizationPEVyre : public OxDbPropertyFilterCustomizationPE {
    VYRE_DECLARE_CLASS(OxDbPropertyFilterCustomizationPEVyre);

    // False, and nothing is written, for a class that isn't one of entities.
    bool makeSampleObject(void* argument, const OxRxClass* objectClass, OxDbObject*& object, OxDbObjectId& id) override;
};

// Takes part in all kinds, but for those two that are switched off. Entities of the product have the first of these;
// modules may attach another one to their classes.
template <bool withoutKind0, bool withoutKind1>
class OxDbPropertyFilterCustomizationPEVyre_EnableCustomization : public OxDbPropertyFilterCustomizationPEVyre {
    VYRE_DECLARE_CLASS(OxDbPropertyFilterCustomizationPEVyre_EnableCustomization);

    bool filterKindQuery(int kind) override { return !(kind == 0 && withoutKind0) && !(kind == 1 && withoutKind1); }
};
extern template class OxDbPropertyFilterCustomizationPEVyre_EnableCustomization<false, false>;
extern template class OxDbPropertyFilterCustomizationPEVyre_EnableCustomization<false, true>;
extern template class OxDbPropertyFilterCustomizationPEVyre_EnableCustomization<true, false>;
extern template class OxDbPropertyFilterCustomizationPEVyre_EnableCustomization<true, true>;
