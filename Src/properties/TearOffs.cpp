#include "properties/TearOff.h"

#include "properties/QuickSelect.h"

namespace {

// Provides the memory for the small objects below, which all have the same size. The palette requests several of them
// for each property whenever the selection changes, and a pool is faster than the heap.
constinit VyreFreeList<TearOff<IDynamicProperty2>> pool(256);

// Defines a function that calls the property's function of the same name. Example:
//
//     FORWARD(GetDisplayName, (BSTR* name), name)
#define FORWARD(operation, parameters, ...)    \
    HRESULT operation parameters override {    \
        return owner().operation(__VA_ARGS__); \
    }
#define TEAR_OFF(Interface)                                                          \
    using TearOff::TearOff;                                                          \
    static_assert(sizeof(TearOff<Interface>) == sizeof(TearOff<IDynamicProperty2>)); \
    static void* operator new(std::size_t size) {                                    \
        return pool.allocate(size);                                                  \
    }                                                                                \
    static void operator delete(void* block, std::size_t size) noexcept {            \
        pool.release(block, size);                                                   \
    }

struct AsProperty : TearOff<IDynamicProperty2> {
    TEAR_OFF(IDynamicProperty2)
    FORWARD(GetGUID, (GUID * id), id)
    FORWARD(GetDisplayName, (BSTR * name), name)
    FORWARD(IsPropertyEnabled, (IUnknown * object, BOOL* enabled), object, enabled)
    FORWARD(IsPropertyReadOnly, (BOOL * readOnly), readOnly)
    FORWARD(GetDescription, (BSTR * description), description)
    FORWARD(GetCurrentValueName, (BSTR * name), name)
    FORWARD(GetCurrentValueType, (VARTYPE * type), type)
    FORWARD(GetCurrentValueData, (IUnknown * object, VARIANT* value), object, value)
    FORWARD(SetCurrentValueData, (IUnknown * object, VARIANT value), object, value)
    FORWARD(Connect, (IUnknown * sink), sink)
    FORWARD(Disconnect, ())
};

struct AsCategorized : TearOff<IOxPiCategorizeProperties> {
    TEAR_OFF(IOxPiCategorizeProperties)
    FORWARD(MapPropertyToCategory, (DISPID property, PROPCAT* category), property, category)
    FORWARD(GetCategoryName, (PROPCAT category, LCID locale, BSTR* name), category, locale, name)
    FORWARD(GetCategoryDescription, (PROPCAT category, LCID locale, BSTR* text), category, locale, text)
    FORWARD(GetCategoryWeight, (PROPCAT category, LONG* weight), category, weight)
    FORWARD(GetParentCategory, (PROPCAT category, PROPCAT* parent), category, parent)
    FORWARD(GetUniqueID, (BSTR * id), id)
    FORWARD(GetCommandButtons, (PROPCAT category, VARIANT* buttons), category, buttons)
};

struct AsChoice : TearOff<IDynamicEnumProperty> {
    TEAR_OFF(IDynamicEnumProperty)
    FORWARD(GetNumPropertyValues, (LONG * count), count)
    FORWARD(GetPropValueName, (LONG index, BSTR* name), index, name)
    FORWARD(GetPropValueData, (LONG index, VARIANT* value), index, value)
};

struct AsUnspecified : TearOff<IOxPiPropertyUnspecified> {
    TEAR_OFF(IOxPiPropertyUnspecified)
    FORWARD(IsValueUnspecified, (VARIANT object, VARIANT_BOOL* unspecified), object, unspecified)
    FORWARD(SetUnspecified, (VARIANT object, VARIANT_BOOL unspecified), object, unspecified)
    FORWARD(IsUnspecifiedAllowed, (VARIANT object, VARIANT_BOOL* allowed), object, allowed)
    FORWARD(GetUnspecifiedString, (VARIANT object, BSTR* text), object, text)
};

struct AsDisplayed : TearOff<IOxPiPropertyDisplay> {
    TEAR_OFF(IOxPiPropertyDisplay)
    FORWARD(getCustomEditorProgId, (VARIANT object, LCID locale, BSTR* programId), object, locale, programId)
    FORWARD(GetPropertyIcon, (VARIANT object, IUnknown** icon), object, icon)
    FORWARD(GetPropTextColor, (VARIANT object, std::uint32_t* color), object, color)
    FORWARD(IsFullView, (VARIANT object, VARIANT_BOOL* fullView), object, fullView)
    FORWARD(GetPropertyWeight, (VARIANT object, LONG* weight), object, weight)
};

// Properties have no dialog of their own, so these functions return E_NOTIMPL.
struct AsDialog : TearOff<IDynamicDialogProperty> {
    TEAR_OFF(IDynamicDialogProperty)
    HRESULT GetCustomDialogProc(void** dialog) override { return dialog ? E_NOTIMPL : E_POINTER; }
    HRESULT GetMacroName(BSTR* name) override { return name ? E_NOTIMPL : E_POINTER; }
};

struct AsFilterable : TearOff<IFilterableProperty> {
    TEAR_OFF(IFilterableProperty)
    FORWARD(ShowFilterableProperty, (DISPID property, IUnknown* filter, BOOL* shown), property, filter, shown)
};

// This object is rarely requested, so it doesn't use the pool.
struct AsFilter : TearOff<IQuickSelectDynmaicProperty> {
    using TearOff::TearOff;
    HRESULT SupportsQuickSelect(VARIANT_BOOL* supports) override {
        if (!supports) return E_POINTER;
        *supports = VARIANT_TRUE;
        owner().useForQuickSelect();
        return S_OK;
    }
};

template <class Wrapper>
IUnknown* make(VyreAttrDynamicProperty& owner) {
    return new Wrapper(owner);
}

constexpr struct {
    GUID id;
    IUnknown* (*make)(VyreAttrDynamicProperty& owner);
} wrappers[] = {
    {IDynamicProperty2::iid, make<AsProperty>},     {IOxPiCategorizeProperties::iid, make<AsCategorized>},
    {IDynamicEnumProperty::iid, make<AsChoice>},    {IOxPiPropertyUnspecified::iid, make<AsUnspecified>},
    {IOxPiPropertyDisplay::iid, make<AsDisplayed>}, {IDynamicDialogProperty::iid, make<AsDialog>},
    {IFilterableProperty::iid, make<AsFilterable>}, {IQuickSelectDynmaicProperty::iid, make<AsFilter>},
};

}  // namespace

HRESULT VyreAttrDynamicProperty::QueryInterface(const GUID& id, void** object) {
    if (!object) return E_POINTER;
    *object = nullptr;
    if (id == iidUnknown || (id == IDynamicProperty::iid && isText())) {
        AddRef();
        *object = static_cast<IDynamicProperty*>(this);
        return S_OK;
    }
    if ((id == IDynamicProperty2::iid && isText()) || (id == IFilterableProperty::iid && !isFilterable_))
        return E_NOINTERFACE;
    for (const auto& wrapper : wrappers)
        if (wrapper.id == id) try {
                IUnknown* const made = wrapper.make(*this);
                made->AddRef();
                *object = made;
                return S_OK;
            } catch (const std::bad_alloc&) {
                return E_OUTOFMEMORY;
            }
    return E_NOINTERFACE;
}
