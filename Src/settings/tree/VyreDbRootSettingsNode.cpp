/*
 * Reads and writes drawing-wide settings, some of which live outside the node, for example in the
 * drawing's coordinate system or geographic data. Both directions try the outside source first and
 * fall back to the base class, which keeps values in the node or asks the parent. A change of
 * units can be passed on to the drawing's own unit variables. When a file is loaded,
 * dwgInFieldsVersioned converts old angles at once and leaves the file's version and a flag in
 * members. upgradeAfterOpen has to run later than that, because it uses both to finish the
 * upgrade.
 */
#include "settings/tree/VyreDbRootSettingsNode.h"

#include <cmath>
#include <numbers>

#include "Utils/ModuleText.h"
#include "attributes/VyreAttributeInitializer.h"
#include "database/OxDbAuditInfo.h"
#include "database/OxDbDatabase.h"
#include "database/OxDbGeoData.h"
#include "datasources/base/VyreCoordSysService.h"
#include "frame/base/VyreBaseServices.h"
#include "host/OxDbHostApplicationServices.h"
#include "settings/base/SettingIds.h"
#include "settings/tree/RootSettingsSources.h"
#include "settings/tree/SettingsCatalogue.h"
#include "typeinfo/VyreAttributeTypeInfo.h"
#include "units/FormatCodes.h"
#include "units/VyreUnitConverter.h"

using Quarn::ErrorStatus;

VYRE_DEFINE_CLASS(VyreDbRootSettingsNode, VyreDbSettingsNode, .creator = oxrxCreate<VyreDbRootSettingsNode>,
                  .dxfName = u"VYRE_ROOT_SETTINGS_NODE", .module = vyreResourceModule, .displayNameId = 21231)

template <>
void VyreAttributeInitializerT<VyreDbRootSettingsNode>::initialize() {
    registerDrawingSettings();
    registerLandXmlSettings();
}
static VyreAttributeInitializerT<VyreDbRootSettingsNode> initializer(vyreResourceModule);

// --- reading and writing attributes ---

bool VyreDbRootSettingsNode::getAttribute(VyreAttribute& attribute, const Key& key) const {
    const OutsideSetting* const outside = findOutsideSetting(attribute.id());
    if (!outside) return VyreDbSettingsNode::getAttribute(attribute, key);
    assertReadEnabled();
    // If the outside source can't supply a value, the value stored in the node or inherited from
    // the parent is used.
    return outside->read(*this, attribute) || VyreDbSettingsNode::getAttribute(attribute, key);
}

// Offers the value to the outside source first. If the setting has no source, or the source can't
// be written or refuses the value, the base class stores it and informs the watchers itself.
bool VyreDbRootSettingsNode::setAttribute(const VyreAttribute& attribute, const Key& key) {
    assertWriteEnabled();
    const std::uint32_t id = attribute.id();
    const OutsideSetting* const outside = findOutsideSetting(id);
    VyreAttribute former(id);
    // This must be read before the write below, which replaces the value in the outside source.
    // Otherwise the comparison with the present value would find no change and the watchers would
    // hear nothing.
    if (outside) getAttribute(former, key);
    bool done = outside && outside->write && outside->write(*this, attribute);
    if (done) {
        // Keeps a copy in the node for settings that want one. setOwn is used because the base
        // class's setAttribute would inform the watchers a second time.
        if (outside->isStored) setOwn(attribute, key);
        VyreAttribute present(id);
        // Reads the value back instead of using the argument, so that watchers get what the source
        // really holds now. If the source still returns the former value, nobody is informed.
        if (getAttribute(present, key) && !(present == former)) notifyWatchers(former, present);
    } else if (id != kSettingsCoordZone) {  // the coordinate system is never stored in the node
        done = VyreDbSettingsNode::setAttribute(attribute, key);
    }

    // These settings determine the unit variables of the drawing. The switch setting is among
    // them, so turning it on copies the present units at once instead of waiting for the next
    // change of a unit.
    switch (id) {
        case kSettingsDrawingUnit:
        case kSettingsFootToMeterConversion:
        case kSettingsSetQuarnUnitVars:
        case kAngleSettings | VyreFormatPart::Unit:
            if (getBool(kSettingsSetQuarnUnitVars)) updateDatabaseUnits();
            break;
        default:
            break;
    }
    return done;
}

