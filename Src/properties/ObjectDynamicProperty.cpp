/*
 * Lets a property palette show and change attributes, above all those that refer to other objects.
 * Each call turns the palette's COM object into a target, which gives the object, its attributes
 * and the key under which the attribute is looked up. Values go out as text or as object ids,
 * depending on the class, and a new reference comes in as an id, a material name or a pick by the
 * user. Picking goes through a helper service that may be absent, so its callers check for null.
 * The classes further down vary the general behavior for materials, for use without a
 * user-interface module, for names of referenced objects and for label styles.
 */
#include "properties/VyreObjectDynamicProperty.h"

#include "Utils/EditorClassIds.h"
#include "Utils/ModuleText.h"
#include "Utils/VyreFreeList.h"
#include "attributes/GeneralAttributes.h"
#include "attributes/ObjectAttributeBin.h"
#include "database/OxDbDatabase.h"
#include "database/OxDbDictionary.h"
#include "database/OxDbStyleObjects.h"
#include "database/OxTransactionManager.h"
#include "dbobject/VyreDbEntity.h"
#include "frame/base/ServiceKey.h"
#include "machine/VyreFilename.h"
#include "palette/ClassTable.h"
#include "properties/PaletteTarget.h"
#include "properties/PropertySwitches.h"
#include "properties/VyreOPMHelperService.h"
#include "runtime/ScopedValue.h"
#include "typeinfo/ObjectIdTypeInfos.h"

// --- the helper service ---

static ServiceKey& helperServiceKey() {
    // Created at the first call and then shared, so the published name and the lookup use the same
    // key.
    static ServiceKey key(u"VyreOPMHelperService", ServiceKey::Place::SystemRegistry, true);
    return key;
}
const CString& VyreOPMHelperService::serviceName() {
    return helperServiceKey().text();
}
// Can return null. Both users in this code treat that as nothing picked and return 0.
VyreOPMHelperService* getVyreOPMHelperService() {
    return helperServiceKey().find<VyreOPMHelperService>();
}

// --- references to objects ---

static const VyreAttributeTypeInfoObjectId* asReferenceInfo(const VyreAttributeTypeInfo* info) {
    // Returns null if `info` is null or describes another kind of attribute, so each caller must
    // test the result.
    return dynamic_cast<const VyreAttributeTypeInfoObjectId*>(info);
}

// Reads the attribute `id` of an object and calls `call` with it. Fails if `out` is null or the object has no such
// attribute.
template <class Call>
static HRESULT withValue(IUnknown* object, const void* out, std::uint32_t id, Call&& call) {
    // `out` is only tested here. The callback writes to it and can rely on it not being null.
    if (!object || !out) return E_POINTER;
    const PaletteTarget target(object);
    const IVyreAttributeBin* const bin = target.attributes();
    VyreAttribute value(id);
    return bin && bin->getAttribute(value, target.key()) ? call(value) : E_FAIL;
}

void VyreObjectDynamicProperty::initFromTypeInfo(std::uint32_t id, std::unique_ptr<VyreAttributeTypeInfo> info,
                                                 OxDbObjectId context, const Key& key) {
    // The base class takes over `info`, which is null after this call. The type information must
    // therefore be read through `typeInfo()`, and only afterwards.
    VyreAttrDynamicProperty::initFromTypeInfo(id, std::move(info), context, key);
    if (const auto* const references = asReferenceInfo(typeInfo())) isOwnerReference_ = references->isOwnerReference();
}

// The type is always text, because `GetCurrentValueData` shows a description of the referenced
// object and not its id.
HRESULT VyreObjectDynamicProperty::GetCurrentValueType(VARTYPE* type) {
    if (!type) return E_POINTER;
    *type = VT_BSTR;
    return S_OK;
}

