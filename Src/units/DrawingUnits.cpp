#include "host/OxDbHostApplicationServices.h"
#include "units/VyreUnitConverter.h"

namespace {

VyreDrawingUnitsReader drawingUnitsReader = nullptr;

OxDbDatabase* drawingOrWorking(OxDbDatabase* drawing) {
    return drawing ? drawing : oxdbWorkingDatabase();
}

// Sizes that don't depend on the drawing's unit are told in this one.
std::uint32_t smallUnitFor(std::uint32_t linearUnit) {
    return VyreUnitConverter::isMetricUnit(linearUnit) ? kMillimetre : kInch;
}

}  // namespace

void setDrawingUnitsReader(VyreDrawingUnitsReader reader) {
    drawingUnitsReader = reader;
}

std::optional<VyreDrawingUnits> readDrawingUnits(OxDbDatabase* drawing, bool create) {
    drawing = drawingOrWorking(drawing);
    return drawing && drawingUnitsReader ? drawingUnitsReader(drawing, create) : std::nullopt;
}

std::pair<std::uint32_t, std::uint32_t> VyreUnitConverter::getDrawingUnits(OxDbDatabase* drawing, bool create) {
    const VyreDrawingUnits units = readDrawingUnits(drawing, create).value_or(VyreDrawingUnits());
    return {units.linearUnit, units.scheme};
}

std::uint32_t VyreUnitConverter::getDrawingLinearUnit(OxDbDatabase* drawing, bool create) {
    return getDrawingUnits(drawing, create).first;
}

std::uint32_t VyreUnitConverter::getDrawingUnitScheme(OxDbDatabase* drawing, bool create) {
    return getDrawingUnits(drawing, create).second;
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