bool VyreDbRootSettingsNode::hasAttribute(std::uint32_t id) const {
    const OutsideSetting* const outside = findOutsideSetting(id);
    // A setting marked as always there is reported even if no value is stored for it. For other
    // outside settings the base class decides.
    return (outside && outside->isAlwaysThere) || VyreDbSettingsNode::hasAttribute(id);
}

VyreAttributeTypeInfo* VyreDbRootSettingsNode::getTypeInfoCopy(std::uint32_t id) const {
    VyreAttributeTypeInfo* const copy = VyreDbSettingsNode::getTypeInfoCopy(id);
    // These two settings can be edited at this node, whatever the base class has put into the
    // copy. The base class may return null, which is passed on.
    if (copy && (id == kSettingsPopUpEventViewer || id == kSettingsDrivingDirection)) copy->setReadOnly(false);
    return copy;
}

// --- the list of all settings ---

namespace {

using Part = VyreFormatPart;
constexpr Part U = Part::Unit, P = Part::Precision, R = Part::Rounding, F = Part::Format, S = Part::Sign;

void append(KivULongList& ids, std::initializer_list<std::uint32_t> more) {
    for (const std::uint32_t id : more) ids.add_tail(id);
}
// Adds each combination of a group and a part, group by group. An id is the group's number with
// the part's bits set, so seven groups with the four parts U, P, R and S give 28 ids.
void append(KivULongList& ids, std::initializer_list<VyreSettingsGroup> groups, std::initializer_list<Part> parts) {
    for (const VyreSettingsGroup group : groups)
        for (const Part part : parts) ids.add_tail(group | part);
}

}  // namespace

void VyreDbRootSettingsNode::getAttrIds(KivULongList& ids, const Key& key) const {
    // The base class adds the ids of the parent and of the node's own values. The lists below are
    // fixed, so these settings are offered even if the node stores no value for them.
    VyreDbSettingsNode::getAttrIds(ids, key);
    append(ids, {kSettingsDrawingUnit, kSettingsDrawingScale, kSettingsScaleOnInsert,
                 kSettingsKivDbSetupVarsDrawingUnit, kSettingsFootToMeterConversion, kSettingsSetQuarnUnitVars,
                 kSettingsUseCommandDialog, kSettingsUseFileDialog, kSettingsSaveCmdChanges, kSettingsShowTooltips,
                 kSettingsPopUpEventViewer, kSettingsIndpendentLayerOn, kSettingsNewObjectTooltipState,
                 kSettingsDrivingDirection, kSettingsPlottedTextDisplayType, kSettingsLabelingPromptMethod,
                 kSettingsShowExpressionErrors, kSettingsNameCounterNonRondal, 0x010343F1});
    append(ids, {kNumberSettings}, {P, R, S});
    append(ids,
           {kCoordinateSettings, kGridCoordinateSettings, kVelocitySettings, kDistanceSettings, kElevationSettings,
            kAreaSettings, kVolumeSettings},
           {U, P, R, S});
    append(ids, {kAngleSettings}, {U, F, P, R, S, Part::DropDecimalForWholeNumbers, Part::DropLeadZeros});
    append(ids, {kDirectionSettings},
           {U, F, P, R, Part::Direction, Part::Capitalization, S, Part::MeasurementType, Part::BearingQuadrant,
            Part::DropDecimalForWholeNumbers, Part::DropLeadZeros});
    append(ids, {kLatLongSettings},
           {U, F, P, R, Part::Direction, Part::Capitalization, Part::DropDecimalForWholeNumbers, Part::DropLeadZeros});
    append(ids, {kGradeSettings, kSlopeSettings, kGradeSlopeSettings}, {F, P, R, S});
    append(ids, {kStationSettings},
           {U, F, P, R, S, Part::DelimiterPosition, Part::DropDecimalForWholeNumbers, Part::MinimumDisplayWidth,
            Part::DropLeadZeros});
    append(ids, {kAccelerationSettings, kDimensionSettings}, {U, P, R, S});
    append(ids, {kSettingsPromptFor3dPoint,     kSettingsYXOrder,
                 kSettingsEastingNorthingOrder, kSettingsLongLatOrder,
                 kSettingsCoordDoTransform,     kSettingsCoordZone,
                 kSettingsCoordRefPtNum,        kSettingsCoordGridRefPt,
                 kSettingsCoordLocalRefPt,      kSettingsCoordToGridNPtNum,
                 kSettingsCoordGridRotPt,       kSettingsCoordLocalRotPt,
                 kSettingsCoordRotToGridN,      kSettingsCoordGridAzimuth,
                 kSettingsCoordUseRotPt,        kSettingsCoordSeaLevelElev,
                 kSettingsCoordDoSeaLevelCorr,  kSettingsCoordScaleEstimationMth,
                 kSettingsCoordScaleFactor,     kSettingsCoordProjectionRadius});
    append(ids, {kTimeSettings}, {U, P, R});
    append(ids, {kPressureSettings}, {U, P, R, S});
    append(ids, {kSettingsUnitChordLength, kSettingsUnitArcLength});
}

