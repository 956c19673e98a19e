#include "attributes/ObjectAttributeBin.h"
#include "database/OxDbObject.h"
#include "framework/KivSetupVars.h"
#include "host/OxDbHostApplicationServices.h"
#include "settings/base/DrawingSettings.h"
#include "settings/base/SettingIds.h"
#include "units/KivVarsScope.h"
#include "units/VyreUnitConverter.h"

namespace {

OxDbDatabase* drawingOrWorking(OxDbDatabase* drawing) {
    return drawing ? drawing : oxdbWorkingDatabase();
}

// Sizes that don't depend on the drawing's unit are told in this one.
std::uint32_t smallUnitFor(std::uint32_t linearUnit) {
    return VyreUnitConverter::isMetricUnit(linearUnit) ? kMillimetre : kInch;
}

}  // namespace

std::optional<VyreDrawingUnits> readDrawingUnits(OxDbDatabase* drawing, bool create) {
    if (create)
        drawing = getSettingsDatabase(drawing);
    else if (!drawing)
        drawing = oxdbWorkingDatabase();
    const OxDbObjectId root = getRootSettingsNodeId(drawing, create);
    if (!root.isValid()) return std::nullopt;

    const SmartObject<OxDbObject> node(root);
    const IVyreAttributeBin* const bin = vyreGetAttributeBin(node.get());
    if (!bin) return VyreDrawingUnits();
    return VyreDrawingUnits{readSetting(bin, kSettingsDrawingUnit).value<std::uint32_t>(),
                            readSetting(bin, kSettingsFootToMeterConversion).value<std::uint32_t>()};
}

std::uint32_t VyreUnitConverter::getDrawingUnitScheme(OxDbDatabase* drawing, bool create) {
    return readDrawingUnits(drawing, create).value_or(VyreDrawingUnits()).scheme;
}

std::uint32_t VyreUnitConverter::getDrawingLinearUnit(OxDbDatabase* drawing, bool create) {
    return getDrawingUnits(drawing, create).first;
}

std::pair<std::uint32_t, std::uint32_t> VyreUnitConverter::getDrawingUnits(OxDbDatabase* drawing, bool create) {
    if (const auto units = readDrawingUnits(drawing, create)) return {units->linearUnit, units->scheme};
    const KivVarsScope vars(drawingOrWorking(drawing), OxDb::kForRead);
    return {vars ? normalizeDrawingUnit(vars->linearUnit()) : int{kMetre}, kStandardUnits};
}

double VyreUnitConverter::getDrawingUnitFactor(OxDbDatabase* drawing, bool create) {
    if (!drawingOrWorking(drawing)) return 1000;
    const auto [unit, scheme] = getDrawingUnits(drawing, create);
    double factor = isMetricUnit(unit) ? 1000 : 12;
    getConversionFactor(unit, scheme, smallUnitFor(unit), &factor);
    return factor;
}

int VyreUnitConverter::convertFromDrawingUnits(double& value, OxDbDatabase* drawing, bool create) {
    if (!drawingOrWorking(drawing)) return 0;
    const auto [unit, scheme] = getDrawingUnits(drawing, create);
    return convertSettingsUnits(unit, scheme, smallUnitFor(unit), value);
}

double VyreUnitConverter::getDrawingUnitValue(double metricValue, double imperialValue, OxDbDatabase* drawing,
                                              bool create) {
    if (!drawingOrWorking(drawing)) return metricValue;
    const auto [unit, scheme] = getDrawingUnits(drawing, create);
    double value = isMetricUnit(unit) ? metricValue : imperialValue;
    convertSettingsUnits(smallUnitFor(unit), scheme, unit, value);
    return value;
}
