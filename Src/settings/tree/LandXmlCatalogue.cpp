// The settings for exchanging drawings as LandXML: their names and type infos.

#include "attributes/Categories.h"
#include "frame/base/HostProductRegistry.h"
#include "settings/base/SettingIds.h"
#include "settings/tree/SettingTypeInfos.h"
#include "settings/tree/SettingsCatalogue.h"

using namespace SettingTypeInfos;
namespace Category = VyreCategory;

namespace {

// Returns the type info of an on/off setting. The type info also lists the settings that depend on this one.
template <std::uint32_t... settings>
TypeInfo switchFor() {
    // The ids are template arguments because the table stores the bare name of a function without
    // parameters, so there is no call that could pass them. For example, `switchFor<0x02044058,
    // 0x0D044059>` in the row for rotation links the angle and the direction. A new setting that
    // depends on a switch needs its own row and also its id in the row of the switch. Switches
    // without dependent settings use `make<BoolOffOn>` instead.
    auto info = std::make_unique<BoolOffOn>();
    info->setLinkedAttributeIds({settings...});
    return info;
}
// Builds the type info for one half of a coordinate pair. `northing` is 1 for the northing and 0
// for the easting, and both rows of a pair pass the same two ids in the same order. The base
// point, for example, uses `coordinate<1, 0x02044052, 0x02044051>` for its northing and
// `coordinate<0, 0x02044052, 0x02044051>` for its easting. The easting comes first although it has
// the higher id, so don't sort the arguments by number.
template <std::uint32_t northing, std::uint32_t eastingSetting, std::uint32_t northingSetting>
TypeInfo coordinate() {
    auto info = std::make_unique<VyreAttributeTypeInfoXYCoordinatePair>(northing, kWithinBounds);
    // Despite the names of these two setters, they receive setting ids here, not formats. Each
    // half thus knows its own id and that of its partner.
    info->setSecondFormat(eastingSetting);
    info->setThirdFormat(northingSetting);
    return info;
}
// Shared by the four text settings that the switch 0x030440A0 links: creator, e-mail address,
// company and company URL. A change to the limits affects all of them.
TypeInfo shortText() {
    auto info = std::make_unique<String>();
    // The lower limit of 0 allows the text to stay empty.
    info->setLengthRange(0, 255);
    return info;
}
// Returns the type info of a setting for which the pipe network module provides a dialog.
template <class Class, std::size_t callback>
TypeInfo matching() {
    // `Class` decides what kind of value the setting holds: `EntityStyleId` for the parts list,
    // and `String` for the pipes and structures that are matched. The rest of the setup is the
    // same for all of them.
    auto info = std::make_unique<Class>();
    info->setEditable(true);
    info->setEditorKind(kDialogEditor);
    // `callback` is a position in a shared table: 31 for the parts list, 33 for the pipe rows and
    // 34 for the structure rows. If entries of that table are inserted or reordered, these numbers
    // must change with them, because the code would still compile but attach another callback.
    info->setCallback(VyreAttributeTypeInfo::callbackTable()[callback]);
    return info;
}
// Break lines can be imported as feature lines or as polylines. Feature lines need a site, so this choice is linked to
// the setting for the site.
TypeInfo breakLineChoice() {
    // Has to equal the id in the row of `SettingsLandXMLImportBreakLinesAsFeatureLinesToSite`.
    // Nothing ties the two together at compile time.
    constexpr std::uint32_t site = 0x10044071;
    // The arguments are pairs that start with the stored value: 0 goes with 21381, and 1 with
    // 21380.
    TypeInfo info = choices<0, 21381, 1, 21380>();
    // The inner lists follow the order of the choices above: value 0 links nothing, and value 1
    // links the site. The last argument names every setting that is linked by some choice. If a
    // choice is added or moved, these lists must be adapted too. The cast isn't checked at run
    // time, so it relies on `choices` creating an enum type info.
    static_cast<VyreAttributeTypeInfoEnum&>(*info).setLinkedAttributeIds({{}, {site}}, {site});
    return info;
}
// Used for the name template of unnamed feature lines, the one setting that the switch 0x030440C0
// links.
TypeInfo nameTemplate() {
    auto info = std::make_unique<VyreAttributeTypeInfoNameTemplateString>();
    // The class is looked up by name when this function runs, since the constant table holds only
    // the function. `VyreDbRootSettingsNode` must therefore be registered with the runtime class
    // system by then. The pointer is passed as an integer, which carries no ownership, so the
    // class descriptor must outlive its use through the type info.
    info->setOwnerData(reinterpret_cast<std::uintptr_t>(oxrxFindOxRxClass(u"VyreDbRootSettingsNode")));
    info->setTemplateWord(281);
    return info;
}

// clang-format off
constexpr Row settings[] = {
    {0x02044000, u"SettingsLandXMLSurveyFootToMeters", 20408, make<NonNegativeNonZeroDouble>, Category::LandXmlConversionFactors, 20622, kReadOnly},
    {0x02044001, u"SettingsLandXMLSurveyFootToInternationalFoot", 20407, make<NonNegativeNonZeroDouble>, Category::LandXmlConversionFactors, 20621, kReadOnly},
    {0x02044002, u"SettingsLandXMLInternationalFootToMeters", 20405, make<NonNegativeNonZeroDouble>, Category::LandXmlConversionFactors, 20619, kReadOnly},
    {0x02044003, u"SettingsLandXMLMetersToInternationalFoot", 20406, make<NonNegativeNonZeroDouble>, Category::LandXmlConversionFactors, 20620, kReadOnly},
    {0x03044050, u"SettingsLandXMLImportTranslate", 20401, switchFor<0x02044051, 0x02044052, 0x02044053, 0x02044054, 0x02044055, 0x02044056>, Category::LandXmlTranslation, 20615},
    {0x02044051, u"SettingsLandXMLImportBasePointNorthing", 20393, coordinate<1, 0x02044052, 0x02044051>, Category::LandXmlTranslation, 20607},
    {0x02044052, u"SettingsLandXMLImportBasePointEasting", 20391, coordinate<0, 0x02044052, 0x02044051>, Category::LandXmlTranslation, 20605},
    {0x02044053, u"SettingsLandXMLImportBasePointElevation", 20392, make<Elevation>, Category::LandXmlTranslation, 20606},
    {0x02044054, u"SettingsLandXMLImportTranslateCoordinateNorthing", 20404, coordinate<1, 0x02044055, 0x02044054>, Category::LandXmlTranslation, 20618},
    {0x02044055, u"SettingsLandXMLImportTranslateCoordinateEasting", 20402, coordinate<0, 0x02044055, 0x02044054>, Category::LandXmlTranslation, 20616},
    {0x02044056, u"SettingsLandXMLImportTranslateCoordinateElevation", 20403, make<Elevation>, Category::LandXmlTranslation, 20617},
    {0x03044057, u"SettingsLandXMLImportRotate", 20400, switchFor<0x02044058, 0x0D044059>, Category::LandXmlRotation, 20614},
    {0x02044058, u"SettingsLandXMLImportAngle", 20390, make<Angle>, Category::LandXmlRotation, 20604},
    {0x0D044059, u"SettingsLandXMLImportDirection", 20397, make<EnumRotationDir>, Category::LandXmlRotation, 20611},
    {0x0D04405A, u"SettingsLandXMLImportPointDescription", 20398, make<EnumPointDesc>, Category::LandXmlPointImport, 20612},
    {0x0D04405B, u"SettingsLandXMLImportPointSurfaceData", 20399, make<EnumSurfaceDataImport>, Category::LandXmlSurfaceImport, 20613},
    {0x0304405D, u"SettingsLandXMLImportCreateSnapshotAfterSurfaceImport", 20357, make<BoolOffOn>, Category::LandXmlSurfaceImport, 20538},
    {0x03044060, u"SettingsLandXMLImportCreateSourcedataInDrawing", 20396, make<BoolOffOn>, Category::LandXmlSurfaceImport, 20610},
    {0x0D044070, u"SettingsLandXMLImportBreakLinesAsFeatureOrPolyLine", 21352, breakLineChoice, Category::LandXmlSurfaceImport, 21353},
    {0x10044071, u"SettingsLandXMLImportBreakLinesAsFeatureLinesToSite", 21350, make<ImportToSite>, Category::LandXmlSurfaceImport, 21351},
    {0x03044072, u"SettingsLandXMLImportCreateBreakLinesPropertySetData", 21354, make<BoolOffOn>, Category::LandXmlSurfaceImport, 21355},
    {0x03044073, u"SettingsLandXMLImportAddOperationForBreakLines", 21426, make<BoolOffOn>, Category::LandXmlSurfaceImport, 21427},
    {0x03044080, u"SettingsLandXMLImportCreateAllPropertySetData", 21357, make<BoolOffOn>, Category::LandXmlPropertySetData, 21358},
    {0x0304405C, u"SettingsLandXMLImportConvertSurveyFootToInternationalFoot", 20395, make<BoolOffOn>, Category::LandXmlSurfaceImport, 20609},
    {0x1004406B, u"SettingsLandXMLImportPipeNetworkPartsListForPartMatching", 20338, matching<EntityStyleId, 31>, Category::LandXmlPipeNetworkImport, 0},
    {0x04044062, u"SettingsLandXMLImportPipeNetworkMatchCircPipesWith", 20320, matching<String, 33>, Category::LandXmlPipeNetworkImport, 0},
    {0x04044063, u"SettingsLandXMLImportPipeNetworkMatchEggPipesWith", 20323, matching<String, 33>, Category::LandXmlPipeNetworkImport, 0},
    {0x04044064, u"SettingsLandXMLImportPipeNetworkMatchEllipticalPipesWith", 20324, matching<String, 33>, Category::LandXmlPipeNetworkImport, 0},
    {0x04044065, u"SettingsLandXMLImportPipeNetworkMatchRectPipesWith", 20326, matching<String, 33>, Category::LandXmlPipeNetworkImport, 0},
    {0x04044066, u"SettingsLandXMLImportPipeNetworkMatchChannelPipesWith", 20319, matching<String, 33>, Category::LandXmlPipeNetworkImport, 0},
    {0x04044067, u"SettingsLandXMLImportPipeNetworkMatchCircStructuresWith", 20321, matching<String, 34>, Category::LandXmlPipeNetworkImport, 0},
    {0x04044068, u"SettingsLandXMLImportPipeNetworkMatchRectStructuresWith", 20327, matching<String, 34>, Category::LandXmlPipeNetworkImport, 0},
    {0x04044069, u"SettingsLandXMLImportPipeNetworkMatchInletOutletStructuresWith", 20325, matching<String, 34>, Category::LandXmlPipeNetworkImport, 0},
    {0x0404406A, u"SettingsLandXMLImportPipeNetworkMatchConnectionStructuresWith", 20322, matching<String, 34>, Category::LandXmlPipeNetworkImport, 0},
    {0x0D04405F, u"SettingsLandXMLImportConflictResolution", 20394, make<EnumConflictResolution>, Category::LandXmlConflictResolution, 20608},
    {0x0D044060, u"SettingsLandXMLImperialDefaultDiameterUnit", 20368, unitsOf<0x0D0345C0>, Category::LandXmlDefaultDiameterUnits, 20584},
    {0x0D044061, u"SettingsLandXMLMetricDefaultDiameterUnit", 20410, unitsOf<0x0D034600>, Category::LandXmlDefaultDiameterUnits, 20630},
    {0x0D0440BC, u"SettingsLandXMLImportAlignmentAssignElemConstraint", 21270, choices<0, 21266, 1, 21267, 2, 21268>, Category::LandXmlAlignmentImport, 21269},
    {0x0D0440C2, u"SettingsLandXMLImportFeatureLineSiteSource", 21388, choices<0, 21397, 1, 21398>, Category::LandXmlFeatureLineImport, 21389, kHasFields},
    {0x030440A0, u"SettingsLandXMLExportWriteIdentificationElements", 20389, switchFor<0x040440A1, 0x040440A2, 0x040440A3, 0x040440A4>, Category::LandXmlIdentification, 20603},
    {0x040440A1, u"SettingsLandXMLExportCreator", 20377, shortText, Category::LandXmlIdentification, 20591},
    {0x040440A2, u"SettingsLandXMLExportEmailAddress", 20380, shortText, Category::LandXmlIdentification, 20594},
    {0x040440A3, u"SettingsLandXMLExportCompany", 20374, shortText, Category::LandXmlIdentification, 20588},
    {0x040440A4, u"SettingsLandXMLExportCompanyURL", 20375, shortText, Category::LandXmlIdentification, 20589},
    {kSettingsLandXMLExportUnits, u"SettingsLandXMLExportUnits", 20388, make<EnumLandXMLLinearUnits>, Category::LandXmlData, 20595},
    {0x0D0440A6, u"SettingsLandXMLExportAngleDirectionFormat", 20372, make<EnumLandXMLAngularUnits>, Category::LandXmlData, 20586},
    {0x030440A7, u"SettingsLandXMLExportCreateReadOnlyFile", 20376, make<BoolOffOn>, Category::LandXmlData, 20590},
    {kSettingsLandXMLExportCode, u"SettingsLandXMLExportCode", 20373, make<EnumXMLFieldType>, Category::LandXmlPointExport, 20587},
    {kSettingsLandXMLExportDesc, u"SettingsLandXMLExportDesc", 20379, make<EnumXMLFieldType>, Category::LandXmlPointExport, 20593},
    {0x03044006, u"SettingsLandXMLExportSkipFull", 20385, make<BoolOffOn>, Category::LandXmlPointExport, 20600},
    {0x030440A8, u"SettingsLandXMLExportPointReferences", 20384, make<BoolOffOn>, Category::LandXmlPointExport, 20599},
    {0x020440A9, u"SettingsLandXMLExportPointReferenceTolerance", 20383, make<Distance>, Category::LandXmlPointExport, 20598},
    {0x030440AA, u"SettingsLandXMLExportPointDescriptionKeys", 20382, make<BoolOffOn>, Category::LandXmlPointExport, 20597},
    {0x0D0440AB, u"SettingsLandXMLExportSurfaceData", 20386, make<EnumSurfaceDataExport>, Category::LandXmlSurfaceExport, 20601},
    {0x030440AC, u"SettingsLandXMLExportSurfaceWatersheds", 20387, make<BoolOffOn>, Category::LandXmlSurfaceExport, 20602},
    {0x0D0440BA, u"SettingsLandXMLParcelDirection", 20381, make<EnumRotationDir>, Category::LandXmlParcelExport, 20596},
    {0x030440BB, u"SettingsLandXMLExportCrossSections", 20378, make<BoolOffOn>, Category::LandXmlCrossSectionExport, 20592},
    {0x030440C0, u"SettingsLandXMLExportFeatureLineAddNameToUnNamed", 21373, switchFor<0x040440C1>, Category::LandXmlFeatureLineExport, 21374},
    {0x040440C1, u"SettingsLandXMLExportFeatureLineNewNameTemplate", 21375, nameTemplate, Category::LandXmlFeatureLineExport, 21376, kHasFields},
};
// clang-format on

}  // namespace

// Passes the rows on in table order. The rows are constants with static storage, so references to
// them stay valid after this function returns. Where a row spells out its id, the top byte goes
// with the kind of value: 0x02 for numbers, 0x03 for switches, 0x04 for text, 0x0D for choices,
// and 0x10 for the site and the parts list. Compare whole ids, because 0x03044060 and 0x0D044060
// differ only in that byte.
void registerLandXmlSettings() {
    const int product = getHostProductKind();
    const bool hasPipeNetworks = product == 1 || product == 3;  // only some editions of the host have pipe networks
    // The category alone decides whether a row is optional. With product kind 2, for example, the
    // ten rows built by `matching` are left out and all others are registered. A new setting that
    // needs pipe networks must use the same category, or it will appear in every edition.
    for (const Row& row : settings)
        if (row.category != Category::LandXmlPipeNetworkImport || hasPipeNetworks) registerSetting(row);
}
