#include "typeinfo/AmbientSettings.h"

#include <utility>

#include "frame/base/VyreBaseServices.h"
#include "host/OxDbHostApplicationServices.h"
#include "units/UnitCodes.h"

static VyreRootSettingsFinder rootSettingsFinder = nullptr, entitySettingsFinder = nullptr;
static VyreStyleNodeFinder styleNodeFinder = nullptr;

VyreRootSettingsFinder setRootSettingsFinder(VyreRootSettingsFinder finder) {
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
    const bool isSaving = services && services->isSaving(drawing);
    const bool hasSettings = !isSaving || (rootSettingsFinder && rootSettingsFinder(drawing, false).isValid());
    return hasSettings ? drawing : working;
}

OxDbObjectId getAmbientSettingsNodeId(OxDbDatabase* drawing) {
    return getRootSettingsNodeId(getSettingsDatabase(drawing));
}

std::int32_t normalizeDrawingUnit(std::int32_t unit) {
    switch (unit) {
        case kDecimetre:
        case kCentimetre:
        case kMillimetre:
        case kFoot:
        case kInch:
            return unit;
        default:
            return kMetre;
    }
}
