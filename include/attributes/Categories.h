/*
 * Gives names to the numbers of atoms, so that code can state a category as a constant instead of
 * looking up an atom by its name. The numbers have to agree with the atoms: a changed number would
 * stand for the name of another atom. They are listed in ascending order, which says nothing about
 * the order that users see.
 */
#pragma once

#include <cstdint>

// The categories under which users see settings and properties. Each one is the id of the atom that has its name.
// Settings and the property palette list the categories in different orders: see Utils/CategoryOrder.h and
// PropertyCategories.cpp.
namespace VyreCategory {

// 0 is none of the ids below, so it can be told from each real category.
inline constexpr std::uint32_t None = 0;
inline constexpr std::uint32_t Direction = 2053;
inline constexpr std::uint32_t General = 3073;
inline constexpr std::uint32_t Information = 3103;
inline constexpr std::uint32_t Coordinate = 3138;
inline constexpr std::uint32_t Distance = 3139;
inline constexpr std::uint32_t Elevation = 3140;
inline constexpr std::uint32_t Area = 3141;
inline constexpr std::uint32_t Volume = 3142;
inline constexpr std::uint32_t Angle = 3143;
inline constexpr std::uint32_t CoordinateZone = 3144;
inline constexpr std::uint32_t LatLong = 3145;
inline constexpr std::uint32_t Grade = 3146;
inline constexpr std::uint32_t Slope = 3147;
inline constexpr std::uint32_t Station = 3148;
// 3149 isn't listed here, nor are 3151, 3154 and 3155, so a loop over a range of numbers would
// also meet ids that aren't categories.
inline constexpr std::uint32_t Acceleration = 3150;
inline constexpr std::uint32_t Unitless = 3152;
inline constexpr std::uint32_t GridCoordinate = 3153;
inline constexpr std::uint32_t Dimension = 3156;
inline constexpr std::uint32_t GradeSlope = 3157;
inline constexpr std::uint32_t Speed = 3158;
inline constexpr std::uint32_t Time = 3159;
inline constexpr std::uint32_t Pressure = 3160;
inline constexpr std::uint32_t DegreeOfCurvature = 3161;
inline constexpr std::uint32_t DefaultStyles = 3392;
inline constexpr std::uint32_t TransparentCommands = 3394;
inline constexpr std::uint32_t LandXmlConversionFactors = 3632;
inline constexpr std::uint32_t LandXmlTranslation = 3634;
inline constexpr std::uint32_t LandXmlRotation = 3635;
inline constexpr std::uint32_t LandXmlPointImport = 3636;
inline constexpr std::uint32_t LandXmlIdentification = 3638;
inline constexpr std::uint32_t LandXmlData = 3639;
inline constexpr std::uint32_t LandXmlPointExport = 3640;
inline constexpr std::uint32_t LandXmlSurfaceExport = 3641;
inline constexpr std::uint32_t LandXmlSurfaceImport = 3642;
inline constexpr std::uint32_t LandXmlPipeNetworkImport = 3643;
inline constexpr std::uint32_t LandXmlParcelExport = 3644;
inline constexpr std::uint32_t LandXmlConflictResolution = 3645;
inline constexpr std::uint32_t LandXmlDefaultDiameterUnits = 3646;
inline constexpr std::uint32_t LandXmlCrossSectionExport = 3647;
inline constexpr std::uint32_t Unclassified = 3750;
inline constexpr std::uint32_t All = 3751;  // used in filters, to accept all categories
inline constexpr std::uint32_t Labeling = 3792;
inline constexpr std::uint32_t GeneralText = 3808;
// The LandXml ids aren't contiguous: after 3632 to 3647 they go on here with 4196 and then with
// 4368 to 4370. A test for the range 3632 to 4370 would also accept `Labeling` and `GeneralText`.
inline constexpr std::uint32_t LandXmlAlignmentImport = 4196;
inline constexpr std::uint32_t LandXmlPropertySetData = 4368;
inline constexpr std::uint32_t LandXmlFeatureLineExport = 4369;
inline constexpr std::uint32_t LandXmlFeatureLineImport = 4370;

}  // namespace VyreCategory
