/*
 * Keeps one table of attribute ids and expands it into constants, so that an id and its name are
 * written side by side in one place. The table is a macro that applies whatever macro it gets as
 * `entry` to each row, so the same rows can be expanded again with another `entry` that uses the
 * columns the enum here drops. The constants are plain 32-bit ids, as `VyreAttribute` and the bins
 * take them. The top byte of an id fixes how the value is stored, so changing it changes the type
 * of the content too. A second, short enum adds ids that have no row in the table.
 */
#pragma once

#include <cstdint>

// The attributes that all entities of the product have, and some others that several classes use. Each row contains the
// attribute's id, its name, and the id of the localized name in the string table. `idOnly` means that the attribute
// can't be found by its name, because other attributes have the same one.
//
// To add an attribute:
//
//     1. Choose an id that isn't used yet. Its first byte is the kind of value: see VYRE_ATTRIBUTE_KINDS in
//        VyreAttribute.h.
//     2. Add a row here. This also defines the constant k<Name>.
//     3. Add the localized name to resources/VyrevBase130.strings.
//     4. Add a row to Src/dbobject/GeneralTypeInfos.cpp. It says how users see and type the value.
//     5. Entities store the value without further code. If they have to calculate it instead, return it in
//        `GeneralAttributeReader::read` in Src/dbobject/EntityAttributes.cpp.
//     6. To show it in the property palette, list it in `VyreDbEntity::getAttrIds` in the same file. The row is
//        disabled for entities without a value.
// clang-format off
#define VYRE_GENERAL_ATTRIBUTES(entry) \
    entry(0x0400101A, GeneralFeatureRxClassName, 30001)                             \
    entry(0x00FFFFFF, GeneralUnknown, 30002)                                        \
    entry(0x02001001, GeneralFeatureOverallDistance, 30003)                         \
    entry(0x02001002, GeneralCurrentSurfaceElevation, 30004)                        \
    entry(0x0A001003, GeneralName, 30005)                                           \
    entry(0x0A001004, GeneralParentName, 30006)                                     \
    entry(0x04001005, GeneralDescription, 30007)                                    \
    entry(0x01001025, GeneralInt, 30008)                                            \
    entry(0x02001026, GeneralDouble, 30009)                                         \
    entry(0x02001029, GeneralPositiveDouble, 30010)                                 \
    entry(0x02001027, GeneralAngle, 30011)                                          \
    entry(0x02001061, GeneralDistance, 21097, idOnly)                               \
    entry(0x0500101F, GeneralLayerId, 30013)                                        \
    entry(0x04001020, GeneralLayerName, 30014)                                      \
    entry(0x01001006, GeneralSegmentCount, 30015)                                   \
    entry(0x0A001007, GeneralType, 30016)                                           \
    entry(0x04001008, GeneralCreatedBy, 30017)                                      \
    entry(0x04001009, GeneralDateCreatedDeprecated, 20247, idOnly)                  \
    entry(0x1600101E, GeneralDateCreated, 20247)                                    \
    entry(0x04001010, GeneralModifiedBy, 30020)                                     \
    entry(0x04001011, GeneralDateModifiedDeprecated, 20248, idOnly)                 \
    entry(0x1600101F, GeneralDateModified, 20248)                                   \
    entry(0x01001012, GeneralGSMarker, 30023)                                       \
    entry(0x04001013, GeneralDisplayName, 30024)                                    \
    entry(0x21001014, GeneralDescendents, 30025)                                    \
    entry(0x21001015, GeneralNestedItems, 30026)                                    \
    entry(0x05001019, GeneralCollector, 30027)                                      \
    entry(0x05001016, GeneralParentId, 30028)                                       \
    entry(0x01001017, GeneralClassificationNode, 30029)                             \
    entry(0x05001018, GeneralDrawingExchange, 30030)                                \
    entry(0x0500101B, GeneralStyleId, 30031)                                        \
    entry(0x0400101E, GeneralNextNameCounterValue, 30032)                           \
    entry(0x05001021, GeneralSiteId, 30033)                                         \
    entry(0x0300101C, GeneralIsLocked, 30034)                                       \
    entry(0x0300101D, GeneralIsProjectObject, 30035)                                \
    entry(0x0100101D, GeneralProjectVersion, 30201, idOnly)                         \
    entry(0x1500101D, GeneralProjectGUID, 30202, idOnly)                            \
    entry(0x1500101F, GeneralObjectGUID, 30203, idOnly)                             \
    entry(0x04001022, GeneralStyleName, 30039)                                      \
    entry(0x0100101E, GeneralProjectObjectEditCount, 30204, idOnly)                 \
    entry(0x0B002001, UnclassifiedLabelMTextPulldown, 30041)                        \
    entry(0x0B002002, UnclassifiedTagMTextPulldown, 30042)                          \
    entry(0x0B002003, UnclassifiedParcelNameTemplatePulldown, 30043)                \
    entry(0x0A002004, UnclassifiedSegmentLabelType, 30044)                          \
    entry(0x10002005, UnclassifiedLineLabelStyleId, 30045)                          \
    entry(0x10002006, UnclassifiedCurveLabelStyleId, 30046)                         \
    entry(0x0B00201A, UnclassifiedPropertyFields, 30047, idOnly)                    \
    entry(0x0B00201B, UnclassifiedSupportedAttributes, 30048, idOnly)               \
    entry(0x0B00201C, UnclassifiedSupportedCollectionAttributes, 30049, idOnly)     \
    entry(0x0B00201D, UnclassifiedSupportedNameTemplateAttributes, 30050, idOnly)   \
    entry(0x0C003004, AmbientDrawingGeodeticTransform, 30051)                       \
    entry(0x05003005, AmbientObjectId, 30052, idOnly)                               \
    entry(0x04028000, FeatureLayerNameDefault, 30053)                               \
    entry(0x01028001, FeatureLayerDefaultModifier, 30054)                           \
    entry(0x04028002, FeatureLayerDefaultModifierValue, 30055)                      \
    entry(0x03028003, FeatureLayerDefaultLocked, 30056)                             \
    entry(0x04028004, FeatureLabelingLayerNameDefault, 30057)                       \
    entry(0x01028005, FeatureLabelingLayerDefaultModifier, 30058)                   \
    entry(0x04028006, FeatureLabelingLayerDefaultModifierValue, 30059)              \
    entry(0x03028007, FeatureLabelingLayerDefaultLocked, 30060)                     \
    entry(0x01001023, GeneralNameTemplateStartingNumber, 30061)                     \
    entry(0x01001024, GeneralNameTemplateIncrement, 30062)                          \
    entry(0x0B00201E, UnclassifiedUserDefinedAttrClassificationList, 30063, idOnly) \
    entry(0x0A00201F, UnclassifiedUserDefinedAttrClassification, 30064, idOnly)     \
    entry(0x02002020, UnclassifiedUserDefinedExprDwgScaleValue, 30065)              \
    entry(0x02091001, PointCloudIntensity, 30066)                                   \
    entry(0x01091002, PointCloudRGBRed, 30067)                                      \
    entry(0x01091003, PointCloudRGBGreen, 30068)                                    \
    entry(0x01091004, PointCloudRGBBlue, 30069)                                     \
    entry(0x01091005, PointCloudClassification, 30070)                              \
    entry(0x0200603B, GeneralOverallLength, 30071)                                  \
    entry(0x0200603A, GeneralOverallArea, 30072)                                    \
    entry(0x0200602D, GeneralSegmentLength, 30073)                                  \
    entry(0x0200602E, GeneralSegmentDirection, 30074)                               \
    entry(0x02006038, GeneralSegmentStartDirection, 30075)                          \
    entry(0x02006039, GeneralSegmentEndDirection, 30076)                            \
    entry(0x02006035, GeneralSegmentAngle, 30077)                                   \
    entry(0x02006036, GeneralSegmentStartAngle, 30078)                              \
    entry(0x02006037, GeneralSegmentEndAngle, 30079)                                \
    entry(0x0200602F, GeneralSegmentStartNorthing, 30080)                           \
    entry(0x02006030, GeneralSegmentStartEasting, 30081)                            \
    entry(0x02006031, GeneralSegmentEndNorthing, 30082)                             \
    entry(0x02006032, GeneralSegmentEndEasting, 30083)                              \
    entry(0x0200603C, GeneralSegmentCurveCenterNorthing, 30084)                     \
    entry(0x0200603D, GeneralSegmentCurveCenterEasting, 30085)                      \
    entry(0x02006033, GeneralSegmentCurveRadius, 30086)                             \
    entry(0x02006034, GeneralSegmentCurveTotalAngle, 30087)                         \
    entry(0x0200603E, GeneralSegmentCurveChordLength, 30088)                        \
    entry(0x0200603F, GeneralSegmentCurveChordDirection, 30089)                     \
    entry(0x02006040, GeneralSegmentCurveTangentDistance, 30090)                    \
    entry(0x02006041, GeneralSegmentStartZ, 30091)                                  \
    entry(0x02006042, GeneralSegmentEndZ, 30092)                                    \
    entry(0x02006043, GeneralSegmentGrade, 30093)                                   \
    entry(0x02006044, GeneralSegmentGridDistance, 30094)                            \
    entry(0x02006045, GeneralSegmentGridDirection, 30095)                           \
    entry(0x02006046, GeneralSegmentGeodeticDistance, 30096)                        \
    entry(0x02006047, GeneralSegmentGeodeticDirectionForward, 30097)                \
    entry(0x02006048, GeneralSegmentGeodeticDirectionReverse, 30098)                \
    entry(0x0A001071, DriveAvailablePath, 30099)                                    \
    entry(0x18001046, GeneralAnnotationInfinity, 30100)                             \
    entry(0x18001047, GeneralAnnotationLeft, 30101)                                 \
    entry(0x18001048, GeneralAnnotationRight, 30102)                                \
    entry(0x0F001049, GeneralObjectSoftPointerId, noText, idOnly)                   \
    entry(0x10001050, GeneralObjectHardPointerId, noText, idOnly)                   \
    entry(0x0500102F, GeneralAlignmentId, noText, idOnly)                           \
    entry(0x01001051, GeneralSubEntGsMarker, noText, idOnly)                        \
    entry(0x03001052, GeneralCanModifyLabelMarker, noText, idOnly)                  \
    entry(0x03001053, GeneralComponentSpecificGsMarkers, noText, idOnly)            \
    entry(0x03001054, GeneralForceToEntityLayerId, noText, idOnly)                  \
    entry(0x1005E008, MaterialRenderMaterialId, 30110, idOnly)                      \
    entry(0x04001057, GeneralShortcutRelativeSourceDrawing, noText, idOnly)         \
    entry(0x0D001058, GeneralSide, 30112)                                           \
    entry(0x04001065, GeneralColor, 30113, idOnly)                                  \
    entry(0x04001066, GeneralLineType, 30114, idOnly)                               \
    entry(0x01001067, GeneralLineWeight, 30115, idOnly)                             \
    entry(0x02001068, GeneralDrvStnFcn, 30205, idOnly)                              \
    entry(0x04001069, GeneralObjectType, 30117, idOnly)                             \
    entry(0x0A00106A, SpecialRelease, 30206, idOnly)                                \
    entry(0x02001072, GeneralGravitationalAcceleration, 30119)                      \
    entry(0x0800102E, GeneralObjectLocation, 30120)                                 \
    entry(0x01001090, CWSEntityType, 30207, idOnly)
