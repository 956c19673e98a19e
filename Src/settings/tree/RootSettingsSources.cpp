/*
 * Links the id of a setting to the functions that read and write it, through the `settings` table.
 * Callers get a row from findOutsideSetting() and call its function pointers; a result of false
 * sends them back to the value in the root settings node. Each function opens the variables, the
 * service or the geographic data for itself and keeps nothing between calls. The host's setters
 * return a status that is zero on success, so the writers negate it.
 */
#include "settings/tree/RootSettingsSources.h"

#include <algorithm>
#include <iterator>
#include <numbers>

#include "database/OxDbDatabase.h"
#include "database/OxDbGeoData.h"
#include "datasources/base/VyreCoordSysService.h"
#include "framework/KivSetupVars.h"
#include "geometry/VyreGeUtils.h"
#include "settings/base/SettingIds.h"
#include "settings/tree/VyreDbRootSettingsNode.h"
#include "units/KivVarsScope.h"
#include "units/VyreUnitConverter.h"

// Reads and writes the settings of a drawing that are stored outside the settings tree: in the drawing's set-up
// variables, its coordinate system or its geographic data.

using Node = VyreDbRootSettingsNode;

namespace {

// --- set-up variables ---

template <class T, auto get>
bool readVars(const Node& node, VyreAttribute& value) {
    const KivVarsScope vars(node.database(), OxDb::kForRead);
    // Without the variables, `value` keeps what it had and the result is false.
    if (vars) value.setValue<T>(static_cast<T>((vars.get()->*get)()));
    return static_cast<bool>(vars);
}
// Normalizes the unit, while the table's row for kSettingsKivDbSetupVarsDrawingUnit returns the
// same variable as it is stored.
bool readDrawingUnit(const Node& node, VyreAttribute& value) {
    if (!readVars<std::int32_t, &KivSetupVars::linearUnit>(node, value)) return false;
    value.setValue<std::int32_t>(normalizeDrawingUnit(value.value<std::int32_t>()));
    return true;
}
template <class T, auto set>
bool writeVars(Node& node, const VyreAttribute& value) {
    const KivVarsScope vars(node.database(), OxDb::kForWrite);
    return vars && !(vars.get()->*set)(value.value<T>());
}
bool writeDrawingUnit(Node& node, const VyreAttribute& value) {
    const KivVarsScope vars(node.database(), OxDb::kForWrite);
    const std::int32_t unit = normalizeDrawingUnit(value.value<std::int32_t>());
    return vars && !vars->setLinearUnit(static_cast<std::uint32_t>(unit));
}
template <auto set>
bool writeSwitch(Node& node, const VyreAttribute& value) {
    const KivVarsScope vars(node.database(), OxDb::kForWrite);
    // The setting is an integer but the setter takes a switch, so each value other than 0 means
    // on.
    return vars && !(vars.get()->*set)(value.value<std::int32_t>() != 0);
}

// --- coordinate system ---

bool readZone(const Node& node, VyreAttribute& value) {
    const VyreCoordSysService* const service = getCoordSysService();
    CString code;
    // If there is no service or no code, the result is "." and still true. So the root node's own
    // value isn't used for the zone.
    if (!service || service->getDrawingCoordSysCode(node.database(), code)) code = u".";
    value.setString(code);
    return true;
}
// Sets the drawing's coordinate system. Returns false if no system has the given code.
bool writeZone(Node& node, const VyreAttribute& value) {
    VyreCoordSysService* const service = getCoordSysService();
    CString code;
    value.getString(code);
    // An empty code counts as stored: the result is true, and the current coordinate system stays.
    return code.IsEmpty() || (service && !service->setDrawingCoordSysByName(node.database(), code));
}
bool readGridUnit(const Node& node, VyreAttribute& value) {
    const VyreCoordSysService* const service = getCoordSysService();
    VyreCoordSysPtr system;
    std::int32_t unit = 0;
    std::uint32_t scheme = kStandardUnits;
    if (!service || service->getDrawingCoordSys(node.database(), system)) return false;
    // getUnitCodes() returns true on success, the reverse of the status above. The scheme is only
    // an output argument here and isn't used.
    if (!service->getUnitCodes(system, unit, scheme)) return false;
    value.setValue<std::int32_t>(unit);
    return true;
}

// --- geographic data ---

OxDbObjectId geoDataOf(const Node& node, bool create) {
    // The id stays null without the service, and the object opened from it is then empty. Readers
    // pass false for `create` and writers true, so a drawing can gain geographic data when a
    // setting is written.
    OxDbObjectId id;
    if (VyreCoordSysService* const service = getCoordSysService()) service->ensureGeoData(id, node.database(), create);
    return id;
}

// Reads a value from the drawing's geographic data. If the drawing has none, returns the value that new geographic data
// have.
template <class T, auto get>
bool readGeo(const Node& node, VyreAttribute& value) {
    const SmartObject<OxDbGeoData> geo(geoDataOf(node, false));
    // A new object that belongs to no drawing, used only for its default values.
    const OxDbGeoData fresh;
    value.setValue<T>(static_cast<T>(((geo ? geo.get() : &fresh)->*get)()));
    return true;
}
template <class T, auto set>
bool writeGeo(Node& node, const VyreAttribute& value) {
    const SmartObject<OxDbGeoData> geo(geoDataOf(node, true), OxDb::kForWrite);
    return geo && !(geo.get()->*set)(value.value<T>());
}

void setPoint(VyreAttribute& value, const OxGePoint3d& point) {
    value.setValue<OxGePoint2d>(OxGePoint2d(point.x, point.y));
}
OxGePoint3d pointOf(const VyreAttribute& value) {
    const auto point = value.value<OxGePoint2d>();
    return OxGePoint3d(point.x, point.y, 0);
}
bool readReferencePoint(const Node& node, VyreAttribute& value) {
    const SmartObject<OxDbGeoData> geo(geoDataOf(node, false));
    setPoint(value, geo ? geo->referencePoint() : OxGePoint3d());
    return true;
}
bool writeReferencePoint(Node& node, const VyreAttribute& value) {
    const SmartObject<OxDbGeoData> geo(geoDataOf(node, true), OxDb::kForWrite);
    return geo && !geo->setReferencePoint(pointOf(value));
}

// Read and write the design point: the point in the drawing whose position on the earth is known. The setting uses the
// drawing's unit of length, but the geographic data may use another one.
bool readDesignPoint(const Node& node, VyreAttribute& value) {
    const SmartObject<OxDbGeoData> geo(geoDataOf(node, false));
    OxGePoint3d point = geo ? geo->designPoint() : OxGePoint3d();
    // The result is ignored, because a point that needs no conversion, or whose units are unknown,
    // is used unchanged.
    if (geo) convertDesignPoint(node, *geo, point, false);
    setPoint(value, point);
    return true;
}
bool writeDesignPoint(Node& node, const VyreAttribute& value) {
    const SmartObject<OxDbGeoData> geo(geoDataOf(node, true), OxDb::kForWrite);
    if (!geo) return false;
    OxGePoint3d point = pointOf(value);
    convertDesignPoint(node, *geo, point, true);
    return !geo->setDesignPoint(OxGePoint3d(point.x, point.y, 0));
}

// Reads the angle to grid north. If the user has set -10 degrees, the geographic data contain 350 degrees. So the node
// also stores the user's angle. If both angles mean the same direction, returns the user's angle.
bool readNorth(const Node& node, VyreAttribute& value) {
    constexpr double turn = 2 * std::numbers::pi, tolerance = 1e-12;
    const SmartObject<OxDbGeoData> geo(geoDataOf(node, false));
    const double north = geo ? geo->northDirection() : 0;
    VyreAttribute given(value.id());
    const double kept = geo && node.getOwn(given) ? given.getNumber() : north;
    // Tests for a difference of one full turn: -10 and 350 differ by 360 degrees, so -10 is
    // returned. If the geographic data have since changed to 20, the difference is 30 and 20 wins.
    // Equal angles fail the test too, but then both values are the same.
    const bool isTurned = std::abs(std::abs(kept - north) - turn) <= tolerance;
    value.setValue<double>(isTurned ? kept : north);
    return true;
}
bool writeNorth(Node& node, const VyreAttribute& value) {
    const SmartObject<OxDbGeoData> geo(geoDataOf(node, true), OxDb::kForWrite);
    const double angle = value.getNumber();
    // Turns an angle measured clockwise from the y axis into a vector: 0 gives (0, 1) and 90
    // degrees give (1, 0). The vector is the same for -10 and 350 degrees, so readNorth() needs
    // the copy that `isStored` makes the node keep.
    return geo && !geo->setNorthDirectionVector(OxGeVector2d(std::sin(angle), std::cos(angle)));
}

constexpr bool isScaleMethod(std::int32_t method) {
    return method >= 1 && method <= 4;
}
bool readScaleMethod(const Node& node, VyreAttribute& value) {
    const SmartObject<OxDbGeoData> geo(geoDataOf(node, false));
    value.setValue<std::int32_t>(geo ? geo->scaleEstimationMethod() : 0);
    // A method outside 1 to 4 makes the read fail, so that the node's value is used. Without
    // geographic data, the value is 0 and the result is true.
    return !geo || isScaleMethod(geo->scaleEstimationMethod());
}
bool writeScaleMethod(Node& node, const VyreAttribute& value) {
    // The range is checked first, because writeGeo() may create geographic data even for a value
    // that is then refused.
    return isScaleMethod(value.value<std::int32_t>()) &&
           writeGeo<std::int32_t, &OxDbGeoData::setScaleEstimationMethod>(node, value);
}

using Vars = KivSetupVars;
using Geo = OxDbGeoData;
// clang-format off
constexpr OutsideSetting settings[] = {
    {kSettingsDrawingUnit, readDrawingUnit, writeDrawingUnit, false, true},
    {kSettingsKivDbSetupVarsDrawingUnit, readVars<std::int32_t, &Vars::linearUnit>, nullptr},
    {kSettingsDrawingScale, readVars<double, &Vars::drawingScale>, writeVars<double, &Vars::setDrawingScale>, false, true},
    {kSettingsScaleOnInsert, readVars<std::int32_t, &Vars::scaleOnInsert>, writeSwitch<&Vars::setScaleOnInsert>, false, true},
    {kSettingsIndpendentLayerOn, readVars<std::int32_t, &Vars::independentLayer>, writeSwitch<&Vars::setIndependentLayer>, false, true},
    {kGridCoordinateSettings | VyreFormatPart::Unit, readGridUnit, nullptr},
    {kSettingsCoordZone, readZone, writeZone, false, true},
    {kSettingsCoordGridRefPt, readReferencePoint, writeReferencePoint, true},
    {kSettingsCoordLocalRefPt, readDesignPoint, writeDesignPoint, true},
    {kSettingsCoordRotToGridN, readNorth, writeNorth, true},
    {kSettingsCoordSeaLevelElev, readGeo<double, &Geo::seaLevelElevation>, writeGeo<double, &Geo::setSeaLevelElevation>, true},
    {kSettingsCoordDoSeaLevelCorr, readGeo<std::int32_t, &Geo::doSeaLevelCorrection>, writeGeo<std::int32_t, &Geo::setDoSeaLevelCorrection>, true},
    {kSettingsCoordScaleEstimationMth, readScaleMethod, writeScaleMethod, true},
    {kSettingsCoordScaleFactor, readGeo<double, &Geo::scaleFactor>, writeGeo<double, &Geo::setScaleFactor>, true},
    {kSettingsCoordProjectionRadius, readGeo<double, &Geo::coordinateProjectionRadius>, writeGeo<double, &Geo::setCoordinateProjectionRadius>, true},
};
// clang-format on

}  // namespace

