/*
 * Answers questions about an object for the property palette: its name, its source drawing, and
 * the settings that determine how its values are shown. The module publishes the service in the
 * second phase of loading and withdraws it when that phase is undone, together with the message
 * hook. Settings are read from and written to the object's display context, not the object itself.
 * The hook keeps one message, which a newer one replaces, until `takeMessage` hands it out.
 */
#include "ObjectProperties.h"

#include <set>

#include "Utils/EditorClassIds.h"
#include "Utils/KivULongList.h"
#include "attributes/IVyreAttributeBin.h"
#include "attributes/ObjectAttributeBin.h"
#include "database/OxDbObject.h"
#include "dbobject/VyreDbEntity.h"
#include "expressions/ExpressionTypeInfo.h"
#include "frame/ModuleEntry.h"
#include "frame/base/VyreBaseServices.h"
#include "framework/KivObjectLists.h"
#include "projects/base/VyreDataShortcutKey.h"
#include "runtime/HostAbort.h"
#include "settings/base/SettingIds.h"
#include "settings/base/VyreBaseProtocols.h"
#include "typeinfo/VyreAttributeTypeInfo.h"

namespace {

// Falls back to the attribute's own name if the type info has no display name. `UserInterface`
// must call this with `::`, because its member of the same name hides it.
CString nameOf(std::uint32_t id, const VyreAttributeTypeInfo& info) {
    const CString name = info.getDisplayName();
    return name.IsEmpty() ? CString(VyreAttribute::getAttrNameText(id, true)) : name;
}

OxDbObjectId contextOf(OxDbObject& object) {
    return VyreBaseProtocols::of(&object)->getDisplayContextId(&object);
}

// Stands in for a message box: keeps the message instead of showing it.
CString message;
std::uint32_t keepMessage(const char16_t* text, const char16_t*, std::uint32_t) {
    message = text;
    return 1;
}

class UserInterface : public ObjectProperties {
    void showValuesAsText(bool asText) override { getVyreBaseServices()->setPropertyValuesAsText(asText); }
    CString takeMessage() override { return std::exchange(message, CString()); }

    CString nameOf(OxDbObject& object) const override {
        CString name;
        return vyreGetDisplayName(&object, name) ? name : kivObjectName(object.objectId());
    }

    CString sourceOf(OxDbObject& object) const override {
        const auto* const entity = dynamic_cast<const VyreDbEntity*>(&object);
        // An entity can be a reference and still have no key, so the key is checked before the
        // source is read from it.
        if (!entity || !entity->isDataReference() || !entity->dataShortcutKey()) return {};
        const CString source = entity->dataShortcutKey()->getSourceFileName();
        // A missing source is reported first, so the status is only consulted for a source that
        // can be read.
        if (entity->isDataReferenceSourceMissing())
            return source + u", which can't be read or doesn't contain the object any more";
        return source + (entity->dataReferenceStatus() == 1 ? u", up to date" : u", which has changed since");
    }

    // Works in two passes: it collects the settings groups of the attributes that are shown, then
    // looks up the unit and precision of each group in the display context. The set holds a group
    // once, so ten attributes of the same group add only two settings.
    std::vector<Setting> settingsOf(OxDbObject& object) const override {
        std::set<std::uint32_t> groups;
        KivULongList shown;
        VyreBaseProtocols::of(&object)->getPropertyAttrIds(&object, shown, vyreDefaultAttributeKey);
        for (const std::uint32_t id : shown)
            if (const VyreAttributeTypeInfo* info = VyreAttribute::getTypeInfo(id, object.database())) {
                // The result of a formula is shown like any other area or length, so use the settings of its type.
                if (const auto* const formula = dynamic_cast<const VyreAttributeTypeInfoExpression*>(info))
                    info = &formula->getResultTypeInfo();
                groups.insert(info->getSettingsGroupId());
            }
        // The drawing unit comes first, whatever the object shows. With two groups, the list has
        // five ids: this one, then a unit and a precision for each group.
        std::vector<std::uint32_t> ids{kSettingsDrawingUnit};
        for (const std::uint32_t group : groups)
            for (const VyreFormatPart part : {VyreFormatPart::Unit, VyreFormatPart::Precision})
                ids.push_back(static_cast<VyreSettingsGroup>(group) | part);

        std::vector<Setting> settings;
        // `node` holds the context open and must outlive `values`, which is obtained from it.
        const SmartObject<OxDbObject> node(contextOf(object));
        const IVyreAttributeBin* const values = vyreGetAttributeBin(node.get());
        for (const std::uint32_t id : ids) {
            VyreAttribute value(id);
            const VyreAttributeTypeInfo* const info = VyreAttribute::getTypeInfo(id, object.database());
            // Settings without a type info or a value in the context are left out, so a group for
            // which only the unit is stored adds one row. Without a bin, the result is empty.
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
        // The order matters: if the text can't be parsed, `setAttribute` isn't reached and the
        // stored unit stays as it was.
        return values && info->parseValue(unit, value, node->objectId(), nullptr) && values->setAttribute(value);
    }
};

class ObjectPropertiesApp : public VyreAppMox {
public:
    ObjectPropertiesApp(void* moduleHandle, void* extensionState)
        : VyreAppMox(u"ObjectProperties130", moduleHandle, extensionState, u"ObjectProperties") {}

    Quarn::ErrorStatus init() override {
        // Later steps use the base services without checking for null, so loading must stop here
        // if there are none.
        if (!getVyreBaseServices()) oxrx_abort(u"ObjectProperties.mox needs VyrevBase.mox");
        return VyreAppMox::init();
    }
    Quarn::ErrorStatus initPhase2() override {
        oxrxDynamicLinker()->registerService(ObjectProperties::key, &properties_);
        if (const auto status = VyreAppMox::initPhase2()) return status;
        setUiModuleLoaded(true);
        getVyreBaseServices()->setHook(keepMessage);
        return Quarn::eOk;
    }
    Quarn::ErrorStatus unloadPhase2() override {
        // `keepMessage` is code of this module, so the hook must be gone before the module is
        // unloaded.
        getVyreBaseServices()->setHook(nullptr);
        setUiModuleLoaded(false);
        oxrxServiceDictionary()->remove(ObjectProperties::key);
        return VyreAppMox::unloadPhase2();
    }

private:
    // The service is registered by the address of this member, so its entry must be removed before
    // the app is destroyed.
    UserInterface properties_;
};

}  // namespace

VYRE_DEFINE_MODULE(ObjectPropertiesApp)
