#pragma once

#include "machine/Guid.h"
#include "palette/Variant.h"
#include "runtime/OxDbObjectId.h"
#include "text/CString.h"

// The interfaces that the property palette uses to list, show and change properties. All functions return `E_POINTER`
// if a pointer for a result is null. Strings and values that are passed as arguments still belong to the caller.

using BOOL = std::int32_t;
using LONG = std::int32_t;
using DISPID = std::int32_t;
using PROPCAT = std::int32_t;
using LCID = std::uint32_t;

// The palette passes this to functions that expect the number of a property, because dynamic properties have no number.
inline constexpr DISPID kDynamicPropertyId = -23;

#define PALETTE_INTERFACE(Interface, ...)          \
public:                                            \
    static constexpr GUID iid = GUID{__VA_ARGS__}; \
                                                   \
protected:                                         \
    ~Interface() = default;                        \
                                                   \
public:

// Lists the properties of a selected object. The result is an array of property objects, or empty.
class IPropertySource : public IUnknown {
    PALETTE_INTERFACE(IPropertySource, 0x61D0A8E3, 0xC792, 0x4956, {0x8E, 0x96, 0x59, 0x43, 0x15, 0xB9, 0x59, 0x02})
    virtual HRESULT get_Name(BSTR* name) = 0;
    virtual HRESULT GetProperties(IUnknown* object, VARIANT* properties) = 0;
};

// A property, shown as one row of the palette. There are two interfaces, which differ in how they identify the object.
// Each property has one of them.
#define PALETTE_PROPERTY_OPERATIONS(Object)                                 \
    virtual HRESULT GetGUID(GUID* id) = 0;                                  \
    virtual HRESULT GetDisplayName(BSTR* name) = 0;                         \
    virtual HRESULT IsPropertyEnabled(Object object, BOOL* enabled) = 0;    \
    virtual HRESULT IsPropertyReadOnly(BOOL* readOnly) = 0;                 \
    virtual HRESULT GetDescription(BSTR* description) = 0;                  \
    virtual HRESULT GetCurrentValueName(BSTR* name) = 0;                    \
    virtual HRESULT GetCurrentValueType(VARTYPE* type) = 0;                 \
    virtual HRESULT GetCurrentValueData(Object object, VARIANT* value) = 0; \
    virtual HRESULT SetCurrentValueData(Object object, VARIANT value) = 0;  \
    virtual HRESULT Connect(IUnknown* sink) = 0;                            \
    virtual HRESULT Disconnect() = 0

class IDynamicProperty : public IUnknown {
    PALETTE_INTERFACE(IDynamicProperty, 0x8B384028, 0xACA9, 0x11D1, {0xA2, 0xB4, 0x08, 0x00, 0x09, 0xDC, 0x63, 0x9A})
    PALETTE_PROPERTY_OPERATIONS(OxDbObjectId);
};
class IDynamicProperty2 : public IUnknown {
    PALETTE_INTERFACE(IDynamicProperty2, 0x9CAF41C2, 0xCA86, 0x4FFB, {0xB0, 0x5A, 0xAC, 0x43, 0xC4, 0x24, 0xD0, 0x76})
    PALETTE_PROPERTY_OPERATIONS(IUnknown*);
};
#undef PALETTE_PROPERTY_OPERATIONS

// Is notified when a property has changed.
class IDynamicPropertyNotify : public IUnknown {
    PALETTE_INTERFACE(IDynamicPropertyNotify, 0x8B384028, 0xACA8, 0x11D1,
                      {0xA2, 0xB4, 0x08, 0x00, 0x09, 0xDC, 0x63, 0x9A})
    virtual HRESULT OnChanged(IDynamicProperty* property) = 0;
};
class IDynamicPropertyNotify2 : public IUnknown {
    PALETTE_INTERFACE(IDynamicPropertyNotify2, 0x975112B5, 0x5403, 0x4197,
                      {0xAF, 0xB8, 0x90, 0xC6, 0xCA, 0x73, 0xB9, 0xE1})
    virtual HRESULT OnChanged(IDynamicProperty2* property) = 0;
};

// A property whose value is chosen from a list.
class IDynamicEnumProperty : public IUnknown {
    PALETTE_INTERFACE(IDynamicEnumProperty, 0x8B384028, 0xACB1, 0x11D1,
                      {0xA2, 0xB4, 0x08, 0x00, 0x09, 0xDC, 0x63, 0x9A})
    virtual HRESULT GetNumPropertyValues(LONG* count) = 0;
    virtual HRESULT GetPropValueName(LONG index, BSTR* name) = 0;
    virtual HRESULT GetPropValueData(LONG index, VARIANT* value) = 0;
};

