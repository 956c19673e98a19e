#include "ObjectProperties.h"

#include "Utils/KivULongList.h"
#include "attributes/IVyreAttributeBin.h"
#include "attributes/ObjectAttributeBin.h"
#include "database/OxDbObject.h"
#include "frame/ModuleEntry.h"
#include "framework/KivObjectLists.h"
#include "settings/base/VyreBaseProtocols.h"
#include "typeinfo/VyreAttributeTypeInfo.h"

namespace {

CString nameOf(std::uint32_t id, const VyreAttributeTypeInfo& info) {
    const CString name = info.getDisplayName();
    return name.IsEmpty() ? CString(VyreAttribute::getAttrNameText(id, true)) : name;
}

// Calls with each attribute that users see of the object.
template <class Call>
void forEachProperty(OxDbObject& object, Call&& call) {
    KivULongList ids;
    VyreBaseProtocols::of(&object)->getPropertyAttrIds(&object, ids, vyreDefaultAttributeKey);
    for (const std::uint32_t id : ids) {
        const VyreAttributeTypeInfo* const info = VyreAttribute::getTypeInfo(id, object.database());
        if (info && !info->isHidden()) call(id, *info);
    }
}

OxDbObjectId settingsOf(OxDbObject& object) {
    return VyreBaseProtocols::of(&object)->getDisplayContextId(&object);
}

class AttributesAsText : public ObjectProperties {
    CString nameOf(OxDbObject& object) const override {
        CString name;
        return vyreGetDisplayName(&object, name) ? name : kivObjectName(object.objectId());
    }

    std::vector<Property> propertiesOf(OxDbObject& object) const override {
        std::vector<Property> properties;
        const IVyreAttributeBin* const attributes = vyreGetAttributeBin(&object);
        if (!attributes) return properties;
        const OxDbObjectId settings = settingsOf(object);
        forEachProperty(object, [&](std::uint32_t id, const VyreAttributeTypeInfo& info) {
            VyreAttribute value(id);
            if (attributes->getAttribute(value))
                properties.push_back(
                    {info.getCategoryName(), ::nameOf(id, info), info.formatValueForObject(value, settings)});
        });
        return properties;
    }

    CString type(OxDbObject& object, const CString& name, const CString& text) const override {
        CString refusal = u"There is no " + name + u".";
        const OxDbObjectId settings = settingsOf(object);
        forEachProperty(object, [&](std::uint32_t id, const VyreAttributeTypeInfo& info) {
            if (::nameOf(id, info) != name) return;
            refusal.Empty();
            VyreAttribute value(id);
            const bool isTaken = !info.isReadOnly(id, object.objectId()) &&
                                 info.parseValue(text, value, settings, &refusal) &&
                                 info.validateValue(value, settings, &refusal, VyreAttributeTypeInfo::noTyping) &&
                                 vyreGetAttributeBin(&object)->setAttribute(value);
            if (!isTaken && refusal.IsEmpty()) refusal = name + u" can't be changed.";
        });
        return refusal;
    }
};

class ObjectPropertiesApp : public VyreAppMox {
public:
    ObjectPropertiesApp(void* moduleHandle, void* extensionState)
        : VyreAppMox(u"ObjectProperties130", moduleHandle, extensionState, u"ObjectProperties") {}

    Quarn::ErrorStatus initPhase2() override {
        oxrxDynamicLinker()->registerService(ObjectProperties::key, &properties_);
        return VyreAppMox::initPhase2();
    }
    Quarn::ErrorStatus unloadPhase2() override {
        oxrxServiceDictionary()->remove(ObjectProperties::key);
        return VyreAppMox::unloadPhase2();
    }

private:
    AttributesAsText properties_;
};

}  // namespace

VYRE_DEFINE_MODULE(ObjectPropertiesApp)
