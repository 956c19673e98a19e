#pragma once

#include "atoms/VyreAttributeTableKey.h"
#include "attributes/VyreAttribute.h"
#include "palette/ComObject.h"
#include "palette/PaletteInterfaces.h"
#include "typeinfo/SharedTypeInfo.h"

class OxDbObject;

// How the property palette shows and changes one attribute of the selected objects.
//
// Texts, categories and values come from the attribute's type info. The palette names an object by an id or as an
// IUnknown; both forms of an operation end in the one that takes the open object and the key of its table entries,
// which is the one to override.
//
// Besides IDynamicProperty, which only texts answer, a property hands out one small object for each interface that it
// is asked for (Src/properties/TearOff.h).
//
// Numbers are handed over as they are kept, without their unit; a reference as its object's id in VT_UI8. While the
// base services say so (setPropertyValuesAsText), everything is text.
class VyreAttrDynamicProperty : public ComObject<IDynamicProperty>, public FilterConversions {
public:
    using Key = VyreAttributeTableKey;

    VyreAttrDynamicProperty() = default;
    static void* operator new(std::size_t size);
    static void operator delete(void* block, std::size_t size) noexcept;

    // --- IDynamicProperty ---
    HRESULT QueryInterface(const GUID& id, void** object) override;
    HRESULT GetGUID(GUID* id) override;
    HRESULT GetDisplayName(BSTR* name) override;
    HRESULT IsPropertyEnabled(OxDbObjectId object, BOOL* enabled) override;
    HRESULT IsPropertyReadOnly(BOOL* readOnly) override;
    HRESULT GetDescription(BSTR* description) override;
    HRESULT GetCurrentValueName(BSTR* name) override { return name ? E_NOTIMPL : E_POINTER; }
    HRESULT GetCurrentValueType(VARTYPE* type) override;
    HRESULT GetCurrentValueData(OxDbObjectId object, VARIANT* value) override;
    HRESULT SetCurrentValueData(OxDbObjectId object, VARIANT value) override;
    // One sink at a time: another one is refused.
    HRESULT Connect(IUnknown* sink) override;
    HRESULT Disconnect() override;

    // Takes the type info that the object's bin has for the attribute, which may be none. `context`: the settings node
    // that says how values are shown.
    virtual void initFromTypeInfo(std::uint32_t id, SharedTypeInfo info, OxDbObjectId context, const Key& key);

    // --- what quick select types: numbers and Booleans ---
    // The user hears what is wrong with a text.
    bool ValueFromText(IUnknown* object, VARIANT* value, const CString& text) override;
    bool TextFromValue(IUnknown* object, const VARIANT& value, CString& text) override;
    bool SupportsNumericValue() const override;

    // --- values that are picked in the drawing ---
    struct PickTarget {
        IUnknown* property;  // the property itself, as its source listed it
        IUnknown* object;
    };
    virtual std::uint32_t getEditFlags() const { return 0; }
    // 1 when a value was picked and stored.
    virtual int pickValueForObjects(const std::vector<PickTarget>&) { return 0; }
    virtual bool isPickable() const { return false; }
    virtual bool isPickableForMany() const { return false; }

    // --- the value ---
    virtual HRESULT IsPropertyEnabled(OxDbObject* object, const Key& key, BOOL* enabled);
    virtual HRESULT IsPropertyEnabled(IUnknown* object, BOOL* enabled);
    virtual HRESULT GetCurrentValueData(OxDbObject* object, const Key& key, VARIANT* value);
    virtual HRESULT GetCurrentValueData(IUnknown* object, VARIANT* value);
    // Parses and checks, stores under the document's lock and tells the sink. What is wrong with a text, the user
    // hears.
    virtual HRESULT SetCurrentValueData(OxDbObject* object, const Key& key, const VARIANT& value);
    virtual HRESULT SetCurrentValueData(IUnknown* object, const VARIANT& value);

    // --- the values to choose from ---
    // Read from the drawing when their number is asked for. References may begin with "none" after them, and with an
    // entry that opens a dialog.
    virtual HRESULT GetNumPropertyValues(LONG* count);
    virtual HRESULT GetPropValueData(LONG index, VARIANT* value);
    virtual HRESULT GetPropValueName(LONG index, BSTR* name);

    // --- objects without a value; they come as VT_UNKNOWN ---
    virtual HRESULT IsValueUnspecified(const VARIANT& object, VARIANT_BOOL* unspecified);
    virtual HRESULT SetUnspecified(const VARIANT& object, VARIANT_BOOL unspecified);
    virtual HRESULT IsUnspecifiedAllowed(const VARIANT& object, VARIANT_BOOL* allowed);
    virtual HRESULT GetUnspecifiedString(const VARIANT& object, BSTR* text);