// clang-format on

#define VYRE_GENERAL_ATTRIBUTE(id, name, ...) k##name = id,
// Each row becomes one enumerator: `entry(0x02001001, GeneralFeatureOverallDistance, 30003)` turns
// into `kGeneralFeatureOverallDistance = 0x02001001,`. The `...` swallows the text id and
// `idOnly`, so rows with three and four columns both fit, and neither `noText` nor `idOnly` has to
// be defined here. A name used twice doesn't compile, but an id used twice does, so search for the
// number before adding a row. Compare all 32 bits: 0x0100101D, 0x0300101D and 0x1500101D are three
// attributes that differ only in their kind. The enum is unscoped, so its constants convert to
// `std::uint32_t` without a cast.
enum VyreGeneralAttribute : std::uint32_t { VYRE_GENERAL_ATTRIBUTES(VYRE_GENERAL_ATTRIBUTE) };
#undef VYRE_GENERAL_ATTRIBUTE

// Attributes that are defined elsewhere, but that entities handle as well.
enum VyreEntityAttribute : std::uint32_t {
    // The ids in this enum have no row in the table above, and a new row must not reuse one of
    // them: the compiler accepts equal numbers in two enums without a message. The top byte 0x03
    // makes this one a BOOL, whose content is a 32-bit `Truth`, so read it with
    // `value<VyreAttribute::Truth>()`. `value<bool>()` would compile as well, but it would look at
    // only the first of the four bytes. An attribute newly made with this id has only zero bytes
    // as content and therefore says `kFalse`.
    kStyleIsHidden = 0x0300102A,          // lists don't show the style; entities use it for their special flag
    // This is a BOOL too: 0x03001080 & 0x7F000000 is 0x03000000, which is `kBOOL`. An attribute
    // made from the id starts as `kFalse`, and `getAttribute` of a bin returns false if it has no
    // value. Check that result before the value if it matters whether the object stores `kFalse`
    // or has no mark at all. Bit 31 of the id is clear, so `isUserDefined` is false for it, and
    // the number doesn't depend on the process as the ids made at run time do.
    kReferenceMark = 0x03001080,          // true: the object shows an object of another drawing
    // The top byte 0x0B selects ULONGLIST, so the content is a pointer to a `KivULongList` that
    // the attribute owns. The list is created together with the attribute, because
    // `startsWithObject` is true for this kind, so there is a list even before a bin has filled
    // it. Copies go through `copyOwned` instead of copying bytes, since two attributes with the
    // same pointer would both release it. Don't keep the pointer from `value<KivULongList*>()` for
    // longer than the attribute keeps its content: `changeAttrIdTo` releases the list even if the
    // new id is the same as the old one.
    kReferenceFingerprints = 0x0B001081,  // state of that object when it was last read (ReferenceFingerprints.h)
    kProjectPropsIsCheckedOut = 0x03042002
};
