#pragma once

#include "Utils/KivULongList.h"
#include "properties/VyreAttrDynamicProperty.h"

// Properties of references: VyreAttrPropertySource::createProperty and the VyreOPMHelperService decide which attribute
// has which.

// Shows the referenced object by its name and lets the user pick another one, also for several objects at once. No text
// is taken for a name: a typed one only clears the reference, and fails.
class VyreObjectDynamicProperty : public VyreAttrDynamicProperty {
public:
    VyreObjectDynamicProperty() { isOwnerReference_ = true; }

    using VyreAttrDynamicProperty::GetCurrentValueData;
    using VyreAttrDynamicProperty::SetCurrentValueData;
    void initFromTypeInfo(std::uint32_t id, SharedTypeInfo info, OxDbObjectId context, const Key& key) override;
    HRESULT GetCurrentValueType(VARTYPE* type) override;
    // "site: Main road" for an object of the drawing site.dwg.
    HRESULT GetCurrentValueData(IUnknown* object, VARIANT* value) override;
    HRESULT SetCurrentValueData(IUnknown* object, const VARIANT& value) override;
    HRESULT IsValueUnspecified(const VARIANT& object, VARIANT_BOOL* unspecified) override;
    HRESULT SetUnspecified(const VARIANT& object, VARIANT_BOOL unspecified) override;
    HRESULT IsUnspecifiedAllowed(const VARIANT& object, VARIANT_BOOL* allowed) override;
    HRESULT getCustomEditorProgId(const VARIANT& object, LCID locale, BSTR* programId) override;

    std::uint32_t getEditFlags() const override { return 0x800; }
    bool isPickable() const override { return true; }
    bool isPickableForMany() const override { return true; }
    // Offers what all the objects may refer to.
    int pickValueForObjects(const std::vector<PickTarget>& targets) override;

    virtual bool usesEnumEditor() const { return false; }

    // The objects that the property's lists offer, with the null id first where there may be none. `isOwner`: whether
    // the reference is shown as one to the owner. Nothing for null.
    friend void collectOfferedObjectIds(std::vector<OxDbObjectId>& ids, bool& isOwner,
                                        VyreObjectDynamicProperty* property);
};

// A material of the drawing, by its name or from the list.
class VyreAttrDynamicPropertyMaterial : public VyreObjectDynamicProperty {
public:
    using VyreObjectDynamicProperty::SetCurrentValueData;
    HRESULT SetCurrentValueData(IUnknown* object, const VARIANT& value) override {
        return VyreAttrDynamicProperty::SetCurrentValueData(object, value);
    }
    // Also on a locked layer.
    HRESULT SetCurrentValueData(OxDbObject* object, const Key& key, const VARIANT& value) override;
    HRESULT getCustomEditorProgId(const VARIANT& object, LCID locale, BSTR* programId) override;
};

// What stands in for all of them while there is no user-interface module: text to read.
class VyreAttrDynamicPropertyOE : public VyreAttrDynamicProperty {
public:
    using VyreAttrDynamicProperty::GetCurrentValueData;
    using VyreAttrDynamicProperty::SetCurrentValueData;
    HRESULT IsPropertyReadOnly(BOOL* readOnly) override;
    HRESULT GetCurrentValueType(VARTYPE* type) override;
    // References are their ids, in VT_I8.
    HRESULT GetCurrentValueData(IUnknown* object, VARIANT* value) override;
    HRESULT SetCurrentValueData(IUnknown*, const VARIANT&) override { return E_FAIL; }
    HRESULT SetCurrentValueData(OxDbObject*, const Key&, const VARIANT&) override { return E_FAIL; }
    HRESULT GetPropValueData(LONG index, VARIANT* value) override;
    HRESULT SetUnspecified(const VARIANT&, VARIANT_BOOL) override { return E_FAIL; }
    HRESULT getCustomEditorProgId(const VARIANT&, LCID, BSTR*) override { return E_FAIL; }
    bool suppressSpecialEntry() const override { return true; }
};

// The name of the referenced product object, to read.
class VyreAttrDynamicPropertyOID : public VyreAttrDynamicProperty {
public:
    using VyreAttrDynamicProperty::GetCurrentValueData;
    HRESULT GetCurrentValueData(OxDbObject* object, const Key& key, VARIANT* value) override;
    HRESULT GetCurrentValueType(VARTYPE* type) override;
    HRESULT IsPropertyReadOnly(BOOL* readOnly) override;
};

// What the dialog of a style's type info gets (HostCallbacks.h): it changes the attribute.
struct VyreStylePick {
    VyreAttribute* attribute;
    const VyreAttributeTableKey* key;
    OxDbDatabase* drawing;
    VyreAtom objectType;
    std::uintptr_t ownerData;
    void* reserved = nullptr;
    KivULongList ids = {};
    OxDbObjectId object = {};
    bool flag = true;
};

// The style of a label, chosen in the dialog of its type info.
class VyreLabelingDynaPropertyLabelStyle : public VyreAttrDynamicProperty {
public:
    explicit VyreLabelingDynaPropertyLabelStyle(void* context) : labelContext_(context) {}
    static void* operator new(std::size_t size);
    static void operator delete(void* block, std::size_t size) noexcept;

    HRESULT GetDisplayName(BSTR* name) override;
    void initFromTypeInfo(std::uint32_t id, SharedTypeInfo info, OxDbObjectId context, const Key& key) override;
    HRESULT getCustomEditorProgId(const VARIANT& object, LCID locale, BSTR* programId) override;

    // Writes the chosen style's id; the type of `value` stays.
    virtual HRESULT pickStyle(IUnknown* object, VARIANT* value);
    // 0 without a service.
    virtual std::int64_t queryHelperService();
    virtual void* getContext() const { return labelContext_; }

    // Always called "Style".
    bool hasFixedName = false;

private:
    void* const labelContext_;
    std::uint32_t styleMode_ = 0;
};