    // --- categories: Src/properties/PropertyCategories.cpp ---
    virtual HRESULT GetCategoryName(PROPCAT category, LCID locale, BSTR* name);
    virtual HRESULT GetCategoryDescription(PROPCAT category, LCID locale, BSTR* description);
    virtual HRESULT GetCategoryWeight(PROPCAT category, LONG* weight);
    virtual HRESULT GetCommandButtons(PROPCAT, VARIANT* buttons) { return buttons ? E_NOTIMPL : E_POINTER; }
    virtual HRESULT GetParentCategory(PROPCAT category, PROPCAT* parent);
    virtual HRESULT GetUniqueID(BSTR* id);
    virtual HRESULT MapPropertyToCategory(DISPID property, PROPCAT* category);
    static LONG categoryWeight(PROPCAT category);
    static std::uint32_t productCategoryNameId();
    static CString productCategoryName();

    // --- display ---
    virtual HRESULT IsFullView(const VARIANT&, VARIANT_BOOL*) { return E_NOTIMPL; }
    virtual HRESULT getCustomEditorProgId(const VARIANT& object, LCID locale, BSTR* programId);
    virtual HRESULT GetPropertyIcon(const VARIANT&, IUnknown**) { return E_NOTIMPL; }
    virtual HRESULT GetPropertyWeight(const VARIANT& object, LONG* weight);
    virtual HRESULT GetPropTextColor(const VARIANT&, std::uint32_t*) { return E_NOTIMPL; }
    virtual HRESULT ShowFilterableProperty(DISPID property, IUnknown* filter, BOOL* shown);

    // Nothing while the property is storing a value.
    virtual HRESULT NotifyChanged();
    // True: the list has no entry for a dialog.
    virtual bool suppressSpecialEntry() const { return false; }

    // --- what sources and the interfaces set ---
    std::uint32_t attributeId() const { return id_; }
    void setReadOnly() { isReadOnly_ = true; }
    // An atom, also one that a user has made.
    void setCategory(std::uint32_t atom);
    void setFilterable(bool filterable) { isFilterable_ = filterable; }
    void useForQuickSelect() { isInQuickSelect_ = true; }
    bool hasNoneEntry() const { return hasNoneEntry_; }
    const VyreAttributeTypeInfo* typeInfo() const { return info_.get(); }
    OxDbObjectId contextId() const { return context_; }

protected:
    ~VyreAttrDynamicProperty() override;

    // A value to choose; without a map it is "none" (0) or the dialog's entry (all bits).
    struct Choice {
        std::shared_ptr<const VyreEnumMap> map;
        VyreEnumMap::Value value;
    };
    static constexpr VyreEnumMap::Value kDialogEntry = ~VyreEnumMap::Value{0};
    const std::vector<Choice>& readChoices();
    const Choice* choiceAt(LONG index);
    CString nameOf(const Choice& choice) const;

    // The value as text. E_FAIL without a type info.
    HRESULT putTextOf(const VyreAttribute& attribute, VARIANT& value) const;
    // Changes an object that is open for read, and tells the sink. The object's layer may be locked where `forced`.
    HRESULT store(OxDbObject& object, const VyreAttribute& attribute, const Key& key, bool forced = false);
    static bool isReference(std::uint32_t id) {
        return VyreAttribute::isObjectId(id) || VyreAttribute::isCrossReference(id);
    }
    static OxDbObjectId referencedId(const VyreAttribute& attribute);
    // For both kinds of references; `holder` is the drawing with the object that refers.
    static void setReferencedId(VyreAttribute& attribute, OxDbObjectId id, OxDbDatabase* holder);

    SharedTypeInfo info_;
    OxDbObjectId context_;
    // Hears of the property's end (VyreBaseProtocols::propertyDestroyed); none here.
    OxDbObjectId owner_;
    std::uint32_t id_ = 0;
    PROPCAT category_ = -1;
    bool hasNoneEntry_ = false, hasDialogEntry_ = false, isReadOnly_ = false, isFilterable_ = false;
    bool isOwnerReference_ = false;  // only of references
    bool isInQuickSelect_ = false, isStoring_ = false;

private:
    bool isText() const { return VyreAttribute::kindOf(id_) == VyreAttribute::kSTRING; }
    HRESULT convert(const VARIANT& value, VyreAttribute& attribute, const VyreAttributeTypeInfo& info,
                    OxDbDatabase* drawing, CString& refusal) const;

    ComPointer<IUnknown> sink_;
    std::unique_ptr<std::vector<Choice>> choices_;  // rarely asked for
};

// Tells the user through the product's message hook, with a warning's icon.
void showPropertyMessage(const CString& text);