HRESULT VyreObjectDynamicProperty::GetCurrentValueData(IUnknown* object, VARIANT* value) {
    return withValue(object, value, id_, [&](const VyreAttribute& attribute) {
        if (!isReference(id_)) return E_FAIL;
        CString text = asReferenceInfo(typeInfo()) ? info_->formatValueForObject(attribute, context_) : CString();
        OxDbDatabase* const drawing = referencedId(attribute).database();
        CString path;
        // A reference into another drawing is shown with the name of that drawing in front.
        // Example: the file stem "Base" and the text "Wall" give "Base: Wall". If the drawing has
        // no file name, the text stays as it is.
        if (drawing && drawing != context_.database() && !drawing->getFilename(path))
            text = VyreFilename(path).stem() + vyreText(20688) + text;  // ": "
        putText(*value, text);
        return S_OK;
    });
}

HRESULT VyreObjectDynamicProperty::SetCurrentValueData(IUnknown* object, const VARIANT& value) {
    if (!object) return E_POINTER;
    // A VT_UI8 value is the id of a chosen object, and the base class handles it.
    if (value.vt == VT_UI8) return VyreAttrDynamicProperty::SetCurrentValueData(object, value);
    OwnedVariant asValue;
    putObject(*asValue.out(), object);
    SetUnspecified(*asValue, VARIANT_TRUE);
    return E_FAIL;
}

HRESULT VyreObjectDynamicProperty::IsValueUnspecified(const VARIANT& object, VARIANT_BOOL* unspecified) {
    if (!unspecified) return E_POINTER;
    if (object.vt != VT_UNKNOWN) return E_INVALIDARG;
    if (!object.punkVal) return E_POINTER;
    if (PaletteTarget(object.punkVal)) *unspecified = VARIANT_FALSE;
    return S_OK;
}

HRESULT VyreObjectDynamicProperty::SetUnspecified(const VARIANT& object, VARIANT_BOOL unspecified) {
    // Only a request to make the value unspecified does something. Asking for the opposite
    // succeeds without a change, since there is no value to set.
    if (!unspecified) return S_OK;
    if (object.vt != VT_UNKNOWN) return E_INVALIDARG;
    if (!object.punkVal) return E_POINTER;
    const PaletteTarget target(object.punkVal);
    // An object that isn't in a drawing can't be changed here.
    if (!target || !target.object()->database()) return E_FAIL;
    // The attributes are requested only after editing has been allowed, and `edit` stays alive
    // until the attribute is stored.
    const PaletteEdit edit(target.object());
    IVyreAttributeBin* const bin = edit ? target.attributes() : nullptr;
    // The new attribute has an id but has been given no value, so storing it replaces the earlier
    // reference.
    return bin && bin->setAttribute(VyreAttribute(id_), target.key()) ? S_OK : E_FAIL;
}

// Follows the same flag that makes `collectOfferedObjectIds` offer the null id, so the palette and
// the pick agree on whether "none" can be chosen.
HRESULT VyreObjectDynamicProperty::IsUnspecifiedAllowed(const VARIANT& object, VARIANT_BOOL* allowed) {
    if (!allowed) return E_POINTER;
    if (object.vt != VT_UNKNOWN) return E_INVALIDARG;
    *allowed = hasNoneEntry_ ? VARIANT_TRUE : VARIANT_FALSE;
    return S_OK;
}

// On success the caller receives a new string and must free it, as usual in COM.
HRESULT VyreObjectDynamicProperty::getCustomEditorProgId(const VARIANT&, LCID, BSTR* programId) {
    if (!programId) return E_POINTER;
    if (isUiModuleNotLoaded()) return E_FAIL;
    *programId = newBstr(usesEnumEditor() ? kListEditorId : kAttributeEditorId);
    return S_OK;
}

// --- picking ---

void collectOfferedObjectIds(std::vector<OxDbObjectId>& ids, bool& isOwner, VyreObjectDynamicProperty* property) {
    // The list is emptied even if there is no property. `isOwner` is then left untouched, so the
    // caller must not rely on it.
    ids.clear();
    if (!property) return;
    isOwner = property->isOwnerReference_;
    // The null id stands for the choice "none".
    if (property->hasNoneEntry_) ids.emplace_back();
    for (const auto& choice : property->readChoices())
        if (const OxDbObjectId id(choice.value); choice.map && id.isValid()) ids.push_back(id);
}

