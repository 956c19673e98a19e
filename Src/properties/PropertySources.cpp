#include "Utils/EditorClassIds.h"
#include "Utils/KivULongList.h"
#include "attributes/GeneralAttributes.h"
#include "attributes/IVyreAttributeBin.h"
#include "database/OxDbDatabase.h"
#include "editor/KivDocument.h"
#include "editor/PalettePE.h"
#include "frame/base/ApplicationManagers.h"
#include "frame/base/VyreBaseServices.h"
#include "host/OxDbHostApplicationServices.h"
#include "properties/PaletteTarget.h"
#include "properties/PropertyArray.h"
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

// --- registering with the host ---

template <class Extension>
static Extension* extensionOfDrawings() {
    return dynamic_cast<Extension*>(OxDbDatabase::desc()->queryX(Extension::desc()));
}

// The host stores all property sources by name. For each class of objects, it also stores a list with the names of the
// sources for that class. Calls `call` with all sources and with the list for `objectClass`. Returns false if the host
// has no palette.
template <class Call>
static bool withSources(const OxRxClass* objectClass, Call&& call) {
    auto* const sources = extensionOfDrawings<OPMPerInstancePropertySources>();
    auto* const factory = extensionOfDrawings<OPMPerInstancePropertyExtensionFactory>();
    OPMPerInstancePropertyExtension* const names = sources && factory ? factory->create(objectClass) : nullptr;
    if (names) call(*sources, *names);
    return names;
}

bool addPropertySource(const OxRxClass* objectClass, IPropertySource& source, const void* registeredBy) {
    return withSources(objectClass, [&](auto& sources, auto& names) {
        OwnedBstr name;
        checkResult(source.get_Name(name.out()));
        sources.add(name.get(), &source, registeredBy);
        names.addName(name.get());
    });
}

bool removePropertySource(const OxRxClass* objectClass, const CString& name, const void* registeredBy) {
    return withSources(objectClass, [&](auto& sources, auto& names) {
        OwnedBstr text;
        *text.out() = newBstr(name);
        names.removeName(text.get());
        sources.remove(text.get(), registeredBy);
        if (sources.at(name)) names.addName(text.get());  // another module still has a source with this name
    });
}

// --- listing ---

using Source = VyreAttrPropertySource;

// Returns the drawing whose settings define how values are shown. This is the object's drawing, or the working drawing
// if the object is in no drawing. But if `getShowAllProperties` returns the address of an open drawing, the settings of
// that drawing are used.
static OxDbDatabase* drawingFor(const IVyreAttributeBin& attributes) {
    VyreBaseServices* const services = getVyreBaseServices();
    // `getShowAllProperties` can also return a number that isn't an address. So use the number only if it is the
    // address of an open drawing.
    auto* const shown = reinterpret_cast<OxDbDatabase*>(services ? services->getShowAllProperties() : 0);
    if (shown && KivDocumentManager::only().documentOf(shown)) return shown;
    OxDbDatabase* const own = attributes.database();
    return own ? own : oxdbWorkingDatabase();
}

static OxDbObjectId settingsNodeFor(OxDbDatabase* drawing, const CString& path) {
    return VyreDbSettingsNode::findSettingsNodeByPath(drawing, path, VyreDbSettingsNode::PathMode::Create);
}

// Returns the name of a user-defined attribute as users see it.
static CString userNameOf(std::uint32_t id, OxDbDatabase* drawing) {
    const VyreAttributeTypeInfo* const info = VyreAttribute::getTypeInfo(id, drawing);
    const CString name = info ? info->getDisplayName() : CString();
    return name.IsEmpty() ? CString(VyreAttribute::getAttrNameText(id, true)) : name;
}

// Data that `createProperty` needs for each property of an object. `GetProperties` determines it only once.
struct Source::Listing {
    Listing(Source& source, const IVyreAttributeBin& attributes) : source(source), attributes(&attributes) {
        source.listing_ = this;
    }
    Listing(const Listing&) = delete;
    ~Listing() { source.listing_ = outer; }

    Source& source;
    const Listing* const outer = source.listing_;
    const IVyreAttributeBin* const attributes;
    VyreOPMHelperService* const helper = getVyreOPMHelperService();
};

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
    const OxDbObjectId context = settingsNodeFor(drawing, settings());
    const bool readOnly = isUiModuleNotLoaded();
    const OxDbObjectId selected = target.object()->objectId();

    PropertyArray listed(ids.get_count());
    if (!listed) return E_FAIL;
    const Listing listing(*this, *attributes);
    std::map<CString, ComPointer<VyreAttrDynamicProperty>> ofUsers;
    for (const std::uint32_t id : ids) {
        VyreAttrDynamicProperty* const property =
            createProperty(attributes, id, target.key(), readOnly, selected, context);
        if (!property) return E_OUTOFMEMORY;
        const ComPointer ofUser(VyreAttribute::isUserDefined(id) ? property : nullptr);
        if (!ofUser) listed.add(property);
        if (VyreAttribute::kindOf(id) == VyreAttribute::kEXPRESSION ||
            protocols->isPropertyReadOnly(target.object(), id, target.key()))
            property->setReadOnly();
        std::uint32_t category = 0;
        if (protocols->getPropertyCategory(target.object(), id, category)) property->setCategory(category);
        if (ofUser) ofUsers.try_emplace(userNameOf(id, drawing), ofUser);
    }
    for (const auto& [name, property] : ofUsers) listed.add(property.get());
    return listed.handOver(*properties);
}

// --- creating properties ---

static VyreAttrDynamicProperty* newProperty(std::uint32_t id, bool readOnly) {
    if (readOnly) return new VyreAttrDynamicPropertyOE;
    if (id == kMaterialRenderMaterialId) return new VyreAttrDynamicPropertyMaterial;
    return new VyreAttrDynamicProperty;
}

VyreAttrDynamicProperty* Source::createProperty(IVyreAttributeBin* attributes, std::uint32_t id,
                                                const VyreAttributeTableKey& key, bool readOnly, OxDbObjectId selected,
                                                OxDbObjectId context) {
    if (!attributes) return nullptr;
    const Listing* const listing = listing_ && listing_->attributes == attributes ? listing_ : nullptr;
    const bool isReference = VyreAttribute::isObjectId(id) || VyreAttribute::isCrossReference(id);
    if (!readOnly && isReference && id != kMaterialRenderMaterialId)
        if (VyreOPMHelperService* const service = listing ? listing->helper : getVyreOPMHelperService()) {
            if (auto* const made = service->makeProperty(*attributes, id, key, settings(), selected)) return made;
            if (auto* const made = service->makeOtherProperty(*attributes, id, key, settings(), selected)) return made;
        }
    VyreAttrDynamicProperty* const property = newProperty(id, readOnly);
    property->initFromTypeInfo(id, std::unique_ptr<VyreAttributeTypeInfo>(attributes->getTypeInfoCopy(id)), context,
                               key);
    return property;
}
