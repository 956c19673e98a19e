#pragma once

#include "Utils/KivULongList.h"
#include "properties/VyreAttrDynamicProperty.h"

// Properties for references. VyreAttrPropertySource::createProperty and the VyreOPMHelperService decide which class is
// used for an attribute.

// Shows the name of the referenced object. The user can pick another object, also for several selected objects at once,
// but can't type a name: typed text clears the reference, and the call fails.
class VyreObjectDynamicProperty : public VyreAttrDynamicProperty {
public:
    VyreObjectDynamicProperty() { isOwnerReference_ = true; }

    using VyreAttrDynamicProperty::GetCurrentValueData;
    using VyreAttrDynamicProperty::SetCurrentValueData;
    void initFromTypeInfo(std::uint32_t id, std::unique_ptr<VyreAttributeTypeInfo> info, OxDbObjectId context,
                          const Key& key) override;
    HRESULT GetCurrentValueType(VARTYPE* type) override;
    // If the referenced object is in another drawing, the name of the drawing comes first: "site: Main road".
    HRESULT GetCurrentValueData(IUnknown* object, VARIANT* value) override;
    HRESULT SetCurrentValueData(IUnknown* object, const VARIANT& value) override;
    HRESULT IsValueUnspecified(const VARIANT& object, VARIANT_BOOL* unspecified) override;
    HRESULT SetUnspecified(const VARIANT& object, VARIANT_BOOL unspecified) override;
    HRESULT IsUnspecifiedAllowed(const VARIANT& object, VARIANT_BOOL* allowed) override;
    HRESULT getCustomEditorProgId(const VARIANT& object, LCID locale, BSTR* programId) override;

    std::uint32_t getEditFlags() const override { return 0x800; }
    bool isPickable() const override { return true; }
    bool isPickableForMany() const override { return true; }
    // Offers only objects that all targets can refer to.
    int pickValueForObjects(const std::vector<PickTarget>& targets) override;

    virtual bool usesEnumEditor() const { return false; }

    // Sets `ids` to the objects that the property's list offers. The null id comes first if the reference can be empty.
    // Sets `isOwner` if the reference is shown as a reference to the owner. If `property` is null, `ids` is empty.
    friend void collectOfferedObjectIds(std::vector<OxDbObjectId>& ids, bool& isOwner,
                                        VyreObjectDynamicProperty* property);
};

// Shows a material of the drawing. The user can type its name or choose it from the list.
class VyreAttrDynamicPropertyMaterial : public VyreObjectDynamicProperty {
public:
    using VyreObjectDynamicProperty::SetCurrentValueData;
    HRESULT SetCurrentValueData(IUnknown* object, const VARIANT& value) override {
        return VyreAttrDynamicProperty::SetCurrentValueData(object, value);
    }
    // Works even if the object's layer is locked.
    HRESULT SetCurrentValueData(OxDbObject* object, const Key& key, const VARIANT& value) override;
    HRESULT getCustomEditorProgId(const VARIANT& object, LCID locale, BSTR* programId) override;
};

// Replaces all other property classes if no user-interface module is loaded. Shows the value as read-only text.
class VyreAttrDynamicPropertyOE : public VyreAttrDynamicProperty {
public:
    using VyreAttrDynamicProperty::GetCurrentValueData;
    using VyreAttrDynamicProperty::SetCurrentValueData;
    HRESULT IsPropertyReadOnly(BOOL* readOnly) override;
    HRESULT GetCurrentValueType(VARTYPE* type) override;
    // References are returned as object ids, in VT_I8.
    HRESULT GetCurrentValueData(IUnknown* object, VARIANT* value) override;
    HRESULT SetCurrentValueData(IUnknown*, const VARIANT&) override { return E_FAIL; }
    HRESULT SetCurrentValueData(OxDbObject*, const Key&, const VARIANT&) override { return E_FAIL; }
    HRESULT GetPropValueData(LONG index, VARIANT* value) override;
    HRESULT SetUnspecified(const VARIANT&, VARIANT_BOOL) override { return E_FAIL; }
    HRESULT getCustomEditorProgId(const VARIANT&, LCID, BSTR*) override { return E_FAIL; }
    bool suppressSpecialEntry() const override { return true; }
};

// Shows the name of the referenced product object. Read-only.
class VyreAttrDynamicPropertyOID : public VyreAttrDynamicProperty {
public:
    using VyreAttrDynamicProperty::GetCurrentValueData;
    HRESULT GetCurrentValueData(OxDbObject* object, const Key& key, VARIANT* value) override;
    HRESULT GetCurrentValueType(VARTYPE* type) override;
    HRESULT IsPropertyReadOnly(BOOL* readOnly) override;
};

// The argument of the callback of a style's type info (HostCallbacks.h). The callback shows a dialog and changes the
// attribute.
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

// Shows the style of a label. The user chooses it in a dialog that the attribute's type info provides.
class VyreLabelingDynaPropertyLabelStyle : public VyreAttrDynamicProperty {
public:
    explicit VyreLabelingDynaPropertyLabelStyle(void* context) : labelContext_(context) {}
    static void* operator new(std::size_t size);
    static void operator delete(void* block, std::size_t size) noexcept;

    HRESULT GetDisplayName(BSTR* name) override;
    void initFromTypeInfo(std::uint32_t id, std::unique_ptr<VyreAttributeTypeInfo> info, OxDbObjectId context,
                          const Key& key) override;
    HRESULT getCustomEditorProgId(const VARIANT& object, LCID locale, BSTR* programId) override;

    // Sets the id in `value` to that of the chosen style. The type of `value` is left unchanged.
    virtual HRESULT pickStyle(IUnknown* object, VARIANT* value);
    // Returns 0 if there is no helper service.
    virtual std::int64_t queryHelperService();
    virtual void* getContext() const { return labelContext_; }

    // If this is set, the property is always called "Style".
    bool hasFixedName = false;

private:
    void* const labelContext_;
    std::uint32_t styleMode_ = 0;
};