// Returns the objects that can be chosen for every one of the properties, sorted by id.
static std::vector<OxDbObjectId> offeredByAll(const std::vector<VyreObjectDynamicProperty*>& properties) {
    std::vector<OxDbObjectId> common;
    for (bool isFirst = true; VyreObjectDynamicProperty* const property : properties) {
        std::vector<OxDbObjectId> offered, both;
        bool isOwner;
        collectOfferedObjectIds(offered, isOwner, property);
        // `set_intersection` needs both lists sorted.
        std::ranges::sort(offered);
        // The first list is taken whole. Intersecting it with the empty start value would leave
        // nothing. Example: {1, 2, 5} and then {2, 5, 9} give {2, 5}; a third list {7} gives an
        // empty result and ends the loop.
        if (std::exchange(isFirst, false)) {
            common = std::move(offered);
            continue;
        }
        std::ranges::set_intersection(common, offered, std::back_inserter(both));
        common = std::move(both);
        if (common.empty()) break;
    }
    return common;
}

int VyreObjectDynamicProperty::pickValueForObjects(const std::vector<PickTarget>& targets) {
    // Prevents a second pick at the same time. While the user is picking an object, other commands can run and call
    // this function.
    static bool isPicking = false;
    if (isPicking || targets.empty()) return 0;
    const ScopedValue picking(isPicking, true);

    // Keeps a reference to each property and object during the pick, because other commands can
    // run meanwhile and release them.
    std::vector<ComPointer<IUnknown>> held;
    std::vector<VyreObjectDynamicProperty*> properties;  // null for a property of another class
    for (const PickTarget& target : targets) {
        held.emplace_back(target.property);
        held.emplace_back(target.object);
        // Null entries are kept so that `properties[i]` still belongs to `targets[i]` in the loop
        // below. `asked` is the copy without them.
        properties.push_back(dynamic_cast<VyreObjectDynamicProperty*>(target.property));
    }
    VyreOPMHelperService* const service = getVyreOPMHelperService();
    // The first target decides which drawing is used for the lock and for the new reference.
    // Without a valid id there, nothing is picked.
    const OxDbObjectId first = [&] {
        const PaletteTarget target(targets[0].object);
        return target ? target.object()->objectId() : OxDbObjectId();
    }();
    if (!service || !first.isValid()) return 0;

    auto asked = properties;
    std::erase(asked, nullptr);
    OxDbObjectId picked;
    OxArray<void*> filter;
    if (!service->pickObject(picked, filter, first, id_, true, offeredByAll(asked))) return 0;

    VyreAttribute value(id_);
    setReferencedId(value, picked, first.database());
    // The document is locked only after the user has finished picking, and stays locked while the
    // targets are changed.
    const OxAxDocLock lock(first.database());
    bool isStored = false;
    for (std::size_t i = 0; i < targets.size(); ++i) {
        if (!properties[i]) continue;
        const PaletteTarget target(targets[i].object);
        const SmartObject<OxDbObject> opened(target.object(), OxDb::kForWrite);
        IVyreAttributeBin* const bin = opened ? target.attributes() : nullptr;
        // A target that fails doesn't stop the others. The result is 1 if at least one target has
        // taken the new value.
        isStored |= bin && bin->setAttribute(value, target.key());
    }
    return isStored;
}

// --- materials ---

// Finds the material that the user has typed or chosen: `value` is its name or its id. Returns the null id if the
// drawing has no such material.
static OxDbObjectId materialOf(const VARIANT& value, OxDbDatabase* drawing) {
    OxDbObjectId id;
    if (value.vt == VT_UI8) {
        // An id can belong to an object of another class or to another drawing, so both are
        // checked before it is accepted.
        const OxDbObjectId chosen(value.ullVal);
        return chosen.isKindOf(OxDbMaterial::desc()) && chosen.database() == drawing ? chosen : id;
    }
    OxDbDictionary* materials = nullptr;
    // The dictionary is returned open, so it must be closed again after the lookup.
    if (value.vt != VT_BSTR || !drawing || drawing->getMaterialDictionary(materials)) return id;
    materials->getAt(CString(viewOfBstr(value.bstrVal)), id);
    materials->close();
    return id;
}

