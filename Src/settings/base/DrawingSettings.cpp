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

// The kind's default where there is none.
static VyreAttribute readSetting(const IVyreAttributeBin* bin, std::uint32_t id) {
    VyreAttribute setting(id);
    if (bin && !bin->getAttribute(setting)) setting.changeAttrIdTo(id);
    return setting;
}

VyreAttribute readObjectSetting(OxDbObjectId object, std::uint32_t id) {
    const SmartObject<OxDbObject> open(object);
    return readSetting(vyreGetAttributeBin(open.get()), id);
}

std::optional<VyreDrawingUnits> readDrawingUnits(OxDbDatabase* drawing, bool create) {
    if (create)
        drawing = getSettingsDatabase(drawing);
    else if (!drawing)
        drawing = oxdbWorkingDatabase();
    const OxDbObjectId root = findRootNode(drawing, create);
    if (!root.isValid()) return std::nullopt;

    const SmartObject<OxDbObject> node(root);
    const IVyreAttributeBin* const bin = vyreGetAttributeBin(node.get());
    if (!bin) return VyreDrawingUnits();
    return VyreDrawingUnits{readSetting(bin, kDrawingUnitSetting).value<std::uint32_t>(),
                            readSetting(bin, kUnitSchemeSetting).value<std::uint32_t>()};
}
