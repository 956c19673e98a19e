/*
 * Presents one attribute to the property palette as a COM property, with its texts, category, list
 * of choices, editor and weight. initFromTypeInfo supplies the type info on which the texts and
 * choices depend, so it has to run before they are asked for. readChoices builds the list and
 * keeps it in choices_. Counting the values rebuilds the list, and the methods that take an index
 * use the kept one. Entries without an enum map are special: value 0 stands for no object, and
 * kDialogEntry for the request to choose one.
 */
#include "Utils/EditorClassIds.h"
#include "Utils/ModuleText.h"
#include "Utils/VyreFreeList.h"
#include "attributes/Categories.h"
#include "attributes/VyreEnumMap.h"
#include "frame/base/VyreBaseServices.h"
#include "properties/PaletteTarget.h"
#include "properties/PropertySwitches.h"
#include "properties/VyreAttrDynamicProperty.h"
#include "settings/base/VyreBaseProtocols.h"
#include "typeinfo/ObjectIdTypeInfos.h"

VYRE_POOLED_CLASS(VyreAttrDynamicProperty, 64)

VyreAttrDynamicProperty::~VyreAttrDynamicProperty() {
    // Without an owner there is nobody to tell. Otherwise the owner's protocols learn that this
    // pointer is about to become invalid.
    if (owner_.isNull()) return;
    const OpenedObject<OxDbObject> owner(owner_, OxDb::kForNotify);
    if (VyreBaseProtocols* const protocols = VyreBaseProtocols::of(owner.get()))
        protocols->propertyDestroyed(owner.get(), this);
}

void VyreAttrDynamicProperty::initFromTypeInfo(std::uint32_t id, std::unique_ptr<VyreAttributeTypeInfo> info,
                                               OxDbObjectId context, const Key&) {
    id_ = id;
    info_ = std::move(info);
    context_ = context;
    // The old choices came from the previous type info, so the next access must read them again.
    choices_.reset();
    const std::uint32_t category = info_ ? info_->getCategory() : 0;
    // Formulas get their own category whatever the type info says. A category of 0 becomes
    // Unclassified for user-defined attributes and general for others. A specific category is
    // applied only while category_ is still -1, so an earlier choice stays.
    if (VyreAttribute::kindOf(id) == VyreAttribute::kEXPRESSION)
        category_ = kExpressionCategory;
    else if (category == VyreCategory::General || !info_)
        category_ = kGeneralCategory;
    else if (!category)
        category_ = VyreAttribute::isUserDefined(id) ? VyreCategory::Unclassified : kGeneralCategory;
    else if (category_ == -1)
        setCategory(category);
    if (!info_) return;
    isReadOnly_ = info_->isReadOnly(id, context);
    if (!isReference(id)) return;
    if (const auto* const references = dynamic_cast<const VyreAttributeTypeInfoObjectId*>(info_.get())) {
        const std::uint32_t code = references->getNullIdTextCode();
        hasNoneEntry_ = code == 1 || code == 2;
    }
    hasDialogEntry_ = info_->getEditorKind() == kDialogEditor;
}

// --- identity and texts ---

HRESULT VyreAttrDynamicProperty::GetGUID(GUID* id) {
    if (!id) return E_POINTER;
    *id = {id_, 0x46E4, 0x4D4F, {0xB8, 0x87, 0x9C, 0x45, 0x7E, 0x58, 0x9E, 0xD4}};
    return S_OK;
}

HRESULT VyreAttrDynamicProperty::GetDisplayName(BSTR* name) {
    if (!name) return E_POINTER;
    CString text;
    // Without type info the call still succeeds, with an empty name.
    if (info_) {
        text = info_->getDisplayName();
        if (text.IsEmpty()) text = VyreAttribute::getAttrNameText(id_, true);
    }
    *name = newBstr(text);
    return S_OK;
}

HRESULT VyreAttrDynamicProperty::GetDescription(BSTR* description) {
    if (!description) return E_POINTER;
    *description = newBstr(info_ ? info_->getDescription() : CString());
    return S_OK;
}

HRESULT VyreAttrDynamicProperty::IsPropertyReadOnly(BOOL* readOnly) {
    if (!readOnly) return E_POINTER;
    *readOnly = isReadOnly_;
    return S_OK;
}

HRESULT VyreAttrDynamicProperty::GetUniqueID(BSTR* id) {
    if (!id) return E_POINTER;
    *id = newBstr(VyreAtom(id_).name(true));
    return S_OK;
}

// --- the list of values to choose from ---