// --- units ---

bool VyreDbRootSettingsNode::isImperialDrawingUnit() const {
    return VyreUnitConverter::isImperialUnit(static_cast<std::uint32_t>(getInt(kSettingsDrawingUnit)));
}

// Copies the units from the settings to the unit variables of the drawing. Returns false only if
// the node isn't in a drawing.
bool VyreDbRootSettingsNode::updateDatabaseUnits() {
    OxDbDatabase* const drawing = database();
    if (!drawing) return false;
    // The first four numbers are angle formats, the last two are insertion units. The two series
    // are independent, so 1 means degrees with minutes and seconds in one and inches in the other.
    constexpr std::int16_t decimalDegrees = 0, degrees = 1, grads = 2, radians = 3, surveyFeet = 21, inches = 1;
    const std::int32_t angleUnit = getInt(kAngleSettings | Part::Unit);
    const bool isDecimal = getInt(kAngleSettings | Part::Format) == kDecimalForm;
    // The format matters only for degrees: with the decimal form they give 0, with another form 1.
    // Grads give 2 and radians 3 in any format, and an unknown unit gives 0.
    const std::int16_t angles = angleUnit == kRadian                 ? radians
                                : angleUnit == kGrad                 ? grads
                                : angleUnit == kDegree && !isDecimal ? degrees
                                                                     : decimalDegrees;
    drawing->setAunits(angles);
    drawing->setAngularUnits2(angles);
    drawing->setMeasurement(!isImperialDrawingUnit());

    const auto unit = static_cast<std::uint32_t>(getInt(kSettingsDrawingUnit));
    // The drawing unit is kFoot for both kinds of foot, and only the conversion setting tells them
    // apart. This case therefore has to be tested first below, or a survey foot would be written
    // as an ordinary one.
    const bool isSurveyFoot = unit == kFoot && getInt(kSettingsFootToMeterConversion) == kSurveyUnits;
    const bool hasOwnNumber = VyreUnitConverter::isSupportedLinearUnit(unit);
    drawing->setInsunits(isSurveyFoot   ? surveyFeet
                         : hasOwnNumber ? static_cast<std::int16_t>(VyreUnitConverter::toHostInsertionUnits(unit))
                                        : inches);
    return true;
}

