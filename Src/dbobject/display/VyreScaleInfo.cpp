/*
 * Converts two units to built-in units, using the drawing's unit scheme, and passes them to the
 * base class.
 */
#include "dbobject/display/VyreScaleInfo.h"

#include "units/VyreUnitConverter.h"

static std::int32_t builtinUnit(std::uint32_t unit, OxDbDatabase* drawing) {
    return VyreUnitConverter::toBuiltinUnit(unit, VyreUnitConverter::getDrawingUnitScheme(drawing, false));
}

VyreScaleInfo::VyreScaleInfo(std::uint32_t from, std::uint32_t to, OxDbDatabase* drawing)
    : KivScaleInfo(builtinUnit(from, drawing), builtinUnit(to, drawing), drawing, 0, 0) {}