const std::vector<VyreAttrDynamicProperty::Choice>& VyreAttrDynamicProperty::readChoices() {
    choices_ = std::make_unique<std::vector<Choice>>();
    std::vector<Choice>& choices = *choices_;
    if (!info_ || (VyreAttribute::isObjectId(id_) && showsValuesAsText())) return choices;
    // Runs once for a type info with a single map. With a map list it goes on until cloneEnumMapAt
    // yields no map.
    for (std::size_t i = 0; i == 0 || info_->usesEnumMapList(); ++i) {
        std::unique_ptr<VyreEnumMap> copy;
        info_->cloneEnumMapAt(i, copy);
        if (!copy) break;
        // Shared by the choices made from it, so the map lives as long as any of them.
        const std::shared_ptr<const VyreEnumMap> map = std::move(copy);
        for (const VyreEnumMap::Value value : map->getValues(context_.database())) choices.push_back({map, value});
    }
    // The special entries follow real ones and never form a list by themselves.
    if (choices.empty() || !isReference(id_)) return choices;
    if (hasNoneEntry_) choices.push_back({nullptr, 0});
    if (hasDialogEntry_ && !suppressSpecialEntry()) choices.push_back({nullptr, kDialogEntry});
    return choices;
}

const VyreAttrDynamicProperty::Choice* VyreAttrDynamicProperty::choiceAt(LONG index) {
    // An index refers to the list as last read, so names and data stay in step with the count. A
    // negative or too large index gives null.
    const std::vector<Choice>& choices = choices_ ? *choices_ : readChoices();
    return index >= 0 && static_cast<std::size_t>(index) < choices.size() ? &choices[index] : nullptr;
}

CString VyreAttrDynamicProperty::nameOf(const Choice& choice) const {
    // Arrowheads are listed by codes. Only `findString` converts such a code to text.
    if (CString text; choice.map && choice.map->findString(choice.value, text)) return text;
    if (choice.map) return choice.map->getString(choice.value);
    // Text 20689 is "<Choose an object>".
    return choice.value ? vyreText(20689) : info_->formatValueForObject(VyreAttribute(id_), context_);
}

HRESULT VyreAttrDynamicProperty::GetNumPropertyValues(LONG* count) {
    if (!count) return E_POINTER;
    const std::size_t number = readChoices().size();
    if (!number) return E_FAIL;
    *count = static_cast<LONG>(number);
    return S_OK;
}

HRESULT VyreAttrDynamicProperty::GetPropValueName(LONG index, BSTR* name) {
    if (!name) return E_POINTER;
    const Choice* const choice = choiceAt(index);
    const CString text = choice ? nameOf(*choice) : CString();
    if (text.IsEmpty()) return E_FAIL;
    *name = newBstr(text);
    return S_OK;
}

HRESULT VyreAttrDynamicProperty::GetPropValueData(LONG index, VARIANT* value) {
    if (!value) return E_POINTER;
    const Choice* const choice = choiceAt(index);
    if (!choice) return E_FAIL;
    if (isReference(id_)) {
        CString text;
        // A choice listed by code is turned into text and then into the value that the map gives
        // for this text. Special entries have no map and pass on their own value: 0, or
        // kDialogEntry, which convert refuses.
        const bool isByText = choice->map && choice->map->findString(choice->value, text);
        VariantInit(value);
        value->vt = VT_UI8;
        value->ullVal = isByText ? choice->map->getValue(text) : choice->value;
        return S_OK;
    }
    const CString text = nameOf(*choice);
    if (text.IsEmpty()) return E_FAIL;
    putText(*value, text);
    return S_OK;
}

// --- display ---

HRESULT VyreAttrDynamicProperty::getCustomEditorProgId(const VARIANT&, LCID, BSTR* programId) {
    if (!programId) return E_POINTER;
    if (isUiModuleNotLoaded() || isText()) return E_FAIL;
    const auto kind = VyreAttribute::kindOf(id_);
    // A reference without choices gets the attribute editor, since its list would be empty.
    const bool choosesFromList =
        kind == VyreAttribute::kBOOL || kind == VyreAttribute::kENUM || (isReference(id_) && choiceAt(0));
    *programId = newBstr(choosesFromList ? kListEditorId : kAttributeEditorId);
    return S_OK;
}

HRESULT VyreAttrDynamicProperty::GetPropertyWeight(const VARIANT& object, LONG* weight) {
    if (!weight) return E_POINTER;
    // Whatever goes wrong from here on, the call succeeds and leaves *weight as the caller set it.
    if (object.vt != VT_UNKNOWN || !object.punkVal) return S_OK;
    const PaletteTarget target(object.punkVal);
    VyreBaseProtocols* const protocols = target.protocols();
    std::uint32_t own = 0;
    if (protocols && protocols->getPropertyWeight(target.object(), id_, own)) *weight = static_cast<LONG>(own);
    return S_OK;
}

HRESULT VyreAttrDynamicProperty::ShowFilterableProperty(DISPID, IUnknown*, BOOL* shown) {
    if (!shown) return E_POINTER;
    *shown = isFilterable_;
    return S_OK;
}
