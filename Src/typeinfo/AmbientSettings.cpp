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

OxDbObjectId getAmbientSettingsNodeId(OxDbDatabase* drawing) {
    if (!rootSettingsFinder) return OxDbObjectId();
    OxDbDatabase* const working = oxdbHostApplicationServices()->workingDatabase();
    if (!drawing) drawing = working;
    VyreBaseServices* const services = drawing == working ? nullptr : getVyreBaseServices();
    if (services && services->getDrawingSwitch(drawing)) {
        const OxDbObjectId own = rootSettingsFinder(drawing, false);
        if (own.isValid()) return own;
        drawing = working;
    }
    return drawing ? rootSettingsFinder(drawing, true) : OxDbObjectId();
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