HRESULT VyreAttrDynamicPropertyMaterial::SetCurrentValueData(OxDbObject* object, const Key& key, const VARIANT& value) {
    if (!object) return E_FAIL;
    const OxDbObjectId material = materialOf(value, object->database());
    // An unknown name or an unsuitable id leaves the attribute as it was.
    if (material.isNull()) return E_FAIL;
    VyreAttribute attribute(id_);
    setReferencedId(attribute, material, object->database());
    return store(*object, attribute, key, true);
}

HRESULT VyreAttrDynamicPropertyMaterial::getCustomEditorProgId(const VARIANT& object, LCID locale, BSTR* programId) {
    constexpr GUID editor = {0xA8DBF45D, 0x5F3F, 0x497C, {0x8D, 0xC3, 0x84, 0xBD, 0x8A, 0x07, 0x8A, 0x1B}};
    CString own;
    // Falls back to the general editor if this one isn't registered. The base method also reports
    // a null `programId` or a module that isn't loaded.
    if (!programId || isUiModuleNotLoaded() || ProgIDFromCLSID(editor, own) < 0)
        return VyreObjectDynamicProperty::getCustomEditorProgId(object, locale, programId);
    *programId = newBstr(own);
    return S_OK;
}

// --- properties without a user-interface module ---

HRESULT VyreAttrDynamicPropertyOE::IsPropertyReadOnly(BOOL* readOnly) {
    if (!readOnly) return E_POINTER;
    *readOnly = 1;
    return S_OK;
}

HRESULT VyreAttrDynamicPropertyOE::GetCurrentValueType(VARTYPE* type) {
    if (!type) return E_POINTER;
    *type = VT_BSTR;
    return S_OK;
}

static HRESULT putId(VARIANT& value, std::uint64_t id) {
    // `VariantInit` doesn't free earlier contents, so `value` must not hold a string or an array.
    VariantInit(&value);
    value.vt = VT_I8;
    // The signed and the unsigned member share the same eight bytes, so the bits of the id are
    // kept. An id of 2^63 or more looks negative when read as VT_I8.
    value.ullVal = id;
    return S_OK;
}

HRESULT VyreAttrDynamicPropertyOE::GetCurrentValueData(IUnknown* object, VARIANT* value) {
    if (showsValuesAsText()) return VyreAttrDynamicProperty::GetCurrentValueData(object, value);
    return withValue(object, value, id_, [&](const VyreAttribute& attribute) {
        // A reference is returned as the bare id of the object, and other attributes as text.
        return attribute.isObjectId() ? putId(*value, referencedId(attribute).value()) : putTextOf(attribute, *value);
    });
}

HRESULT VyreAttrDynamicPropertyOE::GetPropValueData(LONG index, VARIANT* value) {
    // For references the choices are ids in the same form as the current value, so the two can be
    // compared.
    if (!VyreAttribute::isObjectId(id_)) return VyreAttrDynamicProperty::GetPropValueData(index, value);
    if (!value) return E_POINTER;
    const Choice* const choice = choiceAt(index);
    return choice && choice->map ? putId(*value, choice->value) : E_FAIL;
}

// --- names of referenced objects ---

HRESULT VyreAttrDynamicPropertyOID::GetCurrentValueData(OxDbObject* object, const Key& key, VARIANT* value) {
    if (!value) return E_POINTER;
    const IVyreAttributeBin* const bin = vyreGetAttributeBin(object);
    VyreAttribute attribute(id_);
    if (!bin || !isReference(id_) || !bin->getAttribute(attribute, key)) return E_FAIL;
    const SmartObject<VyreDbEntity> entity(referencedId(attribute));
    // If the reference is null or its object can't be opened as this class, the name stays null
    // and the call fails.
    const VyreAtom name = entity ? entity->getAtom(kGeneralName) : VyreAtom();
    if (name.isNull()) return E_FAIL;
    putText(*value, name.name(true));
    return S_OK;
}

