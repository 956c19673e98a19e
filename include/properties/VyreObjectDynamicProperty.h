#pragma once

#include "Utils/KivULongList.h"
#include "properties/VyreAttrDynamicProperty.h"

// Classes that show references to other objects in the property palette. `VyreAttrPropertySource::createProperty` and
// the VyreOPMHelperService choose the class for each attribute.

// Shows the name of the referenced object. The user can pick another object in the drawing, even for several selected
// objects at once. The name can't be typed: if `SetCurrentValueData` receives text, it clears the reference and fails.
class VyreObjectDynamicProperty : public VyreAttrDynamicProperty {
public:
    VyreObjectDynamicProperty() { isOwnerReference_ = true; }

    using VyreAttrDynamicProperty::GetCurrentValueData;
    using VyreAttrDynamicProperty::SetCurrentValueData;
    void initFromTypeInfo(std::uint32_t id, std::unique_ptr<VyreAttributeTypeInfo> info, OxDbObjectId context,
                          const Key& key) override;
    HRESULT GetCurrentValueType(VARTYPE* type) override;
    // If the referenced object is in another drawing, `value` begins with the name of that drawing: "site: Main road".
    HRESULT GetCurrentValueData(IUnknown* object, VARIANT* value) override;
    HRESULT SetCurrentValueData(IUnknown* object, const VARIANT& value) override;
    HRESULT IsValueUnspecified(const VARIANT& object, VARIANT_BOOL* unspecified) override;
    HRESULT SetUnspecified(const VARIANT& object, VARIANT_BOOL unspecified) override;
    HRESULT IsUnspecifiedAllowed(const VARIANT& object, VARIANT_BOOL* allowed) override;
    HRESULT getCustomEditorProgId(const VARIANT& object, LCID locale, BSTR* programId) override;

    std::uint32_t getEditFlags() const override { return 0x800; }
    bool isPickable() const override { return true; }
    bool isPickableForMany() const override { return true; }
    // Lets the user pick one object, and stores a reference to it in all targets. Only objects that are allowed for
    // every target can be picked.
    int pickValueForObjects(const std::vector<PickTarget>& targets) override;

    virtual bool usesEnumEditor() const { return false; }

    // Sets `ids` to the objects that the user can choose for a property, beginning with the null id if the reference
    // can be empty. Sets `isOwner` to whether the palette shows the referenced object as the owner. If `property` is
    // null, `ids` is empty.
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
    // Changes the material even if the object's layer is locked.
    HRESULT SetCurrentValueData(OxDbObject* object, const Key& key, const VARIANT& value) override;
    HRESULT getCustomEditorProgId(const VARIANT& object, LCID locale, BSTR* programId) override;
};

// Shows the value as read-only text. If no user-interface module is loaded, this class is used for all attributes.
class VyreAttrDynamicPropertyOE : public VyreAttrDynamicProperty {
public:
    using VyreAttrDynamicProperty::GetCurrentValueData;
    using VyreAttrDynamicProperty::SetCurrentValueData;
    HRESULT IsPropertyReadOnly(BOOL* readOnly) override;
    HRESULT GetCurrentValueType(VARTYPE* type) override;
    // If the attribute is an object id, `value` is this id in VT_I8. All other values are text.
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

// The argument of the callback that lets the user choose a style (HostCallbacks.h). The callback shows a dialog and
// stores the chosen style in `attribute`.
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

// Shows the style of a label. The user chooses the style in a dialog that the attribute's type info provides.
class VyreLabelingDynaPropertyLabelStyle : public VyreAttrDynamicProperty {
public:
    explicit VyreLabelingDynaPropertyLabelStyle(void* context) : labelContext_(context) {}
    static void* operator new(std::size_t size);
    static void operator delete(void* block, std::size_t size) noexcept;

    HRESULT GetDisplayName(BSTR* name) override;
    void initFromTypeInfo(std::uint32_t id, std::unique_ptr<VyreAttributeTypeInfo> info, OxDbObjectId context,
                          const Key& key) override;
    HRESULT getCustomEditorProgId(const VARIANT& object, LCID locale, BSTR* programId) override;

    // Lets the user choose a style. Stores its id in `value->ullVal`, but leaves `value->vt` unchanged.
    virtual HRESULT pickStyle(IUnknown* object, VARIANT* value);
    // Returns the result of `VyreOPMHelperService::queryLabelStyle`, or 0 if no module has registered this service.
    virtual std::int64_t queryHelperService();
    virtual void* getContext() const { return labelContext_; }

    // If this is set, the palette shows the name "Style" instead of the attribute's name.
    bool hasFixedName = false;

private:
    void* const labelContext_;
    std::uint32_t styleMode_ = 0;
};
