#include "Utils/EditorClassIds.h"
#include "Utils/KivULongList.h"
#include "attributes/GeneralAttributes.h"
#include "attributes/IVyreAttributeBin.h"
#include "editor/KivDocument.h"
#include "frame/base/ApplicationManagers.h"
#include "frame/base/VyreBaseServices.h"
#include "host/OxDbHostApplicationServices.h"
#include "properties/PaletteTarget.h"
#include "properties/PropertyArray.h"
#include "properties/SourceRegistration.h"
#include "properties/VyreAttrPropertySource.h"
#include "properties/VyreDynamicPropertiesManager.h"
#include "properties/VyreOPMHelperService.h"
#include "properties/VyreObjectDynamicProperty.h"
#include "settings/base/VyreBaseProtocols.h"
#include "settings/tree/VyreDbSettingsNode.h"

// --- managers ---

using Manager = VyreDynamicPropertiesManager;

static ApplicationManagers<Manager>& managers() {
    static ApplicationManagers<Manager> all;
    return all;
}

Manager::VyreDynamicPropertiesManager(const CString& application, const CString& name)
    : application_(application), name_(name) {
    managers().add(application_, this);
}
Manager::~VyreDynamicPropertiesManager() {
    managers().remove(application_, this);
}
void Manager::addPropertiesForApp(const CString& application) {
    managers().callEach(application, [](Manager& manager) { manager.addProperties(); });
}
void Manager::removePropertiesForApp(const CString& application) {
    managers().release(application, [](Manager& manager) { manager.removeProperties(); });
}

// --- the source of a class ---

using Source = VyreAttrPropertySource;

CString Source::sourceNameForClass(const OxRxClass* objectClass) {
    return namePrefix + CString(objectClass ? objectClass->name() : nullptr);
}

bool Source::registerForClass(const OxRxClass* objectClass, const CString& settings, Source* source) {
    if (!objectClass) return false;
    // A caller's own stays his where it can't be entered.
    const ComPointer<Source> made(source ? nullptr : new Source);
    if (!source) source = made.get();
    source->name_ = sourceNameForClass(objectClass);
    source->settings_ = settings;
    return SourceRegistration(objectClass).add(source->name_, *source);
}

bool Source::unregisterForClass(const OxRxClass* objectClass) {
    return SourceRegistration(objectClass).remove(sourceNameForClass(objectClass));
}

HRESULT Source::get_Name(BSTR* name) {
    if (!name) return E_POINTER;
    *name = name_.IsEmpty() ? nullptr : newBstr(name_);
    return S_OK;
}

// --- listing ---

// Whose settings are shown: the drawing that somebody wants to see all properties of, the object's own, or the working
// one.
static OxDbDatabase* drawingFor(const IVyreAttributeBin& attributes) {
    VyreBaseServices* const services = getVyreBaseServices();
    // The value may be any other number too, so it counts only as the address of a drawing that is there.
    auto* const shown = reinterpret_cast<OxDbDatabase*>(services ? services->getShowAllProperties() : 0);
    if (shown && KivDocumentManager::only().documentOf(shown)) return shown;
    OxDbDatabase* const own = attributes.database();
    return own ? own : oxdbWorkingDatabase();
}

// Under this name users see an attribute of theirs.
static CString userNameOf(std::uint32_t id, OxDbDatabase* drawing) {
    const VyreAttributeTypeInfo* const info = VyreAttribute::getTypeInfo(id, drawing);
    const CString name = info ? info->getDisplayName() : CString();
    return name.IsEmpty() ? CString(VyreAttribute::getAttrNameText(id, true)) : name;
}

HRESULT Source::GetProperties(IUnknown* object, VARIANT* properties) {
    if (!object || !properties) return E_POINTER;
    const PaletteTarget target(object);
    IVyreAttributeBin* const attributes = target.attributes();
    VyreBaseProtocols* const protocols = target.protocols();
    if (!attributes || !protocols) return E_FAIL;
    KivULongList ids;
    protocols->getPropertyAttrIds(target.object(), ids, target.key());
    if (ids.get_count() == 0) {
        VariantInit(properties);
        return S_OK;
    }
    OxDbDatabase* const drawing = drawingFor(*attributes);
    const OxDbObjectId context =
        VyreDbSettingsNode::findSettingsNodeByPath(drawing, settings_, VyreDbSettingsNode::PathMode::Create);
    const bool readOnly = isUiModuleNotLoaded();
    const OxDbObjectId selected = target.object()->objectId();

    PropertyArray listed(ids.get_count());
    std::map<CString, ComPointer<VyreAttrDynamicProperty>> ofUsers;
    for (const std::uint32_t id : ids) {
        const ComPointer property(createProperty(attributes, id, target.key(), readOnly, selected, context));
        if (!property) return E_OUTOFMEMORY;
        if (VyreAttribute::kindOf(id) == VyreAttribute::kEXPRESSION ||
            protocols->isPropertyReadOnly(target.object(), id, target.key()))
            property->setReadOnly();
        std::uint32_t category = 0;
        if (protocols->getPropertyCategory(target.object(), id, category)) property->setCategory(category);
        if (VyreAttribute::isUserDefined(id))
            ofUsers.try_emplace(userNameOf(id, drawing), property);
        else
            listed.add(property.get());
    }
    for (const auto& [name, property] : ofUsers) listed.add(property.get());
    return listed.handOver(*properties);
}

// --- the factory ---

VyreAttrDynamicProperty* Source::createProperty(IVyreAttributeBin* attributes, std::uint32_t id,
                                                const VyreAttributeTableKey& key, bool readOnly, OxDbObjectId selected,
                                                OxDbObjectId context) {
    if (!attributes) return nullptr;
    const bool isReference = VyreAttribute::isObjectId(id) || VyreAttribute::isCrossReference(id);
    if (!readOnly && isReference && id != kMaterialRenderMaterialId)
        if (VyreOPMHelperService* const service = getVyreOPMHelperService()) {
            if (auto* const made = service->makeProperty(*attributes, id, key, settings_, selected)) return made;
            if (auto* const made = service->makePropertyToo(*attributes, id, key, settings_, selected)) return made;
        }
    VyreAttrDynamicProperty* const property = readOnly                          ? new VyreAttrDynamicPropertyOE
                                              : id == kMaterialRenderMaterialId ? new VyreAttrDynamicPropertyMaterial
                                                                                : new VyreAttrDynamicProperty;
    property->initFromTypeInfo(id, std::unique_ptr<VyreAttributeTypeInfo>(attributes->getTypeInfoCopy(id)), context,
                               key);
    return property;
}
