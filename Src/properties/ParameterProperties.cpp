/*
 * Shows the feature parameters of an entity as read-only rows in the palette. `GetProperties`
 * opens the entity, makes a property for each of its parameters and returns them in an array. A
 * property then answers from its own `parameter_`, and `listedBy_` tells which entity listed it.
 * That id matters when the palette asks one property for the value of another object.
 */
#include "properties/VyreParameterProperties.h"

#include "Utils/EditorClassIds.h"
#include "Utils/VyreFreeList.h"
#include "dbobject/VyreDbEntity.h"
#include "properties/PaletteTarget.h"
#include "properties/PropertyArray.h"
#include "properties/PropertySwitches.h"

using Property = VyreParameterDynamicProperty;
using Source = VyreParameterPropertySource;

VYRE_POOLED_CLASS(Property, 256)

VyreParameterDynamicProperty* VyreDbEntity::createParameterDynamicProperty(
    const VyreFeatureParameter& parameter) const {
    auto* const property = new Property;
    property->setParameter(parameter);
    // These values stand if `getAttributeUnitInfo` sets nothing. `GetCategoryName` gives no name
    // while the text is empty.
    std::int32_t category = -1;
    CString name;
    getAttributeUnitInfo(parameter, category, name);
    property->setCategoryId(category);
    property->setCategoryName(name);
    return property;
}

// --- identity ---

// The palette identifies its rows by this id. Feature parameters only have a name, so the id is made from a hash of the
// name.
HRESULT Property::GetGUID(GUID* id) {
    if (!id) return E_POINTER;
    // Each unit is mixed in before the multiplication, so the order of the characters counts, and
    // the same name gives the same id in every session. An empty name keeps the start value, whose
    // lower half 0x84222325 becomes the first field of the id.
    std::uint64_t hash = 0xCBF29CE484222325;
    for (const char16_t unit : parameter_.name.View()) hash = (hash ^ unit) * 0x100000001B3;
    *id = {static_cast<std::uint32_t>(hash), 0x46E4, 0x4D50, {}};
    std::memcpy(id->Data4, &hash, sizeof hash);
    return S_OK;
}

static HRESULT answer(BSTR* out, const CString& text) {
    if (!out) return E_POINTER;
    *out = newBstr(text);
    return S_OK;
}
template <class T>
static HRESULT answer(T* out, T value) {
    if (!out) return E_POINTER;
    *out = value;
    return S_OK;
}

HRESULT Property::GetUniqueID(BSTR* id) {
    return answer(id, parameter_.name);
}
HRESULT Property::GetDisplayName(BSTR* name) {
    return answer(name, parameter_.displayName);
}
HRESULT Property::GetCategoryName(PROPCAT category, LCID, BSTR* name) {
    return category == category_ && !categoryName_.IsEmpty() ? answer(name, categoryName_) : E_POINTER;
}
HRESULT Property::getCustomEditorProgId(const VARIANT&, LCID, BSTR* programId) {
    if (!programId) return E_POINTER;
    if (isUiModuleNotLoaded()) return E_FAIL;
    return answer(programId, CString(parameter_.getEnumSource() ? kListEditorId : kAttributeEditorId));
}

// --- the value ---

HRESULT Property::IsPropertyEnabled(OxDbObjectId, BOOL* enabled) {
    return answer(enabled, 1);
}
HRESULT Property::IsPropertyEnabled(IUnknown*, BOOL* enabled) {
    // `answer` deduces a single type from both arguments, so the flag must become a `BOOL` to
    // match `enabled`.
    return answer(enabled, BOOL{parameter_.enabled});
}
HRESULT Property::IsPropertyReadOnly(BOOL* readOnly) {
    return answer(readOnly, 1);
}
HRESULT Property::GetCurrentValueType(VARTYPE* type) {
    return answer(type, parameter_.displayValue()->vt);
}
HRESULT Property::GetCurrentValueData(OxDbObjectId, VARIANT* value) {
    if (!value) return E_POINTER;
    // `VariantCopy` clears its target first. Without this line, it would try to free whatever the
    // caller's memory happens to hold.
    VariantInit(value);
    return VariantCopy(value, &*parameter_.displayValue());
}
HRESULT Property::GetCurrentValueData(IUnknown* object, VARIANT* value) {
    if (!object || !value) return E_POINTER;
    const PaletteTarget target(object);
    const auto* const entity = listedBy_.isNull() ? nullptr : oxrxCast<VyreDbEntity>(target.object());
    // The stored value is the answer if `listedBy_` is null, if the target isn't a `VyreDbEntity`,
    // or if it's the listing entity itself.
    if (!entity || entity->objectId() == listedBy_) return GetCurrentValueData(OxDbObjectId(), value);
    // Quick select asks the property of one object for the values of all objects. Each object makes its own properties,
    // because its class may show other names or values than those of the parameters.
    std::vector<VyreFeatureParameter> parameters;
    entity->getFeatureParameters(parameters);
    for (const VyreFeatureParameter& parameter : parameters) {
        const ComPointer own(entity->createParameterDynamicProperty(parameter));
        // The overload with an id reads the stored value directly, so this call can't start
        // another search.
        if (own && own->parameter_.name == parameter_.name) return own->GetCurrentValueData(OxDbObjectId(), value);
    }
    return E_FAIL;
}