HRESULT VyreAttrDynamicPropertyOID::GetCurrentValueType(VARTYPE* type) {
    if (!type) return E_POINTER;
    *type = VT_BSTR;
    return S_OK;
}

// The text is the name of the referenced object, and it can't be changed through this property.
HRESULT VyreAttrDynamicPropertyOID::IsPropertyReadOnly(BOOL* readOnly) {
    if (!readOnly) return E_POINTER;
    *readOnly = 1;
    return S_OK;
}

// --- styles of labels ---

using LabelStyle = VyreLabelingDynaPropertyLabelStyle;

VYRE_POOLED_CLASS(LabelStyle, 64)

HRESULT LabelStyle::GetDisplayName(BSTR* name) {
    // The fixed name comes from a resource and replaces the name that the base class would give.
    if (!hasFixedName) return VyreAttrDynamicProperty::GetDisplayName(name);
    if (!name) return E_POINTER;
    *name = newBstr(KivResMgr::load(u"VyreLand130", 4107));
    return S_OK;
}

void LabelStyle::initFromTypeInfo(std::uint32_t id, std::unique_ptr<VyreAttributeTypeInfo> info, OxDbObjectId context,
                                  const Key& key) {
    // As above, `info` is moved away here, so the code for `styleMode_` is read from the stored
    // type information. `queryHelperService` later passes it to the service.
    VyreAttrDynamicProperty::initFromTypeInfo(id, std::move(info), context, key);
    if (const auto* const references = asReferenceInfo(typeInfo())) styleMode_ = references->getNullIdTextCode();
}

HRESULT LabelStyle::getCustomEditorProgId(const VARIANT&, LCID, BSTR* programId) {
    if (!programId) return E_POINTER;
    if (isUiModuleNotLoaded()) return E_FAIL;
    *programId = newBstr(kStyleEditorId);
    return S_OK;
}

// Returns 0 if there is no helper service.
std::int64_t LabelStyle::queryHelperService() {
    VyreOPMHelperService* const service = getVyreOPMHelperService();
    return service ? service->queryLabelStyle(id_, styleMode_) : 0;
}

// Lets the user choose a style and returns its id in `value`. This method doesn't store the choice
// in the object, so that is left to the caller.
HRESULT LabelStyle::pickStyle(IUnknown* object, VARIANT* value) {
    if (!object || !value) return E_POINTER;
    const PaletteTarget target(object);
    OxDbDatabase* const drawing = target ? target.object()->database() : nullptr;
    IVyreAttributeBin* const bin = target.attributes();
    if (!drawing || !bin) return E_FAIL;
    const OxAxDocLock lock(drawing);
    TransactionScope transaction(drawing->transactions());
    // The copy belongs to this method and is deleted at its end.
    const std::unique_ptr<VyreAttributeTypeInfo> info(bin->getTypeInfoCopy(id_));
    VyreAttribute attribute(id_);
    // The result isn't checked: if the object has no such attribute yet, the pick starts without a
    // current style.
    bin->getAttribute(attribute, target.key());
    VyreAttribute type(kGeneralType);
    bin->getAttribute(type);
    // `pick` points to local variables, so the callback must not keep it after returning.
    VyreStylePick pick{.attribute = &attribute,
                       .key = &target.key(),
                       .drawing = drawing,
                       .objectType = type.value<VyreAtom>(),
                       .ownerData = info ? info->getOwnerData() : 0};
    const bool isPicked = info && info->invokeCallback(&pick);
    // The callback receives a pointer to `attribute`, so the chosen style is read from there.
    if (isPicked) value->ullVal = referencedId(attribute).value();
    transaction.end();
    return isPicked ? S_OK : E_FAIL;
}
