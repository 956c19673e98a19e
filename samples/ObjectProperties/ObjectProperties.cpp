#include "ObjectProperties.h"

#include <set>

#include "Utils/KivULongList.h"
#include "attributes/IVyreAttributeBin.h"
#include "attributes/ObjectAttributeBin.h"
#include "database/OxDbObject.h"
#include "frame/ModuleEntry.h"
#include "framework/KivObjectLists.h"
#include "settings/base/SettingIds.h"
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

OxDbObjectId contextOf(OxDbObject& object) {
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
        const OxDbObjectId settings = contextOf(object);
        forEachProperty(object, [&](std::uint32_t id, const VyreAttributeTypeInfo& info) {
            VyreAttribute value(id);
            if (attributes->getAttribute(value))
                properties.push_back(
                    {info.getCategoryName(), ::nameOf(id, info), info.formatValueForObject(value, settings)});
        });
        return properties;
    }

    std::vector<Property> settingsOf(OxDbObject& object) const override {
        std::set<std::uint32_t> groups;
        forEachProperty(object, [&](std::uint32_t, const VyreAttributeTypeInfo& info) {
            groups.insert(info.getSettingsGroupId());
        });
        std::vector<std::uint32_t> ids{kSettingsDrawingUnit};
        for (const std::uint32_t group : groups)
            for (const VyreFormatPart part : {VyreFormatPart::Unit, VyreFormatPart::Precision})
                ids.push_back(static_cast<VyreSettingsGroup>(group) | part);

        std::vector<Property> settings;
        const SmartObject<OxDbObject> node(contextOf(object));
        const IVyreAttributeBin* const values = vyreGetAttributeBin(node.get());
        for (const std::uint32_t id : ids) {
            VyreAttribute value(id);
            const VyreAttributeTypeInfo* const info = VyreAttribute::getTypeInfo(id, object.database());
            if (values && info && values->getAttribute(value))
                settings.push_back({info->getCategoryName(), ::nameOf(id, *info),
                                    info->formatValueForObject(value, node->objectId())});
        }
        return settings;
    }

    bool changeDrawingUnit(OxDbObject& object, const CString& unit) const override {
        VyreAttribute value(kSettingsDrawingUnit);
        const VyreAttributeTypeInfo* const info = VyreAttribute::getTypeInfo(value.id(), object.database());
        const SmartObject<OxDbObject> node(contextOf(object), OxDb::kForWrite);
        IVyreAttributeBin* const values = vyreGetAttributeBin(node.get());
        return values && info->parseValue(unit, value, node->objectId(), nullptr) && values->setAttribute(value);
    }

    CString type(OxDbObject& object, const CString& name, const CString& text) const override {
        CString refusal = u"There is no " + name + u".";
        const OxDbObjectId settings = contextOf(object);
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