// The text becomes a double, whatever the type of the parameter: "12" gives a VT_R8 of 12.0, and
// "abc" gives false.
bool Property::ValueFromText(IUnknown*, VARIANT* value, const CString& text) {
    OwnedVariant typed;
    putText(*typed.out(), text);
    VariantInit(value);
    return VariantChangeType(value, &*typed, 0, VT_R8) >= 0;
}

bool Property::TextFromValue(IUnknown*, const VARIANT& value, CString& text) {
    // The type of the parameter decides here, not that of `value`, so callers must pass a VT_BOOL
    // for such a parameter.
    if (parameter_.displayValue()->vt == VT_BOOL) {
        constexpr std::uint32_t trueName = 3752, falseName = 3753;
        text = VyreAtom(value.boolVal == VARIANT_TRUE ? trueName : falseName).name(true);
        return true;
    }
    OwnedVariant converted;
    if (VariantChangeType(converted.out(), &value, 0, VT_BSTR) < 0) return false;
    text = viewOfBstr(converted->bstrVal);
    return true;
}

bool Property::SupportsNumericValue() const {
    const VARTYPE type = parameter_.displayValue()->vt;
    // The ranges are VT_I2 to VT_CY (2 to 6) and VT_DECIMAL to VT_UINT (14 to 23). Dates (7) and
    // strings (8) lie between them and are left out, so VT_BOOL (11) needs its own test.
    return (type >= VT_I2 && type <= VT_CY) || type == VT_BOOL || (type >= VT_DECIMAL && type <= VT_UINT);
}

// --- the list of possible values ---

HRESULT Property::GetNumPropertyValues(LONG* count) {
    if (!count) return E_POINTER;
    const VyreEnumMap* const source = parameter_.getEnumSource();
    const auto number = source ? source->getValues(nullptr).get_count() : 0;
    if (!number) return E_FAIL;
    *count = static_cast<LONG>(number);
    return S_OK;
}

// `index` counts down as the values pass: 2 skips two values and returns the name of the third. An
// index past the end gives an empty text. Both callers report that as E_FAIL, as they do for a
// choice whose name is empty.
CString Property::choiceNameAt(LONG index) const {
    const VyreEnumMap* const source = parameter_.getEnumSource();
    if (!source || index < 0) return {};
    for (const VyreEnumMap::Value value : source->getValues(nullptr))
        if (index-- == 0) return source->getString(value);
    return {};
}

HRESULT Property::GetPropValueName(LONG index, BSTR* name) {
    if (!name) return E_POINTER;
    const CString text = choiceNameAt(index);
    return text.IsEmpty() ? E_FAIL : answer(name, text);
}

HRESULT Property::GetPropValueData(LONG index, VARIANT* value) {
    if (!value) return E_POINTER;
    const CString text = choiceNameAt(index);
    if (text.IsEmpty()) return E_FAIL;
    // The data of a choice is its name as text, not the enum value behind it.
    putText(*value, text);
    return S_OK;
}

// --- the source ---

HRESULT Source::GetProperties(IUnknown* object, VARIANT* properties) {
    if (!object || !properties) return E_POINTER;
    const PaletteTarget target(object);
    const auto* const entity = oxrxCast<VyreDbEntity>(target.object());
    if (!entity) return E_FAIL;
    std::vector<VyreFeatureParameter> parameters;
    entity->getFeatureParameters(parameters);
    // An entity without parameters is no error: the answer is an empty variant, not an array of
    // length 0.
    if (parameters.empty()) {
        VariantInit(properties);
        return S_OK;
    }
    PropertyArray listed(static_cast<std::uint32_t>(parameters.size()));
    if (!listed) return E_FAIL;
    for (const VyreFeatureParameter& parameter : parameters) {
        Property* const property = entity->createParameterDynamicProperty(parameter);
        if (property) property->listedBy_ = entity->objectId();
        // A null property still takes up a place, so later ones keep the index of their parameter.
        listed.add(property);
    }
    return listed.handOver(*properties);
}