// Adapts the unit of grid coordinates, and for drawings in feet the kind of foot, to the
// coordinate system with this code. An empty code or "." stands for no coordinate system; grid
// coordinates then get the same unit as other coordinates.
void VyreDbRootSettingsNode::applyCoordinateSystem(const CString& code) {
    constexpr std::uint32_t gridUnit = kGridCoordinateSettings | Part::Unit;
    VyreAttribute unit(gridUnit);
    if (code.IsEmpty() || code == u".") {
        VyreAttribute ofCoordinates(kCoordinateSettings | Part::Unit);
        if (!getAttribute(ofCoordinates)) return;
        unit.setValue<std::int32_t>(ofCoordinates.value<std::int32_t>());
        // Calls the tree node's function directly, because setAttribute of this class would offer
        // the value to the outside source again.
        VyreDbTreeNode::setAttribute(unit);
        return;
    }
    const VyreCoordSysService* const service = getCoordSysService();
    const VyreCoordSysPtr system = service ? service->getCoordSys(code) : nullptr;
    constexpr int surveyFoot = 3, foot = 4;
    // A drawing in feet takes over the kind of foot that its coordinate system uses. If the system
    // has another unit, the conversion setting stays as it is.
    if (system && getInt(kSettingsDrawingUnit) == kFoot) {
        if (system->unitKind() == surveyFoot) setInt(kSettingsFootToMeterConversion, kSurveyUnits);
        if (system->unitKind() == foot) setInt(kSettingsFootToMeterConversion, kStandardUnits);
    }
    // The result of findOutsideSetting isn't checked, so it must keep knowing this id. If the
    // source can't tell the unit, the stored one remains.
    if (findOutsideSetting(gridUnit)->read(*this, unit)) VyreDbTreeNode::setAttribute(unit);
}

// --- filing ---

// Settings that don't exist any more. If an older drawing contains them, they are removed.
static constexpr std::uint32_t retiredSettings[] = {0x0D034445, 0x0D034446};

ErrorStatus VyreDbRootSettingsNode::dwgOutFieldsVersioned(OxDbDwgFiler* filer, int version) const {
    // The exclusions must be set before the base class writes the fields. Retired settings thus
    // stay out of the output even if upgradeAfterOpen hasn't removed them from the node yet.
    for (const std::uint32_t id : retiredSettings) excludeFromFiling(id);
    // Each drawing has its own scale factor. If a copy of this node in another drawing contained the factor, that
    // drawing's geographic data would get it when the drawing is opened again.
    const auto type = filer->filerType();
    if (type == OxDbDwgFiler::kDeepCloneFiler || type == OxDbDwgFiler::kWblockCloneFiler)
        excludeFromFiling(kSettingsCoordScaleFactor);
    return VyreDbSettingsNode::dwgOutFieldsVersioned(filer, version);
}

static bool liesOnEarth(OxDbDatabase* drawing) {
    return drawing && !drawing->getMapCoordinateSystem().IsEmpty() && !drawing->geoDataId().isNull();
}

ErrorStatus VyreDbRootSettingsNode::dwgInFieldsVersioned(OxDbDwgFiler* filer, int version) {
    if (const ErrorStatus status = VyreDbSettingsNode::dwgInFieldsVersioned(filer, version)) return status;
    // Only data from a drawing file can have an old layout that needs the steps below. For other
    // filers, such as those used for cloning, filedVersion_ and the pending flag stay untouched.
    if (filer->filerType() != OxDbDwgFiler::kFileFiler) return filer->filerStatus();
    filedVersion_ = version;
    constexpr int withRadians = 847, withScaleOfUnit = 484;
    // Older files contain these angles in degrees. Whole turns are dropped before the conversion,
    // so 450 becomes 90 and then about 1.5708. The sign is kept: -450 becomes -90. Angles that the
    // node doesn't store itself are skipped.
    if (version < withRadians)
        for (const std::uint32_t id : {kSettingsCoordRotToGridN, kSettingsCoordGridAzimuth}) {
            VyreAttribute angle(id);
            if (!getOwn(angle)) continue;
            angle.setValue<double>(std::fmod(angle.getNumber(), 360) * std::numbers::pi / 180);
            setOwn(angle);
        }
    // The conversion also depends on the drawing unit, so it is only noted here and done by
    // upgradeAfterOpen.
    scaleConversionPending_ = version < withScaleOfUnit;
    VyreBaseServices* const services = getVyreBaseServices();
    if (services && (version < vyreCurrentObjectVersion() || liesOnEarth(filer->database())))
        services->registerObjectId(objectId());

    // Other modules expect the working drawing to have a node with the settings for alignments, so create it if it is
    // missing.
    if (OxDbDatabase* const working = oxdbWorkingDatabase(); working && working != filer->database())
        findSettingsNodeByPath(working, u"VyreAlignment", PathMode::Create);
    return filer->filerStatus();
}