bool convertDesignPoint(const Node& node, const OxDbGeoData& geo, OxGePoint3d& point, bool toGeoData) {
    constexpr int surveyFeet = 21;  // the host's code for the unit "survey feet"
    const bool isSurvey = geo.horizontalUnits() == surveyFeet;
    const auto drawingUnit = static_cast<std::uint32_t>(node.getInt(kSettingsDrawingUnit));
    // Survey feet are split into the unit foot and the survey scheme. For other units, the
    // drawing's own setting chooses the scheme.
    const std::uint32_t geoUnit =
        isSurvey ? kFoot : VyreUnitConverter::drawingUnitToLinearUnitCode(geo.horizontalUnits());
    const auto scheme =
        isSurvey ? kSurveyUnits : static_cast<std::uint32_t>(node.getInt(kSettingsFootToMeterConversion));
    if (!drawingUnit || !geoUnit || drawingUnit == geoUnit) return false;
    // `toGeoData` only swaps the source and target units; the scheme is the same both ways.
    VyreUnitConverter(toGeoData ? drawingUnit : geoUnit, scheme, toGeoData ? geoUnit : drawingUnit).convertValue(point);
    return true;
}

const OutsideSetting* findOutsideSetting(std::uint32_t id) {
    // Most calls are for formats, whose ids are lower than the ids in the table. Return early for them, to save the
    // search. The only format in the table is the unit of grid coordinates.
    constexpr std::uint32_t place = 0xFFFFFF, first = kSettingsDrawingUnit & place;
    // Guards the early return below: a new row with a lower id would never be found, so it must
    // not compile.
    static_assert(std::ranges::all_of(settings, [](const OutsideSetting& setting) {
        return (setting.id & place) >= first || setting.id == (kGridCoordinateSettings | VyreFormatPart::Unit);
    }));
    // Compares only the lower 24 bits, since the top byte would otherwise decide the order:
    // 0x130343E7 becomes 0x0343E7.
    if ((id & place) < first && id != (kGridCoordinateSettings | VyreFormatPart::Unit)) return nullptr;
    const auto* const found = std::ranges::find(settings, id, &OutsideSetting::id);
    return found == std::end(settings) ? nullptr : found;
}

void syncGeoDataScaleFromSettings(OxDbDatabase* drawing) {
    {
        // The braces end the use of the variables before the node and the geographic data are
        // opened.
        const auto vars = KivSetupVars::find(drawing);
        if (!vars || !vars->isAtLeast(8, 1, 0, 0)) return;
    }
    const SmartObject<Node> node(Node::getRootSettingsNode(drawing, false));
    VyreAttribute scale(kSettingsCoordScaleFactor);
    if (!node || !node->getOwn(scale)) return;
    const SmartObject<OxDbGeoData> geo(geoDataOf(*node, false));
    // Opens the object for writing only if the factors differ, so that a drawing whose factors
    // already agree isn't changed.
    if (geo && geo->scaleFactor() != scale.getNumber())
        SmartObject<OxDbGeoData>(geo->objectId(), OxDb::kForWrite)->setScaleFactor(scale.getNumber());
}
