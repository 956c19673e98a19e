/*
 * Gives the type info classes aliases that drop their common prefix, and adds a variable template
 * that turns such a class into a TypeInfoMaker. A table row names a class through its alias and
 * passes it to the template, along with constants for the class where it takes some. The aliases
 * create no new types, so casts and overloads treat `Distance` and the long class name as the
 * same. Names such as `String`, `Bool`, `Point3d` and `ObjectId` are general enough to clash with
 * others, so the namespace is best opened in a narrow scope.
 */
#pragma once

#include "typeinfo/AngleTypeInfos.h"
#include "typeinfo/BoolTypeInfos.h"
#include "typeinfo/ColorAndLineWeightTypeInfos.h"
#include "typeinfo/DistanceTypeInfos.h"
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
#include "typeinfo/VyreAttributeTypeInfoUnimplemented.h"

// Short names for the classes of type infos. They are used in tables of attributes, where each row specifies a type
// info, for example `make<Distance>`.
namespace TypeInfoNames {

using TypeInfo = std::unique_ptr<VyreAttributeTypeInfo>;

// A constant, not a function: `make<Distance>` only names a maker, and a type info comes into
// being when that maker is called, as in `make<Distance>()`. The arguments are compile-time
// constants of whatever types the class needs, so `make<Angle, kWithinBounds>` equals
// `makeTypeInfo<VyreAttributeTypeInfoAngle, kWithinBounds>`. Because the value is constexpr, a
// constexpr table can hold it and needs no initialization at program start.
template <class Class, auto... arguments>
constexpr TypeInfoMaker make = makeTypeInfo<Class, arguments...>;

using Acceleration = VyreAttributeTypeInfoAcceleration;
using Angle = VyreAttributeTypeInfoAngle;
using Area = VyreAttributeTypeInfoArea;
using Array = VyreAttributeTypeInfoArray;
using Bool = VyreAttributeTypeInfoBool;
using BoolDecimalFractional = VyreAttributeTypeInfoBoolDecimalFractional;
using BoolNoYes = VyreAttributeTypeInfoBoolNoYes;
using BoolOffOn = VyreAttributeTypeInfoBoolOffOn;
using DerivedStation = VyreAttributeTypeInfoDerivedStation;
using Direction = VyreAttributeTypeInfoDirection;
using Distance = VyreAttributeTypeInfoDistance;
using Double = VyreAttributeTypeInfoDouble;
using Elevation = VyreAttributeTypeInfoElevation;
using EntityStyleId = VyreAttributeTypeInfoEntityStyleId;
using Enum = VyreAttributeTypeInfoEnum;
using EnumConflictResolution = VyreAttributeTypeInfoEnumConflictResolution;
using EnumFootToMeterConversion = VyreAttributeTypeInfoEnumFootToMeterConversion;
using EnumKivDbSetupVarsDrawingUnits = VyreAttributeTypeInfoEnumKivDbSetupVarsDrawingUnits;
using EnumLandXMLAngularUnits = VyreAttributeTypeInfoEnumLandXMLAngularUnits;
using EnumLandXMLLinearUnits = VyreAttributeTypeInfoEnumLandXMLLinearUnits;
using EnumPointDesc = VyreAttributeTypeInfoEnumPointDesc;
using EnumRotationDir = VyreAttributeTypeInfoEnumRotationDir;
using EnumSurfaceDataExport = VyreAttributeTypeInfoEnumSurfaceDataExport;
using EnumSurfaceDataImport = VyreAttributeTypeInfoEnumSurfaceDataImport;
using EnumXMLFieldType = VyreAttributeTypeInfoEnumXMLFieldType;
using FileTime = VyreAttributeTypeInfoFileTime;
using GradeSlope = VyreAttributeTypeInfoGradeSlope;
using ImportToSite = VyreAttributeTypeInfoImportToSite;
using Int = VyreAttributeTypeInfoInt;
using Int64 = VyreAttributeTypeInfoInt64;
using LabelStyleId = VyreAttributeTypeInfoLabelStyleId;
using LatLong = VyreAttributeTypeInfoLatLong;
using LayerId = VyreAttributeTypeInfoLayerId;
using LineWeight = VyreAttributeTypeInfoLineWeight;
using MTextString = VyreAttributeTypeInfoMTextString;
using MaterialStyleId = VyreAttributeTypeInfoMaterialStyleId;
using NonNegativeDouble = VyreAttributeTypeInfoNonNegativeDouble;
using NonNegativeInt = VyreAttributeTypeInfoNonNegativeInt;
using NonNegativeNonZeroDouble = VyreAttributeTypeInfoNonNegativeNonZeroDouble;
using NonNegativeNonZeroInt = VyreAttributeTypeInfoNonNegativeNonZeroInt;
using NonZeroInt = VyreAttributeTypeInfoNonZeroInt;
using ObjectId = VyreAttributeTypeInfoObjectId;
using ObjectNameString = VyreAttributeTypeInfoObjectNameString;
using Point2d = VyreAttributeTypeInfoPoint2d;
using Point3d = VyreAttributeTypeInfoPoint3d;
using Station = VyreAttributeTypeInfoStation;
using String = VyreAttributeTypeInfoString;
using Unimplemented = VyreAttributeTypeInfoUnimplemented;

}  // namespace TypeInfoNames
