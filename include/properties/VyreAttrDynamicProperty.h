#pragma once

#include "atoms/VyreAttributeTableKey.h"
#include "attributes/VyreAttribute.h"
#include "palette/ComObject.h"
#include "palette/PaletteInterfaces.h"
#include "typeinfo/VyreAttributeTypeInfo.h"

class OxDbObject;

// Shows one attribute of the selected objects in the property palette, and changes its value.
//
// The attribute's type info formats names, categories and values.
//
// Many functions have three overloads. The palette calls the ones with an object id or an IUnknown. These open the
// object and call the overload with an `OxDbObject*`, which is the one that derived classes usually override. If the
// attribute's value is a table, `Key` selects an entry of the table.
//
// QueryInterface returns the property itself for IUnknown and, if the attribute is a string, for IDynamicProperty. For
// each other interface it returns a small object that forwards calls to the property (Src/properties/TearOff.h).
//
// Numbers are passed to the palette as they are stored, without a unit. References to other objects are passed as
// object ids in VT_UI8. If `setPropertyValuesAsText` is set in the base services, all values are passed as text.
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
    // Connects the palette's sink: the object that is notified when the value changes. Fails if another sink is
    // connected.
    HRESULT Connect(IUnknown* sink) override;
    HRESULT Disconnect() override;

    // Initializes the property for the attribute `id`. `info` is the object's type info for this attribute, and can be
    // null. `context` is the settings node that defines how values are shown.
    virtual void initFromTypeInfo(std::uint32_t id, std::unique_ptr<VyreAttributeTypeInfo> info, OxDbObjectId context,
                                  const Key& key);

    // --- quick select: conversion of the numbers and Booleans that users type ---
    // `ValueFromText` shows a message to the user if the text isn't valid.
    bool ValueFromText(IUnknown* object, VARIANT* value, const CString& text) override;
    bool TextFromValue(IUnknown* object, const VARIANT& value, CString& text) override;
    bool SupportsNumericValue() const override;

    // --- values that the user picks in the drawing ---
    // `property` must point to the VyreAttrDynamicProperty itself. Don't use a pointer from `QueryInterface`, which may
    // point to a separate object that only forwards calls to the property.
    struct PickTarget {
        IUnknown* property;
        IUnknown* object;
    };
    virtual std::uint32_t getEditFlags() const { return 0; }
    // Lets the user pick a value for several objects. Returns 1 if a value was picked and stored, and otherwise 0.
    virtual int pickValueForObjects(const std::vector<PickTarget>&) { return 0; }
    virtual bool isPickable() const { return false; }
    virtual bool isPickableForMany() const { return false; }

    // --- the value ---
    virtual HRESULT IsPropertyEnabled(OxDbObject* object, const Key& key, BOOL* enabled);
    virtual HRESULT IsPropertyEnabled(IUnknown* object, BOOL* enabled);
    virtual HRESULT GetCurrentValueData(OxDbObject* object, const Key& key, VARIANT* value);
    virtual HRESULT GetCurrentValueData(IUnknown* object, VARIANT* value);
    // Parses and checks the value, stores it while the document is locked, and notifies the palette. Shows a message to
    // the user if the text isn't valid.
    virtual HRESULT SetCurrentValueData(OxDbObject* object, const Key& key, const VARIANT& value);
    virtual HRESULT SetCurrentValueData(IUnknown* object, const VARIANT& value);

    // --- the list of values to choose from ---
    // `GetNumPropertyValues` updates the list, because the drawing may have changed. If the attribute is a reference to
    // an object, the list can end with the entry "none" and with an entry that opens a dialog.
    virtual HRESULT GetNumPropertyValues(LONG* count);
    virtual HRESULT GetPropValueData(LONG index, VARIANT* value);
    virtual HRESULT GetPropValueName(LONG index, BSTR* name);

    // --- unspecified values; `object` is passed as VT_UNKNOWN ---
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

    // Notifies the palette that the value has changed. Does nothing while the property itself is storing a value,
    // because `store` notifies the palette afterwards.
    virtual HRESULT NotifyChanged();
    // Returns whether the list of values is shown without the entry that opens a dialog.
    virtual bool suppressSpecialEntry() const { return false; }

    // --- for property sources and for the objects that QueryInterface returns ---
    std::uint32_t attributeId() const { return id_; }
    void setReadOnly() { isReadOnly_ = true; }
    // Sets the category of the property. `atom` is the atom of the category's name (VyreAtom.h), which can be built in
    // or created by a user.
    void setCategory(std::uint32_t atom);
    void setFilterable(bool filterable) { isFilterable_ = filterable; }
    void useForQuickSelect() { isInQuickSelect_ = true; }
    bool hasNoneEntry() const { return hasNoneEntry_; }
    const VyreAttributeTypeInfo* typeInfo() const { return info_.get(); }
    OxDbObjectId contextId() const { return context_; }

protected:
    ~VyreAttrDynamicProperty() override;

    // An entry of the list from which users choose a value. Usually, `value` is one of the values in `map`. There are
    // two special entries without a map: "none", whose value is 0, and `kDialogEntry`, which opens a dialog.
    struct Choice {
        std::shared_ptr<const VyreEnumMap> map;
        VyreEnumMap::Value value;
    };
    static constexpr VyreEnumMap::Value kDialogEntry = ~VyreEnumMap::Value{0};
    const std::vector<Choice>& readChoices();
    const Choice* choiceAt(LONG index);
    CString nameOf(const Choice& choice) const;

    // Sets `value` to the attribute's value as text. Returns E_FAIL if there is no type info.
    HRESULT putTextOf(const VyreAttribute& attribute, VARIANT& value) const;
    // Stores the attribute in `object`, which must be open for read, and notifies the palette. If `forced` is set, this
    // works even if the object's layer is locked.
    HRESULT store(OxDbObject& object, const VyreAttribute& attribute, const Key& key, bool forced = false);
    static bool isReference(std::uint32_t id) {
        return VyreAttribute::isObjectId(id) || VyreAttribute::isCrossReference(id);
    }
    static OxDbObjectId referencedId(const VyreAttribute& attribute);
    // Makes an attribute refer to the object `id`. The attribute contains either an object id or a `KivCrossReference`,
    // which also works for objects of attached drawings. `holder` is the drawing of the object that has the attribute.
    static void setReferencedId(VyreAttribute& attribute, OxDbObjectId id, OxDbDatabase* holder);

    std::unique_ptr<VyreAttributeTypeInfo> info_;
    OxDbObjectId context_;
    // The object to notify when this property is destroyed (`VyreBaseProtocols::propertyDestroyed`). Only derived
    // classes set it.
    OxDbObjectId owner_;
    std::uint32_t id_ = 0;
    PROPCAT category_ = -1;
    bool hasNoneEntry_ = false, hasDialogEntry_ = false, isReadOnly_ = false, isFilterable_ = false;
    bool isOwnerReference_ = false;  // only used for references
    bool isInQuickSelect_ = false, isStoring_ = false;

private:
    bool isText() const { return VyreAttribute::kindOf(id_) == VyreAttribute::kSTRING; }
    HRESULT convert(const VARIANT& value, VyreAttribute& attribute, const VyreAttributeTypeInfo& info,
                    OxDbDatabase* drawing, CString& refusal) const;

    ComPointer<IUnknown> sink_;
    std::unique_ptr<std::vector<Choice>> choices_;  // rarely needed, so created on demand
};

// Shows a warning to the user through the message hook of the base services.
void showPropertyMessage(const CString& text);
