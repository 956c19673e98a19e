#pragma once

#include "properties/ClassPropertySource.h"
#include "properties/VyreAttrDynamicProperty.h"
#include "properties/VyreFeatureParameter.h"

// Shows a feature parameter (VyreFeatureParameter.h) as a read-only property. If several selected objects have
// parameters with the same name, the palette shows them in one row.
class VyreParameterDynamicProperty : public VyreAttrDynamicProperty {
public:
    static void* operator new(std::size_t size);
    static void operator delete(void* block, std::size_t size) noexcept;

    using VyreAttrDynamicProperty::GetCurrentValueData;
    using VyreAttrDynamicProperty::IsPropertyEnabled;
    HRESULT GetGUID(GUID* id) override;
    HRESULT GetUniqueID(BSTR* id) override;
    HRESULT GetDisplayName(BSTR* name) override;
    HRESULT IsPropertyEnabled(OxDbObjectId object, BOOL* enabled) override;
    HRESULT IsPropertyEnabled(IUnknown* object, BOOL* enabled) override;
    HRESULT IsPropertyReadOnly(BOOL* readOnly) override;
    HRESULT GetCurrentValueType(VARTYPE* type) override;
    HRESULT GetCurrentValueData(OxDbObjectId object, VARIANT* value) override;
    HRESULT GetCurrentValueData(IUnknown* object, VARIANT* value) override;
    bool ValueFromText(IUnknown* object, VARIANT* value, const CString& text) override;
    bool TextFromValue(IUnknown* object, const VARIANT& value, CString& text) override;
    bool SupportsNumericValue() const override;
    HRESULT GetNumPropertyValues(LONG* count) override;
    HRESULT GetPropValueData(LONG index, VARIANT* value) override;
    HRESULT GetPropValueName(LONG index, BSTR* name) override;
    HRESULT GetCategoryName(PROPCAT category, LCID locale, BSTR* name) override;
    HRESULT getCustomEditorProgId(const VARIANT& object, LCID locale, BSTR* programId) override;

    virtual void setParameter(const VyreFeatureParameter& parameter) { parameter_ = parameter; }
    virtual void setCategoryName(const CString& name) { categoryName_ = name; }
    void setCategoryId(PROPCAT category) { category_ = category; }

private:
    friend class VyreParameterPropertySource;

    CString choiceNameAt(LONG index) const;

    VyreFeatureParameter parameter_;
    CString categoryName_;
    OxDbObjectId listedBy_;  // null if another source shows a parameter that no entity lists
};

// Lists the feature parameters of entities for the property palette. To use it for a class, call `registerForClass`.
// You can pass an empty string as its argument `settings`, because feature parameters have their own units.
class VyreParameterPropertySource : public ClassPropertySource<VyreParameterPropertySource> {
public:
    static constexpr char16_t namePrefix[] = u"VyreBridgeFeaturePropertySource_";

    HRESULT GetProperties(IUnknown* object, VARIANT* properties) override;
};