// A property whose value can be changed in a separate dialog.
class IDynamicDialogProperty : public IUnknown {
    PALETTE_INTERFACE(IDynamicDialogProperty, 0x8B384028, 0xACB2, 0x11D1,
                      {0xA2, 0xB4, 0x08, 0x00, 0x09, 0xDC, 0x63, 0x9A})
    virtual HRESULT GetCustomDialogProc(void** dialog) = 0;
    virtual HRESULT GetMacroName(BSTR* name) = 0;
};

// Assigns properties to the categories of the palette, and describes these categories.
class IOxPiCategorizeProperties : public IUnknown {
    PALETTE_INTERFACE(IOxPiCategorizeProperties, 0x8590B992, 0xD9A1, 0x48D1,
                      {0x89, 0x9A, 0x35, 0x8D, 0x77, 0xE1, 0x51, 0x2A})
    virtual HRESULT MapPropertyToCategory(DISPID property, PROPCAT* category) = 0;
    virtual HRESULT GetCategoryName(PROPCAT category, LCID locale, BSTR* name) = 0;
    virtual HRESULT GetCategoryDescription(PROPCAT category, LCID locale, BSTR* description) = 0;
    virtual HRESULT GetCategoryWeight(PROPCAT category, LONG* weight) = 0;
    virtual HRESULT GetParentCategory(PROPCAT category, PROPCAT* parent) = 0;
    virtual HRESULT GetUniqueID(BSTR* id) = 0;
    virtual HRESULT GetCommandButtons(PROPCAT category, VARIANT* buttons) = 0;
};

// A property that may have no value. The object is passed as a `VARIANT`.
class IOxPiPropertyUnspecified : public IUnknown {
    PALETTE_INTERFACE(IOxPiPropertyUnspecified, 0x63ECCF04, 0x51B1, 0x4FE1,
                      {0x97, 0x2C, 0x9E, 0xFD, 0x42, 0x0A, 0xDE, 0xF4})
    virtual HRESULT IsValueUnspecified(VARIANT object, VARIANT_BOOL* unspecified) = 0;
    virtual HRESULT SetUnspecified(VARIANT object, VARIANT_BOOL unspecified) = 0;
    virtual HRESULT IsUnspecifiedAllowed(VARIANT object, VARIANT_BOOL* allowed) = 0;
    virtual HRESULT GetUnspecifiedString(VARIANT object, BSTR* text) = 0;
};

// How a property is shown in the palette: its editor, its icon, its colour and its place in the category.
class IOxPiPropertyDisplay : public IUnknown {
    PALETTE_INTERFACE(IOxPiPropertyDisplay, 0x6A0D7861, 0x8773, 0x4D56,
                      {0xAC, 0x16, 0x95, 0xAF, 0xF3, 0x05, 0x1E, 0xBD})
    virtual HRESULT getCustomEditorProgId(VARIANT object, LCID locale, BSTR* programId) = 0;
    virtual HRESULT GetPropertyIcon(VARIANT object, IUnknown** icon) = 0;
    virtual HRESULT GetPropTextColor(VARIANT object, std::uint32_t* color) = 0;
    virtual HRESULT IsFullView(VARIANT object, VARIANT_BOOL* fullView) = 0;
    virtual HRESULT GetPropertyWeight(VARIANT object, LONG* weight) = 0;
};

// A property that the palette can show or hide depending on a filter.
class IFilterableProperty : public IUnknown {
    PALETTE_INTERFACE(IFilterableProperty, 0xC93B89F1, 0x794A, 0x458E, {0x8B, 0x49, 0x7C, 0xE8, 0xEC, 0x7F, 0x6D, 0xD8})
    virtual HRESULT ShowFilterableProperty(DISPID property, IUnknown* filter, BOOL* shown) = 0;
};

// A property whose values quick select can compare. After `SupportsQuickSelect` was called, the property returns
// references as text, and numbers in the units that users see.
class IQuickSelectDynmaicProperty : public IUnknown {
    PALETTE_INTERFACE(IQuickSelectDynmaicProperty, 0xAC079CDF, 0x7F5D, 0x4EEB,
                      {0xAB, 0xDE, 0x4F, 0x7B, 0x80, 0xD3, 0x89, 0x0F})
    virtual HRESULT SupportsQuickSelect(VARIANT_BOOL* supports) = 0;
};

#undef PALETTE_INTERFACE

// Converts between the text that users type in quick select and the stored value of a numeric property. This isn't a
// COM interface: the host finds it with a `dynamic_cast` of the property. `object` may be null. For properties that
// aren't numeric, the conversions return false and set nothing. If the text isn't valid, the value is of type
// `VT_ERROR`.
class FilterConversions {
public:
    virtual bool ValueFromText(IUnknown* object, VARIANT* value, const CString& text) = 0;
    virtual bool TextFromValue(IUnknown* object, const VARIANT& value, CString& text) = 0;
    virtual bool SupportsNumericValue() const = 0;

protected:
    ~FilterConversions() = default;
};
