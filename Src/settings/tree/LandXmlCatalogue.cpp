// The settings for the exchange of drawings as LandXML: their names, and how users see and change them.

#include "frame/base/HostProductRegistry.h"
#include "settings/base/SettingIds.h"
#include "settings/tree/SettingTypeInfos.h"
#include "settings/tree/SettingsCatalogue.h"
#include "typeinfo/AngleTypeInfos.h"
#include "typeinfo/BoolTypeInfos.h"
#include "typeinfo/DistanceTypeInfos.h"
#include "typeinfo/ObjectIdTypeInfos.h"
#include "typeinfo/SignRuleTypeInfos.h"
#include "typeinfo/TextTypeInfos.h"

using namespace SettingTypeInfos;

namespace {

using Angle = VyreAttributeTypeInfoAngle;
using BoolOffOn = VyreAttributeTypeInfoBoolOffOn;
using Distance = VyreAttributeTypeInfoDistance;
using Elevation = VyreAttributeTypeInfoElevation;
using EntityStyleId = VyreAttributeTypeInfoEntityStyleId;
using EnumConflictResolution = VyreAttributeTypeInfoEnumConflictResolution;
using EnumLandXMLAngularUnits = VyreAttributeTypeInfoEnumLandXMLAngularUnits;
using EnumLandXMLLinearUnits = VyreAttributeTypeInfoEnumLandXMLLinearUnits;
using EnumPointDesc = VyreAttributeTypeInfoEnumPointDesc;
using EnumRotationDir = VyreAttributeTypeInfoEnumRotationDir;
using EnumSurfaceDataExport = VyreAttributeTypeInfoEnumSurfaceDataExport;
using EnumSurfaceDataImport = VyreAttributeTypeInfoEnumSurfaceDataImport;
using EnumXMLFieldType = VyreAttributeTypeInfoEnumXMLFieldType;
using ImportToSite = VyreAttributeTypeInfoImportToSite;
using NonNegativeNonZeroDouble = VyreAttributeTypeInfoNonNegativeNonZeroDouble;
using String = VyreAttributeTypeInfoString;

// Off or on, for other settings.
template <std::uint32_t... settings>
TypeInfo switchFor() {
    auto info = std::make_unique<BoolOffOn>();
    info->setLinkedAttributeIds({settings...});
    return info;
}
template <std::uint32_t northing, std::uint32_t eastingSetting, std::uint32_t northingSetting>
TypeInfo coordinate() {
    auto info = std::make_unique<VyreAttributeTypeInfoXYCoordinatePair>(northing, kWithinBounds);
    info->setSecondFormat(eastingSetting);
    info->setThirdFormat(northingSetting);
    return info;
}
TypeInfo shortText() {
    auto info = std::make_unique<String>();
    info->setLengthRange(0, 255);
    return info;
}
// Chosen in a dialog of the pipe networks.
template <class Class, std::size_t callback>
TypeInfo matching() {
    auto info = std::make_unique<Class>();
    info->setEditable(true);
    info->setEditorKind(kDialogEditor);
    info->setCallback(VyreAttributeTypeInfo::callbackTable()[callback]);
    return info;
}
// Feature lines need a site.
TypeInfo breakLineChoice() {
    constexpr std::uint32_t site = 0x10044071;
    TypeInfo info = choices<0, 21381, 1, 21380>();
    static_cast<VyreAttributeTypeInfoEnum&>(*info).setLinkedAttributeIds({{}, {site}}, {site});
    return info;
}
TypeInfo nameTemplate() {
    auto info = std::make_unique<VyreAttributeTypeInfoNameTemplateString>();
    info->setOwnerData(reinterpret_cast<std::uintptr_t>(oxrxFindOxRxClass(u"VyreDbRootSettingsNode")));
    info->setTemplateWord(281);
    return info;
}

constexpr std::uint32_t pipeNetworks = 3643;  // only in the host's editions that have them

// clang-format off
constexpr Row settings[] = {
    {0x02044000, u"SettingsLandXMLSurveyFootToMeters", 20408, make<NonNegativeNonZeroDouble>, 3632, 20622, kReadOnly},
    {0x02044001, u"SettingsLandXMLSurveyFootToInternationalFoot", 20407, make<NonNegativeNonZeroDouble>, 3632, 20621, kReadOnly},
    {0x02044002, u"SettingsLandXMLInternationalFootToMeters", 20405, make<NonNegativeNonZeroDouble>, 3632, 20619, kReadOnly},
    {0x02044003, u"SettingsLandXMLMetersToInternationalFoot", 20406, make<NonNegativeNonZeroDouble>, 3632, 20620, kReadOnly},
    {0x03044050, u"SettingsLandXMLImportTranslate", 20401, switchFor<0x02044051, 0x02044052, 0x02044053, 0x02044054, 0x02044055, 0x02044056>, 3634, 20615},
    {0x02044051, u"SettingsLandXMLImportBasePointNorthing", 20393, coordinate<1, 0x02044052, 0x02044051>, 3634, 20607},
    {0x02044052, u"SettingsLandXMLImportBasePointEasting", 20391, coordinate<0, 0x02044052, 0x02044051>, 3634, 20605},
    {0x02044053, u"SettingsLandXMLImportBasePointElevation", 20392, make<Elevation>, 3634, 20606},
    {0x02044054, u"SettingsLandXMLImportTranslateCoordinateNorthing", 20404, coordinate<1, 0x02044055, 0x02044054>, 3634, 20618},
    {0x02044055, u"SettingsLandXMLImportTranslateCoordinateEasting", 20402, coordinate<0, 0x02044055, 0x02044054>, 3634, 20616},
    {0x02044056, u"SettingsLandXMLImportTranslateCoordinateElevation", 20403, make<Elevation>, 3634, 20617},
    {0x03044057, u"SettingsLandXMLImportRotate", 20400, switchFor<0x02044058, 0x0D044059>, 3635, 20614},
    {0x02044058, u"SettingsLandXMLImportAngle", 20390, make<Angle>, 3635, 20604},
    {0x0D044059, u"SettingsLandXMLImportDirection", 20397, make<EnumRotationDir>, 3635, 20611},
    {0x0D04405A, u"SettingsLandXMLImportPointDescription", 20398, make<EnumPointDesc>, 3636, 20612},
    {0x0D04405B, u"SettingsLandXMLImportPointSurfaceData", 20399, make<EnumSurfaceDataImport>, 3642, 20613},
    {0x0304405D, u"SettingsLandXMLImportCreateSnapshotAfterSurfaceImport", 20357, make<BoolOffOn>, 3642, 20538},
    {0x03044060, u"SettingsLandXMLImportCreateSourcedataInDrawing", 20396, make<BoolOffOn>, 3642, 20610},
    {0x0D044070, u"SettingsLandXMLImportBreakLinesAsFeatureOrPolyLine", 21352, breakLineChoice, 3642, 21353},
    {0x10044071, u"SettingsLandXMLImportBreakLinesAsFeatureLinesToSite", 21350, make<ImportToSite>, 3642, 21351},
    {0x03044072, u"SettingsLandXMLImportCreateBreakLinesPropertySetData", 21354, make<BoolOffOn>, 3642, 21355},
    {0x03044073, u"SettingsLandXMLImportAddOperationForBreakLines", 21426, make<BoolOffOn>, 3642, 21427},
    {0x03044080, u"SettingsLandXMLImportCreateAllPropertySetData", 21357, make<BoolOffOn>, 4368, 21358},
    {0x0304405C, u"SettingsLandXMLImportConvertSurveyFootToInternationalFoot", 20395, make<BoolOffOn>, 3642, 20609},
    {0x1004406B, u"SettingsLandXMLImportPipeNetworkPartsListForPartMatching", 20338, matching<EntityStyleId, 31>, 3643, 0},
    {0x04044062, u"SettingsLandXMLImportPipeNetworkMatchCircPipesWith", 20320, matching<String, 33>, 3643, 0},
    {0x04044063, u"SettingsLandXMLImportPipeNetworkMatchEggPipesWith", 20323, matching<String, 33>, 3643, 0},
    {0x04044064, u"SettingsLandXMLImportPipeNetworkMatchEllipticalPipesWith", 20324, matching<String, 33>, 3643, 0},
    {0x04044065, u"SettingsLandXMLImportPipeNetworkMatchRectPipesWith", 20326, matching<String, 33>, 3643, 0},
    {0x04044066, u"SettingsLandXMLImportPipeNetworkMatchChannelPipesWith", 20319, matching<String, 33>, 3643, 0},
    {0x04044067, u"SettingsLandXMLImportPipeNetworkMatchCircStructuresWith", 20321, matching<String, 34>, 3643, 0},
    {0x04044068, u"SettingsLandXMLImportPipeNetworkMatchRectStructuresWith", 20327, matching<String, 34>, 3643, 0},
    {0x04044069, u"SettingsLandXMLImportPipeNetworkMatchInletOutletStructuresWith", 20325, matching<String, 34>, 3643, 0},
    {0x0404406A, u"SettingsLandXMLImportPipeNetworkMatchConnectionStructuresWith", 20322, matching<String, 34>, 3643, 0},
    {0x0D04405F, u"SettingsLandXMLImportConflictResolution", 20394, make<EnumConflictResolution>, 3645, 20608},
    {0x0D044060, u"SettingsLandXMLImperialDefaultDiameterUnit", 20368, unitsOf<0x0D0345C0>, 3646, 20584},
    {0x0D044061, u"SettingsLandXMLMetricDefaultDiameterUnit", 20410, unitsOf<0x0D034600>, 3646, 20630},
    {0x0D0440BC, u"SettingsLandXMLImportAlignmentAssignElemConstraint", 21270, choices<0, 21266, 1, 21267, 2, 21268>, 4196, 21269},
    {0x0D0440C2, u"SettingsLandXMLImportFeatureLineSiteSource", 21388, choices<0, 21397, 1, 21398>, 4370, 21389, kHasFields},
    {0x030440A0, u"SettingsLandXMLExportWriteIdentificationElements", 20389, switchFor<0x040440A1, 0x040440A2, 0x040440A3, 0x040440A4>, 3638, 20603},
    {0x040440A1, u"SettingsLandXMLExportCreator", 20377, shortText, 3638, 20591},
    {0x040440A2, u"SettingsLandXMLExportEmailAddress", 20380, shortText, 3638, 20594},
    {0x040440A3, u"SettingsLandXMLExportCompany", 20374, shortText, 3638, 20588},
    {0x040440A4, u"SettingsLandXMLExportCompanyURL", 20375, shortText, 3638, 20589},
    {kSettingsLandXMLExportUnits, u"SettingsLandXMLExportUnits", 20388, make<EnumLandXMLLinearUnits>, 3639, 20595},
    {0x0D0440A6, u"SettingsLandXMLExportAngleDirectionFormat", 20372, make<EnumLandXMLAngularUnits>, 3639, 20586},
    {0x030440A7, u"SettingsLandXMLExportCreateReadOnlyFile", 20376, make<BoolOffOn>, 3639, 20590},
    {kSettingsLandXMLExportCode, u"SettingsLandXMLExportCode", 20373, make<EnumXMLFieldType>, 3640, 20587},
    {kSettingsLandXMLExportDesc, u"SettingsLandXMLExportDesc", 20379, make<EnumXMLFieldType>, 3640, 20593},
    {0x03044006, u"SettingsLandXMLExportSkipFull", 20385, make<BoolOffOn>, 3640, 20600},
    {0x030440A8, u"SettingsLandXMLExportPointReferences", 20384, make<BoolOffOn>, 3640, 20599},
    {0x020440A9, u"SettingsLandXMLExportPointReferenceTolerance", 20383, make<Distance>, 3640, 20598},
    {0x030440AA, u"SettingsLandXMLExportPointDescriptionKeys", 20382, make<BoolOffOn>, 3640, 20597},
    {0x0D0440AB, u"SettingsLandXMLExportSurfaceData", 20386, make<EnumSurfaceDataExport>, 3641, 20601},
    {0x030440AC, u"SettingsLandXMLExportSurfaceWatersheds", 20387, make<BoolOffOn>, 3641, 20602},
    {0x0D0440BA, u"SettingsLandXMLParcelDirection", 20381, make<EnumRotationDir>, 3644, 20596},
    {0x030440BB, u"SettingsLandXMLExportCrossSections", 20378, make<BoolOffOn>, 3647, 20592},
    {0x030440C0, u"SettingsLandXMLExportFeatureLineAddNameToUnNamed", 21373, switchFor<0x040440C1>, 4369, 21374},
    {0x040440C1, u"SettingsLandXMLExportFeatureLineNewNameTemplate", 21375, nameTemplate, 4369, 21376, kHasFields},
};
// clang-format on

}  // namespace

void registerLandXmlSettings() {
    const int product = getHostProductKind();
    const bool hasPipeNetworks = product == 1 || product == 3;
    for (const Row& row : settings)
        if (row.category != pipeNetworks || hasPipeNetworks) registerSettings({&row, 1});
}