// --- upgrades ---

void VyreDbRootSettingsNode::upgradeAfterOpen() {
    upgradeCoordinateSystem();
    // std::exchange clears the flag even if the unit isn't metres, so a second call can't scale
    // again. In a drawing in metres, a stored scale of 500 becomes 0.5.
    if (std::exchange(scaleConversionPending_, false) && getInt(kSettingsDrawingUnit) == kMetre)
        setDouble(kSettingsDrawingScale, getDouble(kSettingsDrawingScale) * 0.001);
    ensureDefaultSettings(DefaultsFor::Upgrade);
    VyreDbSettingsNode::upgradeAfterOpen();
    for (const std::uint32_t id : retiredSettings) removeOwn(id);
}

// Moves values that older releases stored in this node to the drawing's coordinate system and geographic data.
void VyreDbRootSettingsNode::upgradeCoordinateSystem() {
    // The limits overlap. A file of version 1000 has its code and then its single values moved.
    // Version 1032 has its code moved too, but then only the design point converted. From 1033 to
    // 1213 only the design point is left to do, and from 1214 on nothing.
    constexpr int withSystemOfDrawing = 1033, withGeoData = 1032, withPointInGeoUnit = 1214;
    VyreAttribute zone(kSettingsCoordZone);
    CString code;
    VyreCoordSysService* const service = getCoordSysService();
    if (service && filedVersion_ < withSystemOfDrawing && getOwn(zone)) {
        // If no coordinate system has this code, the drawing keeps its current one.
        zone.getString(code);
        service->setDrawingCoordSysByName(database(), code);
    }
    if (!service || service->getDrawingCoordSysCode(database(), code)) return;
    // The design point is the point in the drawing whose position on the earth is known. Newer drawings already store
    // it in the unit of the geographic data, so it must not be converted again.
    if (filedVersion_ < 1 || filedVersion_ >= withPointInGeoUnit) return;
    if (filedVersion_ >= withGeoData) return upgradeDesignPoint();
    for (const std::uint32_t id :
         {kSettingsCoordGridRefPt, kSettingsCoordLocalRefPt, kSettingsCoordRotToGridN, kSettingsCoordSeaLevelElev,
          kSettingsCoordScaleEstimationMth, kSettingsCoordDoSeaLevelCorr, kSettingsCoordScaleFactor,
          kSettingsCoordProjectionRadius})
        if (VyreAttribute value(id); getOwn(value)) setAttribute(value);
}

// Converts the design point (the point in the drawing whose position on the earth is known) to the unit of the
// geographic data. Older releases stored it in the drawing's unit.
void VyreDbRootSettingsNode::upgradeDesignPoint() {
    VyreAttribute stored(kSettingsCoordLocalRefPt);
    if (!getOwn(stored)) return;
    OxDbObjectId id;
    oxdbGetGeoDataObjId(database(), id);
    const SmartObject<OxDbGeoData> geo(id);
    if (!geo) return;
    OxGePoint3d point = geo->designPoint();
    const auto local = stored.value<OxGePoint2d>();
    // The point is converted only if it still equals the one stored in the node exactly, which
    // shows that it is in the old unit. A point that differs is left alone. The height isn't
    // compared, as the node stores only x and y.
    if (point.x != local.x || point.y != local.y || !convertDesignPoint(*this, *geo, point, true)) return;
    // The geographic data is opened for writing only here, after the conversion has succeeded, so
    // the earlier exits leave it unchanged.
    SmartObject<OxDbGeoData>(id, OxDb::kForWrite)->setDesignPoint(point);
}
