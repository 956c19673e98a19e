#include "Utils/ModuleText.h"
#include "attributes/GeneralAttributes.h"
#include "dbobject/VyreDbEntity.h"
#include "typeinfo/AngleTypeInfos.h"
#include "typeinfo/BoolTypeInfos.h"
#include "typeinfo/ColorAndLineWeightTypeInfos.h"
#include "typeinfo/DistanceTypeInfos.h"
#include "typeinfo/DrawingEnumMaps.h"
#include "typeinfo/EnumTypeInfos.h"
#include "typeinfo/GradeTypeInfos.h"
#include "typeinfo/IntegerTypeInfos.h"
#include "typeinfo/ObjectIdTypeInfos.h"
#include "typeinfo/PointAndListTypeInfos.h"
#include "typeinfo/QuantityTypeInfos.h"
#include "typeinfo/SignRuleTypeInfos.h"
#include "typeinfo/StationTypeInfos.h"
#include "typeinfo/TextTypeInfos.h"
#include "typeinfo/TypeInfoMaker.h"
#include "typeinfo/TypeInfoRegistry.h"
#include "typeinfo/VyreAttributeTypeInfoUnimplemented.h"

// What the general attributes mean: the kind of value, and how the property palette presents it.

namespace {

// Categories of the palette, as atoms.
enum : std::uint32_t {
    kNone = 0,
    kGeneral = 3073,
    kInformation = 3103,
    kDefaultStyles = 3392,
    kUnclassified = 3750,
    kGeneralText = 3808
};

using TypeInfo = std::unique_ptr<VyreAttributeTypeInfo>;

struct Lengths {
    std::uint32_t shortest = 0, longest = 0;
};

struct Presentation {
    std::uint32_t category = kGeneral;
    std::uint32_t name = 0, description = 0;  // texts; without a name, the attribute's own
    Lengths length = {};                      // of texts; 0: any
    bool readOnly = false, hidden = false;
};

struct Row {
    std::uint32_t id;
    TypeInfoMaker make;
    Presentation presentation = {};
};

template <class Class, auto... arguments>
constexpr TypeInfoMaker make = makeTypeInfo<Class, arguments...>;

// Where a modifier stands in a layer's name.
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

using Acceleration = VyreAttributeTypeInfoAcceleration;
using Angle = VyreAttributeTypeInfoAngle;
using Area = VyreAttributeTypeInfoArea;
using Array = VyreAttributeTypeInfoArray;
using Bool = VyreAttributeTypeInfoBool;
using BoolNoYes = VyreAttributeTypeInfoBoolNoYes;
using DerivedStation = VyreAttributeTypeInfoDerivedStation;
using Direction = VyreAttributeTypeInfoDirection;
using Distance = VyreAttributeTypeInfoDistance;
using Double = VyreAttributeTypeInfoDouble;
using Elevation = VyreAttributeTypeInfoElevation;
using EntityStyleId = VyreAttributeTypeInfoEntityStyleId;
using Enum = VyreAttributeTypeInfoEnum;
using FileTime = VyreAttributeTypeInfoFileTime;
using GradeSlope = VyreAttributeTypeInfoGradeSlope;
using Int = VyreAttributeTypeInfoInt;
using LabelStyleId = VyreAttributeTypeInfoLabelStyleId;
using LayerId = VyreAttributeTypeInfoLayerId;
using LineWeight = VyreAttributeTypeInfoLineWeight;
using MTextString = VyreAttributeTypeInfoMTextString;
using MaterialStyleId = VyreAttributeTypeInfoMaterialStyleId;
using NonNegativeInt = VyreAttributeTypeInfoNonNegativeInt;
using NonNegativeNonZeroDouble = VyreAttributeTypeInfoNonNegativeNonZeroDouble;
using NonZeroInt = VyreAttributeTypeInfoNonZeroInt;
using ObjectId = VyreAttributeTypeInfoObjectId;
using ObjectNameString = VyreAttributeTypeInfoObjectNameString;
using Point3d = VyreAttributeTypeInfoPoint3d;
using String = VyreAttributeTypeInfoString;
using Unimplemented = VyreAttributeTypeInfoUnimplemented;

// Buckets list attributes in this order.
const Row rows[] = {
    {kGeneralFeatureRxClassName, make<String>, {.readOnly = true, .hidden = true}},
    {kGeneralName, make<ObjectNameString>, {.category = kInformation, .description = 20980, .length = {1, 128}}},
    {kGeneralDescription, make<String>, {.category = kInformation, .description = 20509, .length = {0, 4096}}},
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
     {.category = kInformation, .length = {1, 128}, .readOnly = true, .hidden = true}},
    {kGeneralParentId, make<ObjectId>, {.readOnly = true}},
    {kGeneralDisplayName, make<String>, {.name = 20981, .description = 20510, .length = {1, 128}}},
    {kGeneralType, make<String>, {.readOnly = true}},
    {kGeneralCreatedBy, make<String>, {.category = kInformation, .length = {1, 256}}},
    {kGeneralDateCreatedDeprecated, make<String>, {.category = kInformation, .readOnly = true, .hidden = true}},
    {kGeneralDateCreated, make<FileTime>, {.category = kInformation, .readOnly = true}},
    {kGeneralModifiedBy, make<String>, {.category = kInformation, .readOnly = true}},
    {kGeneralDateModifiedDeprecated, make<String>, {.category = kInformation, .readOnly = true}},
    {kGeneralDateModified, make<FileTime>, {.category = kInformation, .readOnly = true}},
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
    {kUnclassifiedUserDefinedExprDwgScaleValue, make<Double>, {.category = kUnclassified, .hidden = true}},
    {kPointCloudIntensity, make<Double>, {.category = kUnclassified, .hidden = true}},
    {kPointCloudRGBRed, make<Int>, {.category = kUnclassified, .hidden = true}},
    {kPointCloudRGBGreen, make<Int>, {.category = kUnclassified, .hidden = true}},
    {kPointCloudRGBBlue, make<Int>, {.category = kUnclassified, .hidden = true}},
    {kPointCloudClassification, make<Int>, {.category = kUnclassified, .hidden = true}},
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
    {kGeneralAnnotationInfinity, make<MTextString>, {.category = kGeneralText, .name = 20680, .description = 20511}},
    {kGeneralAnnotationLeft, make<MTextString>, {.category = kGeneralText, .name = 20681, .description = 20512}},
    {kGeneralAnnotationRight, make<MTextString>, {.category = kGeneralText, .name = 20682, .description = 20513}},
    {kGeneralObjectSoftPointerId, make<ObjectId>, {.category = kGeneralText}},
    {kGeneralObjectHardPointerId, make<ObjectId>, {.category = kGeneralText}},
    {kGeneralAlignmentId, make<ObjectId>, {.category = kGeneralText}},
    {kGeneralSubEntGsMarker, make<Int>, {.hidden = true}},
    {kGeneralCanModifyLabelMarker, make<Bool>, {.hidden = true}},
    {kGeneralComponentSpecificGsMarkers, make<Bool>, {.hidden = true}},
    {kGeneralForceToEntityLayerId, make<Bool>, {.hidden = true}},
    {kMaterialRenderMaterialId, make<MaterialStyleId>, {.category = kDefaultStyles, .description = 21314}},
    {kGeneralSide, side},
    {kGeneralColor, make<String>, {.category = kInformation}},
    {kGeneralLineType, make<String>, {.category = kInformation}},
    {kGeneralLineWeight, make<LineWeight>, {.category = kInformation}},
    {kGeneralDrvStnFcn, make<DerivedStation>},
    {kGeneralObjectType, make<String>, {.category = kInformation}},
    {kSpecialRelease, make<String>, {.category = kNone, .hidden = true}},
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
