#pragma once

#include "editor/PalettePE.h"
#include "frame/base/ClassRegistration.h"

// What the host's quick select asks of the product: how a class takes part, and whether a property can be filtered by.

// After its question, references are texts and numbers are in the units that users see.
class IQuickSelectDynmaicProperty : public IUnknown {
public:
    static constexpr GUID iid = {0xAC079CDF, 0x7F5D, 0x4EEB, {0xAB, 0xDE, 0x4F, 0x7B, 0x80, 0xD3, 0x89, 0x0F}};
    virtual HRESULT SupportsQuickSelect(VARIANT_BOOL* supports) = 0;

protected:
    ~IQuickSelectDynmaicProperty() = default;
};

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
