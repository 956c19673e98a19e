#include "Utils/ModuleText.h"
#include "attributes/Categories.h"
#include "attributes/GeneralAttributes.h"
#include "dbobject/VyreDbEntity.h"
#include "typeinfo/DrawingEnumMaps.h"
#include "typeinfo/TypeInfoNames.h"
#include "typeinfo/TypeInfoRegistry.h"

// Type infos of the general attributes: the kind of value, and how the property palette shows it.

namespace {

using namespace TypeInfoNames;
namespace Category = VyreCategory;

struct Lengths {
    std::uint32_t shortest = 0, longest = 0;
};

struct Presentation {
    std::uint32_t category = Category::General;
    std::uint32_t name = 0, description = 0;  // string ids; if `name` is 0, the attribute's own name is shown
    Lengths length = {};                      // permitted lengths of a string; 0 for any length
    bool readOnly = false, hidden = false;
};

struct Row {
    std::uint32_t id;
    TypeInfoMaker make;
    Presentation presentation = {};
};

// Whether the name of a layer gets a modifier, and on which side: none, prefix or suffix.
TypeInfo layerModifier() {
    return makeChoiceTypeInfo({{0, 20732}, {1, 20733}, {2, 20734}});
}
TypeInfo side() {
    return makeChoiceTypeInfo({{1, 20681}, {2, 20682}});
}
TypeInfo classification() {
    return std::make_unique<VyreAttributeTypeInfoEnum>(std::make_unique<VyreEnumMapUDPClassification>());
}
TypeInfo workspaceType() {
    return std::make_unique<VyreAttributeTypeInfoEnum>(std::make_unique<VyreEnumMapString>(
        VyreEnumMapString::Table{{0, u"CWSReference"}, {1, u"CWSSource"}, {2, u"Entity"}}));
}

// Don't change the order of this table: objects list their attributes in this order.
const Row rows[] = {
    {kGeneralFeatureRxClassName, make<String>, {.readOnly = true, .hidden = true}},
    {kGeneralName,
     make<ObjectNameString>,
     {.category = Category::Information, .description = 20980, .length = {1, 128}}},
    {kGeneralDescription, make<String>, {.category = Category::Information, .description = 20509, .length = {0, 4096}}},
    {kGeneralInt, make<Int>},
    {kGeneralAngle, make<Angle>},
    {kGeneralDistance, make<Distance>, {.name = 21097}},
    {kGeneralDouble, make<Double>},
    {kGeneralPositiveDouble, make<NonNegativeNonZeroDouble>},
    {kGeneralLayerId, make<LayerId>, {.description = 20731}},
    {kGeneralLayerName, make<String>, {.description = 20735, .length = {1, 255}}},
    {kGeneralSiteId, make<ObjectId>, {.description = 21030}},
    {kGeneralIsLocked, make<BoolNoYes>, {.name = 19501}},
    {kGeneralIsProjectObject, make<BoolNoYes>},
    {kGeneralProjectVersion, make<NonNegativeInt>, {.hidden = true}},
    {kGeneralProjectObjectEditCount, make<NonNegativeInt>, {.hidden = true}},
    {kGeneralProjectGUID, make<Unimplemented>, {.hidden = true}},
    {kGeneralObjectGUID, make<Unimplemented>, {.hidden = true}},
    {kStyleIsHidden, make<BoolNoYes>},
    {kGeneralStyleId, make<EntityStyleId>},
    {kGeneralStyleName, make<String>, {.description = 21042, .length = {1, 128}}},
    {kGeneralParentName,
     make<String>,
     {.category = Category::Information, .length = {1, 128}, .readOnly = true, .hidden = true}},
    {kGeneralParentId, make<ObjectId>, {.readOnly = true}},
    {kGeneralDisplayName, make<String>, {.name = 20981, .description = 20510, .length = {1, 128}}},
    {kGeneralType, make<String>, {.readOnly = true}},
    {kGeneralCreatedBy, make<String>, {.category = Category::Information, .length = {1, 256}}},
    {kGeneralDateCreatedDeprecated,
     make<String>,
     {.category = Category::Information, .readOnly = true, .hidden = true}},
    {kGeneralDateCreated, make<FileTime>, {.category = Category::Information, .readOnly = true}},
    {kGeneralModifiedBy, make<String>, {.category = Category::Information, .readOnly = true}},
    {kGeneralDateModifiedDeprecated, make<String>, {.category = Category::Information, .readOnly = true}},
    {kGeneralDateModified, make<FileTime>, {.category = Category::Information, .readOnly = true}},
    {kGeneralGSMarker, make<Int>, {.readOnly = true}},
    {kGeneralClassificationNode, make<Int>, {.readOnly = true, .hidden = true}},
    {kGeneralFeatureOverallDistance, make<Distance>, {.readOnly = true}},
    {kGeneralCurrentSurfaceElevation, make<Elevation>, {.readOnly = true}},
    {kGeneralNextNameCounterValue, make<String>, {.name = 20332}},
    {kFeatureLayerNameDefault, make<String>, {.hidden = true}},
    {kFeatureLayerDefaultModifier, layerModifier, {.hidden = true}},
    {kFeatureLayerDefaultModifierValue, make<String>, {.hidden = true}},
    {kFeatureLayerDefaultLocked, make<BoolNoYes>, {.hidden = true}},
    {kFeatureLabelingLayerNameDefault, make<String>},
    {kFeatureLabelingLayerDefaultModifier, layerModifier},
    {kFeatureLabelingLayerDefaultModifierValue, make<String>},
    {kFeatureLabelingLayerDefaultLocked, make<BoolNoYes>},
    {kUnclassifiedSegmentLabelType, make<String>},
    {kUnclassifiedLineLabelStyleId, make<LabelStyleId>},
    {kUnclassifiedCurveLabelStyleId, make<LabelStyleId>},
    {kUnclassifiedLabelMTextPulldown, make<Array>, {.readOnly = true}},
    {kUnclassifiedTagMTextPulldown, make<Array>, {.readOnly = true}},
    {kUnclassifiedParcelNameTemplatePulldown, make<Array>, {.readOnly = true}},
    {kUnclassifiedPropertyFields, make<Array>, {.readOnly = true}},
    {kUnclassifiedSupportedAttributes, make<Array>, {.readOnly = true}},
    {kUnclassifiedSupportedCollectionAttributes, make<Array>, {.readOnly = true}},
    {kUnclassifiedSupportedNameTemplateAttributes, make<Array>, {.readOnly = true}},
    {kGeneralDescendents, make<Array>, {.readOnly = true}},
    {kGeneralNestedItems, make<Array>, {.readOnly = true}},
    {kGeneralDrawingExchange, make<Enum>, {.readOnly = true}},
    {kGeneralSegmentCount, make<Int>, {.readOnly = true}},
    {kAmbientDrawingGeodeticTransform, make<Enum>, {.readOnly = true}},
    {kAmbientObjectId, make<ObjectId>, {.hidden = true}},
    {kGeneralNameTemplateStartingNumber, make<Int>},
    {kGeneralNameTemplateIncrement, make<NonZeroInt>},
    {kUnclassifiedUserDefinedAttrClassificationList, make<Array>},
    {kUnclassifiedUserDefinedAttrClassification, classification},
    {kUnclassifiedUserDefinedExprDwgScaleValue, make<Double>, {.category = Category::Unclassified, .hidden = true}},
    {kPointCloudIntensity, make<Double>, {.category = Category::Unclassified, .hidden = true}},
    {kPointCloudRGBRed, make<Int>, {.category = Category::Unclassified, .hidden = true}},
    {kPointCloudRGBGreen, make<Int>, {.category = Category::Unclassified, .hidden = true}},
    {kPointCloudRGBBlue, make<Int>, {.category = Category::Unclassified, .hidden = true}},
    {kPointCloudClassification, make<Int>, {.category = Category::Unclassified, .hidden = true}},
    {kGeneralSegmentLength, make<Distance>},
    {kGeneralSegmentCurveChordLength, make<Distance>},
    {kGeneralSegmentCurveTangentDistance, make<Distance>},
    {kGeneralOverallLength, make<Distance>},
    {kGeneralOverallArea, make<Area>},
    {kGeneralSegmentDirection, make<Direction>},
    {kGeneralSegmentCurveChordDirection, make<Direction>},
    {kGeneralSegmentStartDirection, make<Direction>},
    {kGeneralSegmentEndDirection, make<Direction>},
    {kGeneralSegmentGridDirection, make<Direction>},
    {kGeneralSegmentGeodeticDirectionForward, make<Direction>},
    {kGeneralSegmentGeodeticDirectionReverse, make<Direction>},
    {kGeneralSegmentStartNorthing, make<Distance>},
    {kGeneralSegmentStartEasting, make<Distance>},
    {kGeneralSegmentStartZ, make<Distance>},
    {kGeneralSegmentEndNorthing, make<Distance>},
    {kGeneralSegmentEndEasting, make<Distance>},
    {kGeneralSegmentEndZ, make<Distance>},
    {kGeneralSegmentGrade, make<GradeSlope>},
    {kGeneralSegmentCurveCenterNorthing, make<Distance>},
    {kGeneralSegmentCurveCenterEasting, make<Distance>},
    {kGeneralSegmentCurveRadius, make<Distance>},
    {kGeneralSegmentGridDistance, make<Distance>},
    {kGeneralSegmentGeodeticDistance, make<Distance>},
    {kGeneralSegmentCurveTotalAngle, make<Angle>},
    {kGeneralSegmentAngle, make<Angle>},
    {kGeneralSegmentStartAngle, make<Angle>},
    {kGeneralSegmentEndAngle, make<Angle>},
    {kGeneralAnnotationInfinity,
     make<MTextString>,
     {.category = Category::GeneralText, .name = 20680, .description = 20511}},
    {kGeneralAnnotationLeft,
     make<MTextString>,
     {.category = Category::GeneralText, .name = 20681, .description = 20512}},
    {kGeneralAnnotationRight,
     make<MTextString>,
     {.category = Category::GeneralText, .name = 20682, .description = 20513}},
    {kGeneralObjectSoftPointerId, make<ObjectId>, {.category = Category::GeneralText}},
    {kGeneralObjectHardPointerId, make<ObjectId>, {.category = Category::GeneralText}},
    {kGeneralAlignmentId, make<ObjectId>, {.category = Category::GeneralText}},
    {kGeneralSubEntGsMarker, make<Int>, {.hidden = true}},
    {kGeneralCanModifyLabelMarker, make<Bool>, {.hidden = true}},
    {kGeneralComponentSpecificGsMarkers, make<Bool>, {.hidden = true}},
    {kGeneralForceToEntityLayerId, make<Bool>, {.hidden = true}},
    {kMaterialRenderMaterialId, make<MaterialStyleId>, {.category = Category::DefaultStyles, .description = 21314}},
    {kGeneralSide, side},
    {kGeneralColor, make<String>, {.category = Category::Information}},
    {kGeneralLineType, make<String>, {.category = Category::Information}},
    {kGeneralLineWeight, make<LineWeight>, {.category = Category::Information}},
    {kGeneralDrvStnFcn, make<DerivedStation>},
    {kGeneralObjectType, make<String>, {.category = Category::Information}},
    {kSpecialRelease, make<String>, {.category = Category::None, .hidden = true}},
    {kGeneralGravitationalAcceleration, make<Acceleration, kWithinBounds>},
    {kGeneralObjectLocation, make<Point3d>},
    {kCWSEntityType, workspaceType, {.hidden = true}},
};

}  // namespace

void VyreDbEntity::initAttributeTypeInfos() {
    VyreAttributeTypeInfo::resetRegistrationCounter();
    for (const auto& [id, make, presentation] : rows) {
        TypeInfo info = make();
        info->setCategory(presentation.category);
        info->setReadOnly(presentation.readOnly);
        info->setHidden(presentation.hidden);
        info->setResourceModule(vyreResourceModule);
        info->setDisplayNameId(presentation.name);
        info->setDescriptionId(presentation.description);
        if (presentation.length.longest)
            if (auto* const text = dynamic_cast<VyreAttributeTypeInfoString*>(info.get()))
                text->setLengthRange(presentation.length.shortest, presentation.length.longest);
        if (id == kSpecialRelease) info->setPlaceholder({});
        registerAttributeTypeInfo(id, std::move(info));
    }
}
