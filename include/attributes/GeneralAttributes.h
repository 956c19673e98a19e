#pragma once

#include <cstdint>

// The attributes that all product entities have in common, and some that several classes use. Their atoms are
// registered in this order; the texts that name them to users have the same.
// clang-format off
#define VYRE_GENERAL_ATTRIBUTES(entry) \
    entry(0x0400101A, GeneralFeatureRxClassName)                     \
    entry(0x00FFFFFF, GeneralUnknown)                                \
    entry(0x02001001, GeneralFeatureOverallDistance)                 \
    entry(0x02001002, GeneralCurrentSurfaceElevation)                \
    entry(0x0A001003, GeneralName)                                   \
    entry(0x0A001004, GeneralParentName)                             \
    entry(0x04001005, GeneralDescription)                            \
    entry(0x01001025, GeneralInt)                                    \
    entry(0x02001026, GeneralDouble)                                 \
    entry(0x02001029, GeneralPositiveDouble)                         \
    entry(0x02001027, GeneralAngle)                                  \
    entry(0x02001061, GeneralDistance)                               \
    entry(0x0500101F, GeneralLayerId)                                \
    entry(0x04001020, GeneralLayerName)                              \
    entry(0x01001006, GeneralSegmentCount)                           \
    entry(0x0A001007, GeneralType)                                   \
    entry(0x04001008, GeneralCreatedBy)                              \
    entry(0x04001009, GeneralDateCreatedDeprecated)                  \
    entry(0x1600101E, GeneralDateCreated)                            \
    entry(0x04001010, GeneralModifiedBy)                             \
    entry(0x04001011, GeneralDateModifiedDeprecated)                 \
    entry(0x1600101F, GeneralDateModified)                           \
    entry(0x01001012, GeneralGSMarker)                               \
    entry(0x04001013, GeneralDisplayName)                            \
    entry(0x21001014, GeneralDescendents)                            \
    entry(0x21001015, GeneralNestedItems)                            \
    entry(0x05001019, GeneralCollector)                              \
    entry(0x05001016, GeneralParentId)                               \
    entry(0x01001017, GeneralClassificationNode)                     \
    entry(0x05001018, GeneralDrawingExchange)                        \
    entry(0x0500101B, GeneralStyleId)                                \
    entry(0x0400101E, GeneralNextNameCounterValue)                   \
    entry(0x05001021, GeneralSiteId)                                 \
    entry(0x0300101C, GeneralIsLocked)                               \
    entry(0x0300101D, GeneralIsProjectObject)                        \
    entry(0x0100101D, GeneralProjectVersion)                         \
    entry(0x1500101D, GeneralProjectGUID)                            \
    entry(0x1500101F, GeneralObjectGUID)                             \
    entry(0x04001022, GeneralStyleName)                              \
    entry(0x0100101E, GeneralProjectObjectEditCount)                 \
    entry(0x0B002001, UnclassifiedLabelMTextPulldown)                \
    entry(0x0B002002, UnclassifiedTagMTextPulldown)                  \
    entry(0x0B002003, UnclassifiedParcelNameTemplatePulldown)        \
    entry(0x0A002004, UnclassifiedSegmentLabelType)                  \
    entry(0x10002005, UnclassifiedLineLabelStyleId)                  \
    entry(0x10002006, UnclassifiedCurveLabelStyleId)                 \
    entry(0x0B00201A, UnclassifiedPropertyFields)                    \
    entry(0x0B00201B, UnclassifiedSupportedAttributes)               \
    entry(0x0B00201C, UnclassifiedSupportedCollectionAttributes)     \
    entry(0x0B00201D, UnclassifiedSupportedNameTemplateAttributes)   \
    entry(0x0C003004, AmbientDrawingGeodeticTransform)               \
    entry(0x05003005, AmbientObjectId)                               \
    entry(0x04028000, FeatureLayerNameDefault)                       \
    entry(0x01028001, FeatureLayerDefaultModifier)                   \
    entry(0x04028002, FeatureLayerDefaultModifierValue)              \
    entry(0x03028003, FeatureLayerDefaultLocked)                     \
    entry(0x04028004, FeatureLabelingLayerNameDefault)               \
    entry(0x01028005, FeatureLabelingLayerDefaultModifier)           \
    entry(0x04028006, FeatureLabelingLayerDefaultModifierValue)      \
    entry(0x03028007, FeatureLabelingLayerDefaultLocked)             \
    entry(0x01001023, GeneralNameTemplateStartingNumber)             \
    entry(0x01001024, GeneralNameTemplateIncrement)                  \
    entry(0x0B00201E, UnclassifiedUserDefinedAttrClassificationList) \
    entry(0x0A00201F, UnclassifiedUserDefinedAttrClassification)     \
    entry(0x02002020, UnclassifiedUserDefinedExprDwgScaleValue)      \
    entry(0x02091001, PointCloudIntensity)                           \
    entry(0x01091002, PointCloudRGBRed)                              \
    entry(0x01091003, PointCloudRGBGreen)                            \
    entry(0x01091004, PointCloudRGBBlue)                             \
    entry(0x01091005, PointCloudClassification)                      \
    entry(0x0200603B, GeneralOverallLength)                          \
    entry(0x0200603A, GeneralOverallArea)                            \
    entry(0x0200602D, GeneralSegmentLength)                          \
    entry(0x0200602E, GeneralSegmentDirection)                       \
    entry(0x02006038, GeneralSegmentStartDirection)                  \
    entry(0x02006039, GeneralSegmentEndDirection)                    \
    entry(0x02006035, GeneralSegmentAngle)                           \
    entry(0x02006036, GeneralSegmentStartAngle)                      \
    entry(0x02006037, GeneralSegmentEndAngle)                        \
    entry(0x0200602F, GeneralSegmentStartNorthing)                   \
    entry(0x02006030, GeneralSegmentStartEasting)                    \
    entry(0x02006031, GeneralSegmentEndNorthing)                     \
    entry(0x02006032, GeneralSegmentEndEasting)                      \
    entry(0x0200603C, GeneralSegmentCurveCenterNorthing)             \
    entry(0x0200603D, GeneralSegmentCurveCenterEasting)              \
    entry(0x02006033, GeneralSegmentCurveRadius)                     \
    entry(0x02006034, GeneralSegmentCurveTotalAngle)                 \
    entry(0x0200603E, GeneralSegmentCurveChordLength)                \
    entry(0x0200603F, GeneralSegmentCurveChordDirection)             \
    entry(0x02006040, GeneralSegmentCurveTangentDistance)            \
    entry(0x02006041, GeneralSegmentStartZ)                          \
    entry(0x02006042, GeneralSegmentEndZ)                            \
    entry(0x02006043, GeneralSegmentGrade)                           \
    entry(0x02006044, GeneralSegmentGridDistance)                    \
    entry(0x02006045, GeneralSegmentGridDirection)                   \
    entry(0x02006046, GeneralSegmentGeodeticDistance)                \
    entry(0x02006047, GeneralSegmentGeodeticDirectionForward)        \
    entry(0x02006048, GeneralSegmentGeodeticDirectionReverse)        \
    entry(0x0A001071, DriveAvailablePath)                            \
    entry(0x18001046, GeneralAnnotationInfinity)                     \
    entry(0x18001047, GeneralAnnotationLeft)                         \
    entry(0x18001048, GeneralAnnotationRight)                        \
    entry(0x0F001049, GeneralObjectSoftPointerId)                    \
    entry(0x10001050, GeneralObjectHardPointerId)                    \
    entry(0x0500102F, GeneralAlignmentId)                            \
    entry(0x01001051, GeneralSubEntGsMarker)                         \
    entry(0x03001052, GeneralCanModifyLabelMarker)                   \
    entry(0x03001053, GeneralComponentSpecificGsMarkers)             \
    entry(0x03001054, GeneralForceToEntityLayerId)                   \
    entry(0x1005E008, MaterialRenderMaterialId)                      \
    entry(0x04001057, GeneralShortcutRelativeSourceDrawing)          \
    entry(0x0D001058, GeneralSide)                                   \
    entry(0x04001065, GeneralColor)                                  \
    entry(0x04001066, GeneralLineType)                               \
    entry(0x01001067, GeneralLineWeight)                             \
    entry(0x02001068, GeneralDrvStnFcn)                              \
    entry(0x04001069, GeneralObjectType)                             \
    entry(0x0A00106A, SpecialRelease)                                \
    entry(0x02001072, GeneralGravitationalAcceleration)              \
    entry(0x0800102E, GeneralObjectLocation)                         \
    entry(0x01001090, CWSEntityType)
// clang-format on

#define VYRE_GENERAL_ATTRIBUTE(id, name) k##name = id,
enum VyreGeneralAttribute : std::uint32_t { VYRE_GENERAL_ATTRIBUTES(VYRE_GENERAL_ATTRIBUTE) };
#undef VYRE_GENERAL_ATTRIBUTE

// Attributes of other rooms that entities know.
enum VyreEntityAttribute : std::uint32_t {
    kReferenceMark = 0x03001080,  // true: shows an object of another drawing
    kProjectPropsIsCheckedOut = 0x03042002
};
