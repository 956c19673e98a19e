#include "settings/base/DrawingSettings.h"

#include "attributes/IVyreAttributeBin.h"
#include "attributes/ObjectAttributeBin.h"
#include "database/OxDbObject.h"
#include "frame/base/VyreBaseServices.h"
#include "host/OxDbHostApplicationServices.h"
#include "units/VyreUnitConverter.h"

VyreSettingsFinders& settingsFinders() {
    static constinit VyreSettingsFinders finders;
    return finders;
}

// --- nodes ---

// The null id without a drawing, and while nobody finds such nodes.
template <class... T>
static OxDbObjectId find(OxDbObjectId (*finder)(OxDbDatabase*, T...), OxDbDatabase* drawing, T... which) {
    return finder && drawing ? finder(drawing, which...) : OxDbObjectId();
}

static OxDbObjectId findRootNode(OxDbDatabase* drawing, bool create) {
    return find(settingsFinders().rootNode, drawing, create);
}

OxDbObjectId getRootSettingsNodeId(OxDbDatabase* drawing) {
    return findRootNode(drawing, true);
}
OxDbObjectId findClassNode(OxDbDatabase* drawing, const OxRxClass* oxClass, bool create) {
    return oxClass ? find(settingsFinders().classNode, drawing, oxClass, create) : OxDbObjectId();
}
OxDbObjectId findStyleNode(OxDbDatabase* drawing, VyreAtom key) {
    return find(settingsFinders().styleNode, drawing, key);
}

OxDbDatabase* getSettingsDatabase(OxDbDatabase* drawing) {
    OxDbDatabase* const working = oxdbWorkingDatabase();
    if (!drawing || drawing == working) return working;
    VyreBaseServices* const services = getVyreBaseServices();
    const bool isSaving = services && services->isSaving(drawing);
    return !isSaving || findRootNode(drawing, false).isValid() ? drawing : working;
}

OxDbObjectId getAmbientSettingsNodeId(OxDbDatabase* drawing) {
    return getRootSettingsNodeId(getSettingsDatabase(drawing));
}

// --- settings ---

// Stays the kind's default where the object has no such setting.
static void readSetting(const OxDbObject* object, VyreAttribute& setting) {
    const std::uint32_t id = setting.id();
    const IVyreAttributeBin* const bin = vyreGetAttributeBin(object);
    if (bin && !bin->getAttribute(setting)) setting.changeAttrIdTo(id);
}

VyreAttribute readObjectSetting(OxDbObjectId object, std::uint32_t id) {
    VyreAttribute setting(id);
    readSetting(SmartObject<OxDbObject>(object).get(), setting);
    return setting;
}

std::optional<VyreDrawingUnits> readDrawingUnits(OxDbDatabase* drawing, bool create) {
    if (create)
        drawing = getSettingsDatabase(drawing);
    else if (!drawing)
        drawing = oxdbWorkingDatabase();
    const OxDbObjectId root = findRootNode(drawing, create);
    if (!root.isValid()) return std::nullopt;

    const SmartObject<OxDbObject> node(root);
    if (!vyreGetAttributeBin(node.get())) return VyreDrawingUnits();
    VyreAttribute unit(kDrawingUnitSetting), scheme(kUnitSchemeSetting);
    readSetting(node.get(), unit);
    readSetting(node.get(), scheme);
    return VyreDrawingUnits{unit.value<std::uint32_t>(), scheme.value<std::uint32_t>()};
}
