/*
 * Finds the settings nodes of a drawing through finder functions that other code installs; while a
 * finder isn't installed, the lookups that need it give null ids. getSettingsDatabase decides
 * which drawing supplies the settings, and readDrawingUnits reads the two unit settings from the
 * root node of that drawing.
 */
#include "typeinfo/AmbientSettings.h"

#include <utility>

#include "frame/base/VyreBaseServices.h"
#include "host/OxDbHostApplicationServices.h"
#include "typeinfo/ObjectSetting.h"
#include "units/VyreUnitConverter.h"

static VyreRootSettingsFinder rootSettingsFinder = nullptr, entitySettingsFinder = nullptr;
static VyreStyleNodeFinder styleNodeFinder = nullptr;

VyreRootSettingsFinder setRootSettingsFinder(VyreRootSettingsFinder finder) {
    // Returns the previous finder, so that a caller can put it back later.
    return std::exchange(rootSettingsFinder, finder);
}
VyreRootSettingsFinder setEntitySettingsFinder(VyreRootSettingsFinder finder) {
    return std::exchange(entitySettingsFinder, finder);
}
VyreStyleNodeFinder setStyleNodeFinder(VyreStyleNodeFinder finder) {
    return std::exchange(styleNodeFinder, finder);
}

OxDbObjectId getStyleNodeId(OxDbDatabase* drawing, VyreAtom key) {
    return drawing && styleNodeFinder ? styleNodeFinder(drawing, key) : OxDbObjectId();
}

OxDbObjectId getEntitySettingsNodeId(OxDbDatabase* drawing) {
    return entitySettingsFinder ? entitySettingsFinder(drawing, true) : OxDbObjectId();
}

OxDbObjectId getRootSettingsNodeId(OxDbDatabase* drawing) {
    return drawing && rootSettingsFinder ? rootSettingsFinder(drawing, true) : OxDbObjectId();
}

OxDbDatabase* getSettingsDatabase(OxDbDatabase* drawing) {
    OxDbDatabase* const working = oxdbWorkingDatabase();
    if (!drawing || drawing == working) return working;
    VyreBaseServices* const services = getVyreBaseServices();
    // While a drawing is being saved, its root node is only looked up, not created, hence the
    // `false` below. If it has none, the settings of the working database are used instead.
    const bool isSaving = services && services->isSaving(drawing);
    const bool hasSettings = !isSaving || (rootSettingsFinder && rootSettingsFinder(drawing, false).isValid());
    return hasSettings ? drawing : working;
}

OxDbObjectId getAmbientSettingsNodeId(OxDbDatabase* drawing) {
    return getRootSettingsNodeId(getSettingsDatabase(drawing));
}

// Without a root node the result is empty, but a root node without attributes gives default units.
// With `create`, the working database may stand in for the drawing; without it, a given drawing is
// used as it is and the finder is told not to create a node.
std::optional<VyreDrawingUnits> readDrawingUnits(OxDbDatabase* drawing, bool create) {
    if (create)
        drawing = getSettingsDatabase(drawing);
    else if (!drawing)
        drawing = oxdbWorkingDatabase();
    const OxDbObjectId root = drawing && rootSettingsFinder ? rootSettingsFinder(drawing, create) : OxDbObjectId();
    if (!root.isValid()) return std::nullopt;

    const SmartObject<OxDbObject> node(root);
    if (!vyreGetAttributeBin(node.get())) return VyreDrawingUnits();
    const auto setting = [&](std::uint32_t id) {
        return static_cast<std::uint32_t>(readObjectSetting(root, id).value<std::int32_t>());
    };
    return VyreDrawingUnits{setting(kDrawingUnitSetting), setting(kUnitSchemeSetting)};
}
